// What unlocks each feature of the hall, and the texts that tell the player so. These are the rows alone: whether a
// condition holds is judged where the tutorial stands.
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
    // Pairwise; all must hold.
    std::vector<ConditionType> conditionTypes;
    std::vector<std::string> conditionParams;
    std::string lockTip, unlockTip;  // keys of texts
};

class FunctionConditionConfig : public ConfigBase {
public:
    FunctionConditionConfig();

    // None for a feature that is never locked.
    const FuncCondition* GetFuncCondition(const std::string& name) const;
    // Those that wait for such a condition; an error in the log when none does.
    std::vector<FuncCondition> GetFuncConditions(ConditionType type) const;
    // In the player's language; empty for a key without a text.
    std::optional<std::string> GetLockTip(const std::string& name) const;
    // 0 unless its first condition is a level.
    uint32_t GetUnlockLevel(const std::string& name) const;

    OrderedMap<std::string, FuncCondition> funcConditions;

private:
    void Read(std::string_view text);
};

}  // namespace hc
