/*
 * Takes the pupil through a chain of stages, where m_step decides which taps and commands count.
 * The explanation popup's button starts Play, a failure leads to Retutor and a tap from there back
 * to Play, while the end of the taught dunk leads to Praise, Ending and finally FreePlay.
 * GameUpdate() judges jumps and failures turn by turn, using the miss flag that the ball's
 * listeners set; the player's state listener notices the end of the dunk. OnFirstStart() has to
 * run before OnStart(), because the stages use the indicators and listeners that it creates.
 */
#include "client/practice/drills/PractiseBehaviourSkillGuide.h"

#include "client/common/Texts.h"
#include "client/halltables/PractiseConfig.h"
#include "client/hud/HudParts.h"
#include "client/hud/input/UController.h"
#include "client/practice/LessonStatistics.h"
#include "client/practice/guide/GuideSystem.h"
#include "client/practice/match/MatchEngine.h"
#include "client/practice/match/MatchView_Practise.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/script/LuaComponent.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/Client.h"
#include "client/session/match/OfflineMatchData.h"
#include "client/ui/CatchAndLog.h"
#include "client/ui/Popups.h"
#include "client/ui/Screens.h"
#include "client/views/ViewSpace.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/config/SkillConfig.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/Animator.h"
#include "stage/play/ClipPlayer.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

using CommonFunction::GetConstString;

// The numeric values are part of what is reported, so reordering the names or inserting one before
// others changes the records. GaveUp is fixed at 8 and doesn't follow Left, which is 5.
enum class Stage : uint32_t { Started, Explained, Succeeded, WentOn, LeftAfterPraise, Left, GaveUp = 8 };

// Parts of other screens' templates, which the lesson uses if its own popup or hint is missing.
constexpr std::array kPraiseParts = {"Window/Message", "Window/goout_btn", "Window/continue_btn"};
constexpr std::array kUnusedTipParts = {"Button", "SecondButton", "Instructor", "Frame/Arrow"};

// Sends the sum of the base number and the stage: Started goes out as 1000000 and GaveUp as
// 1000008.
void Report(Stage stage) {
    constexpr uint32_t kFirstRecord = 1000000;
    LessonStatistics::SendStep(kFirstRecord + static_cast<uint32_t>(stage));
}

}  // namespace

// Takes the first entry whose part before the colon equals the name, and looks up the part after
// it as a text key. Entries without a colon are skipped.
std::string PractiseBehaviourSkillGuide::TipNamed(std::string_view name) const {
    for (const std::string& tip : practise().tips) {
        const auto parts = Split(tip, ':');
        if (parts.size() > 1 && parts[0] == name) return GetConstString(parts[1]);
    }
    throw MissingError(Format("The skill guide has no tip {0}.", name));
}

// ---- setting up

void PractiseBehaviourSkillGuide::OnFirstStart() {
    MatchView_Practise& view = matchView();
    view.HideTitle();
    view.HideBackButton();
    view.onTipClick = [this] { OnTipClick(); };
    // Assigns the flag instead of only raising it: a ball event outside Play, or after the taught
    // dunk has begun, leaves it false. GameUpdate() reads it in a later turn and starts the
    // correction.
    const auto onMiss = [this](UBasketball*) { m_hasMissed = m_step == Step::Play && !jumpedInRightArea; };
    m_subscriptions.push_back(ball().onGrab.Add(onMiss));
    m_subscriptions.push_back(ball().onHitGround.Add(onMiss));
    // This also removes the correction that Step_Play() leaves on the screen.
    m_subscriptions.push_back(ball().onShoot.Add([this](UBasketball*) { matchView().HideGuideTip(); }));
    mainRole().m_StateMachine->AddListener(this, 0);
    EnsureTomahawkDunk();
    ShowIndicators();
}

// Makes the shoot button choose only dunks, and nearly always the tomahawk dunk: it gets more weight than all others
// together.
void PractiseBehaviourSkillGuide::EnsureTomahawkDunk() {
    constexpr IM::Number kOutweighing = IM::Number::FromInt(100'000);
    Player& pupil = mainRole();
    pupil.m_inputDispatcher->DisableCommand(Command::Shoot);
    pupil.m_inputDispatcher->DisableCommand(Command::Layup);
    for (const auto& skill : pupil.m_skillSystem->instances()) {
        // If no skill has this ID, m_taught stays nullptr and the band keeps its initial bounds.
        if (skill->skill->id != OfflineMatchData::SKILL_ID) continue;
        m_taught = skill.get();
        skill->raisedWeight = kOutweighing;
        innerDist = pupil.GetSkillSpecValue(SkillSpecParam::eDunk_dist_min, skill.get());
        outerDist = pupil.GetSkillSpecValue(SkillSpecParam::eDunk_dist_max, skill.get());
    }
}

void PractiseBehaviourSkillGuide::ShowIndicators() {
    MatchView_Practise& view = matchView();
    // Stands in for the view's own back button, which OnFirstStart() has hidden. This one asks
    // before leaving, and Step_Ending() later points at it.
    tmBackButton = props.Show("Prefab/GUI/ButtonPause", view.backButtonPlace());
    AddClick(*tmBackButton, [this](SceneObject&) { OnClickButtonBack(); });
    // Hangs from the player's view and so moves with him; OnLateUpdate() only has to turn it.
    circle2 = props.Show("Prefab/Indicator/Circle2", view.GetPlayerView(mainRole().index)->sceneObject());
    joystickIndicator =
        props.Show("Prefab/Effect/UiUse/UI_Yaogan", &PartOf(*view.m_uiController->joystick, "JoyStickBase"));
    areaIndicator = props.Show("Prefab/Indicator/pre_SkillGuideArea");
    areaIndicator->transform.set_position(areaIndicator->transform.position() + Vector3::up * 0.02f);
    const SceneObject& tip = props.CreateUIEffect("Prefab/GUI/TipOnScene", areaIndicator->child(0));
    PartOf(tip, "BG").SetActive(false);
    PartOf<Label>(tip, "Tip").set_text(TipNamed("AreaTip"));
}

void PractiseBehaviourSkillGuide::OnStart() {
    _free_mode = false;
    PractiseBehaviour::OnStart();
    Report(Stage::Started);
    Step_Tutor();
}

bool PractiseBehaviourSkillGuide::ResetPlayerPos() {
    mainRole().set_position(match->tables->points.BeginPos.offenses_transform.at(1).position);
    // The position must be set first, since the direction to the basket depends on where he
    // stands.
    mainRole().FaceTo(BasketPoint(*match));
    return true;
}

// Shoot is the only command that ever passes, and only in Play and FreePlay. Once the pupil has
// been corrected, Play also demands that he stand within the band.
bool PractiseBehaviourSkillGuide::IsCommandValid(Command command) const {
    if (command != Command::Shoot || (IsHelped() && !IsInBand())) return false;
    return m_step == Step::Play || m_step == Step::FreePlay;
}

// ---- the stages

void PractiseBehaviourSkillGuide::StartOver() {
    // Clears what belongs to a single try. The flags completed and m_hasBeenCorrected are left
    // alone, so a success or a correction holds for the rest of the lesson.
    match->m_stateMachine->SetState(MatchStateType::eBegin, true);
    jumped = jumpedInRightArea = m_hasMissed = false;
}

void PractiseBehaviourSkillGuide::Say(std::string_view name) const {
    matchView().ShowGuideTip();
    matchView().set_tip(TipNamed(name));
    matchView().ShowTipArrow();
}

// The area's XML template may be animated by an Animator, by clips alone, or not at all.
void PractiseBehaviourSkillGuide::SetAreaSpeed(float speed) const {
    // The speed of a clip belongs to its playing state, which the player finds by the clip's name,
    // so without an Animator each clip has to be set on its own.
    if (auto* const animator = areaIndicator->GetComponent<Animator>()) {
        animator->speed = speed;
    } else if (const auto* const player = areaIndicator->GetComponent<ClipPlayer>()) {
        for (const auto& clip : player->clips()) player->Find(clip->name)->speed = speed;
    }
}

void PractiseBehaviourSkillGuide::Step_Tutor() {
    // Set before StartOver(), so that ball events during the restart don't count as a miss.
    m_step = Step::Tutor;
    StartOver();
    EnableInput(false);
    matchView().HideGuideTip();
    guideDunk = props.ShowOnScreen("Prefab/GUI/UIGuide");
    ResourceLoadManager::Instance().SetSpriteName(&PartOf<Sprite>(*guideDunk, "Middle/Texture"), "Atlas/bg/tbg3",
                                                  "bg_guide_1");
    AddClick(PartOf(*guideDunk, "Button"), [this](SceneObject&) { Step_Play(); });
    Report(Stage::Explained);
}

void PractiseBehaviourSkillGuide::Step_Play() {
    StartOver();
    // A correction stays on the screen until he shoots.
    m_hasBeenCorrected ? matchView().HideTipArrow() : matchView().HideGuideTip();
    // The popup is there only when the stage follows Step_Tutor(), not after a correction.
    if (guideDunk) guideDunk->Destroy();
    EnableInput(true);
    // Set last: while the match restarts, the earlier stage still applies, in which
    // IsCommandValid() refuses every command and onMiss records nothing.
    m_step = Step::Play;
}

void PractiseBehaviourSkillGuide::Step_Retutor() {
    m_step = Step::Retutor;
    // Never reset, so every later try in Play is a helped one, and Step_Play() keeps the tip on
    // the screen.
    m_hasBeenCorrected = true;
    StartOver();
    Say("Retutor");
    EnableInput(false);
    // The area stays at triple speed through the following tries, until Step_Praise() sets it back
    // to 1.
    SetAreaSpeed(3);
}

void PractiseBehaviourSkillGuide::Step_Praise() {
    m_step = Step::Praise;
    EnableInput(false);
    SceneObject* popup = props.Show("Prefab/GUI/SkillGuidePraise", &BasePanel());
    // If the lesson's own popup can't be shown, the pause screen's template takes its place,
    // provided that it has all the parts that FillPraise() needs. If that fails too, the lesson
    // goes straight on to Ending.
    if (!popup) popup = ShowInstead("Prefab/GUI/UIPause", kPraiseParts, BasePanel());
    if (popup) FillPraise(*popup);
    SetAreaSpeed(1);
    Report(Stage::Succeeded);
    // Signals the end of the practice already here, whichever button he presses next. That is why
    // leaving later calls onOver() only for an uncompleted lesson.
    onOver();
    if (!popup) Step_Ending();  // otherwise a button in the popup calls Step_Ending()
}

void PractiseBehaviourSkillGuide::FillPraise(SceneObject& popup) {
    PartOf<Label>(popup, "Window/Message").set_text(TipNamed("Praise"));
    // In a template borrowed from another screen, these parts may be switched off.
    for (const char* part : kPraiseParts) ShowPart(popup, part, true);
    AddClick(PartOf(popup, "Window/goout_btn"), [&popup](SceneObject&) {
        popup.Destroy();
        Report(Stage::LeftAfterPraise);
        ReturnToHall();
    });
    AddClick(PartOf(popup, "Window/continue_btn"), [this, &popup](SceneObject&) {
        popup.Destroy();
        Report(Stage::WentOn);
        Step_Ending();
    });
}

void PractiseBehaviourSkillGuide::Step_Ending() {
    m_step = Step::Ending;
    Say("Ending");
    // Without the button there is nothing to point at, but the tip is already shown and a tap on
    // it still starts free play.
    if (!tmBackButton) return;
    GuideSystem::Instance().Init();
    GuideSystem::Instance().overlay.AddControlEffect({ControlEffect::BlinkArea}, {}, {}, *tmBackButton,
                                                     tmBackButton->GetComponent<Widget>());
    m_exitHint = props.Show("Prefab/GUI/TipAtButton", tmBackButton.get());
    if (!m_exitHint) m_exitHint = ShowTipAsExitHint();
    if (m_exitHint) PartOf<Label>(*m_exitHint, "Tip").set_text(TipNamed("ExitButtonTip"));
}

SceneObject* PractiseBehaviourSkillGuide::ShowTipAsExitHint() {
    SceneObject* const hint = ShowInstead("Prefab/GUI/GuideTip_3", kUnusedTipParts, *tmBackButton);
    if (!hint) return nullptr;
    for (const char* part : kUnusedTipParts) ShowPart(*hint, part, false);
    Label& words = PartOf<Label>(*hint, "Tip");
    // The label grows with its text. With the pivot at the top left, it extends to the right and
    // downwards from the position set below.
    words.set_overflow(Overflow::ResizeFreely);
    words.set_pivot(Pivot::TopLeft);
    words.transform().set_localPosition({5, -95, 0});
    return hint;
}

SceneObject* PractiseBehaviourSkillGuide::ShowInstead(std::string_view path, std::span<const char* const> parts,
                                                      SceneObject& parent) {
    constexpr int kInFront = 10000;
    const SceneObject* const original =
        ResourceLoadManager::Instance().LoadPrefab(path, true, ResourceTag::etGameMatch);
    const auto isThere = [original](const char* part) { return original && original->Find(part); };
    // A template that couldn't be loaded fails this test as well, because isThere is then false
    // for each part. Checking before Show() means that no incomplete copy ever appears.
    if (!std::ranges::all_of(parts, isThere)) return nullptr;
    SceneObject* const copy = props.Show(path, &parent);
    if (auto* const panel = copy->GetComponent<Panel>()) panel->depth = kInFront;
    return copy;
}

void PractiseBehaviourSkillGuide::Step_FreePlay() {
    // Input has been off since Step_Praise(). From here on, IsHelped() is false, so Shoot is valid
    // at any distance and failures are no longer corrected.
    matchView().HideGuideTip();
    EnableInput(true);
    m_step = Step::FreePlay;
}

void PractiseBehaviourSkillGuide::OnTipClick() {
    // Taps in other stages do nothing, for example on a correction that is still displayed during
    // Play.
    if (m_step == Step::Retutor) {
        Step_Play();
    } else if (m_step == Step::Ending) {
        Step_FreePlay();
    }
}

// ---- in play

bool PractiseBehaviourSkillGuide::IsInBand() const {
    // Height is left out, so a jump doesn't change the result. Both bounds belong to the band:
    // with bounds of 2 and 5, a distance of exactly 2 or 5 counts, but 1.9 doesn't.
    const IM::Number distance = MatchUtils::HorizonalDistance(BasketPoint(*match), mainRole().position());
    return innerDist <= distance && distance <= outerDist;
}

void PractiseBehaviourSkillGuide::GameUpdate(IM::Number deltaTime) {
    Player& pupil = mainRole();
    // Runs in the first turn in which he is off the ground. Until StartOver() clears the flag,
    // further jumps aren't judged.
    if (!jumped && !pupil.m_bOnGround) {
        jumped = true;
        matchView().HideGuideTip();
        // The cast gives nullptr if he left the ground in a state that isn't a skill, for instance
        // an ordinary jump. Such a jump doesn't count as the taught dunk.
        const auto* const state = dynamic_cast<PlayerState_Skill*>(pupil.m_StateMachine->m_curState());
        jumpedInRightArea =
            state && state->m_curExecSkill && state->m_curExecSkill->skill->id == OfflineMatchData::SKILL_ID;
        // Once true, this stays true, even if a later try fails.
        completed |= jumpedInRightArea;
        if (completed) joystickIndicator->SetActive(false);
    }
    // A tap on Shoot is a feint wherever he can't dunk. In free play, nothing else would let him go on after it.
    if (m_step == Step::FreePlay && MayNoLongerDribble(pupil)) pupil.m_bMovedWithBall = false;
    const IM::Number distance = MatchUtils::HorizonalDistance(BasketPoint(*match), pupil.position());
    const bool isDunking = IsIn(pupil, PlayerStateType::eDunk);
    const bool isInBand = IsInBand();
    const bool isTimeToShoot = isInBand && pupil.m_bWithBall() && !isDunking;
    matchView().HighlightButton(Command::Shoot, isTimeToShoot && !completed);
    // Applies in free play too, once he has been corrected.
    if (isInBand && m_hasBeenCorrected) ReplaceJumpShot(pupil, m_taught);
    // Being too far away is no failure, since he can still walk into the band. Being too near is
    // one, except during a dunk, which itself carries him past the inner bound.
    const bool hasFailed = m_hasMissed || MayNoLongerDribble(pupil) || (distance < innerDist && !isDunking);
    if (m_step == Step::Play && !jumpedInRightArea && hasFailed) return Step_Retutor();
    // Finds the turn in which he becomes ready to shoot. For the sequence false, true, true, the
    // pause begins only in the second turn; without the remembered value, it would be requested
    // again in each turn that he stays there.
    const bool wasTimeToShoot = std::exchange(m_wasTimeToShoot, isTimeToShoot);
    if (IsHelped() && isTimeToShoot && !wasTimeToShoot) m_pause.UntilPressed(matchView(), {Command::Shoot});
}

void PractiseBehaviourSkillGuide::OnExitState(PlayerState* state) {
    // Praise waits until the dunk state ends, so that the popup doesn't cut into the move. Any
    // other dunk leaves jumpedInRightArea false and earns none.
    if (state->m_eState == PlayerStateType::eDunk && m_step == Step::Play && jumpedInRightArea) Step_Praise();
}

// Both pointers show the way to the basket: one at the player's feet, one on the stick.
void PractiseBehaviourSkillGuide::OnLateUpdate(const StageTime& time) {
    if (!isRunning() || !circle2) return;
    Vector3 way = ToStage(BasketPoint(*match)) - circle2->transform.position();
    way.y = 0;
    // Directly below the basket there is no direction to point in, so both pointers keep their
    // last one.
    if (way.x == 0 && way.z == 0) return;
    circle2->transform.set_forward(way);
    // The heading about the upright axis becomes a turn in the plane of the screen with the
    // opposite sign: 90 degrees becomes -90.
    if (joystickIndicator)
        joystickIndicator->transform.set_localEulerAngles({0, 0, -circle2->transform.eulerAngles().y});
}

// ---- leaving

void PractiseBehaviourSkillGuide::OnClickButtonBack() {
    if (m_exitHint) m_exitHint->Destroy();
    // The popup may still be open when the lesson is gone, so both answers hold a Ref and check it
    // instead of capturing this. An uncompleted lesson reports GaveUp and then Left, a completed
    // one only Left.
    const auto leave = [guide = Ref<PractiseBehaviourSkillGuide>(this)](SceneObject&) {
        if (!guide) return;
        if (!guide->completed) Report(Stage::GaveUp);
        Report(Stage::Left);
        if (!guide->completed) guide->onOver();
        ReturnToHall();
    };
    const auto stay = [guide = Ref<PractiseBehaviourSkillGuide>(this)](SceneObject&) {
        // If the lesson was itself waiting for the shoot button, time must stay stopped after he
        // decides to stay. Otherwise the match runs on.
        if (guide) Client::Current()->set_pause(guide->m_pause.isWaiting());
    };
    CommonFunction::ShowPopupMsg(GetConstString("STR_RETURN_TO_HALL"), nullptr, leave, stay, GetConstString("STR_YES"),
                                 GetConstString("STR_NO"));
}

void PractiseBehaviourSkillGuide::ReturnToHall() {
    // Needs no lesson object, so the buttons' handlers can call it without one. The client is
    // reset before the script opens the hall, and an error in either step is logged instead of
    // reaching the handler.
    CatchAndLog([] {
        Client::Current()->Reset();
        CallScript("jumpToUI", "UIHall", nullptr, nullptr);
    });
}

}  // namespace hc
