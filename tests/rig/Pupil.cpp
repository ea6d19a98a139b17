/*
 * Turns the state of a lesson into touches, one decision per frame. Decide() first lets
 * TapDialogue() clear what blocks the lesson, then hands over to Follow() for a tutorial step, to
 * Drill() for a single exercise, or to the ScriptedPerson when the match is free. Those methods
 * only steer the stick and one button through thumbs(). The state kept between frames is whether
 * Hammer() is pressing and when Shoot was last pressed and released, so Decide() has to run once
 * for each frame.
 */
#include "tests/rig/Pupil.h"

#include <algorithm>

#include "client/practice/drills/BallDrills.h"
#include "client/practice/drills/DuelDrills.h"
#include "client/practice/drills/PractiseBehaviourSkillGuide.h"
#include "client/practice/match/MatchEngine.h"
#include "client/practice/oneonone/GameMatch_Guide1ON1.h"
#include "client/practice/tutorial/PractiseBehaviourGuide.h"
#include "client/session/Client.h"
#include "client/views/MatchView.h"
#include "client/views/ViewSpace.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/actions/ReboundHelper.h"
#include "matchcore/actions/ShootStrength.h"
#include "schema/msg/Newcomer.h"
#include "stage/objects/World.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {

namespace {

constexpr Vector2 kBehindTheLine = {0, 4};

Vector2 OnFloor(Vector3 place) {
    return {place.x, place.z};
}

// RunTo() compares this with places on the stage, so the match's position has to go through
// ToStage() before its height is dropped.
Vector2 PlaceOf(const Player& player) {
    return OnFloor(ToStage(player.position()));
}

template <class Kind>
bool Is(const PractiseBehaviour& drill) {
    return dynamic_cast<const Kind*>(&drill) != nullptr;
}

}  // namespace

PractiseBehaviour* Pupil::Lesson() {
    // The cast also gives nullptr if the current match is of another kind, so callers can ask at
    // any time.
    const auto* const match = dynamic_cast<GameMatch_Practise*>(CurrentMatch());
    PractiseBehaviour* const lesson = match && match->running ? match->practise_behaviour() : nullptr;
    return lesson && lesson->isRunning() ? lesson : nullptr;
}

const PractiseStep* Pupil::Step() {
    const auto* const tutorial = dynamic_cast<const PractiseBehaviourGuide*>(Lesson());
    return tutorial ? tutorial->curStep() : nullptr;
}

bool Pupil::IsGuided() {
    const auto* const duel = dynamic_cast<GameMatch_Guide1ON1*>(CurrentMatch());
    return Step() || (duel && duel->enableGuide && duel->mGuideStep() != GuideStep1ON1::Done);
}

void Pupil::LearnUntil(const std::function<bool()>& condition, double seconds, std::string_view what, CallSite caller) {
    // The condition is tested before he moves, so he presses nothing more in the frame in which it
    // becomes true.
    const auto isDone = [&] {
        if (condition()) return true;
        Decide();
        return false;
    };
    m_client.RunUntil(isDone, seconds, what, caller);
    thumbs().LetGo();
}

std::vector<uint32_t> Pupil::Reported() const {
    std::vector<uint32_t> steps;
    for (const std::string& body : m_client.servers().Heard(msg::MsgID::FirstFightGuideModuleReqID)) {
        steps.push_back(Decode<msg::FirstFightGuideModuleReq>(body).sub_id);
    }
    return steps;
}

bool Pupil::TapDialogue() {
    const bool isSpoken = m_client.IsShown("DialogShowRight") || m_client.IsShown("DialogShowLeft");
    if (!isSpoken && !m_client.IsShown("UIPractise(Clone)/Tip/Arrow")) return false;
    constexpr int kFinger = 7;
    // Lets go of the controls and waits half a second before the tap. The finger goes down and up
    // in separate frames, so that the client sees both. This method runs frames itself, so time
    // has passed when it returns true.
    thumbs().LetGo();
    m_client.Run(0.5);
    m_client.FingerDown(kFinger, m_client.setup.screen * 0.5f);
    m_client.Frame();
    m_client.FingerUp(kFinger);
    m_client.Frame();
    return true;
}

void Pupil::Decide() {
    const MatchView* const view = MatchView::Current();
    // A tap has already used up frames, so nothing else is decided in this turn.
    if (!view || !view->match()->running || !view->mainRole() || TapDialogue()) return;
    if (const PractiseStep* const step = Step()) return Follow(*step, *view->mainRole());
    if (const PractiseBehaviour* const drill = Lesson()) return Drill(*drill, *view->mainRole());
    if (!Client::Current()->pause()) return m_person.Decide();
    // The match is paused without a step or a drill, so he keeps tapping a button: Rebound if the
    // screen has one at the moment, otherwise Defense.
    Hammer(Thumbs::ButtonFor(Command::Rebound) ? Command::Rebound : Command::Defense);
}

// The first end condition decides where he runs and the first hinted action decides what he
// presses, independently of each other. Either list may be empty: then he stands still or presses
// nothing.
void Pupil::Follow(const PractiseStep& step, const Player& me) {
    const StepCondition* const goal = step.endCondition.empty() ? nullptr : &step.endCondition.front();
    const Command asked = step.hintAction.empty() ? Command::None : step.hintAction.front();
    if (goal && goal->kind == PractiseStepCondition::InDist) {
        RunTo(me, OnFloor(World::Instance().Find("PracticeMarkers(Clone)/" + goal->target)->transform.position()));
    } else if (goal && goal->kind == PractiseStepCondition::EnterArea) {
        RunTo(me, kBehindTheLine);
    } else if (std::ranges::count(step.failCondition, PractiseStepCondition::EnterState, &StepCondition::kind) > 0 &&
               asked == Command::Shoot) {
        RunTo(me, OnFloor(ToStage(BasketPoint(*me.match))));  // the step fails if he stands still before he scores
    } else {
        thumbs().Push({});
    }
    asked == Command::Shoot ? Shoot(me) : Hammer(asked);
}

void Pupil::Drill(const PractiseBehaviour& drill, const Player& me) {
    const GameMatch& match = *me.match;
    const UBasketball& ball = *match.mCurScene->mBall();
    const Vector2 rim = OnFloor(ToStage(match.mCurScene->mBasket->m_vShootTarget()));
    // While the match is paused, the block and rebound drills get their button at once, without a
    // look at the ball or the rival.
    const bool isHeld = Client::Current()->pause();
    if (Is<PractiseBehaviourMove>(drill)) {
        RunTo(me, OnFloor(World::Instance().Find("Position(Clone)")
                              ? World::Instance().Find("Position(Clone)")->transform.position()
                              : Vector3()));
    } else if (Is<PractiseBehaviourPass>(drill)) {
        Hammer(me.m_bWithBall() ? Command::Pass : Command::RequireBall);
    } else if (Is<PractiseBehaviourShoot>(drill)) {
        Shoot(me);
    } else if (Is<PractiseBehaviourLayupDunk>(drill) || Is<PractiseBehaviourSkillGuide>(drill)) {
        const float takeOff = Is<PractiseBehaviourLayupDunk>(drill) ? 2.8f : 3.6f;
        // Running to his own place gives a way of zero, which centres the stick. Without the ball
        // he therefore waits. With it he runs to the rim and taps Shoot within the distance: at
        // 3.0 from the rim he already shoots in the skill guide, but runs on in the layup drill.
        RunTo(me, me.m_bWithBall() ? rim : PlaceOf(me));
        Hammer(me.m_bWithBall() && Distance(PlaceOf(me), rim) < takeOff ? Command::Shoot : Command::None);
    } else if (Is<PractiseBehaviourBlock>(drill)) {
        const Player& rival = *me.rivalTeam()->GetMember(0);
        Hammer(isHeld || (IsIn(rival, PlayerStateType::eLayup) && rival.m_blockable->blockable()) ? Command::Block
                                                                                                  : Command::None);
    } else if (Is<PractiseBehaviourRebound>(drill)) {
        RunTo(me, ball.m_ballState() == BallState::eRebound && !isHeld ? OnFloor(ToStage(ball.m_reboundPlacement))
                                                                       : PlaceOf(me));
        Hammer(isHeld || ReboundHelper::InReboundRange(me, nullptr, PlayerStateType::eRebound) ? Command::Rebound
                                                                                               : Command::None);
    }
}

void Pupil::RunTo(const Player& me, Vector2 place) {
    const Vector2 way = place - PlaceOf(me);
    // Within 0.3 of the place the stick is centred, otherwise he would run back and forth over it.
    thumbs().Push(Length(way) < 0.3f ? Vector2() : way);
}

void Pupil::Hammer(Command command) {
    // Alternate presses would cut a timed shot short, so Shoot goes to the habit if one is set.
    if (command == Command::Shoot && secondsOfShot > 0) return ShootByHabit();
    // A press that comes too early is simply repeated two frames later, so callers needn't know
    // when the match begins to accept the command.
    m_isPressing = !m_isPressing;
    thumbs().Hold(m_isPressing ? command : Command::None);
}

void Pupil::Shoot(const Player& me) {
    if (secondsOfShot > 0) return ShootByHabit();
    constexpr float kNearTheTop = 0.93f;
    const ShootStrength& bar = *me.shootStrength;
    // Before a shot has begun, bar.unfinished is false and he holds the button. He lets go above
    // 0.93, so at 0.90 he holds on and at 0.95 he releases. If the bar has stopped but is still
    // unfinished, he keeps the button up.
    const bool isTime = bar.unfinished && (!bar.running() || static_cast<float>(bar.ratio_show()) > kNearTheTop);
    thumbs().Hold(me.m_bWithBall() && !isTime ? Command::Shoot : Command::None);
}

void Pupil::ShootByHabit() {
    constexpr double kPause = 1;
    const double now = Clock::Seconds();
    // While the button is up, m_pressed follows the clock, so the hold is counted from the press.
    // With secondsOfShot at 0.5, a press at 10 s sets m_letGo at 10.5, the pause lasts until 11.5,
    // and then the next press begins.
    if (thumbs().held() != Command::Shoot) m_pressed = now;
    if (now >= m_pressed + secondsOfShot) m_letGo = now;
    thumbs().Hold(now < m_letGo + kPause ? Command::None : Command::Shoot);
}

}  // namespace hc
