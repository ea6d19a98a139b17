/*
 * Turns two text tables into the modules and steps of the guides, and answers lookups by id, by
 * screen and by group. The constructor registers one reader function per table; each maps column
 * names to fields of a row and stores the finished row under its id. ReadModules also files a
 * pointer to each stored module under its screen, so the index depends on `modules` and owns
 * nothing. The lookups hand out pointers into these maps, and the two group functions build on
 * GetModule.
 */
#include "client/practice/guide/GuideConfig.h"

#include <algorithm>

#include "client/halltables/TableCells.h"

namespace hc {

namespace {

constexpr const char* kMissing = "没有找到ID: {0}对应的数据, from配置文件[{1}]";

// The entries of a list are separated by '&', because an entry can itself contain commas, such as
// the place "10,20" or a condition parameter with two numbers.
template <class Row, class T>
CellReader<Row> ListCell(std::vector<T> Row::*member) {
    return SkipEmpty(StrictList(member, '&'));
}

// A template because modules and steps both have the two link fields. "Shop,2" gives linkID "Shop"
// and linkSubID 2; "Shop" alone leaves linkSubID at 0.
template <class Row>
void ReadScreenLink(Row& row, std::string_view cell) {
    const auto parts = Split(cell, ',');
    row.linkID = parts[0];
    if (parts.size() > 1) row.linkSubID = ParseOr<uint32_t>(parts[1]);
}

// Reads up to three numbers; missing ones are 0.
Vector3 ReadVector(std::string_view cell) {
    // An empty cell must not reach the strict number parser below. "5,7" gives (5, 7, 0), and
    // numbers after the third are ignored.
    if (cell.empty()) return {};
    const auto parts = Split(cell, ',');
    const auto at = [&](size_t i) { return i < parts.size() ? ParseStrict<float>(PlainNumber(parts[i])) : 0.0f; };
    return {at(0), at(1), at(2)};
}

Vector2 ReadPlace(std::string_view cell) {
    const Vector3 place = ReadVector(cell);
    return {place.x, place.y};
}

// The button also joins the highlighted controls. So a step that names just a button gets its hole
// there, and after a lone "Light" the button becomes the second entry, which is the one FindTarget
// picks. If highlight_control names a control, that one stays first and gets the hole.
void ReadHighlightButton(GuideStep& step, std::string_view cell) {
    if (cell.empty()) return;
    step.highlightButton = cell;
    step.highlightCtrls.emplace_back(cell);
}

}  // namespace

// A step can have several conditions, and each of them ends it. Without conditions this is false
// for every argument.
bool GuideStep::EndsBy(CompleteCondition condition) const {
    return std::ranges::count(conditions, condition) > 0;
}

// The registered functions capture `this`, so the object must stay at its address for as long as
// they can be called.
GuideConfig::GuideConfig() {
    RegisterFile("GuideModule", [this](std::string_view text) { ReadModules(text); });
    RegisterFile("GuideStep", [this](std::string_view text) { ReadSteps(text); });
}

void GuideConfig::ReadModules(std::string_view text) {
    using Row = GuideModule;
    // Built on the first call and then shared. That works because the cell readers touch nothing
    // but the row they are given.
    static const TableReader<Row> kColumns = {
        {"id", &Row::ID},
        {"ui_name", &Row::uiName},
        {"type", ListCell(&Row::conditionTypes)},
        {"param", ListCell(&Row::conditionParams)},
        {"first_step", &Row::firstStep},
        {"end_step", &Row::endStep},
        {"restart_step", &Row::restartStep},
        {"link_id", ReadScreenLink<Row>},
        {"next_module", &Row::nextModule},
        {"skip_condition", ListCell(&Row::skipConditions)},
        {"skip_param", ListCell(&Row::skipConditionParams)},
        {"reset_module_type", &Row::resetModuleType},
        {"Achieve_condition", ListCell(&Row::achieveConditions)},
        {"achieve_param", ListCell(&Row::achieveConditionParams)},
        {"skip_module_step", ListCell(&Row::skipModuleSteps)},
    };
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const Row& row) {
        // Types and parameters belong together by position: "1&2" needs two parameters. A mismatch
        // is logged, but the row is stored all the same.
        if (row.conditionTypes.size() != row.conditionParams.size()) {
            Debug::LogErrorFormat("Guide module config error, wrong param num. ID: {0}", row.ID);
        }
        if (row.skipConditions.size() != row.skipConditionParams.size()) {
            Debug::LogErrorFormat("Guide module config error, wrong skip param num. ID: {0}", row.ID);
        }
        // The index needs the address of the stored copy, not of the reader's `row`. Entries of
        // `modules` must therefore not move or be erased while the index is in use.
        uiGuideMap.GetOrAdd(row.uiName).push_back(&modules.InsertOrAssign(row.ID, row));
    });
}

void GuideConfig::ReadSteps(std::string_view text) {
    using Row = GuideStep;
    using Cell = std::string_view;
    static const TableReader<Row> kColumns = {
        {"id", &Row::ID},
        {"next_step", &Row::nextStep},
        {"ui_name", &Row::uiName},
        {"highlight_control", ListCell(&Row::highlightCtrls)},
        {"control_effect", ListCell(&Row::ctrlEffects)},
        {"highlight_button", ReadHighlightButton},
        {"button_effect", ListCell(&Row::buttonEffects)},
        {"effect_position",
         [](Row& row, Cell cell) {
             // "10,20&30,40" gives two places. Entry k belongs to effect k of the button, so the
             // order matters.
             for (const Cell item : Split(cell, '&')) row.effectPos.push_back(ReadPlace(item));
         }},
        {"effect_rotation",
         [](Row& row, Cell cell) {
             for (const Cell item : Split(cell, '&')) row.effectsRotation.push_back(ReadVector(item));
         }},
        {"disabled_button", ListCell(&Row::disabledButtons)},
        {"tip", SkipEmpty(LocalisedText(&Row::tipText))},
        {"tip_arrow_pos", &Row::tipArrowType},
        {"tip_arrow_offset", AllowThousandsSeparators(Lenient(&Row::tipArrowOffset))},
        {"tip_button_text", &Row::tipButtonText},
        {"second_button_text", &Row::secondButtonText},
        {"tip_position", [](Row& row, Cell cell) { row.tipPos = ReadPlace(cell); }},
        {"tip_rotation", [](Row& row, Cell cell) { row.tipRotation = ReadVector(cell); }},
        {"instructor", &Row::instructor},
        {"instructor_pos",
         [](Row& row, Cell cell) {
             // Without a comma the cell isn't parsed at all, and the instructor stays at (0, 0).
             if (cell.find(',') != cell.npos) row.instructorPos = ReadPlace(cell);
         }},
        {"complete_condition", ListCell(&Row::conditions)},
        {"link_id", ReadScreenLink<Row>},
        {"special_entry_point", &Row::specialFunc},
        {"special_entry_point_param", &Row::specialFuncParam},
        {"pause_time", AllowThousandsSeparators(Lenient(&Row::pauseTime))},
        {"close_complete_uiname", &Row::closeCompleteUIName},
    };
    // A repeated id replaces the earlier step.
    if (HasRows(text)) kColumns.Read(text, [this](const Row& row) { steps.InsertOrAssign(row.ID, row); });
}

const std::vector<const GuideModule*>* GuideConfig::GetModules(const std::string& uiName) const {
    CheckState();
    return uiGuideMap.Find(uiName);
}

const GuideModule* GuideConfig::GetModule(uint32_t ID) const {
    CheckState();
    return OrError(modules.Find(ID), kMissing, ID, "GuideModule");
}

const GuideStep* GuideConfig::GetStep(uint32_t ID) const {
    CheckState();
    return ID == 0 ? nullptr : OrError(steps.Find(ID), kMissing, ID, "GuideStep");
}

bool GuideConfig::isSpecialModule(uint32_t ID) const {
    const GuideModule* const module = GetModule(ID);
    return module && !module->resetModuleType.empty();
}

std::vector<const GuideModule*> GuideConfig::GetSameTypeModules(uint32_t moduleId, uint32_t& nextModuleId) const {
    nextModuleId = 0;
    std::vector<const GuideModule*> group;
    const GuideModule* const given = GetModule(moduleId);
    // An unknown id leaves the list empty and `nextModuleId` at 0. Modules without a group all
    // have the same empty name and so match each other; isSpecialModule tells whether the given
    // module has a group.
    for (const auto& [id, module] : modules) {
        if (!given || module.resetModuleType != given->resetModuleType) continue;
        group.push_back(&module);
        // With followers 0, 7 and 5 the result is 7. It stays 0 if no module of the group has a
        // follower.
        nextModuleId = std::max(nextModuleId, module.nextModule);
    }
    return group;
}

}  // namespace hc
