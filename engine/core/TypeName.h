// The names of types as text, for logs, host objects and files named after a class.
#pragma once

#include <string>
#include <string_view>
#include <typeindex>
#include <typeinfo>

namespace engine {

// "Taplo::BoxCfg"
template <class T>
constexpr std::string_view TypeName() {
    constexpr std::string_view function = __PRETTY_FUNCTION__;  // "... TypeName() [T = Taplo::BoxCfg]"
    constexpr std::size_t start = function.find("T = ") + 4;
    return function.substr(start, function.rfind(']') - start);
}

// "BoxCfg"
template <class T>
constexpr std::string_view ShortTypeName() {
    constexpr std::string_view name = TypeName<T>();
    constexpr std::size_t colon = name.rfind(':');
    return colon == std::string_view::npos ? name : name.substr(colon + 1);
}

// The same for a type that is known only when the game runs: ShortTypeName(typeid(*this)).
std::string ShortTypeName(std::type_index type);

}  // namespace engine
