/*
 * Turns the rows of two tables into tutorial steps. StepColumns ties each column to a field or a
 * small reader, and the readers take cells apart with Pieces, which throws FormatError when
 * something doesn't fit. Whole catches that error and logs it with the step's ID, so one bad cell
 * doesn't cost the whole step. Finished steps go into a map by ID, from which the lookups hand out
 * pointers. Both tables share the columns, so a new column applies to both.
 */
#include "client/practice/tutorial/PractiseStepConfig.h"

#include <algorithm>

#include "client/halltables/TableCells.h"
#include "matchcore/terms/MatchStateType.h"
#include "matchcore/terms/PlayerStateType.h"
#include "schema/Namespaces.h"
#include "schema/msg/Enums.h"

namespace hc {

namespace {

using Cell = std::string_view;
using Step = PractiseStep;

// Splits a text, and returns its pieces one after the other. Throws FormatError for a piece that is missing or invalid.
class Pieces {
public:
    // The pieces are views into `text`, so the text must outlive this object and whatever Text()
    // returned; copy a piece into a std::string to keep it.
    Pieces(Cell text, char separator) : m_pieces(Split(text, separator)) {}
    Pieces(Cell text, char separator, size_t count) : Pieces(text, separator) {
        if (m_pieces.size() != count) throw FormatError(Format("\"{0}\" should have {1} parts.", text, count));
    }

    bool hasMore() const { return m_next < m_pieces.size(); }
    Cell Text() {
        if (!hasMore()) throw FormatError("A part is missing.");
        return m_pieces[m_next++];
    }
    int32_t Int() { return ParseStrict<int32_t>(Text()); }
    float Float() { return ParseStrict<float>(PlainNumber(Text())); }
    bool Flag() { return Known(&ParseBool, Text()); }
    template <class E>
    E Enum() {
        return Known(&EnumValue<E>, Trim(Text()));
    }
    template <class E>
    int32_t EnumAsInt() {
        return static_cast<int32_t>(Enum<E>());
    }

private:
    template <class T>
    static T Known(std::optional<T> (*read)(std::string_view), Cell text) {
        const std::optional<T> value = read(text);
        if (!value) throw FormatError(Format("\"{0}\" is unknown.", text));
        return *value;
    }

    std::vector<Cell> m_pieces;
    size_t m_next = 0;
};

// Returns the text of a key, or "" if it has none.
std::string TextOf(Cell key) {
    const std::string text = key.empty() ? "" : CommonFunction::GetConstString(key);
    // A lookup that gives back the key itself counts as a missing text, so that the raw key isn't
    // taken for one.
    return text == key ? "" : text;
}

std::vector<std::string> LinesOf(Cell cell) {
    // Cells hold a line break as the two characters backslash and n. Empty lines are dropped, so a
    // trailing break adds no entry.
    std::vector<std::string> lines = CommonFunction::SplitLines(ReplaceAll(cell, "\\n", "\n"));
    std::erase(lines, "");
    return lines;
}

using Column = TableReader<Step>::Column;

template <class Reader>
Column Whole(const char* name, Reader read) {
    return {name, [name, read](Step& step, Cell cell) {
                try {
                    if (!cell.empty()) read(step, cell);
                } catch (const FormatError& error) {
                    Debug::LogErrorFormat("PractiseStep, ID:{0}, Illegal format: {1}. {2}", step.ID, name,
                                          error.what());
                }
            }};
}

// A column whose cells contain lines of two parts, such as "0:Pass". Invalid lines are logged and skipped.
template <class Reader>
Column Pairs(const char* name, Reader read) {
    // Each line runs through Whole on its own, so its error is caught there and the loop below
    // goes on with the next line.
    const Column line = Whole(name, [read](Step& step, Cell text) {
        Pieces pair(text, ':', 2);
        read(step, pair);
    });
    return {name, [line](Step& step, Cell cell) {
                for (const std::string& text : LinesOf(cell)) line.read(step, text);
            }};
}

Column Conditions(const char* name, std::vector<StepCondition> Step::*list) {
    // One Whole covers the full cell here: if the second of three lines is invalid, the first
    // condition stays and the third is not read.
    return Whole(name, [list](Step& step, Cell cell) {
        for (const std::string& line : LinesOf(cell)) (step.*list).push_back(StepCondition::Read(line));
    });
}

void ReadObjective(Step& step, Cell cell) {
    const bool starts = cell.starts_with("S,");
    if (!starts && !cell.starts_with("E,")) throw FormatError("An objective must begin with \"S,\" or \"E,\".");
    // "S,12,Key" gives id 12 and the text key "Key"; "E,12" gives endObjective 12. The exact count
    // rejects a key that contains a comma.
    Pieces pieces(cell.substr(2), ',', starts ? 2 : 1);
    (starts ? step.startObjective.first : step.endObjective) = pieces.Int();
    if (starts) step.startObjective.second = pieces.Text();
}

void ReadDialog(Step& step, Cell key) {
    const std::string text = TextOf(key);
    if (text.empty()) return;
    // "1:Hello" gives role 1 and the dialog "Hello". A second colon fails the count before either
    // field is set.
    Pieces pieces(text, ':', 2);
    step.dialogRole = pieces.Int();
    step.dialog = pieces.Text();
}

void ReadOppo(Step& step, Cell cell) {
    for (const std::string& line : LinesOf(cell)) {
        const auto sides = Split(line, '-');
        // "1-4" makes 4 the defender of attacker 1, and "1" gives him kNobody. A number that
        // doesn't parse also becomes kNobody instead of failing, and the first entry of an
        // attacker wins.
        step.oppo.InsertIfAbsent(ParseOr(sides[0], Step::kNobody),
                                 sides.size() > 1 ? ParseOr(sides[1], Step::kNobody) : Step::kNobody);
    }
}

void ReadPlace(Step& step, Pieces& pair) {
    const int32_t index = pair.Int();
    Pieces axes(pair.Text(), ',', 3);
    IM::Vector3 place;
    // Takes the axes in the order x, y, z, straight into fixed-point numbers without a detour
    // through float: "0:1.5,0,-3" puts player 0 at (1.5, 0, -3).
    for (IM::Number* axis : {&place.x, &place.y, &place.z}) *axis = IM::Number::Parse(axes.Text());
    step.position.InsertIfAbsent(index, place);
}

// Reads a behaviour such as "Pass" or "Run2WayPoint(5)".
void ReadBehaviour(Step& step, Pieces& pair) {
    const int32_t index = pair.Int();
    const Cell text = pair.Text();
    if (text.empty()) return;
    // Cuts at the closing bracket, then splits at the opening one: "Run2WayPoint(5)" becomes
    // "Run2WayPoint(5", then "Run2WayPoint" and "5". Without brackets, find returns npos and the
    // whole text remains.
    Pieces call(text.substr(0, text.find(')')), '(');
    PractiseStepBehaviour behaviour{call.Enum<PractiseStepBehaviourType>(), {}};
    if (call.hasMore()) behaviour.parameters = {std::string(Trim(call.Text()))};
    const bool hasEmptyBrackets = !behaviour.parameters.empty() && behaviour.parameters.front().empty();
    // Empty brackets, as in "Pass()", store the default behaviour, None. An empty text has
    // returned above without an entry, so the map can tell the two cases apart.
    step.behaviour.InsertIfAbsent(index, hasEmptyBrackets ? PractiseStepBehaviour() : behaviour);
}

void ReadActions(Step& step, Cell cell) {
    for (const Cell token : Split(cell, '&')) {
        // "Move&Shoot" sets canMove and lists Shoot as an action; "-Shoot" puts it on the disabled
        // list. Move is tested first because it sets a flag instead of adding a Command.
        if (token == "Move") {
            step.canMove = true;
        } else if (token.starts_with('-')) {
            step.disabledAction.push_back(Pieces(token.substr(1), ',').Enum<Command>());
        } else {
            step.action.push_back(Pieces(token, ',').Enum<Command>());
        }
    }
}

void ReadHints(Step& step, Cell key) {
    const std::string text = TextOf(key);
    if (text.empty()) return;
    for (const Cell token : Split(text, '&')) {
        Pieces pieces(token, ',');
        // "Move,90&Shoot,Tip" sets hintMove with angle 90, adds Shoot to the hints and stores
        // "Tip". A second part after another command is ignored.
        if (token.starts_with("Move")) {
            pieces.Text();
            step.hintMove = true;
            if (pieces.hasMore()) step.hintMoveAngle = pieces.Float();
        } else {
            step.hintAction.push_back(pieces.Enum<Command>());
            if (token.starts_with("Shoot") && pieces.hasMore()) step.tip = pieces.Text();
        }
    }
}

TableReader<Step> StepColumns() {
    // The cell of scene_hint holds a text key, so this reader isn't used as a column itself: the
    // column below looks up the text first and passes it on as lines of pairs.
    const Column sceneHints = Pairs("scene_hint", [](Step& step, Pieces& pair) {
        // Taken in a statement of its own because C++ leaves the order of function arguments open;
        // within one call, the two parts could be swapped.
        const std::string place(pair.Text());
        step.sceneHint.InsertIfAbsent(place, std::string(pair.Text()));
    });
    return {
        {"ID", &Step::ID},
        {"name", &Step::name},
        {"next", &Step::next},
        {"fail_next", &Step::failNext},
        Whole("objective", ReadObjective),
        {"game_begin", &Step::gamebegin},
        {"timing", &Step::timing},
        {"switch_role", &Step::enableSwitchRole},
        {"goal_state", &Step::enableGoalState},
        {"track_play", &Step::trackplayRes},
        Whole("dialog", ReadDialog),
        {"voice_type", &Step::voiceType},
        Whole("voiceover", [](Step& step, Cell key) { step.voiceover = TextOf(key); }),
        {"sound", &Step::soundId},
        {"ball_owner", OrDefault(&Step::ballOwner)},
        Whole("oppo", ReadOppo),
        {"can_pick", SkipEmpty(ValidList(&Step::canPick, '&'))},
        Pairs("visible",
              [](Step& step, Pieces& pair) {
                  const int32_t index = pair.Int();
                  step.visible.InsertIfAbsent(index, pair.Flag());
              }),
        Pairs("position", ReadPlace),
        Pairs("orientation",
              [](Step& step, Pieces& pair) {
                  const int32_t index = pair.Int();
                  step.orientation.InsertIfAbsent(index, std::string(pair.Text()));
              }),
        Pairs("behaviour", ReadBehaviour),
        {"zone_constrain", &Step::zoneConstrain},
        Whole("action", ReadActions),
        Whole("hint", ReadHints),
        {"screen_effect", &Step::screenEffect},
        Pairs("scene_effect",
              [](Step& step, Pieces& pair) {
                  const Cell anchor = pair.Text();
                  step.sceneEffect.emplace_back(anchor, pair.Text());
              }),
        {"scene_hint", [sceneHints](Step& step, Cell key) { sceneHints.read(step, TextOf(key)); }},
        {"camera_target", &Step::cameraTarget},
        {"time_scale", AllowThousandsSeparators(OrDefault(&Step::timeScale))},
        Whole("must_goal",
              [](Step& step, Cell cell) { (ParseBool(cell).value_or(false) ? step.mustGoal : step.cantGoal) = true; }),
        Whole("shoot_solution",
              [](Step& step, Cell cell) {
                  Pieces pieces(cell, ',', 2);
                  step.shootSolution = {pieces.Int(), pieces.Int()};
              }),
        Whole("must_block",
              [](Step& step, Cell cell) {
                  Pieces pieces(cell, ',', 2);
                  step.mustBlock = {pieces.Flag(), std::string(pieces.Text())};
              }),
        Whole("must_cross", [](Step& step, Cell cell) { step.mustCross = ParseBool(cell).value_or(false); }),
        Conditions("end_cond", &Step::endCondition),
        Conditions("fail_cond", &Step::failCondition),
    };
}

}  // namespace

// The kind before the colon decides how the comma-separated rest is read. Kinds that return from
// the first switch have no player; for the others his index comes first.
// "InDist:0,false,Wing,1.5,true" gives player 0, the scene object Wing as target, distance 1.5 and
// flag true. Parts beyond those a kind needs are ignored.
StepCondition StepCondition::Read(std::string_view line) {
    using enum PractiseStepCondition;
    Pieces halves(line, ':');
    StepCondition c;
    c.kind = halves.Enum<PractiseStepCondition>();
    Pieces given(halves.hasMore() ? halves.Text() : "", ',');
    switch (c.kind) {
        case None:
        case Goal:
        case HitGround:
        case BlockTiming:
        case ClickScreenEffect:
        case ClickScreen:
            return c;
        case ButtonPress:
        case ButtonRelease:
            c.value = given.EnumAsInt<Command>();
            return c;
        case EnterMatchState:
            c.value = given.EnumAsInt<MatchStateType>();
            return c;
        case Wait:
            c.amount = given.Float();
            return c;
        default:
            break;
    }

    c.player = given.Int();
    switch (c.kind) {
        case InDist:
            c.isTargetPlayer = given.Flag();
            c.target = given.Text();
            c.amount = given.Float();
            c.flag = given.Flag();
            break;
        case EnterArea:
            c.value = given.EnumAsInt<msg::Area>();
            break;
        case EnterRow:
            c.value = given.Int();
            c.last = given.Int();
            break;
        case EnterState:
            c.value = given.EnumAsInt<PlayerStateType>();
            break;
        case Blocked:
        case BlockInArea:
        case BlockTooLate:
        case Rebound:
        case ReboundInArea:
        case ReboundTooLate:
            c.flag = given.Flag();
            break;
        default:
            break;
    }
    return c;
}

bool PractiseStep::Has(PractiseStepCondition kind) const {
    return std::ranges::count(endCondition, kind, &StepCondition::kind) > 0 ||
           std::ranges::count(failCondition, kind, &StepCondition::kind) > 0;
}

bool PractiseStep::WaitsForShot() const {
    using enum PractiseStepCondition;
    const auto isMetByShot = [](const StepCondition& c) { return c.kind == ShootBall || c.kind == Goal; };
    // Fail conditions don't count as waiting for a shot, but DoubleDribble in either list rules it
    // out.
    return std::ranges::any_of(endCondition, isMetByShot) && !Has(DoubleDribble);
}

PractiseStepConfig::PractiseStepConfig() {
    RegisterFile("PracticeStep", [this](std::string_view text) { Read(text, steps); });
    RegisterFile("PracticeRuleStep", [this](std::string_view text) { Read(text, ruleSteps); });
}

void PractiseStepConfig::Read(std::string_view text, Steps& into) {
    static const TableReader<Step> kColumns = StepColumns();
    if (!HasRows(text)) return;
    int line = 0;
    kColumns.Read(text, [&](const Step& step) {
        ++line;
        // ID 0 is reported because `next` uses 0 for the end of the tutorial; the row is stored
        // all the same.
        if (step.ID == 0) Debug::LogErrorFormat("{0}配置文件第{1}条数据:ID is empty", "PracticeStep", line);
        if (!into.InsertIfAbsent(step.ID, step).isNew) Debug::LogErrorFormat("Step key duplicated:{0}", step.ID);
    });
}

const PractiseStep* PractiseStepConfig::FirstOf(const Steps& table) const {
    CheckState();
    // The pointer leads into the table itself, so it must not be kept while the table changes. An
    // empty table gives nullptr.
    return table.empty() ? nullptr : &table.At(0).second;
}

const PractiseStep* PractiseStepConfig::Find(const Steps& table, uint32_t id) const {
    CheckState();
    return OrError(table.Find(id), "【配置问题】没有找到ID ：{0}对应数据, 配置文件[PracticeStep]", id);
}

}  // namespace hc
