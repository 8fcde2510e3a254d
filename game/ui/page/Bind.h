// Ties the members of a page, or of any component, to the elements of its template: one table per class, one call.
//
//     void UISetting::BindCom() {
//         static constexpr Elements kElements{
//             Element<&UISetting::_titleTxt>("root_node/title_txt"),
//             Element<&UISetting::_closeBtn, &UISetting::OnCloseBtn>("root_node/close_btn"),
//             Element<&UISetting::_days, &UISetting::OnDayBtn>("root_node/day{1}_btn"),
//         };
//         Bind(*this, kElements);
//     }
//
// _titleTxt is a Ref<engine::Label>, _closeBtn a Ref<Button> with what a tap does, _days a std::array<Ref<Button>, 7> that
// begins with day1_btn.
//
// Nodes (Node, Button, ...) are added where the template lacks them, and shown at once unless the template hides the element.
// Any other component must be in the template. Ref<engine::SceneObject> and Ref<engine::RectLayout> take the element itself.
#pragma once

#include <array>
#include <concepts>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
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

// A handler of several buttons may take the position of the one that was tapped.
template <auto Handler, class Page, class B>
void Wire(Page& page, Ref<B> button, int index) {
    if constexpr (!std::same_as<decltype(Handler), std::nullptr_t>) {
        if (!button) return;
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
    constexpr std::string_view function = __PRETTY_FUNCTION__;  // "... FieldName() [Member = &Taplo::UISetting::_closeBtn]"
    constexpr std::size_t start = function.rfind(':') + 1;
    return function.substr(start, function.rfind(']') - start);
}

template <class Page, class Field>
Page PageOf(Field Page::*);

template <auto Member, auto Handler>
void BindMember(Binder& binder, std::string_view path) {
    using Page = decltype(PageOf(Member));
    Page& page = static_cast<Page&>(binder.Owner());
    auto& member = page.*Member;
    if constexpr (requires { member.size(); }) {
        for (int i = 0; i < int(member.size()); ++i) {
            BindOne(binder, member[std::size_t(i)], path, i, FieldName<Member>());
            Wire<Handler>(page, member[std::size_t(i)], i);
        }
    } else {
        BindOne(binder, member, path, 0, FieldName<Member>());
        Wire<Handler>(page, member, 0);
    }
}

template <class Page>
struct ElementOf {
    std::string_view path;
    void (*bind)(Binder& binder, std::string_view path);
};

}  // namespace detail

template <auto Member, auto Handler = nullptr>
constexpr auto Element(std::string_view path) {
    return detail::ElementOf<decltype(detail::PageOf(Member))>{path, &detail::BindMember<Member, Handler>};
}

template <class Page, std::size_t Count>
struct Elements {
    template <class... Rest>
    constexpr Elements(detail::ElementOf<Page> first, Rest... rest) : all{first, rest...} {}
    std::array<detail::ElementOf<Page>, Count> all;
};
template <class Page, class... Rest>
Elements(detail::ElementOf<Page>, Rest...) -> Elements<Page, 1 + sizeof...(Rest)>;

// Throws ElementsMissing once everything else is bound.
template <class Page, std::size_t Count>
void Bind(Page& page, const Elements<Page, Count>& elements) {
    detail::Binder binder(page, engine::ShortTypeName<Page>());
    for (auto& element : elements.all) element.bind(binder, element.path);
    binder.Finish();
}

}  // namespace Taplo
