// Loops that go on when one item fails, and the searches that recur.
#pragma once

#include <exception>
#include <iterator>
#include <sstream>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Taplo {

struct CollectionUtil {
    // A failure of the action goes to onError with its item, and the loop goes on.
    template <class Items, class Action, class OnError>
    static void ForEach(Items&& items, Action action, OnError onError) {
        for (auto&& item : items) {
            try {
                action(item);
            } catch (const std::exception& failure) {
                onError(item, failure);
            }
        }
    }
    // The same by position. What the action appends is not visited.
    template <class List, class Action, class OnError>
    static void ForEachIndexed(List&& list, Action action, OnError onError) {
        const std::size_t count = std::size(list);
        for (std::size_t i = 0; i < count; ++i) {
            try {
                action(int(i), list[i]);
            } catch (const std::exception& failure) {
                onError(int(i), failure);
            }
        }
    }

    template <class Map, class Key, class Factory>
    static auto& GetOrAdd(Map& map, const Key& key, Factory factory) {
        const auto found = map.find(key);
        return found != map.end() ? found->second : map.emplace(key, factory()).first->second;
    }
    template <class Items, class Predicate>
    static auto Filter(const Items& items, Predicate predicate) {
        std::vector<typename Items::value_type> chosen;
        for (const auto& item : items)
            if (predicate(item)) chosen.push_back(item);
        return chosen;
    }
    // -1 when there is none, or when the predicate fails, which onError is told.
    template <class List, class Predicate, class OnError>
    static int FindIndex(const List& list, Predicate predicate, OnError onError) {
        for (std::size_t i = 0; i < std::size(list); ++i) {
            try {
                if (predicate(list[i])) return int(i);
            } catch (const std::exception& failure) {
                onError(int(i), failure);
                return -1;
            }
        }
        return -1;
    }
    // Null when there is none.
    template <class Items, class Predicate>
    static auto* FindFirst(Items& items, Predicate predicate) {
        for (auto& item : items)
            if (predicate(item)) return &item;
        return static_cast<decltype(&*std::begin(items))>(nullptr);
    }
    template <class List>
    static std::string Join(const List& list, std::string_view separator) {
        std::ostringstream text;
        std::string_view before;
        for (const auto& item : list) text << std::exchange(before, separator) << item;
        return text.str();
    }
    template <class List>
    static auto& Last(List& list) {
        if (std::empty(list)) throw std::out_of_range("an empty list has no last item");
        return *std::prev(std::end(list));
    }
};

}  // namespace Taplo
