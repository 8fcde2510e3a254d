#include "game/framework/core/SettingsBase.h"

#include <cstdlib>
#include <memory>
#include <typeinfo>

#include <cxxabi.h>

namespace Taplo {

std::string SettingsBase::SettingsName() const {
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, nullptr),
                                                           &std::free);
    const std::string full = name ? name.get() : typeid(*this).name();
    return full.substr(full.rfind(':') + 1);
}

}  // namespace Taplo
