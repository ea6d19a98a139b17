// The table of features in the hall that are locked at first: the conditions that unlock each feature, and the messages
// to the player. `practice/guide/ConditionValidator.h` checks the conditions.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "client/halltables/ConditionType.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct FuncCondition {
    std::string name;
    // All conditions must hold. `conditionParams` has the parameter of each type at the same index.
    std::vector<ConditionType> conditionTypes;
    std::vector<std::string> conditionParams;
    std::string lockTip, unlockTip;  // keys of texts
};

class FunctionConditionConfig : public ConfigBase {
public:
    FunctionConditionConfig();

    // Returns nullptr for a feature that is never locked.
    const FuncCondition* GetFuncCondition(const std::string& name) const;
    // Returns the features that have a condition of this type. Logs an error if there are none.
    std::vector<FuncCondition> GetFuncConditions(ConditionType type) const;
    // Returns the message about a locked feature, in the player's language. Empty if the key has no text, nullopt if
    // the feature is never locked.
    std::optional<std::string> GetLockTip(const std::string& name) const;
    // Returns the level that unlocks the feature; 0 if its first condition isn't a level.
    uint32_t GetUnlockLevel(const std::string& name) const;

    OrderedMap<std::string, FuncCondition> funcConditions;

private:
    void Read(std::string_view text);
};

}  // namespace hc
