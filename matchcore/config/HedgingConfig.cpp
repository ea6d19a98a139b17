/*
 * Keeps the parsed Hedging document in memory and answers questions about it in three ways.
 * ReadConfig() copies the limits and the level tables into fields, which the getters by id search.
 * The getters by name walk the document on each call. values() builds a HedgingValues from those
 * same getters on first use and keeps it until the file is read again.
 */
#include "matchcore/config/HedgingConfig.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Errors.h"
#include "matchcore/config/HedgingValues.h"
#include "matchcore/config/TableReader.h"
#include "matchcore/config/XmlUtils.h"

namespace hc {

namespace {

// Keeps the order of the parts, which GetSkillAddAttr() needs to pair two lists by index.
template <class T>
std::vector<T> ReadList(std::string_view text, char separator) {
    std::vector<T> values;
    for (const std::string_view part : Split(text, separator)) values.push_back(ReadStrict<T>(part));
    return values;
}

}  // namespace

// The document exists from the start, so root() can be called before a file is read; it then
// returns an empty node.
HedgingConfig::HedgingConfig() : m_doc(std::make_unique<pugi::xml_document>()) {
    RegisterFile("Hedging", [this](std::string_view text) { ReadConfig(text); });
}

// Defined here because the unique_ptr members need the complete types to delete them, and the
// header only declares these.
HedgingConfig::~HedgingConfig() = default;

pugi::xml_node HedgingConfig::root() const {
    return m_doc->child("Hedging");
}

void HedgingConfig::ReadConfig(std::string_view text) {
    // The cached values come from the previous document, so they must go before the new one is
    // used. References that values() returned earlier become invalid here.
    m_values.reset();
    *m_doc = LoadXmlConfig(text);
    const pugi::xml_node hedging = RequireChild(*m_doc, "Hedging");
    factorMin = ReadStrict<IM::Number>(RequireAttribute(hedging, "factorMin"));
    factorMax = ReadStrict<IM::Number>(RequireAttribute(hedging, "factorMax"));

    hedgeLevelFactor.Clear();
    ForEachRow(text, RequireChild(hedging, "HedgeLevelFactor"), [this](pugi::xml_node row) {
        const auto id = ReadStrict<uint32_t>(RequireAttribute(row, "id"));
        const auto factor = ReadStrict<IM::PrecNumber>(RequireAttribute(row, "factor"));
        hedgeLevelFactor.InsertIfAbsent(id, {factor, ReadStrict<uint32_t>(RequireAttribute(row, "oppositeID"))});
    });
    multHedgeLevel.Clear();
    ForEachRow(text, RequireChild(hedging, "multHedgeAttrFactor"), [this](pugi::xml_node row) {
        const auto id = ReadStrict<uint32_t>(RequireAttribute(row, "id"));
        const auto factor = ReadStrict<IM::PrecNumber>(RequireAttribute(row, "factor"));
        std::vector<hedgeLevelData> opposites;
        // One row may raise several attributes by the same factor: the factor 0.1 with the
        // opposites "3,5" becomes {0.1, 3} and {0.1, 5}.
        for (const uint32_t opposite : ReadList<uint32_t>(RequireAttribute(row, "oppositeID"), ',')) {
            opposites.push_back({factor, opposite});
        }
        multHedgeLevel.InsertIfAbsent(id, std::move(opposites));
    });
}

const HedgingValues& HedgingConfig::values() const {
    CheckState();
    // The constructor calls back into the getters by name and copies factorMin and factorMax, so
    // the file must have been read before. Those getters must not call values() themselves, or
    // this would recurse.
    if (!m_values) m_values = std::make_unique<HedgingValues>(*this);
    return *m_values;
}

IM::Number HedgingConfig::GetAttribute(std::string_view attr, std::string_view func) const {
    // pugixml wants terminated strings, which a string_view doesn't guarantee, hence the copies. A
    // missing element comes back as an empty node whose attributes are empty too, so the one check
    // below covers both cases.
    const pugi::xml_node element = root().first_element_by_path(std::string(func).c_str());
    if (const auto attribute = element.attribute(std::string(attr).c_str()))
        return IM::Number::Parse(attribute.value());
    Debug::LogErrorFormat("HedgingConfig: no {0} in {1}", attr, func);
    return {};
}

IM::Number HedgingConfig::GetSkillNodeAttribute(std::string_view skillNode, std::string_view attrNode,
                                                std::string_view attr) const {
    const pugi::xml_node element = root().child(std::string(skillNode).c_str()).child(std::string(attrNode).c_str());
    if (const auto attribute = element.attribute(std::string(attr).c_str())) {
        // Parsed as PrecNumber and only then converted to Number.
        return static_cast<IM::Number>(IM::PrecNumber::Parse(attribute.value()));
    }
    Debug::LogErrorFormat("HedgingConfig: no {0} in {1}", skillNode, attrNode);
    return {};
}

IM::PrecNumber HedgingConfig::GetRatio(std::string_view attr, std::string_view func) const {
    const pugi::xml_node element = root().child("ratio").child(std::string(func).c_str());
    if (const auto attribute = element.attribute(std::string(attr).c_str())) {
        return IM::PrecNumber::Parse(attribute.value());
    }
    Debug::LogErrorFormat("hedging ratio: no {0} in {1}", attr, func);
    return {};
}

// Adds `ex` to the weighted attributes and scales the total. With the origins 1 and 2, the fixes
// 0.5 and 0.1, the attributes 100 and 50, `ex` 20 and the factor 0.01, the sum is 50 + 5 = 55 and
// the result (55 + 20) * 0.01 = 0.75. A parameter without a row gives 0 and, unlike in the other
// getters, logs nothing.
IM::Number HedgingConfig::GetSkillAddAttr(std::string_view attr, uint32_t ex, const AttrValues& attrs) const {
    const pugi::xml_node row = root().child("SkillExAttr").child(std::string(attr).c_str());
    if (!row) return {};
    auto ids = ReadList<uint32_t>(RequireAttribute(row, "origin"), '|');
    auto fixes = ReadList<IM::Number>(RequireAttribute(row, "fix"), '|');
    // Fills up the shorter list with zeros.
    const size_t count = std::max(ids.size(), fixes.size());
    // An id without a fix adds nothing to the sum, but it must still be present in `attrs`.
    ids.resize(count);
    fixes.resize(count);
    IM::Number sum;
    for (size_t i = 0; i < count; ++i) {
        const uint32_t* value = attrs.Find(ids[i]);
        if (!value) throw MissingError(Format("{0} needs the attribute {1}, which the player lacks.", attr, ids[i]));
        sum += IM::Number::FromInt(*value) * fixes[i];
    }
    // Widened before the factor is applied, so that only the finished product is cut back to
    // Number.
    const IM::PrecNumber total = sum + IM::Number::FromInt(ex);
    return static_cast<IM::Number>(total * ReadStrict<IM::PrecNumber>(RequireAttribute(row, "factor")));
}

// The result points into the map, so it is valid only until the file is read again. The same holds
// for GetMultHedgeDataById().
const HedgingConfig::hedgeLevelData* HedgingConfig::GetHedgeLevelFactor(uint32_t hedgeLevelID) const {
    const hedgeLevelData* data = hedgeLevelFactor.Find(hedgeLevelID);
    if (!data) {
        Debug::LogErrorFormat("【配置问题】没有找到hedgeLevelID ：{0}对应数据, 配置文件[Hedging]", hedgeLevelID);
    }
    return data;
}

const std::vector<HedgingConfig::hedgeLevelData>* HedgingConfig::GetMultHedgeDataById(uint32_t multHedgeID) const {
    const auto* list = multHedgeLevel.Find(multHedgeID);
    if (!list) Debug::LogErrorFormat("【配置问题】没有找到multHedgeID ：{0}对应数据, 配置文件[Hedging]", multHedgeID);
    return list;
}

}  // namespace hc
