// Base for screen components that bind their fields by name instead of by path. Pages use PageBase.
//
//     class UIScores : public UIBase {
//         BindName<engine::Label> total{*this, "total"};  // the Label on the element called "total", wherever it lies
//     };
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace Taplo {

class UIBase : public engine::Component {
public:
    bool IsOpen = false;  // while it is switched on and active

    // The component of that type on the element of that name; null when there is none.
    template <class T>
    T* FindComponent(const std::string& name) const {
        auto found = _nodeMap.find(name);
        return found != _nodeMap.end() && found->second ? found->second->template Get<T>() : nullptr;
    }

    void Created() override { OnCreate(); }
    void Enabled() override { OnResume(); }
    void Disabled() override { OnHide(); }

protected:
    class Field {
    public:
        Field(UIBase& view, std::string_view name) : _name(name) { view._fields.push_back(this); }
        Field(const Field&) = delete;
        virtual void Bind(const UIBase& view) = 0;

    protected:
        ~Field() = default;
        std::string _name;
    };
    template <class T>
    class BindName final : public Field, public engine::Ref<T> {
    public:
        using Field::Field;
        void Bind(const UIBase& view) override { engine::Ref<T>::operator=(view.FindComponent<T>(_name)); }
    };

    virtual void OnResume() { IsOpen = true; }
    virtual void OnStart() {}
    virtual void InitData() {}
    virtual void OnUpdate() {}
    virtual void OnHide() { IsOpen = false; }
    virtual void OnCreate();
    virtual void CloseView() {}

private:
    void BuildNodeMap(engine::SceneObject& element);
    void BindFields();

    std::unordered_map<std::string, engine::Ref<engine::SceneObject>> _nodeMap;  // of elements named alike, the last
    std::vector<Field*> _fields;
};

class UIViewBase : public UIBase {};

}  // namespace Taplo
