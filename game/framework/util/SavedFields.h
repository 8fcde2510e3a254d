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
        fields.Visit(record);
        return std::move(fields._text);
    }
    // Throws when the text is no JSON object or a value has another type; the record may be half read by then.
    // Unknown keys are ignored, and a field without a value keeps the one it has.
    template <class Record>
    static void Read(const std::string& text, Record& record) {
        SavedFields fields(text);
        fields.Visit(record);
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
        fields.Visit(record);
        return named;
    }

    template <class T>
    SavedFields& operator()(const char* key, T& value) {
        if constexpr (!requires { value.Fields(*this); }) Name(key, value);
        const Json* record = _read;
        if (Enter(key)) Visit(value);
        _read = record;
        return *this;
    }
    template <class... T>
    void WithoutKey(const T&... members) {
        (Name("", members), ...);
    }

private:
    using Json = engine::Json;

    SavedFields();
    explicit SavedFields(const std::string& text);
    ~SavedFields();

    void Visit(bool& value);
    void Visit(std::int32_t& value);
    void Visit(std::int64_t& value);
    void Visit(float& value);
    void Visit(double& value);
    void Visit(std::string& value);

    template <class E>
        requires std::is_enum_v<E>
    void Visit(E& value) {
        auto number = std::int32_t(value);
        Visit(number);
        value = E(number);
    }

    template <class T>
    void Visit(std::vector<T>& list) {
        const Json* all = _read;
        list.resize(OpenList(list.size()));
        for (std::size_t i = 0; i < list.size(); ++i) {
            T item = list[i];
            if (Enter(i)) Visit(item);
            _read = all;
            list[i] = std::move(item);
        }
        Close(']');
    }

    template <class Record>
    auto Visit(Record& record) -> decltype(record.Fields(*this)) {
        OpenRecord();
        record.Fields(*this);
        Close('}');
    }

    // Both go on to the value that is visited next. False when there is nothing to read.
    bool Enter(const char* key);
    bool Enter(std::size_t position);
    void OpenRecord();
    std::size_t OpenList(std::size_t length);  // the length of the one that is read
    void Close(char end);
    void Separate();
    template <class T>
    void VisitPlain(T& value);

    template <class T>
    void Name(const char* key, const T& member) {
        if (_named) _named->push_back({key, &member, sizeof member});
    }

    const std::unique_ptr<const Json> _all;  // what is read; null while the record is written
    const Json* _read;                       // the value in it that is visited
    std::string _text;                       // what is written
    std::vector<Named>* _named = nullptr;
};

}  // namespace Taplo
