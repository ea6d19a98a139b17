// Checks the conditions in tables against the account and the screens that the hall shows now. A parameter is a number,
// or two numbers with a comma between them. An invalid parameter throws.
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
    // Returns the known checks. A few condition types have none.
    static const std::vector<Check>& checks();

    // Whether all conditions hold, or with `matchAnyOne` at least one. A condition without a parameter or without a
    // check doesn't hold.
    bool Validate(const std::vector<ConditionType>& conditions, const std::vector<std::string>& args,
                  bool matchAnyOne) const;
    bool Validate(ConditionType condition, const std::string& param) const;
};

// Whether the hall's features are unlocked. The module of their table is below the account's, so these functions aren't
// members of the table; but scripts call them as if they were.
namespace FeatureLocks {

bool ValidateFunc(const FuncCondition& feature);
// For a feature without a row, ValidateFunc returns true and ValidateFuncByName returns false.
bool ValidateFunc(const FunctionConditionConfig& table, const std::string& name);
bool ValidateFuncByName(const FunctionConditionConfig& table, const std::string& name);

}  // namespace FeatureLocks

}  // namespace hc
