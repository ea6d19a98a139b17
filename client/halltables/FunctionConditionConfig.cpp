/*
 * Loads the unlock conditions of features into a map by feature name and answers questions about
 * them. The constructor only registers the reader; the rows arrive when that callback runs.
 * GetLockTip and GetUnlockLevel both go through GetFuncCondition, so a name without a row counts
 * as never locked in both.
 */
#include "client/halltables/FunctionConditionConfig.h"

#include "base/Debug.h"
#include "client/common/Texts.h"
#include "matchcore/config/TableReader.h"

namespace hc {

FunctionConditionConfig::FunctionConditionConfig() {
    RegisterFile("FunctionCondition", [this](std::string_view text) { Read(text); });
}

void FunctionConditionConfig::Read(std::string_view text) {
    using Row = FuncCondition;
    // Parameters stay text here, and GetUnlockLevel converts one to a number when asked.
    static const TableReader<Row> kColumns = {
        {"id", &Row::name},
        {"type", SkipEmpty(StrictList(&Row::conditionTypes, '&'))},
        {"param", SkipEmpty(List(&Row::conditionParams, '&'))},
        {"lock_tip", &Row::lockTip},
        {"unlock_tip", &Row::unlockTip},
    };
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const Row& row) {
        // A mismatch is only logged and the row is still stored, so code that walks both lists by
        // index must check both sizes.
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

std::vector<FuncCondition> FunctionConditionConfig::GetFuncConditions(ConditionType type) const {
    CheckState();
    std::vector<FuncCondition> rows;
    for (const auto& [name, row] : funcConditions) {
        // Adds one copy of the row per matching condition: a row whose types are A, B, A appears
        // twice for A and not at all for C.
        rows.insert(rows.end(), static_cast<size_t>(std::ranges::count(row.conditionTypes, type)), row);
    }
    if (rows.empty())
        Debug::LogErrorFormat("【配置问题】没有找到conditionType: {0}对应数据, 配置文件[FunctionCondition]", type);
    return rows;
}

std::optional<std::string> FunctionConditionConfig::GetLockTip(const std::string& name) const {
    const FuncCondition* const row = GetFuncCondition(name);
    if (!row) return std::nullopt;
    const std::string text = CommonFunction::GetConstString(row->lockTip);
    // A result equal to the key means that the key has no text. The player then gets an empty
    // message rather than the raw key.
    return text == row->lockTip ? "" : text;
}

uint32_t FunctionConditionConfig::GetUnlockLevel(const std::string& name) const {
    const FuncCondition* const row = GetFuncCondition(name);
    // Both lists need the check, because Read also keeps rows whose lists differ in length.
    if (!row || row->conditionTypes.empty() || row->conditionParams.empty()) return 0;
    // Only the first condition counts: a level condition in second place still gives 0.
    const ConditionType first = row->conditionTypes.front();
    const bool isLevel = first == ConditionType::CaptainLevel || first == ConditionType::RoleLevelAchieve;
    return isLevel ? ParseStrict<uint32_t>(row->conditionParams.front()) : 0;
}

}  // namespace hc
