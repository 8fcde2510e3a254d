#include "game/framework/util/SavedFields.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

namespace Taplo {

namespace {

using Json = nlohmann::ordered_json;

// The texts name no values: they go to the log, and a record may hold secrets.
void Require(bool isFitting, const char* what) {
    if (!isFitting) throw std::runtime_error(what);
}

template <class Whole>
void ReadWhole(const Json& json, Whole& value) {
    Require(json.is_number_integer(), "a whole number is needed");
    const bool fits = json.is_number_unsigned() ? std::in_range<Whole>(json.get<std::uint64_t>())
                                                : std::in_range<Whole>(json.get<std::int64_t>());
    Require(fits, "a number is too large");
    value = json.get<Whole>();
}

}  // namespace

SavedFields::SavedFields() : _isReading(false), _all(std::make_unique<Json>(Json::object())), _record(_all.get()) {}

SavedFields::SavedFields(const std::string& text)
    : _isReading(true), _all(std::make_unique<Json>(Json::parse(text, nullptr, false))), _record(_all.get()) {
    Require(!_all->is_discarded(), "the text is no JSON");
    Require(_all->is_object(), "a record is needed");
}

SavedFields::~SavedFields() = default;

std::string SavedFields::Text() const { return _all->dump(-1, ' ', false, Json::error_handler_t::replace); }

void SavedFields::Visit(Json& json, bool& value) {
    if (!_isReading) return void(json = value);
    Require(json.is_boolean(), "a truth value is needed");
    value = json.get<bool>();
}

void SavedFields::Visit(Json& json, std::int32_t& value) { _isReading ? ReadWhole(json, value) : void(json = value); }

void SavedFields::Visit(Json& json, std::int64_t& value) { _isReading ? ReadWhole(json, value) : void(json = value); }

void SavedFields::Visit(Json& json, float& value) {
    double number = value;
    Visit(json, number);
    value = float(number);
}

void SavedFields::Visit(Json& json, double& value) {
    if (!_isReading) return void(json = value);
    Require(json.is_number(), "a number is needed");
    value = json.get<double>();
}

void SavedFields::Visit(Json& json, std::string& value) {
    if (!_isReading) return void(json = value);
    Require(json.is_string(), "a text is needed");
    value = json.get<std::string>();
}

SavedFields::Json* SavedFields::Find(const char* key) {
    if (!_isReading) return &(*_record)[key];
    const auto found = _record->find(key);
    return found == _record->end() || found->is_null() ? nullptr : &*found;
}

SavedFields::Json* SavedFields::Find(Json& list, std::size_t position) {
    Json& entry = list[position];
    return _isReading && entry.is_null() ? nullptr : &entry;
}

SavedFields::Json& SavedFields::Open(Json& record) {
    if (!_isReading) record = Json::object();
    Require(record.is_object(), "a record is needed");
    return record;
}

std::size_t SavedFields::Open(Json& list, std::size_t length) {
    if (!_isReading) list = Json(length, nullptr);
    Require(list.is_array(), "a list is needed");
    return list.size();
}

}  // namespace Taplo
