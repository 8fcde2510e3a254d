#include "engine/core/Ref.h"

#include <vector>

#include "engine/core/Task.h"

namespace engine {

namespace {

// Every live object has a slot; a slot's generation grows when its object goes, so that old references no longer fit.
struct Slots {
    std::vector<std::uint32_t> generations;
    std::vector<std::uint32_t> free;
};

// Never destroyed: objects in static storage may outlive everything else.
Slots& AllSlots() {
    static Slots& slots = *new Slots;
    return slots;
}

}  // namespace

Tracked::Tracked() {
    Slots& slots = AllSlots();
    if (slots.free.empty()) {
        _slot = std::uint32_t(slots.generations.size());
        slots.generations.push_back(1);
    } else {
        _slot = slots.free.back();
        slots.free.pop_back();
    }
    _generation = slots.generations[_slot];
}

Tracked::~Tracked() {
    EndTasks();
    Slots& slots = AllSlots();
    ++slots.generations[_slot];
    slots.free.push_back(_slot);
}

void Tracked::EndTasks() {
    while (_tasks) _tasks->End();
}

bool Tracked::IsAlive(std::uint32_t slot, std::uint32_t generation) { return AllSlots().generations[slot] == generation; }

}  // namespace engine
