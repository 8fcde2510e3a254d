#include "game/framework/util/SavedFields.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

namespace Taplo {

// The texts name no values: they go to the log, and a record may hold secrets.
static void Require(bool isFitting, const char* what) {
    if (!isFitting) throw std::runtime_error(what);
}

SavedFields::SavedFields() : _read(nullptr) {}

SavedFields::SavedFields(const std::string& text)
    : _all(std::make_unique<Json>(Json::parse(text, nullptr, false))), _read(_all.get()) {
    Require(!_all->is_discarded(), "the text is no JSON");
}

SavedFields::~SavedFields() = default;

template <class T>
void SavedFields::VisitPlain(T& value) {
    if (_all)
        _read->get_to(value);
    else
        _text += Json(value).dump(-1, ' ', false, Json::error_handler_t::replace);
}

void SavedFields::Visit(bool& value) { VisitPlain(value); }
void SavedFields::Visit(std::int32_t& value) { VisitPlain(value); }
void SavedFields::Visit(std::int64_t& value) { VisitPlain(value); }
void SavedFields::Visit(float& value) { VisitPlain(value); }
void SavedFields::Visit(double& value) { VisitPlain(value); }
void SavedFields::Visit(std::string& value) { VisitPlain(value); }

bool SavedFields::Enter(const char* key) {
    if (_all) {
        const auto found = _read->find(key);
        if (found == _read->end() || found->is_null()) return false;
        _read = &*found;
    } else {
        Separate();
        _text += Json(key).dump() + ":";
    }
    return true;
}

bool SavedFields::Enter(std::size_t position) {
    if (_all) {
        _read = &(*_read)[position];
        return !_read->is_null();
    }
    Separate();
    return true;
}

void SavedFields::OpenRecord() {
    if (_all)
        Require(_read->is_object(), "a record is needed");
    else
        _text += '{';
}

std::size_t SavedFields::OpenList(std::size_t length) {
    if (_all) {
        Require(_read->is_array(), "a list is needed");
        return _read->size();
    }
    _text += '[';
    return length;
}

void SavedFields::Close(char end) {
    if (!_all) _text += end;
}

// No value ends with a bracket that opens.
void SavedFields::Separate() {
    if (_text.back() != '{' && _text.back() != '[') _text += ',';
}

}  // namespace Taplo
