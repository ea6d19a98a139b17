/*
 * Loads the table AttrName and answers look-ups by id or by symbol. The rows are kept in a deque,
 * and two indexes hold pointers into it. The two overloads of Find do the searching and logging,
 * while most getters add only their own message and a default for a missing row, so that callers
 * get a usable value even for a wrong id. GetDataByType scans the rows instead and logs nothing.
 */
#include "matchcore/config/AttrNameConfig.h"

#include "base/Debug.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

// Reads the type, of which only the lowest eight bits count.
void ReadType(AttrNameData& row, std::string_view cell) {
    row.type = static_cast<AttributeType>(static_cast<uint8_t>(ParseOr<uint32_t>(cell)));
}

}  // namespace

AttrNameConfig::AttrNameConfig() {
    // The callback holds `this`, so the object must stay in place for as long as the callback can
    // run.
    RegisterFile("AttrName", [this](std::string_view text) { ReadConfigTxt(text); });
}

void AttrNameConfig::ReadConfigTxt(std::string_view text) {
    static const TableReader<AttrNameData> kColumns = {
        {"ID", &AttrNameData::id},
        {"type", ReadType},
        {"type_new", &AttrNameData::new_type},
        {"symbol", [](AttrNameData& row, std::string_view cell) { row.symbol = Name(cell); }},
        {"name", &AttrNameData::name},
        {"display", &AttrNameData::display},
        {"max_point", &AttrNameData::max_point},
        {"sort", &AttrNameData::sort},
        {"intro", &AttrNameData::intro},
        {"relation_attr", &AttrNameData::relation_attr},
    };
    kColumns.Read(text, [this](AttrNameData& read) {
        // Appending to a deque leaves references to its elements valid, which the pointers in both
        // indexes need. A vector would move the rows as it grows.
        const AttrNameData& row = AttrNameDatas.emplace_back(std::move(read));
        // emplace keeps an existing entry, so the first row with an id wins, though later ones
        // stay in AttrNameDatas.
        m_byId.emplace(row.id, &row);
        // A row without a symbol can be found only by its id.
        if (!row.symbol.empty()) AttrNameMap.InsertIfAbsent(row.symbol, &row);
    });
}

// `complaint` is a format string, in which {0} stands for the id.
const AttrNameData* AttrNameConfig::Find(uint32_t id, std::string_view complaint) const {
    CheckState();
    const auto at = m_byId.find(id);
    if (at != m_byId.end()) return at->second;
    Debug::LogErrorFormat(complaint, id);
    return nullptr;
}

const AttrNameData* AttrNameConfig::Find(Name symbol, std::string_view complaint) const {
    CheckState();
    if (const auto* row = AttrNameMap.Find(symbol)) return *row;
    Debug::LogErrorFormat(complaint, symbol);
    return nullptr;
}

const AttrNameData* AttrNameConfig::GetAttrNameDataById(uint32_t id) const {
    return Find(id, "[AttrName]配置文件错误， AttrNameID:{0} 不存在");
}

const AttrNameData* AttrNameConfig::GetAttrData(Name symbol) const {
    return Find(symbol, "[AttrName]配置文件错误， {0} 不存在");
}

// The reference points into the stored row, or to the shared kNoText, so it is not a copy.
const std::string& AttrNameConfig::GetAttrName(uint32_t id) const {
    const AttrNameData* row = Find(id, "[AttrName]配置文件错误, id:{0} 不存在");
    return row ? row->name : kNoText;
}

const std::string& AttrNameConfig::GetAttrName(Name symbol) const {
    const AttrNameData* row = Find(symbol, "[AttrName]配置文件错误， symbol: {0} 不存在");
    return row ? row->name : kNoText;
}

Name AttrNameConfig::GetAttrSymbol(uint32_t id) const {
    const AttrNameData* row = Find(id, "[AttrName]配置文件错误， id:{0} 不存在");
    return row ? row->symbol : Name();
}

uint32_t AttrNameConfig::GetIdByName(Name symbol) const {
    const AttrNameData* row = GetAttrData(symbol);
    return row ? row->id : 0;
}

AttributeType AttrNameConfig::GetTypeBySymbolById(uint32_t id) const {
    const AttrNameData* row = Find(id, "[AttrName]配置文件错误， {0} 不存在 attrId");
    return row ? row->type : AttributeType::NONE;
}

AttributeType AttrNameConfig::GetTypeBySymbol(Name symbol) const {
    const AttrNameData* row = GetAttrData(symbol);
    return row ? row->type : AttributeType::NONE;
}

uint32_t AttrNameConfig::GetMaxPointByID(uint32_t id) const {
    const AttrNameData* row = Find(id, "[AttrName]配置文件错误, id:{0} 不存在");
    return row ? row->max_point : 1;
}

bool AttrNameConfig::isHide(uint32_t id) const {
    const AttrNameData* row = Find(id, "[AttrName]配置文件错误， skillID:{0} 不存在");
    return !row || row->display == 0;
}

// Compares the display group `new_type`, not the AttributeType in `type`. The result is empty if
// no row matches.
std::vector<const AttrNameData*> AttrNameConfig::GetDataByType(uint32_t newType) const {
    std::vector<const AttrNameData*> rows;
    for (const AttrNameData& row : AttrNameDatas) {
        if (row.new_type == newType) rows.push_back(&row);
    }
    return rows;
}

}  // namespace hc
