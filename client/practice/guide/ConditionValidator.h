// Says whether a condition of a table holds, by the account and the hall's screens as they are now. A parameter is a
// number, or two with a comma between them; one that can't be read throws.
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
    // A few types have none.
    static const std::vector<Check>& checks();

    // All of them, or any one. A condition without its parameter, or without a check, does not hold.
    bool Validate(const std::vector<ConditionType>& conditions, const std::vector<std::string>& args,
                  bool matchAnyOne) const;
    bool Validate(ConditionType condition, const std::string& param) const;
};

// The locks of the hall's features. Their table stands too low to ask the account; scripts find these on it.
namespace FeatureLocks {

bool ValidateFunc(const FuncCondition& feature);
// A feature without a row is open for the first, and locked for the second.
bool ValidateFunc(const FunctionConditionConfig& table, const std::string& name);
bool ValidateFuncByName(const FunctionConditionConfig& table, const std::string& name);

}  // namespace FeatureLocks

}  // namespace hc
