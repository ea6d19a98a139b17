#include "base/Ref.h"

#include <utility>
#include <vector>

#include "base/Errors.h"

namespace hc {

namespace {

struct Slot {
    Referable* object = nullptr;
    uint32_t generation = 1;
};

// Never destroyed: handles in other static objects may outlive everything.
struct Slots {
    std::vector<Slot> all;
    std::vector<uint32_t> free;
};
Slots& AllSlots() {
    static Slots& slots = *new Slots;
    return slots;
}

}  // namespace

Referable::Referable() {
    Slots& slots = AllSlots();
    if (slots.free.empty()) {
        slots.free.push_back(static_cast<uint32_t>(slots.all.size()));
        slots.all.emplace_back();
    }
    const uint32_t slot = slots.free.back();
    slots.free.pop_back();
    slots.all[slot].object = this;
    m_refId = {slot, slots.all[slot].generation};
}

Referable::~Referable() {
    InvalidateRefs();
}

void Referable::InvalidateRefs() {
    const RefId id = std::exchange(m_refId, RefId());
    if (id.generation == 0) return;
    Slots& slots = AllSlots();
    Slot& slot = slots.all[id.slot];
    slot.object = nullptr;
    // A slot that has used up its generations isn't reused. Otherwise an old handle would become valid again.
    if (++slot.generation != 0) slots.free.push_back(id.slot);
}

Referable* Referable::Find(RefId id) {
    if (id.generation == 0) return nullptr;
    const Slot& slot = AllSlots().all[id.slot];
    return slot.generation == id.generation ? slot.object : nullptr;
}

void ThrowDeadRef(bool wasNeverSet) {
    throw MissingError(wasNeverSet ? "An empty handle was used." : "A handle was used after its object was destroyed.");
}

}  // namespace hc
