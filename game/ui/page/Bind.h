// Ties the members of a page, or of any component, to the elements of its template: one table per class, one call.
//
//     void UIParty::BindCom() {
//         static constexpr Elements kElements{
//             Element<&UIParty::_titleTxt>("root_node/title_txt"),
//             Element<&UIParty::_closeBtn, &UIParty::OnCloseBtn>("root_node/close_btn"),
//             Element<&UIParty::_days, &UIParty::OnDayBtn>("root_node/day{1}_btn"),
//         };
//         Bind(*this, kElements);
//     }
//
// _titleTxt is a Ref<engine::Label>, _closeBtn a Ref<Button> with what a tap does, _days a std::array<Ref<Button>, 7> that
// begins with day1_btn. Members and handlers may be those of a base.
//
// Nodes (Node, Button, ...) are added where the template lacks them, and shown at once unless the template hides the element.
// Any other component must be in the template. Ref<engine::SceneObject> and Ref<engine::RectLayout> take the element itself.
#pragma once

#include <array>
#include <concepts>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/TypeName.h"
#include "engine/scene/SceneObject.h"
#include "game/ui/node/Node.h"
#include "game/ui/widgets/ButtonUtil.h"

namespace Taplo {

// What a class binds and its template lacks. The asset check lists it.
struct MissingElement {
    std::string page, path, field, type;
};
struct ElementsMissing : std::runtime_error {
    explicit ElementsMissing(std::vector<MissingElement> elements);
    std::vector<MissingElement> elements;
};

namespace detail {

class Binder {
public:
    Binder(engine::Component& owner, std::string_view page) : _owner(owner), _page(page) {}

    // The element, or null when it is missing. "{1}" in the path stands for 1 + index.
    engine::SceneObject* Find(std::string_view path, int index) const;
    void Miss(std::string_view path, int index, std::string_view field, std::string_view type);
    void Finish();  // throws when something was missing

    engine::Component& Owner() const { return _owner; }

private:
    engine::Component& _owner;
    std::string_view _page;
    std::vector<MissingElement> _missing;
};

template <class T>
T* Take(engine::SceneObject& element) {
    if constexpr (std::same_as<T, engine::SceneObject>)
        return &element;
    else if constexpr (std::derived_from<T, Node>)
        return &AddNode<T>(element);
    else
        return element.Get<T>();
}

template <class T>
void BindOne(Binder& binder, Ref<T>& member, std::string_view path, int index, std::string_view field) {
    engine::SceneObject* element = binder.Find(path, index);
    member = element ? Take<T>(*element) : nullptr;
    if (!member) binder.Miss(path, index, field, engine::ShortTypeName<T>());
}

template <class Page, class Member>
Page PageOf(Member Page::*);

// A handler of several buttons may take the position of the one that was tapped.
template <auto Handler, class B>
void Wire(engine::Component& owner, Ref<B> button, int index) {
    if constexpr (!std::same_as<decltype(Handler), std::nullptr_t>) {
        if (!button) return;
        using Page = decltype(PageOf(Handler));
        auto& page = dynamic_cast<Page&>(owner);
        if constexpr (std::invocable<decltype(Handler), Page&, int>)
            ButtonUtil::SetBtnFunc(button, [page = Ref<Page>(page), index] {
                if (page) static_cast<void>(((*page).*Handler)(index));
            });
        else
            ButtonUtil::SetBtnFunc(button, engine::Bind<Handler>(&page));
    }
}

template <auto Member>
constexpr std::string_view FieldName() {
    constexpr std::string_view function = __PRETTY_FUNCTION__;  // "... FieldName() [Member = &Taplo::UIParty::_closeBtn]"
    constexpr std::size_t start = function.rfind(':') + 1;
    return function.substr(start, function.rfind(']') - start);
}

template <auto Member, auto Handler>
void BindMember(Binder& binder, std::string_view path) {
    engine::Component& owner = binder.Owner();
    auto& member = dynamic_cast<decltype(PageOf(Member))&>(owner).*Member;
    if constexpr (requires { member.size(); }) {
        for (int i = 0; i < int(member.size()); ++i) {
            BindOne(binder, member[std::size_t(i)], path, i, FieldName<Member>());
            Wire<Handler>(owner, member[std::size_t(i)], i);
        }
    } else {
        BindOne(binder, member, path, 0, FieldName<Member>());
        Wire<Handler>(owner, member, 0);
    }
}

struct BoundElement {
    std::string_view path;
    void (*bind)(Binder& binder, std::string_view path);
};

}  // namespace detail

template <auto Member, auto Handler = nullptr>
constexpr auto Element(std::string_view path) {
    return detail::BoundElement{path, &detail::BindMember<Member, Handler>};
}

template <std::size_t Count>
struct Elements {
    template <class... All>
    constexpr Elements(All... elements) : all{elements...} {}
    std::array<detail::BoundElement, Count> all;
};
template <class... All>
Elements(All...) -> Elements<sizeof...(All)>;

// Throws ElementsMissing once everything else is bound.
template <class Page, std::size_t Count>
void Bind(Page& page, const Elements<Count>& elements) {
    detail::Binder binder(page, engine::ShortTypeName<Page>());
    for (auto& element : elements.all) element.bind(binder, element.path);
    binder.Finish();
}

}  // namespace Taplo
