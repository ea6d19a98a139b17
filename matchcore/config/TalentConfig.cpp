/*
 * Fills the talent table from the text registered as "Talent" and answers lookups by id. The
 * constructor registers Read, which maps each column to a member or to a parsing function and
 * stores the finished rows in TalentItems. Both parameter columns keep their raw text beside the
 * parsed form, so a bad parameter costs the talent only that parameter set. The two parameter
 * getters go through GetConfigData, and so share its state check and its log message for an
 * unknown id.
 */
#include "matchcore/config/TalentConfig.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "matchcore/config/TableCursor.h"
#include "matchcore/config/TableReader.h"
#include "matchcore/terms/TalentCondition.h"

namespace hc {

namespace {

// Reads conditions such as "Attack&DropBall".
void ReadDisableCondition(TalentItem& talent, std::string_view cell) {
    // The flags are combined with OR, so order and repeats don't matter. Unlike in Parameters, an
    // unknown name isn't caught here: the error leaves this function.
    for (const std::string_view name : Split(cell, '&')) {
        const auto condition = EnumValue<TalentCondition>(Trim(name));
        if (!condition) throw FormatError(Format("There is no talent condition \"{0}\".", name));
        talent.disableCondition |= static_cast<int32_t>(*condition);
    }
}

// The text "3:5&7:2" gives key 3 with value 5 and key 7 with value 2. Pieces that SplitPair can't
// split at ':' are skipped without an error.
TalentCondtionParams ParseConditions(std::string_view cell) {
    TalentCondtionParams params;
    for (const std::string_view piece : Split(cell, '&')) {
        std::string_view id, value;
        if (!SplitPair(piece, ':', id, value)) continue;
        const auto paramID = ParseOr<uint32_t>(id);
        params.InsertUnique(paramID, {paramID, IM::Number::Parse(value)});
    }
    return params;
}

// Reads a parameter text. If it is invalid, this talent has no parameters, but the rest of the file is read.
template <class T>
CellReader<TalentItem> Parameters(std::string TalentItem::*text, std::optional<T> TalentItem::*read,
                                  T (*parse)(std::string_view)) {
    // Captures by value, because the returned reader outlives this call.
    return [=](TalentItem& talent, std::string_view cell) {
        talent.*text = cell;
        if (cell.empty()) return;
        try {
            // If parse throws, the assignment never happens, so the optional stays empty while the
            // raw text is kept.
            talent.*read = parse(cell);
        } catch (const Error& error) {
            Debug::LogErrorFormat("{0}: {1}", TableCursor::Text(), error.what());
        }
    };
}

}  // namespace

TalentConfig::TalentConfig() {
    // The callback holds `this`, so the object must stay at its address for as long as the
    // callback can run.
    RegisterFile("Talent", [this](std::string_view text) { Read(text); });
}

void TalentConfig::Read(std::string_view text) {
    static const TableReader<TalentItem> kColumns = {
        {"ID", static_cast<uint32_t TalentItem::*>(&TalentItem::ID)},
        {"name", &TalentItem::nameKey},
        {"icon", &TalentItem::icon},
        {"desc", &TalentItem::descKey},
        {"attr_desc", &TalentItem::attrDescKey},
        {"use_desc", &TalentItem::useDescKey},
        {"special_parameter", Parameters(&TalentItem::special_parameter, &TalentItem::specs, SkillSpecs::Parse)},
        {"condition_parameter", Parameters(&TalentItem::condition_parameter, &TalentItem::conditions, ParseConditions)},
        {"disable_condition", SkipEmpty(CellReader<TalentItem>(ReadDisableCondition))},
        {"effects_id", ValidList(&TalentItem::effects_id, ':')},
    };
    kColumns.Read(text, [this](const TalentItem& talent) {
        // Rows with id 0 are dropped. The map isn't cleared first, so a second Read adds to the
        // entries already there.
        if (talent.ID != 0) TalentItems.InsertOrAssign(talent.ID, talent);
    });
}

const TalentItem* TalentConfig::GetConfigData(uint32_t id) const {
    CheckState();
    const TalentItem* talent = TalentItems.Find(id);
    if (!talent) Debug::LogFormat("没有找到id : {0}对应的Talent信息, 配置文件[Talent]", id);
    return talent;
}

const SkillSpecs* TalentConfig::GetTalentSpecialAttr(uint32_t id) const {
    const TalentItem* talent = GetConfigData(id);
    // nullptr can mean an unknown id or a talent without parsed specs. Otherwise the pointer leads
    // into the stored item, not to a copy.
    return talent && talent->specs ? &*talent->specs : nullptr;
}

const TalentCondtionParams* TalentConfig::GetTalentConditionParams(uint32_t id) const {
    const TalentItem* talent = GetConfigData(id);
    return talent && talent->conditions ? &*talent->conditions : nullptr;
}

}  // namespace hc
