// Checks clips: those that the engine uses by name must exist, and must have the key frames and events that actions
// wait for.
#include <algorithm>

#include "base/Text.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/config/GameMatchConfig.h"
#include "matchcore/config/SkillConfig.h"
#include "tools/datacheck/checks/Checks.h"
#include "tools/datacheck/checks/Content.h"

namespace hc::datacheck {

namespace {

enum class Play { Once, Loop };

// Clips that the engine plays by a fixed name, because all players run, fall and catch in the same way.
struct FixedClips {
    // Separated by single spaces, because CheckFixed() splits the list there.
    std::string_view names;
    Play play;
    std::string_view use;
    const char* family = "";  // the family in AnimInfo that must have the key frame
    // If this or the event is empty, CheckFixed() skips that requirement.
    const char* keyFrame = "";
    const char* event = "";  // an event that the clip itself must have
};
constexpr FixedClips kFixedClips[] = {
    {"stand defense standWithBallL standWithBallR standWithBallLR", Play::Loop, "standing"},
    {"run_C run_PG backward rush", Play::Loop, "running"},
    {"runWithBallL_C runWithBallR_C runWithBallL_PG runWithBallR_PG rushWithBallL rushWithBallR runSwitchHandLR "
     "runSwitchHandRL",
     Play::Loop, "dribbling"},
    {"defenseStand defenseForward defenseLeft defenseRight defenseBackward", Play::Loop, "defending"},
    {"defencseCrossL defencseCrossR", Play::Once, "reading a crossover", "CrossOver", "block"},
    {"disturb", Play::Once, "contesting a shot"},
    {"fall fallingbig fallingBack knockedWithBallL knockedWithBallR knockedWithoutBall blockjiangzhi spasticityL "
     "spasticityR spasticityGroundL spasticityGroundR",
     Play::Once, "being hit"},
    {"fallLostBall stolen", Play::Once, "losing the ball", "", "", "OnLostBall"},
    {"passBallLRChest passBallLRHead passL passR passOne passBounce passBounceR passBounceRL passback passjiao",
     Play::Once, "passing", "Pass", "OnPass"},
    {"runcatchball runcatchballR runcatchballL runcatchballBL runcatchballBR runJumpCatchBallRHand "
     "runJumpCatchBallLHand",
     Play::Once, "catching", "Catch", "OnCatch", "OnCatchBall"},
    {"jieqiujiangzhi jieqiumiss", Play::Once, "fumbling a far throw"},
    {"requireBallStand", Play::Once, "calling for the ball"},
    {"pickuphigh pickup pickuplow pickWithFoot", Play::Once, "picking the ball up", "PickBall", "OnPickUp"},
    {"unrebound unrebtouch", Play::Once, "missing a rebound"},
    {"passAlleyOopF passAlleyOopB passAlleyOopL passAlleyOopR", Play::Once, "throwing a lob", "AlleyoopPass",
     "OnPassBall"},
    {"dunkAlleyOopF dunkAlleyOopB dunkAlleyOopL dunkAlleyOopR", Play::Once, "finishing a lob", "AlleyoopDunk",
     "OnCatchBall"},
    {"pickandrollL pickandrollR bepickandrollL bepickandrollR bepickandrollB", Play::Once, "screens"},
    {"boxoutStand boxoutF boxoutB boxoutL boxoutR", Play::Loop, "boxing out"},
    {"boxoutPushF boxoutPushL boxoutPushR boxoutStagger boxoutStaggerBack boxoutFall boxoutFallBack", Play::Once,
     "boxing out"},
    {"clutchRunL clutchRunR clutchAdvanceL clutchAdvanceR clutchBlockL clutchBlockR", Play::Loop, "the post"},
    {"clutchdao backToStandL backToStandR backTurnRunLL backTurnRunLR backTurnRunRL backTurnRunRR", Play::Once,
     "the post"},
};

// A key frame or an event that every clip needs if its skill has this command. AnimInfo lists a clip's key frames
// separately for each family. The clip needs this key frame in at least one of `families`.
struct SkillMoment {
    Command command;
    std::string_view families;
    const char* keyFrame;
    const char* event = "";
};
// A command may have several rows, and a clip must satisfy each of them: one for Command::Shoot
// needs OnShoot, OnPrepareToShoot and blockable. A row without a key frame, such as that of
// Command::Steal, asks only for an event.
constexpr SkillMoment kSkillMoments[] = {
    {Command::Shoot, "Shoot", "OnShoot"},
    {Command::Shoot, "Shoot", "OnPrepareToShoot"},
    {Command::Shoot, "Shoot", "blockable"},
    {Command::Layup, "Layup_Near Layup_Far", "OnLayupShot"},
    {Command::Layup, "Layup_Near Layup_Far", "OnLeaveGround"},
    {Command::Layup, "Layup_Near Layup_Far", "blockable"},
    {Command::Dunk, "Dunk_Near Dunk_Far", "OnDunk"},
    {Command::Dunk, "Dunk_Near Dunk_Far", "Root2BallOffSet"},
    {Command::Dunk, "Dunk_Near Dunk_Far", "blockable"},
    {Command::FollowingDunk, "FollowingDunk", "OnCatchBall"},
    {Command::FollowingDunk, "FollowingDunk", "OnDunk"},
    {Command::AlleyoopDunk, "AlleyoopDunk", "OnCatchBall"},
    {Command::AlleyoopDunk, "AlleyoopDunk", "OnDunk"},
    {Command::Alleyoop, "AlleyoopPass", "OnPassBall"},
    {Command::Pass, "Pass", "OnPass"},
    {Command::Block, "Block", "OnBlock"},
    {Command::Rebound, "Rebound", "OnRebound"},
    {Command::ReboundingBall, "ReboundingBall", "OnRebound"},
    {Command::Interception, "Interception", "OnBlock"},
    {Command::BodyThrowCatch, "Catch", "OnCatch"},
    {Command::Steal, "", "", "OnSteal"},
};

// Checks clips against the tables of one body. It holds references to the report and to the loaded
// tables, so it must not outlive them.
class ClipCheck {
public:
    // Bodies count from 0 in the tables but from 1 in the file names: body 0 has AnimationSampleB1
    // and AnimInfo1. The caller must make sure that m_datas has an entry for this body, because
    // the constructor indexes it directly.
    ClipCheck(Content& content, size_t body)
        : m_report(content.report)
        , m_clips(Content::Table<AnimationSampleManager>().m_datas[body])
        , m_families(Content::Table<GameMatchConfig>().playerAttributes[body].animItemAttrs)
        , m_clipFile(content.WholeFile(Format("AnimationSampleB{0}", body + 1)))
        , m_momentFile(content.WholeFile(Format("AnimInfo{0}", body + 1))) {}

    // Takes the names one by one, so a missing clip doesn't keep the others in the same row from
    // being checked. Wrap modes and events are reported in the file of clips, key frames in
    // AnimInfo, since that is where each is looked up.
    void CheckFixed(const FixedClips& fixed) {
        for (const std::string_view name : Split(fixed.names, ' ')) {
            const Name clip(name);
            const auto* data = m_clips.Find(clip);
            if (!data) {
                m_report.Add(m_clipFile, "The clip {0} is missing, which every player needs for {1}.", name, fixed.use);
                // The steps below read the clip's data, so there is nothing more to check without
                // it.
                continue;
            }
            const auto wrap = fixed.play == Play::Loop ? AnimationWrapMode::Loop : AnimationWrapMode::Once;
            // data points to the map's entry, which is itself a pointer, hence the two steps to
            // reach the clip.
            if ((*data)->wrapMode != wrap)
                m_report.Add(m_clipFile, "The clip {0} needs the wrap mode {1}.", name, wrap);
            if (*fixed.keyFrame) RequireKeyFrame(m_momentFile, clip, fixed.family, fixed.keyFrame);
            if (*fixed.event) RequireEvent(m_clipFile, clip, fixed.event);
        }
    }

    // Does for a skill's clip what CheckFixed() does for a fixed one, but reports at the given
    // place, the action that uses the clip. The wrap mode isn't checked here.
    void CheckSkill(const SourceLocation& place, Name clip, const SkillMoment& moment) {
        // This also keeps the precondition of RequireEvent(), which dereferences the clip that it
        // looks up.
        if (!m_clips.Find(clip)) return;  // CheckActionRows() reports this
        if (*moment.keyFrame) RequireKeyFrame(place, clip, moment.families, moment.keyFrame);
        if (*moment.event) RequireEvent(place, clip, moment.event);
    }

private:
    // Searches the families in turn and stops at the first that has the key frame for this clip.
    // With "Layup_Near Layup_Far", a clip that is listed only in Layup_Far passes if it has the
    // key frame there. A family that doesn't exist or doesn't list the clip counts as one without
    // the key frame, so a call makes one report at most.
    void RequireKeyFrame(const SourceLocation& place, Name clip, std::string_view families, const char* keyFrame) {
        for (const std::string_view family : Split(families, ' ')) {
            const AnimFamily* clips = m_families.Find(Name(family));
            const auto* attr = clips ? clips->Find(clip) : nullptr;
            if (attr && (*attr)->GetKeyFrame(Name(keyFrame))) return;
        }
        // Names the AnimInfo file because the place may be an action, which doesn't tell which
        // body's file lacks the key frame.
        m_report.Add(place, "The clip {0} needs a key frame \"{1}\" in {2} under {3}.", clip, keyFrame,
                     m_momentFile.file, families);
    }

    // The clip must be in m_clips, which both callers test first.
    void RequireEvent(const SourceLocation& place, Name clip, const char* event) {
        const auto& events = (*m_clips.Find(clip))->eventDatas;
        // The capture makes the Name once, not again for each event.
        const bool isThere = std::any_of(events.begin(), events.end(), [name = Name(event)](const AnimEventData& data) {
            return data.funcName == name;
        });
        if (!isThere) m_report.Add(place, "The clip {0} needs an event \"{1}\".", clip, event);
    }

    Report& m_report;
    const NameMap<std::unique_ptr<AnimData>>& m_clips;
    const NameMap<AnimFamily>& m_families;
    SourceLocation m_clipFile, m_momentFile;
};

}  // namespace

// Checks two bodies, because each has its own clips and key frames. An action's clips are
// therefore tested against the tables of each body that has clips.
void CheckClips(Content& content) {
    const auto& skills = Content::Table<SkillConfig>().skills;
    for (size_t body = 0; body < 2; ++body) {
        // Must come before the ClipCheck below, whose constructor uses this entry. The other body
        // is still checked.
        if (body >= Content::Table<AnimationSampleManager>().m_datas.size()) {
            content.report.Add(content.WholeFile(Format("AnimationSampleB{0}", body + 1)), "This file has no clips.");
            continue;
        }
        ClipCheck check(content, body);
        for (const FixedClips& fixed : kFixedClips) check.CheckFixed(fixed);
        for (const auto& [_, skill] : skills) {
            for (const SkillAction* action : skill.actions) {
                const SourceLocation place =
                    content.Source("SkillAction").At("id", std::to_string(action->id), "action_id");
                for (const SkillMoment& moment : kSkillMoments) {
                    // A skill whose command has no row in kSkillMoments needs nothing here; one
                    // with several rows is checked once for each.
                    if (moment.command != skill.command()) continue;
                    for (const Name clip : action->clipNames) check.CheckSkill(place, clip, moment);
                }
            }
        }
    }
}

}  // namespace hc::datacheck
