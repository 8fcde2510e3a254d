#include "game/framework/util/SavedFields.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

namespace Taplo {

namespace {

using Json = engine::OrderedJson;

// The texts name no values: they go to the log, and a record may hold secrets.
void Require(bool isFitting, const char* what) {
    if (!isFitting) throw std::runtime_error(what);
}

template <class T>
void VisitPlain(Json& json, T& value, bool isReading) {
    if (isReading)
        json.get_to(value);
    else
        json = value;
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

void SavedFields::Visit(Json& json, bool& value) { VisitPlain(json, value, _isReading); }
void SavedFields::Visit(Json& json, std::int32_t& value) { VisitPlain(json, value, _isReading); }
void SavedFields::Visit(Json& json, std::int64_t& value) { VisitPlain(json, value, _isReading); }
void SavedFields::Visit(Json& json, float& value) { VisitPlain(json, value, _isReading); }
void SavedFields::Visit(Json& json, double& value) { VisitPlain(json, value, _isReading); }
void SavedFields::Visit(Json& json, std::string& value) { VisitPlain(json, value, _isReading); }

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
