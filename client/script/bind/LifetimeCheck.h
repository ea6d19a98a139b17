// Checks whether the object of a script's handle still exists. `ref`, `owner` and `isThere` may each be empty.
#pragma once

#include <functional>
#include <memory>

#include "base/Ref.h"

namespace hc {

struct LifetimeCheck {
    RefId ref{};                      // a Referable that must still exist, usually the object itself
    std::shared_ptr<void> owner{};    // keeps a copied or shared object alive
    std::function<bool()> isThere{};  // whether a singleton, a config table or the value of a member still exists
    bool isOfConfigTable = false;     // the object belongs to a config table, and exists as long as the table
    bool isConst = false;             // the object can only be read

    bool holds() const { return (ref == RefId() || Referable::Find(ref)) && (!isThere || isThere()); }
};

}  // namespace hc
