// Checks skills: everything that their rows name must exist, and they must have the parameters that their actions need.
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "matchcore/actions/Contest.h"
#include "matchcore/actions/ShotRate.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/HedgingConfig.h"
#include "matchcore/config/SkillConfig.h"
#include "matchcore/flights/ShootSolution.h"
#include "tools/datacheck/checks/Checks.h"
#include "tools/datacheck/checks/Content.h"

namespace hc::datacheck {

namespace {

using enum SkillSpecParam;

// Ties a command to the parameters without which its action doesn't work. CheckLevels() looks for
// them in each level of an active skill.
struct Needs {
    Command command;
    std::vector<SkillSpecParam> parameters;
};

// The list is built on the first call and then kept, so the returned reference stays valid. A
// command that isn't in the list has no required parameters. When an action starts to read another
// parameter, it must be added here, or its absence goes unnoticed.
const std::vector<Needs>& NeededParameters() {
    static const std::vector<Needs> kNeeds = {
        {Command::Shoot, {eShoot_rate, eShoot_antiBlock}},
        {Command::Layup, {eLayup_dist_min, eLayup_dist_max, eLayup_rate, eLayup_antiBlock}},
        {Command::Dunk, {eDunk_dist_min, eDunk_dist_max, eDunk_rate, eDunk_antiBlock}},
        {Command::Pass, {ePass_dist_min, ePass_dist_max}},
        {Command::Steal, {eSteal_rate, eSteal_dist, eSteal_back_dist, eSteal_get_ball_rate}},
        {Command::Block, {eBlock_rate, eBlock_front_dist, eBlock_back_dist}},
        {Command::Rebound, {eRebound_dist, eRebound_height}},
        {Command::BodyThrowCatch, {eBodyThrowCatch_dist, eBodyThrowCatch_rate}},
        {Command::PickAndRoll, {ePickAndRoll_range}},
        {Command::Interception, {eInterception_dist, eInterception_get_ball_rate}},
        {Command::FollowingDunk,
         {eFollowingDunk_radius, eFollowingDunk_angle, eFollowingDunk_forwardAngle, eFollowingDunk_thresholdHeight,
          eRebound_height}},
        {Command::BoxoutTurnRound, {eBoxoutTurnRound_minAngle, eBoxoutTurnRound_maxAngle}},
        {Command::ReboundingBall,
         {eReboundingBall_minHeight, eReboundingBall_maxHeight, eReboundingball_maxRadius, eReboundingBall_maxTimes}},
    };
    return kNeeds;
}

// Leads from a parsed level back to its row in SkillLevel, which the reports need as their place.
// It searches the rows from the start, returns the first match, and gives nullptr if there is
// none, so callers must test the result.
const SourceTable::Row* LevelRow(Content& content, uint32_t skill, uint32_t level) {
    for (const auto& row : content.Source("SkillLevel").rows()) {
        if (ParseOr<uint32_t>(row.Cell("id")) == skill && ParseOr<uint32_t>(row.Cell("level")) == level) return &row;
    }
    return nullptr;
}

// Checks the column with the parameters' names. Authors need it, since "26:0&27:1.6" says nothing to them.
void CheckParameterNames(Content& content, const SkillAttr& skill) {
    for (const SkillLevel& level : skill.levels) {
        std::string names;
        // Joins the names in the order of the parsed parameters, with & between them but not
        // before the first. Two parameters such as "26:0&27:1.6" thus give two names with one &.
        // The cell must match exactly, including the order.
        for (const SkillSpec& spec : level.parameters) names += (names.empty() ? "" : "&") + EnumText(spec.paramId);
        const SourceTable::Row* const row = LevelRow(content, skill.id, level.level);
        if (!row || row->Cell("parameter_names") == names) continue;
        content.report.Add(row->At("parameter_names"), "The parameters' names must be \"{0}\" here.", names);
    }
}

void CheckLevels(Content& content, const SourceTable::Row& row, const SkillAttr& skill) {
    // Even a skill whose maxLevel is 0 needs level 1. With maxLevel 3, the levels 1, 2 and 3 must
    // have rows. A gap is reported in the skill's own row, because the missing level has none.
    for (uint32_t level = 1; level <= std::max(1u, skill.maxLevel); ++level) {
        const SourceTable::Row* levelRow = LevelRow(content, skill.id, level);
        if (!levelRow) {
            content.report.Add(row.At("maxLevel"), "SkillLevel has no level {0} of skill {1}.", level, skill.id);
        }
    }
    // The parameters are needed for carrying out a command, so skills of other types are finished
    // here.
    if (skill.type != SkillType::ACTIVE) return;
    for (const Needs& needs : NeededParameters()) {
        if (needs.command != skill.command()) continue;
        for (const SkillLevel& level : skill.levels) {
            const SourceTable::Row* levelRow = LevelRow(content, skill.id, level.level);
            for (const SkillSpecParam param : needs.parameters) {
                // Without a row there is no cell to report, so such a level is passed over.
                if (level.parameters.Find(param) || !levelRow) continue;
                content.report.Add(levelRow->At("special_parameter"),
                                   "{0} doesn't work without the parameter {1} ({2}).", skill.nameKey(),
                                   static_cast<int32_t>(param), param);
            }
        }
    }
}

// Says for a command which kind of shot its rate is calculated for, and which skill parameter
// changes that rate.
struct Finish {
    Command command;
    ShootSolutionType kind;
    SkillSpecParam rate;
};
// Commands that aren't listed here have no success rate to check, and CheckRates() leaves them at
// once.
constexpr Finish kFinishes[] = {{Command::Shoot, ShootSolutionType::Shoot, eShoot_rate},
                                {Command::Layup, ShootSolutionType::Layup, eLayup_rate},
                                {Command::Dunk, ShootSolutionType::Dunk, eDunk_rate}};

// Returns the success rate of a shot by a beginner whom nobody guards.
IM::PrecNumber RateOf(const RoleBaseData& role, const ShotRate::Factors& factors, SkillSpec own) {
    // Calculates attribute * multiply + add and then applies the skill's own parameter. For
    // example, an attribute of 100 with a multiply of 0.001 and an add of 0.2 gives 0.3 before the
    // parameter is applied.
    IM::PrecNumber rate;
    if (factors.ratio) {
        const uint32_t attribute = Content::Table<AttrNameConfig>().GetIdByName(factors.attribute);
        const uint32_t* const value = role.attrs_symbol.Find(attribute);
        // A role without this attribute is treated as having 0, so the rate then consists of `add`
        // alone.
        rate = IM::PrecNumber::FromInt(value ? *value : 0) * factors.ratio->multiply + factors.ratio->add;
    }
    // `own` was passed by value, so this changes a copy and not the skill in the table.
    own.dynamicValue = own.value;
    return ApplySpec(std::optional(own), rate);
}

// Reports shots that always score or always miss.
void CheckRates(Content& content, const SkillAttr& skill) {
    const auto* const finish = std::ranges::find(kFinishes, skill.command(), &Finish::command);
    if (finish == std::end(kFinishes)) return;
    // This sees only mistakes that are already in the report, so whatever checks Hedging has to
    // run before CheckSkills().
    if (content.report.CountIn(content.WholeFile("Hedging").file) > 0) return;  // its mistakes make all rates wrong
    const HedgingValues& hedge = Content::Table<HedgingConfig>().values();
    for (const SkillLevel& level : skill.levels) {
        const SkillSpec* const own = level.parameters.Find(finish->rate);
        const SourceTable::Row* const row = LevelRow(content, skill.id, level.level);
        if (!own || !row) continue;  // CheckLevels() reports this
        // The factors depend on the area, so the same skill can be fine from one area and hopeless
        // from another. Each area is therefore tested with the roles' attributes.
        for (const uint32_t area : skill.area) {
            const auto factors = ShotRate::FactorsFor(finish->kind, static_cast<core::Area>(area), &skill, hedge);
            for (const auto& [id, role] : Content::Table<BaseDataConfig>().roleBaseDatas) {
                const IM::PrecNumber rate = RateOf(role, factors, *own);
                // Both limits are excluded: a rate of 0 always misses and a rate of 1 always
                // scores. Below, a rate that isn't above 0 is called a miss, and what remains is
                // at least 1.
                if (rate > IM::PrecNumber::zero && rate < IM::PrecNumber::one) continue;
                content.report.Add(row->At("special_parameter"), "From area {0}, player {1} always {2} with {3}.", area,
                                   id, rate > IM::PrecNumber::zero ? "scores" : "misses", skill.nameKey());
                // One player is enough to show the mistake. Without this, a wrong parameter could
                // be reported once for each role.
                break;
            }
        }
    }
}

void CheckSkillRows(Content& content) {
    const auto& table = Content::Table<SkillConfig>();
    for (const auto& row : content.Source("SkillAttr").rows()) {
        const SkillAttr* skill = table.skills.Find(ParseOr<uint32_t>(row.Cell("id")));
        // The checks below need the parsed skill, so a row without one is passed over.
        if (!skill) continue;
        // The command is a number from the table turned into an enum value, which needn't be one
        // of those declared. An empty name shows that it isn't.
        if (EnumName(skill->command()).empty()) {
            content.report.Add(row.At("actiontype"), "There is no command {0}.", skill->action_type);
        }
        if (!row.Cell("actions").empty()) {
            // Actions are separated by a slash here, not by & as in most lists of these checks. An
            // empty cell is a mistake only for an active skill, which the branch below reports.
            for (const std::string_view id : Split(row.Cell("actions"), '/')) {
                if (!table.actions.Contains(ParseOr<uint32_t>(id))) {
                    content.report.Add(row.At("actions"), "SkillAction has no action {0}.", id);
                }
            }
        } else if (skill->type == SkillType::ACTIVE) {
            content.report.Add(row.At("actions"), "An active skill needs an action.");
        }
        if (skill->command() == Command::Shoot && skill->area.empty()) {
            content.report.Add(row.At("use_area"), "A shot needs the areas from which it is possible.");
        }
        // The number must be exact, since the place of an action in the list stands for its
        // direction. The count is taken from the parsed skill, not from the cell.
        if (skill->command() == Command::Rebound && skill->type == SkillType::ACTIVE && skill->actions.size() != 4) {
            content.report.Add(row.At("actions"), "A rebound needs four actions: front, left, back, right.");
        }
        // Comes with the two checks below, which pass over levels without a row, because this one
        // reports the levels missing up to maxLevel.
        CheckLevels(content, row, *skill);
        CheckParameterNames(content, *skill);
        CheckRates(content, *skill);
    }
    if (!table.skills.Contains(7003)) {
        content.report.Add(content.WholeFile("SkillAttr"),
                           "Skill 7003, the standard shot, is missing. It is used when no other shot is possible.");
    }
    // The opposite direction to CheckLevels(): that looks for skills without their levels, and
    // this for levels whose skill doesn't exist.
    for (const auto& row : content.Source("SkillLevel").rows()) {
        if (!table.skills.Contains(ParseOr<uint32_t>(row.Cell("id")))) {
            content.report.Add(row.At("id"), "SkillAttr has no skill {0}.", row.Cell("id"));
        }
    }
}

void CheckActionRows(Content& content) {
    const auto& clips = Content::Table<AnimationSampleManager>().m_datas;
    const auto& table = Content::Table<SkillConfig>();
    for (const auto& row : content.Source("SkillAction").rows()) {
        const SkillAction* action = table.actions.Find(ParseOr<uint32_t>(row.Cell("id")));
        if (!action) continue;
        for (const Name clip : action->clipNames) {
            // A clip must exist for all body types, because players of either type may perform the
            // action. The index starts at 0 but body types at 1, so a clip missing from clips[0]
            // is reported for body type 1.
            for (size_t body = 0; body < clips.size(); ++body) {
                if (clips[body].Find(clip)) continue;
                content.report.Add(row.At("action_id"), "There is no clip \"{0}\" for body type {1}.", clip, body + 1);
            }
        }
        // The effects are looked up by number in the parsed table. A wrong one is reported at the
        // cell Effects_id, which may hold several, so the message names the number.
        for (const uint32_t effect : action->skillEffects) {
            if (!table.skillEffectItems.Contains(effect)) {
                content.report.Add(row.At("Effects_id"), "SkillEffects has no effect {0}.", effect);
            }
        }
    }
}

}  // namespace

// The first part starts from the skills and makes sure that their actions exist; the second goes
// through all actions, even those that no skill uses, and checks their clips and effects.
void CheckSkills(Content& content) {
    CheckSkillRows(content);
    CheckActionRows(content);
}

}  // namespace hc::datacheck
