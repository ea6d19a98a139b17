/*
 * Reads the CorpsGrade table into CorpsGradeInfos, whose rows the three getters of the class
 * search by grade through Awards.
 */
#include "client/halltables/CorpsGradeConfig.h"

#include <algorithm>

#include "base/Find.h"
#include "client/halltables/TableCells.h"

namespace hc {

namespace {

// Reads pairs such as "2:10&12:5". A part that is no pair counts as "0:0".
CellReader<CorpsGrade> Pairs(Amounts CorpsGrade::*member) {
    return [member](CorpsGrade& row, std::string_view cell) {
        for (const std::string_view piece : Split(cell, '&')) {
            // There must be exactly one colon: "2:10" is read as it stands, whereas "12" and
            // "1:2:3" are both replaced by "0:0".
            ReadUniquePairs(row.*member, std::ranges::count(piece, ':') == 1 ? piece : "0:0");
        }
    };
}

}  // namespace

CorpsGradeConfig::CorpsGradeConfig() {
    RegisterFile("CorpsGrade", [this](std::string_view text) { Read(text); });
}

void CorpsGradeConfig::Read(std::string_view text) {
    using Row = CorpsGrade;
    // The column two_awards_percent fills party_awards_num, so the two names differ.
    static const TableReader<Row> kColumns = {
        {"grade", &Row::grade},
        {"two_awards_percent", Pairs(&Row::party_awards_num)},
        {"task_awards", Pairs(&Row::task_awards_num)},
        {"sign_awards", Pairs(&Row::sign_awards_num)},
    };
    if (HasRows(text)) kColumns.Read(text, [this](const Row& row) { CorpsGradeInfos.push_back(row); });
}

const Amounts* CorpsGradeConfig::Awards(uint32_t grade, Amounts CorpsGrade::*member) const {
    CheckState();
    const CorpsGrade* row = FindBy(CorpsGradeInfos, &CorpsGrade::grade, grade);
    // The result points into CorpsGradeInfos, so a later push_back can leave it dangling.
    return MemberOf(OrWarn(row, "【配置问题】找不到该评级对应的配置:{0}, from 配置文件[CorpsGrade]", grade), member);
}

}  // namespace hc
