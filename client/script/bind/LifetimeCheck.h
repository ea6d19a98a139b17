// How a script's handle knows that its object is still there. Each of the three may be none.
#pragma once

#include <functional>
#include <memory>

#include "base/Ref.h"

namespace hc {

struct LifetimeCheck {
    RefId ref{};                      // of what says so itself
    std::shared_ptr<void> owner{};    // of a copy, or of what is shared: it can't die
    std::function<bool()> isThere{};  // for the rest: asks whoever has it
    bool isOfTable = false;           // what a table hands out lives as long as it does, whatever scripts replace
    bool isConst = false;             // what can only be read

    bool holds() const { return (ref == RefId() || Referable::Find(ref)) && (!isThere || isThere()); }
};

}  // namespace hc
