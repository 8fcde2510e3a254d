#include "engine/scene/Template.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "engine/scene/ComponentType.h"
#include "engine/scene/ElementPlacement.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TemplateText.h"

namespace engine {

// All that can be known before the first element is built, parents before their children.
struct Template::Plan : Blueprint, std::enable_shared_from_this<Plan> {
    SceneObject& BuildElement(int first, SceneObject* parent) const override;

    struct PlannedComponent {
        const ComponentType* type;
        std::vector<Assignment> values;
        std::vector<Assignment> references;  // given once the whole tree stands
    };
    struct PlannedElement {
        std::string name;
        int parent;
        ElementPlacement placement;
        std::vector<PlannedComponent> components;
    };
    // A value that cannot be read before other assets are there; its place among the values is kept free.
    struct Waiting {
        std::size_t element, component, value;
        const ComponentType::Setter* setter;
        Attribute from;
    };

    void Add(const Element& element, int parent, const std::string& file, Mistakes& mistakes) {
        const std::size_t place = elements.size();
        elements.push_back({element.name, parent, ElementPlacement(element.placement, mistakes), {}});
        for (auto& line : element.components)
            mistakes.Try([&] { elements[place].components.push_back(Planned(line, place, file, mistakes)); });
        for (auto& child : element.children) Add(child, int(place), file, mistakes);
    }

    PlannedComponent Planned(const ComponentLine& line, std::size_t element, const std::string& file, Mistakes& mistakes) {
        const ComponentType* type = ComponentType::Find(line.type);
        if (!type) throw FileMistake(file, line.line, "there is no component '" + line.type + "'");
        if (!type->addTo) throw FileMistake(file, line.line, line.type + " only serves as a base of other components");
        PlannedComponent planned{type, {}, {}};
        for (auto& from : line.attributes)
            mistakes.Try([&] {
                const auto* setter = type->FindField(from.key);
                if (!setter) FailUnknown(from, *type);
                if (setter->needs == ComponentType::Needs::Tree) return planned.references.push_back(setter->read(from));
                if (setter->needs == ComponentType::Needs::Nothing) return planned.values.push_back(setter->read(from));
                if (setter->atlases)
                    for (auto& atlas : setter->atlases(from)) atlases.insert(atlas);
                waiting.push_back({element, elements[element].components.size(), planned.values.size(), setter, from});
                waiting.back().from.key = elements[element].name + ": " + from.key;  // a mistake names the element, too
                planned.values.emplace_back();
            });
        return planned;
    }

    [[noreturn]] static void FailUnknown(const Attribute& from, const ComponentType& type) {
        std::string known;
        for (auto& name : type.FieldNames()) known += (known.empty() ? "" : ", ") + name;
        from.Fail(known.empty() ? type.name + " has no fields" : type.name + " has no such field; it has: " + known);
    }

    std::vector<PlannedElement> elements;
    std::vector<Waiting> waiting;
    std::set<std::string> atlases;
};

std::shared_ptr<Template> Template::Parse(std::string_view text, std::string file, const Finder& find) {
    auto made = std::make_shared<Template>();
    made->_file = std::move(file);
    made->_root = ReadElements(text, made->_file, find);
    made->_plan = std::make_shared<Plan>();
    Mistakes mistakes;
    made->_plan->Add(made->_root, -1, made->_file, mistakes);
    mistakes.ThrowIfAny();
    return made;
}

std::shared_ptr<Template> Template::Read(const std::string& key, const Reader& read) {
    std::vector<std::string> open;  // each one includes the next
    const std::function<std::shared_ptr<Template>(const std::string&)> readOne = [&](const std::string& next) {
        if (std::ranges::find(open, next) != open.end()) {
            std::string chain;
            for (auto& one : open) chain += one + " > ";
            throw std::runtime_error("the template includes itself: " + chain + next);
        }
        const std::string path = next + ".page";
        const auto text = read(path);
        if (!text) return std::shared_ptr<Template>();
        open.push_back(next);
        auto made = Parse(*text, path, readOne);
        open.pop_back();
        return made;
    };
    return readOne(key);
}

bool Template::IsPage() const {
    return std::ranges::any_of(_root.components, [](const ComponentLine& line) {
        const auto* type = ComponentType::Find(line.type);
        return type && type->isPage;
    });
}

std::vector<std::string> Template::Atlases() const { return {_plan->atlases.begin(), _plan->atlases.end()}; }

void Template::FindPictures() const {
    Mistakes mistakes;
    for (auto& wait : _plan->waiting)
        mistakes.Try(
            [&] { _plan->elements[wait.element].components[wait.component].values[wait.value] = wait.setter->read(wait.from); });
    mistakes.ThrowIfAny();
    _plan->waiting.clear();
}

SceneObject& Template::Build(SceneObject* parent) const {
    FindPictures();
    return _plan->BuildElement(0, parent);
}

// An element and all that follows it as long as it lies below it.
SceneObject& Template::Plan::BuildElement(int first, SceneObject* parent) const {
    std::vector<SceneObject*> made;
    SceneObject& root = SceneObject::Create(elements[std::size_t(first)].name, parent);
    root.SetActive(false);
    try {
        std::vector<std::pair<Component*, const Assignment*>> references;
        for (int i = first; i < int(elements.size()) && (i == first || elements[std::size_t(i)].parent >= first); ++i) {
            const PlannedElement& element = elements[std::size_t(i)];
            SceneObject& object =
                i == first ? root : SceneObject::Create(element.name, made[std::size_t(element.parent - first)]);
            object._blueprint = shared_from_this();
            object._element = i;
            made.push_back(&object);
            element.placement.ApplyTo(object);
            for (auto& planned : element.components) {
                Component& component = planned.type->addTo(object);
                for (auto& give : planned.values) give(component);
                for (auto& refer : planned.references) references.emplace_back(&component, &refer);
            }
        }
        for (auto& [component, refer] : references) (*refer)(*component);
    } catch (...) {
        root.Destroy();
        throw;
    }
    root.SetActive(!elements[std::size_t(first)].placement.isHidden);
    return root;
}

}  // namespace engine
