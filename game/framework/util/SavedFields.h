// The saved fields of a record, listed once for writing and reading:
//
//     void Fields(SavedFields& fields) override { fields("_version", _version)("_isFirst", _isFirst)("_count", _count); }
//
// A field is a number, a truth value, a text, an enumeration's value, a record with a Fields operation of its own, or a
// std::vector of these. A member that shall not be saved is named, too: fields.WithoutKey(_timer). A test finds those that nobody
// names.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/Json.h"

namespace Taplo {

class SavedFields {
public:
    // The record as compact JSON, its keys in the order of the list.
    template <class Record>
    static std::string Write(Record& record) {
        SavedFields fields;
        record.Fields(fields);
        return fields.Text();
    }
    // Throws when the text is no JSON object or a value has another type; the record may be half read by then.
    // Unknown keys are ignored, and a field without a value keeps the one it has.
    template <class Record>
    static void Read(const std::string& text, Record& record) {
        SavedFields fields(text);
        record.Fields(fields);
    }

    // Where the members lie that the record names.
    struct Named {
        std::string key;
        const void* place;
        std::size_t size;
    };
    template <class Record>
    static std::vector<Named> NamedBy(Record& record) {
        std::vector<Named> named;
        SavedFields fields;
        fields._named = &named;
        record.Fields(fields);
        return named;
    }

    template <class T>
    SavedFields& operator()(const char* key, T& value) {
        if constexpr (!requires { value.Fields(*this); }) Name(key, value);
        if (Json* field = Find(key)) Visit(*field, value);
        return *this;
    }
    template <class... T>
    void WithoutKey(const T&... members) {
        (Name("", members), ...);
    }

private:
    using Json = engine::OrderedJson;

    SavedFields();
    explicit SavedFields(const std::string& text);
    ~SavedFields();
    std::string Text() const;

    void Visit(Json& json, bool& value);
    void Visit(Json& json, std::int32_t& value);
    void Visit(Json& json, std::int64_t& value);
    void Visit(Json& json, float& value);
    void Visit(Json& json, double& value);
    void Visit(Json& json, std::string& value);

    template <class E>
        requires std::is_enum_v<E>
    void Visit(Json& json, E& value) {
        auto number = std::int32_t(value);
        Visit(json, number);
        value = E(number);
    }

    template <class T>
    void Visit(Json& json, std::vector<T>& list) {
        list.resize(Open(json, list.size()));
        for (std::size_t i = 0; i < list.size(); ++i) {
            T item = list[i];
            if (Json* entry = Find(json, i)) Visit(*entry, item);
            list[i] = std::move(item);
        }
    }

    template <class Record>
    auto Visit(Json& json, Record& record) -> decltype(record.Fields(*this)) {
        Json* outer = std::exchange(_record, &Open(json));
        record.Fields(*this);
        _record = outer;
    }

    // What a value is written to, or where it is read from; null when there is nothing to read.
    Json* Find(const char* key);
    Json* Find(Json& list, std::size_t position);
    // Begins a record or a list; a list that is read has the length of its file.
    Json& Open(Json& record);
    std::size_t Open(Json& list, std::size_t length);

    template <class T>
    void Name(const char* key, const T& member) {
        if (_named) _named->push_back({key, &member, sizeof member});
    }

    const bool _isReading;
    std::unique_ptr<Json> _all;
    Json* _record;  // whose fields are listed at the moment
    std::vector<Named>* _named = nullptr;
};

}  // namespace Taplo
