#include "client/halltables/FunctionConditionConfig.h"

#include "base/Debug.h"
#include "matchcore/config/TableReader.h"

namespace hc {

FunctionConditionConfig::FunctionConditionConfig() {
    RegisterFile("FunctionCondition", [this](std::string_view text) { Read(text); });
}

void FunctionConditionConfig::Read(std::string_view text) {
    using Row = FuncCondition;
    static const TableReader<Row> kColumns = {
        {"id", &Row::name},
        {"type", NotEmpty(StrictList(&Row::conditionTypes, '&'))},
        {"param", NotEmpty(List(&Row::conditionParams, '&'))},
        {"lock_tip", &Row::lockTip},
        {"unlock_tip", &Row::unlockTip},
    };
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const Row& row) {
        if (row.conditionTypes.size() != row.conditionParams.size()) {
            Debug::LogErrorFormat("Function condition config error, wrong param num. FuncName: {0}", row.name);
        }
        funcConditions.InsertUnique(row.name, row);
    });
}

const FuncCondition* FunctionConditionConfig::GetFuncCondition(const std::string& name) const {
    CheckState();
    return funcConditions.Find(name);
}

}  // namespace hc
