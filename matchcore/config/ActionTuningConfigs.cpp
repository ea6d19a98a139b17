/*
 * Turns the rows of several small files into lookup tables, one class for each subject. Each
 * constructor registers its readers, and a reader maps columns to the members of a row, then
 * stores the finished row. The classes share no state, but they differ in what they do with a
 * repeated key, an unreadable key and a lookup that finds nothing. Blend lengths come from XML,
 * the other tables from text read by a `TableReader`.
 */
#include "matchcore/config/ActionTuningConfigs.h"

#include <array>
#include <optional>

#include "base/Debug.h"
#include "matchcore/config/TableCursor.h"
#include "matchcore/config/TableReader.h"
#include "matchcore/config/XmlUtils.h"

namespace hc {

// ---- ArticleStrength

namespace {

constexpr int kMaxSections = 16;

// The cells of a row, which may come in any order. Build() makes the sections when all are read.
struct StrengthRow {
    // A section with marks for the cells that were seen. `others` counts the colour, value and
    // icon cells, so a complete section has 3.
    struct Cells : ArticleStrength::Section {
        bool hasEnd = false;
        int others = 0;
    };

    core::PositionType position{};
    std::array<Cells, kMaxSections> sections;

    // Returns the sections before the first one without an end time. Throws FormatError if a returned section would
    // lack its colour, value or icon.
    ArticleStrength Build() const {
        ArticleStrength strength{position, {}};
        // Section numbers decide the order, not the columns' places. If sections 1, 2 and 4 have
        // end times but 3 has none, the result is sections 1 and 2, and 4 is ignored without an
        // error.
        for (const Cells& cells : sections) {
            if (!cells.hasEnd) break;
            if (cells.others != 3) {
                throw FormatError(Format("Section {0} has no colour, value or icon.", strength.sections.size() + 1));
            }
            strength.sections.push_back(cells);
        }
        return strength;
    }
};

// Makes the reader for one member of a section, so that the colour, value and icon columns share
// their code. `number` counts from 1, the array from 0.
template <class T>
auto SectionCell(T ArticleStrength::Section::*member) {
    return [member](StrengthRow& row, int number, std::string_view cell) {
        StrengthRow::Cells& section = row.sections[static_cast<size_t>(number - 1)];
        ReadLenient(cell, section.*member);
        // Counts the cell even if its text could not be read, because the result of `ReadLenient`
        // isn't used.
        ++section.others;
    };
}

}  // namespace

ArticleStrengthConfig::ArticleStrengthConfig() {
    RegisterFile("ArticleStrength", [this](std::string_view text) { ReadConfigTxt(text); });
}

void ArticleStrengthConfig::ReadConfigTxt(std::string_view text) {
    static const auto kColumns =
        TableReader<StrengthRow>({
                                     {"position", &StrengthRow::position},
                                     // In other tables, a "#" in this column drops the row. Here it has no effect.
                                     {"switch", [](StrengthRow&, std::string_view) {}},
                                 })
            .Numbered("subsection_", kMaxSections,
                      [](StrengthRow& row, int number, std::string_view cell) {
                          StrengthRow::Cells& section = row.sections[static_cast<size_t>(number - 1)];
                          ReadLenient(cell, section.end_time);
                          // `Build` relies on this mark, not on the time itself, so an end time of
                          // 0 still makes a section.
                          section.hasEnd = true;
                      })
            .Numbered("colour_", kMaxSections, SectionCell(&ArticleStrength::Section::section))
            .Numbered("value_", kMaxSections, SectionCell(&ArticleStrength::Section::value))
            .Numbered("tipsIcon", kMaxSections, SectionCell(&ArticleStrength::Section::tip_icon));
    if (!HasRows(text)) return;
    // A later row for a position replaces the earlier one. `Build` runs first, so an incomplete
    // row throws before it can replace anything.
    kColumns.Read(text, [this](const StrengthRow& row) { configs.InsertOrAssign(row.position, row.Build()); });
}

// ---- PhRegain

PhRegainConfig::PhRegainConfig() {
    RegisterFile("PhRegain", [this](std::string_view text) { ReadConfigTxt(text); });
}

void PhRegainConfig::ReadConfigTxt(std::string_view text) {
    static const TableReader<PhStage> kColumns = {
        {"stage", Strict(&PhStage::stage)},
        {"value_1", Strict(&PhStage::value1)},
        {"value_2", Strict(&PhStage::value2)},
        {"Regain", SkipEmpty(Strict(&PhStage::regain))},
    };
    // Cleared before the check for rows, so a text without rows leaves no stages from an earlier
    // reading.
    stages.Clear();
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const PhStage& stage) { stages.InsertUnique(stage.stage, stage); });
}

// ---- rebound

ReboundAttrConfig::ReboundAttrConfig() {
    RegisterFile("rebound", [this](std::string_view text) { ReadConfigTxt(text); });
}

void ReboundAttrConfig::ReadConfigTxt(std::string_view text) {
    struct Row : ReboundAttr {
        // Stays PT_TOTAL if the position can't be read. Such a row is logged but still stored,
        // under PT_TOTAL.
        core::PositionType position = core::PositionType::PT_TOTAL;
    };
    static const TableReader<Row> kColumns = {
        {"position",
         [](Row& row, std::string_view cell) {
             core::PositionType position{};
             if (ReadLenient(cell, position)) {
                 row.position = position;
             } else {
                 Debug::LogErrorFormat("{0}配置文件第{1}条属性{2}配置错误！", TableCursor::file(),
                                       TableCursor::line() - 1, "position");
             }
         }},
        {"height_min", [](Row& row, std::string_view cell) { row.minHeight = IM::Number::Parse(cell); }},
        {"height_max", [](Row& row, std::string_view cell) { row.maxHeight = IM::Number::Parse(cell); }},
        {"rebound_height_scale",
         [](Row& row, std::string_view cell) { row.reboundHeightScale = IM::Number::Parse(cell); }},
        {"ball_height_scale", [](Row& row, std::string_view cell) { row.ballHeightScale = IM::Number::Parse(cell); }},
    };
    reboundAttrs.Clear();
    // The first row for a position wins, without a message about later ones. Only the
    // `ReboundAttr` part of the row is stored, as the key already holds the position.
    kColumns.Read(text, [this](const Row& row) { reboundAttrs.InsertIfAbsent(row.position, row); });
}

const ReboundAttrConfig::ReboundAttr* ReboundAttrConfig::GetReboundAttr(core::PositionType position) const {
    const ReboundAttr* attr = reboundAttrs.Find(position);
    if (!attr) Debug::LogErrorFormat("没有找到 position : {0}对应数据, from 配置文件[rebound]", position);
    return attr;
}

// ---- StealStateRatio

StealConfig::StealConfig() {
    RegisterFile("StealStateRatio", [this](std::string_view text) { ReadConfigTxt(text); });
}

void StealConfig::ReadConfigTxt(std::string_view text) {
    struct Row {
        PlayerStateType state{30};
        IM::Number ratio;
    };
    static const TableReader<Row> kColumns = {{"state", Strict(&Row::state)}, {"ratio", Strict(&Row::ratio)}};
    kColumns.Read(text, [this](const Row& row) { ratios.InsertIfAbsent(row.state, row.ratio); });
}

IM::Number StealConfig::GetRatio(PlayerStateType state) const {
    CheckState();
    const IM::Number* ratio = ratios.Find(state);
    // A state without a row gives 0, just like a row with the ratio 0, so the ball can't be stolen
    // in a new state until the table lists it.
    return ratio ? *ratio : IM::Number::zero;
}

// ---- PositionAction, RoleAction

namespace {

// Reads PositionAction and RoleAction, which differ only in their key column.
template <class Key, class ReadKey>
void ReadActions(std::string_view text, const char* keyColumn, ReadKey readKey,
                 OrderedMap<Key, SpecialActionConfig::Actions>& actions) {
    struct Row {
        // Stays empty if the key can't be read. The whole row is then skipped without a message
        // from here.
        std::optional<Key> key;
        Name original, special;
    };
    const TableReader<Row> columns = {
        {keyColumn, [readKey](Row& row, std::string_view cell) { row.key = readKey(cell); }},
        {"original_action", &Row::original},
        {"special_action", &Row::special},
    };
    if (!HasRows(text)) return;
    columns.Read(text, [&actions](const Row& row) {
        // Rows with the same key collect in one map. If they repeat an original clip, the later
        // row wins: a to b, then a to c, leaves a to c.
        if (row.key) actions.GetOrAdd(*row.key).GetOrAdd(row.original) = row.special;
    });
}

}  // namespace

SpecialActionConfig::SpecialActionConfig() {
    RegisterFile("PositionAction", [this](std::string_view text) { ReadPositionAction(text); });
    RegisterFile("RoleAction", [this](std::string_view text) { ReadRoleAction(text); });
}

void SpecialActionConfig::ReadPositionAction(std::string_view text) {
    const auto readKey = [](std::string_view cell) -> std::optional<core::PositionType> {
        core::PositionType position{};
        if (!ReadLenient(cell, position)) return std::nullopt;
        return position;
    };
    ReadActions(text, "position", readKey, positionAction);
}

void SpecialActionConfig::ReadRoleAction(std::string_view text) {
    const auto readKey = [](std::string_view cell) -> std::optional<uint32_t> {
        const auto id = ParseNumber<int32_t>(cell);
        if (!id) return std::nullopt;
        // Negative ids become 0, so rows for -1 and -7 join those of role 0. A plain cast would
        // turn -1 into 4294967295.
        return *id < 0 ? 0 : static_cast<uint32_t>(*id);
    };
    ReadActions(text, "role_id", readKey, roleAction);
}

const SpecialActionConfig::Actions* SpecialActionConfig::GetPositionActions(core::PositionType position) const {
    CheckState();
    const Actions* actions = positionAction.Find(position);
    if (!actions) {
        Debug::LogErrorFormat("【配置问题】没有找到position : {0}对应数据, 配置文件[PositionAction]", position);
    }
    return actions;
}

const SpecialActionConfig::Actions* SpecialActionConfig::GetRoleActions(uint32_t roleID) const {
    CheckState();
    // Silent if nothing is found, unlike the lookup by position, so a caller may ask for a role
    // without rows.
    return roleAction.Find(roleID);
}

// ---- AnimationBlend

AnimationBlendConfig::AnimationBlendConfig() {
    RegisterFile("AnimationBlend", [this](std::string_view text) { ReadConfig(text); });
}

void AnimationBlendConfig::ReadConfig(std::string_view text) {
    m_configs.clear();
    // The row nodes are handles into this document, so it must exist until the loop has finished.
    const pugi::xml_document document = LoadXmlConfig(text);
    ForEachRow(text, RequireChild(document, "Data"), [this](pugi::xml_node row) {
        m_configs.push_back({Name(RequireText(row, "from")), Name(RequireText(row, "to")),
                             IM::Number::Parse(RequireText(row, "length"))});
    });
}

// Searches the pairs in stored order, so the first match wins. Direction counts: a row from a to b
// doesn't apply to a change from b to a. An empty name on either side skips the search and gives
// the default length.
IM::Number AnimationBlendConfig::GetLength(Name fromClip, Name toClip) const {
    if (!fromClip.empty() && !toClip.empty()) {
        for (const Item& item : m_configs) {
            if (item.fromClip == fromClip && item.toClip == toClip) return item.length;
        }
    }
    return CoreConst::CROSS_FADE_LENGTH;
}

}  // namespace hc
