// JSON whose numbers fit: reading 1.5, 3000000000 or 1e300 as an int throws std::runtime_error, also where it stands in a
// list or a map. The library by itself would make some other number of it.
//
// For headers this is enough; whoever reads or writes also includes <nlohmann/json.hpp>.
#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <stdexcept>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

template <class T, class = void>
struct JsonValue : nlohmann::adl_serializer<T> {};

template <class T>
concept JsonNumber = std::is_arithmetic_v<T> && !std::same_as<T, bool>;

template <JsonNumber T>
struct JsonValue<T> : nlohmann::adl_serializer<T> {
    static void from_json(const auto& json, T& number) {
        const auto* whole = json.template get_ptr<const std::int64_t*>();
        const auto* positive = json.template get_ptr<const std::uint64_t*>();  // also told as a whole one
        const auto* real = json.template get_ptr<const double*>();
        if constexpr (std::integral<T>) {
            if (!whole) throw std::runtime_error("a whole number is needed");
            if (!(positive ? std::in_range<T>(*positive) : std::in_range<T>(*whole))) FailAsTooLarge();
            number = positive ? T(*positive) : T(*whole);
        } else {
            if (!whole && !real) throw std::runtime_error("a number is needed");
            number = real ? T(*real) : positive ? T(*positive) : T(*whole);
            if (!std::isfinite(number)) FailAsTooLarge();
        }
    }
    [[noreturn]] static void FailAsTooLarge() { throw std::runtime_error("a number is too large"); }
};

template <template <class, class, class...> class Object>
using JsonOf =
    nlohmann::basic_json<Object, std::vector, std::string, bool, std::int64_t, std::uint64_t, double, std::allocator, JsonValue>;
using Json = JsonOf<std::map>;
using OrderedJson = JsonOf<nlohmann::ordered_map>;  // keeps the keys as they were given

}  // namespace engine
