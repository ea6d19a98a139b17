#include "tools/datacheck/package/CheckLessons.h"

#include <algorithm>
#include <map>
#include <optional>

#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/practice/guide/GuideSystem.h"
#include "client/practice/match/PractiseKind.h"
#include "client/practice/tutorial/PractiseBehaviourGuide.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Grid.h"
#include "tools/datacheck/checks/CheckSequence.h"
#include "tools/datacheck/package/Package.h"

namespace hc::datacheck {

namespace {

using Row = SourceTable::Row;
using Text = std::string_view;

const SceneObject* TemplateOf(Package& package, Text path) {
    const PackagedFile* const file = package.Find(path, AssetKind::Template);
    return file ? package.Load(*file).As<SceneObject>() : nullptr;
}

template <class Separator>
std::vector<Text> SplitNonEmpty(Text cell, Separator separator) {
    std::vector<Text> pieces = Split(cell, separator);
    std::erase(pieces, "");
    return pieces;
}

// Returns the lines of a cell. Each ends with a line feed, or with the characters \n.
std::vector<Text> LinesOf(Text cell) {
    std::vector<Text> lines;
    for (const Text piece : SplitNonEmpty(cell, Text("\\n")))
        std::ranges::copy(SplitNonEmpty(piece, '\n'), std::back_inserter(lines));
    return lines;
}

Text Before(Text text, char mark) {
    return text.substr(0, text.find(mark));
}

// Returns the text after the last mark; empty if there is no mark.
Text After(Text text, char mark) {
    return text.find(mark) == text.npos ? Text() : text.substr(text.rfind(mark) + 1);
}

void RequireRows(Package& package, const Row& row, std::initializer_list<Text> columns, const SourceTable& table,
                 Text keyColumn) {
    for (const Text column : columns) {
        for (const Text id : SplitNonEmpty(row.Cell(column), '&')) {
            if (id == "0" || table.Find(keyColumn, id)) continue;
            package.report.Add(row.At(column), "There is no row {0} in {1}.", id, table.WholeFile());
        }
    }
}

// ---- the tutorials

void RequireMarker(Package& package, const SourceLocation& place, Text name) {
    const SceneObject* const markers = TemplateOf(package, PractiseBehaviourGuide::kMarkers);
    if (name.empty() || (markers && markers->Find(name))) return;
    package.report.Add(place, "There is no marker \"{0}\" in {1}.", name, PractiseBehaviourGuide::kMarkers);
}

// Returns the marker that a condition names; empty if it names none. Also empty if the condition can't be parsed, since
// the table's reader reports that.
std::string MarkerOfCondition(Text line) {
    try {
        const StepCondition condition = StepCondition::Read(line);
        return condition.isTargetPlayer ? "" : condition.target;
    } catch (const FormatError&) {
        return "";
    }
}

void CheckMarkers(Package& package, const Row& step) {
    const auto requireInLines = [&](Text column, auto markerOf) {
        for (const Text line : LinesOf(step.Cell(column))) RequireMarker(package, step.At(column), markerOf(line));
    };
    requireInLines("orientation", [](Text line) { return After(line, ':'); });
    requireInLines("behaviour", [](Text line) { return Before(After(line, '('), ')'); });
    requireInLines("scene_effect", [](Text line) { return Before(line, ':'); });
    requireInLines("must_block", [](Text line) { return After(line, ','); });
    requireInLines("camera_target", [](Text line) { return line; });
    requireInLines("end_cond", MarkerOfCondition);
    requireInLines("fail_cond", MarkerOfCondition);
    for (const std::string& hints : package.TextsOf(step.Cell("scene_hint"))) {
        for (const Text line : LinesOf(hints)) RequireMarker(package, step.At("scene_hint"), Before(line, ':'));
    }
}

// Checks the texts that begin with a speaker or a marker, such as "1:Welcome!" or "Wing:Over here!". A second colon makes
// such a text invalid, and the tutorial then has no way on. A translation must keep the part before the colon.
void CheckSpeakers(Package& package, const Row& step) {
    for (const Text column : {"dialog", "scene_hint"}) {
        const Text key = step.Cell(column);
        std::optional<std::vector<std::string>> others;  // the parts before the colon in the first language
        for (const std::string& text : package.TextsOf(key)) {
            std::vector<std::string> speakers;
            for (const Text line : LinesOf(text)) {
                speakers.emplace_back(Before(line, ':'));
                if (std::ranges::count(line, ':') != 1)
                    package.report.Add(step.At(column), "The text {0} needs exactly one colon in \"{1}\".", key, line);
            }
            if (!others) others = speakers;
            if (speakers != *others)
                package.report.Add(step.At(column), "The text {0} doesn't begin alike in all languages.", key);
        }
    }
}

void CheckTemplates(Package& package, const Row& step) {
    for (const auto& [column, folder] : {std::pair("track_play", "Camera"), std::pair("screen_effect", "GUI")}) {
        if (step.Cell(column).empty()) continue;
        package.Require(step.At(column), AssetKind::Template, Format("Prefab/{0}/{1}", folder, step.Cell(column)));
    }
    for (const Text line : LinesOf(step.Cell("scene_effect"))) {
        if (package.Find(Format("Prefab/GUI/{0}", After(line, ':')), AssetKind::Template)) continue;
        package.Require(step.At("scene_effect"), AssetKind::Template, Format("Prefab/Indicator/{0}", After(line, ':')));
    }
}

// Checks that the player can finish a step. Only the buttons that the step names are enabled. If the step stops the
// time of the match, only a button or a dialogue can end it.
void CheckCanFinish(Package& package, const Row& step) {
    constexpr Text kPress = "ButtonPress:";
    const std::vector<Text> buttons = SplitNonEmpty(step.Cell("action"), '&');
    bool hasButton = false;
    for (const Text line : LinesOf(step.Cell("end_cond"))) {
        if (!line.starts_with(kPress)) continue;
        hasButton = true;
        if (std::ranges::count(buttons, After(line, ':')) == 0)
            package.report.Add(step.At("action"), "This step waits for {0}, but that button is disabled.", line);
    }
    if (step.Cell("time_scale") == "0" && !hasButton && step.Cell("dialog").empty())
        package.report.Add(step.At("time_scale"), "Time stands still, but no button ends this step.");
}

// Returns whether a step comes again as long as the player doesn't fail. `next` maps each id to its column "next".
bool IsRepeated(const std::map<Text, Text>& next, Text id) {
    auto step = next.find(id);
    for (size_t i = 0; i < next.size() && step != next.end(); ++i) {
        if (step->second == id) return true;
        step = next.find(step->second);
    }
    return false;
}

// Reports each step with an empty `fail_next` if the lesson goes on after the step, but ends when the player fails.
// That is right only if he repeats the step until he fails. An author who wants it elsewhere writes 0.
void CheckFailures(Package& package, const SourceTable& steps) {
    std::map<Text, Text> next;
    for (const Row& step : steps.rows()) next.emplace(step.Cell("ID"), step.Cell("next"));
    next.erase("");  // a row without an id, such as a heading
    for (const Row& step : steps.rows()) {
        if (step.Cell("fail_cond").empty() || !step.Cell("fail_next").empty()) continue;
        if (next.contains(step.Cell("next")) && !IsRepeated(next, step.Cell("ID")))
            package.report.Add(step.At("fail_next"), "No step follows if the player fails here.");
    }
}

void CheckTutorial(Package& package, const SourceTable& steps) {
    const auto following = [](const Row& step) {
        std::vector<Text> ids = {step.Cell("next")};
        if (!step.Cell("fail_cond").empty()) ids.push_back(step.Cell("fail_next"));
        return ids;
    };
    CheckSequence(package.report, steps,
                  {"ID", "next", "next or fail_next of another row, unless its row is the first", FirstId(steps, "ID"),
                   following});
    CheckFailures(package, steps);
    constexpr std::array kEndings = {"end_cond", "dialog", "track_play", "game_begin"};
    for (const Row& step : steps.rows()) {
        RequireRows(package, step, {"next", "fail_next"}, steps, "ID");
        CheckMarkers(package, step);
        CheckSpeakers(package, step);
        CheckTemplates(package, step);
        if (step.Cell("objective").starts_with('S'))
            package.RequireText(step.At("objective"), After(step.Cell("objective"), ','));
        if (std::ranges::all_of(kEndings, [&](Text column) { return step.Cell(column).empty(); }))
            package.report.Add(step.At("end_cond"), "Nothing ends this step.");
        CheckCanFinish(package, step);
    }
}

void CheckDrills(Package& package, const SourceTable& drills) {
    for (const Row& drill : drills.rows()) {
        const PractiseKind* const kind = PractiseKind::Find(ParseOr<uint32_t>(drill.Cell("id")));
        const std::vector<Text> tips = SplitNonEmpty(drill.Cell("tips"), '&');
        if (!kind) {
            package.report.Add(drill.At("id"), "The game has no practice with this id.");
        } else if (tips.size() < kind->tips) {
            package.report.Add(drill.At("tips"), "The practice \"{0}\" needs {1} tips.", kind->name, kind->tips);
        }
        for (const Text tip : tips) package.RequireText(drill.At("tips"), tip.substr(tip.find(':') + 1));
    }
}

// ---- the hall's guides

// Checks that the widget with this path exists. For "UISquad(Clone)/RoleDetail(Clone)/Card/Level", the template
// RoleDetail must have Card/Level. If the path leads into an empty grid, the rest isn't checked, because scripts fill
// these grids.
void RequireWidget(Package& package, const SourceLocation& place, Text path) {
    constexpr Text kCopy = "(Clone)";
    if (path == "All" || path == "Light") return;
    const SceneObject* object = nullptr;
    for (const Text name : Split(path, '/')) {
        if (!object || name.ends_with(kCopy)) {
            object = TemplateOf(package, Format("Prefab/GUI/{0}", Before(name, '(')));
        } else if (object->GetComponent<Grid>() && object->childCount() == 0) {
            return;
        } else {
            object = object->Find(name);
        }
        if (!object) return package.report.Add(place, "There is no widget \"{0}\" in the path {1}.", name, path);
    }
}

void RequireWidgets(Package& package, const Row& row, std::initializer_list<Text> columns) {
    for (const Text column : columns) {
        for (const Text path : SplitNonEmpty(row.Cell(column), '&')) RequireWidget(package, row.At(column), path);
    }
}

// Returns whether something can end the step. If the step has a function, that ends it.
bool HasEnd(const Row& step) {
    const auto has = [&step](Text column) { return !step.Cell(column).empty(); };
    return has("special_entry_point") ||
           std::ranges::any_of(SplitNonEmpty(step.Cell("complete_condition"), '&'), [&](Text condition) {
               using enum GuideCompleteCondition;
               switch (static_cast<GuideCompleteCondition>(ParseOr<int32_t>(condition))) {
                   case ClickHighlightButton:
                       return has("highlight_button");
                   case ClickTipButton:
                       return has("tip_button_text");
                   case EndWithUI:
                       return has("ui_name") || has("close_complete_uiname");
                   case ClickAnywhere:
                   case Delay3Seconds:
                       return true;
                   default:
                       return false;
               }
           });
}

// Returns whether a cell contains Lua code, and not the name of a function.
bool IsCode(Text function) {
    return function.find('(') != function.npos;
}

// Returns whether a step may end its whole guide: the player can decline the lesson on the rules, and Lua code can use
// the GuideSystem.
bool MayEndGuide(const Row& step) {
    const Text function = step.Cell("special_entry_point");
    return function == "ShowLearnRuleDlg" || IsCode(function);
}

void CheckGuides(Package& package, const SourceTable& modules, const SourceTable& steps) {
    const std::set<Text> ends = IdsIn(modules, {"end_step"});
    const auto following = [&ends](const Row& step) {
        std::vector<Text> ids = {step.Cell("next_step")};
        if (ends.contains(step.Cell("id")) || MayEndGuide(step)) ids.emplace_back();
        return ids;
    };
    CheckSequence(package.report, steps,
                  {"id", "next_step", "next_step of another row, or first_step of its guide in GuideModule",
                   IdsIn(modules, {"first_step", "end_step", "restart_step", "skip_module_step"}), following});
    for (const Row& module : modules.rows()) {
        RequireRows(package, module, {"first_step", "end_step", "restart_step", "skip_module_step"}, steps, "id");
        RequireRows(package, module, {"next_module"}, modules, "id");
        RequireWidgets(package, module, {"ui_name"});
    }
    for (const Row& step : steps.rows()) {
        RequireRows(package, step, {"next_step"}, steps, "id");
        RequireWidgets(
            package, step,
            {"ui_name", "highlight_control", "highlight_button", "disabled_button", "close_complete_uiname"});
        package.RequireSprite(step.At("instructor"), "Atlas/icon/bust", step.Cell("instructor"));
        if (!HasEnd(step)) package.report.Add(step.At("complete_condition"), "The player can't end this step.");
        const Text function = step.Cell("special_entry_point");
        if (!function.empty() && !IsCode(function) && !GuideSystem::IsStepFunction(function))
            package.report.Add(step.At("special_entry_point"), "Guides have no function {0}.", function);
    }
}

}  // namespace

void CheckLessons(Package& package) {
    CheckTutorial(package, package.TableOf("PracticeStep"));
    CheckTutorial(package, package.TableOf("PracticeRuleStep"));
    CheckDrills(package, package.TableOf("Practice"));
    CheckGuides(package, package.TableOf("GuideModule"), package.TableOf("GuideStep"));
}

}  // namespace hc::datacheck
