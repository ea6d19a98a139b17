/*
 * Reads rows of star levels from XML into a plain list and finds them by id and star together.
 * GetAttr builds on GetStarAttr and passes its nullptr on when no row matches.
 */
#include "client/halltables/StarAttrConfig.h"

#include "base/Errors.h"
#include "base/Find.h"
#include "base/Format.h"
#include "client/halltables/TableCells.h"

namespace hc {

namespace {

void ReadAttrs(StarAttr& row, std::string_view cell) {
    ReadUniquePairs(row.attrs, cell);
    // ReadUniquePairs skips parts that aren't pairs, so a lower count reveals them: "101:2&x" has
    // 2 parts but gives 1 pair, and throws.
    if (row.attrs.size() != Split(cell, '&').size()) throw FormatError(Format("\"{0}\" is no list of pairs.", cell));
}

}  // namespace

uint32_t StarAttr::GetAttrValue(uint32_t attrId) const {
    return ValueOr(attrs.Find(attrId));
}

StarAttrConfig::StarAttrConfig() {
    RegisterFile("StarAttr", [this](std::string_view text) { Read(text); });
}

void StarAttrConfig::Read(std::string_view text) {
    using Row = StarAttr;
    static const TableReader<Row> kColumns = {
        {"ID", &Row::id},
        {"star", &Row::star},
        {"consume", UniquePairs(&Row::consume)},
        {"attrs", ReadAttrs},
    };
    // Rows are appended, so old ones must go first. This also ends the life of pointers from
    // earlier look-ups.
    configs.clear();
    kColumns.ReadXml(text, [this](const Row& row) { configs.push_back(row); });
}

const StarAttr* StarAttrConfig::GetStarAttr(int32_t id, int32_t star) const {
    return FindIf(configs, [=](const StarAttr& row) { return row.id == id && row.star == star; });
}

const Amounts* StarAttrConfig::GetAttr(int32_t id, int32_t star) const {
    return MemberOf(GetStarAttr(id, star), &StarAttr::attrs);
}

}  // namespace hc
