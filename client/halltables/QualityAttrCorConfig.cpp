/*
 * Keeps the rows in a plain list and finds one by role and quality together. Both public getters
 * go through Find(), which calls CheckState() before it searches.
 */
#include "client/halltables/QualityAttrCorConfig.h"

#include "base/Find.h"
#include "client/halltables/TableCells.h"

namespace hc {

QualityAttrCorConfig::QualityAttrCorConfig() {
    RegisterFile("QualityAttrCor", [this](std::string_view text) { Read(text); });
}

void QualityAttrCorConfig::Read(std::string_view text) {
    using Row = QualityAttrCor;
    static const TableReader<Row> kColumns = {
        {"ID", &Row::roleId},
        {"quality", &Row::quality},
        {"symbol", &Row::symbol},
        {"consume", UniquePairs(&Row::consume)},
        {"factor", AllowThousandsSeparators(Lenient(&Row::factor))},
    };
    // Clearing first lets a repeated read replace the rows instead of adding them a second time.
    configs.clear();
    kColumns.ReadXml(text, [this](const Row& row) { configs.push_back(row); });
}

const QualityAttrCor* QualityAttrCorConfig::Find(int32_t roleId, int32_t quality) const {
    CheckState();
    return FindIf(configs, [=](const QualityAttrCor& row) { return row.roleId == roleId && row.quality == quality; });
}

const Amounts* QualityAttrCorConfig::GetConsume(int32_t roleId, int32_t quality) const {
    return MemberOf(Find(roleId, quality), &QualityAttrCor::consume);
}

float QualityAttrCorConfig::GetFactor(int32_t roleId, int32_t quality) const {
    // The factor is a multiplier, so 1 for a missing row leaves the attributes unchanged: 250 * 1
    // is still 250.
    return ValueOr(Find(roleId, quality), &QualityAttrCor::factor, 1);
}

}  // namespace hc
