#include "engine/core/TypeName.h"

#include <cstdlib>

#include <cxxabi.h>

namespace engine {

std::string ShortTypeName(std::type_index type) {
    char* full = abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr);
    const std::string name = full ? full : type.name();
    std::free(full);
    return name.substr(name.rfind(':') + 1);
}

}  // namespace engine
