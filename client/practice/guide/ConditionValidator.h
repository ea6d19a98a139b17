// Checks conditions from tables, such as a minimum level. Some depend on the account, others on the screens that are
// open in the hall, the game's main menu. A parameter is a number, or two numbers with a comma between them. An invalid
// parameter throws.
#pragma once

#include <string>
#include <vector>

#include "base/Singleton.h"
#include "client/halltables/ConditionType.h"

namespace hc {

class FunctionConditionConfig;
struct FuncCondition;

class ConditionValidator : public Singleton<ConditionValidator> {
public:
    struct Check {
        ConditionType type;
        bool (*holds)(const std::string& param);
    };
    // Returns the checks. A few condition types have none.
    static const std::vector<Check>& checks();

    // Returns whether all conditions hold or, with `matchAnyOne`, whether at least one does. A condition without a
    // parameter or without a check doesn't hold.
    bool Validate(const std::vector<ConditionType>& conditions, const std::vector<std::string>& args,
                  bool matchAnyOne) const;
    bool Validate(ConditionType condition, const std::string& param) const;
};

// These functions return whether a feature of the hall (the main menu) is unlocked. Scripts call these functions as
// members of FunctionConditionConfig. In C++ they can't be members, because that class is in the module `halltables`,
// which must not depend on the account.
namespace FeatureLocks {

bool ValidateFunc(const FuncCondition& feature);
// These two look up the feature in the table. If there is no such row, ValidateFunc returns true, and
// ValidateFuncByName returns false.
bool ValidateFunc(const FunctionConditionConfig& table, const std::string& name);
bool ValidateFuncByName(const FunctionConditionConfig& table, const std::string& name);

}  // namespace FeatureLocks

}  // namespace hc
