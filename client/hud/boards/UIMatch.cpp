/*
 * Assembles the match HUD and hands match data to its boards. OnCreated() collects the template's
 * own parts. set_matchView() then stores the match and takes the pooled parts, which the score and
 * clock methods use without a check, so it has to run before them. OnUpdate() drives whatever
 * changes by itself, such as the shot clock alarm and the message bubbles. Destroy() returns the
 * pooled parts and forgets the match, after which OnUpdate() does nothing.
 */
#include "client/hud/boards/UIMatch.h"

#include <algorithm>

#include "client/common/GlobalConst.h"
#include "client/common/Hierarchy.h"
#include "client/hud/HudParts.h"
#include "client/hud/boards/MvpBadge.h"
#include "client/hud/boards/QuickMessages.h"
#include "client/hud/boards/ScoreBoard_new.h"
#include "client/hud/boards/StatisticsBoard.h"
#include "client/hud/boards/TimerBoard.h"
#include "client/hud/boards/UIAppointment.h"
#include "client/hud/boards/UIMatchMessageBlob.h"
#include "client/hud/boards/UTimeCounter24.h"
#include "client/hud/numbers/UIMatchScoreEffect.h"
#include "client/script/LuaComponent.h"
#include "client/session/Client.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/Popups.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "client/views/MatchView.h"
#include "client/views/players/PlayerView.h"
#include "client/views/readouts/AssistTipView.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "stage/objects/Instantiate.h"
#include "stage/play/Tweens.h"
#include "stage/render/Camera.h"
#include "stage/touch/EventListener.h"
#include "stage/widgets/Anchor.h"
#include "stage/widgets/Depths.h"
#include "stage/widgets/TextureWidget.h"
#include "stage/widgets/UIRoot.h"

namespace hc {

namespace {

using enum core::LeagueType;

// These paths serve both to take a part from the pool and to return it, so the two places must use
// the same constant.
constexpr const char* kTimerBoard = "Prefab/GUI/TimerBoard";
constexpr const char* kScoreBoard = "Prefab/GUI/ScoreBoard";
constexpr const char* kFoul = "Prefab/GUI/msg/Foul_24";
constexpr const char* kCheckBall = "Prefab/GUI/msg/Msg_CheckBall";
constexpr const char* kPauseButton = "Prefab/GUI/ButtonPause";
constexpr const char* kBookings = "RightButton/Booking/AppointNode";
constexpr Vector3 kCheckBallAway = {0, -70, 0}, kCheckBallShown = {0, 10, 0};

// NPCs and players of the local account don't count, so a match against NPCs alone gives false.
bool HasOtherPeople(const GameMatch& match) {
    return std::ranges::any_of(match.playerMgr->players(),
                               [](const Player* player) { return !player->isNPC() && !IsOfLocalAccount(*player); });
}

// Closes a dialog about a match when the match ends. The platform may end the match before the player decides.
Routine CloseWithMatch(SceneObject& dialog, const GameMatch* match) {
    while (Client::Current() && Client::Current()->mCurMatch() == match) co_await NextFrame();
    // Reached when the client has gone or has a different match or none. The pointer is only
    // compared and never followed, so it may outlive the match.
    dialog.Destroy();
}

}  // namespace

UIMatch::UIMatch() = default;
// Destroying the unique_ptr members needs their complete types, which are included here.
UIMatch::~UIMatch() = default;

// --- life cycle

void UIMatch::OnCreated() {
    SceneObject& hud = object();
    mCenterAnchor = hud.FindDeep("Anchor_Center");
    m_leftBall = hud.Find("Top/LeftBall");
    m_rightBall = hud.Find("Top/RightBall");
    m_homeBlobs = GameUtils::GetComponentInChild<UIMatchMessageBlob>(&hud, "HomeBlobs");
    m_awayBlobs = GameUtils::GetComponentInChild<UIMatchMessageBlob>(&hud, "AwayBlobs");
    mCounter24 = GameUtils::FindComponent<UTimeCounter24>(&hud, "TimeCounter24");
    // Hiding returns before isAttacking() is asked, which would need the match view that isn't set
    // yet.
    Show24CounterUI(false);
    m_quickMessages = std::make_unique<QuickMessages>(hud);
    m_statistics = std::make_unique<StatisticsBoard>(hud);
    CommonFunction::InstantiateObject("Prefab/GUI/ButtonWifi", &PartOf(hud, "RightButton/ButtonWifi"));
    CommonFunction::InstantiateObject("Prefab/GUI/ButtonBattery", &PartOf(hud, "RightButton/ButtonBattery"));
    hud.AddComponent<UIMatchScoreEffect>();
}

void UIMatch::set_matchView(MatchView* matchView) {
    // The statistics board is made near the end of OnCreated(), so if it is missing, its
    // constructor or an earlier step has failed.
    if (!m_statistics) throw MissingError("The HUD's template lacks a part.");  // OnCreated has logged which
    _matchView = matchView;
    m_match = matchView->match();
    const SceneObject& hud = object();

    // An object from the pool may still have its component from an earlier use, so one is added
    // only if it is absent.
    m_timerBoard = TakeFromPool(kTimerBoard, &PartOf(hud, "Top/TimerNode")).GetOrAdd<TimerBoard>();
    m_timerBoard->set_backgroundVisible(false);
    // `voiceBar` must be set before this call, otherwise it isn't connected to the clock.
    if (voiceBar) {
        m_timePassed = m_timerBoard->OnPassTimeCallBack.Add(
            [this](float seconds) { voiceBar->CallAll("FreshPassTime", {NumberText(seconds)}); });
    }
    m_leftScoreBoard = TakeFromPool(kScoreBoard, &PartOf(hud, "Top/LeftScore/root")).GetOrAdd<ScoreBoard_new>();
    m_rightScoreBoard = TakeFromPool(kScoreBoard, &PartOf(hud, "Top/RightScore/root")).GetOrAdd<ScoreBoard_new>();
    m_leftScoreBoard->isLeft = true;
    m_rightScoreBoard->isLeft = false;

    m_goFoulMsg = TakeFromPool(kFoul, mCenterAnchor.get());
    m_goFoulMsg->SetActive(false);
    m_goCheckBallMsg = TakeFromPool(kCheckBall, nullptr);
    m_goCheckBallMsg->SetActive(false);
    // The message has no parent here, so its lower anchor needs an explicit target.
    if (auto* const anchor = m_goCheckBallMsg->GetComponent<Anchor>()) anchor->bottom.target = BasePanel();

    m_goExit = TakeFromPool(kPauseButton, &PartOf(hud, "ButtonBack/ButtonPause"));
    m_pauseClick = EventListener::Get(*m_goExit).onClick.Set([this](SceneObject&) { OnPauseClick(); });
}

SceneObject& UIMatch::TakeFromPool(const std::string& path, SceneObject* parent) {
    // Turns the pool's result into a reference, so that the callers can go on without a null
    // check.
    return PartOrEmpty(ShowFromPool(path, parent), path, parent);
}

void UIMatch::OnStarted() {
    // Without set_matchView() there is no league to fit the HUD to.
    if (!m_match) return;
    for (UIMatchMessageBlob* bubbles : {m_homeBlobs.get(), m_awayBlobs.get()}) {
        if (bubbles) bubbles->matchView = _matchView;
    }
    FitToLeague();
    MakeCountDownEffect();
}

void UIMatch::FitToLeague() {
    const core::LeagueType league = m_match->leagueType();
    // Outside PVP, only these three leagues keep the arrow of the quick messages and the shine on
    // the right.
    if (!m_match->isPVP() && league != LT_REGULAR && league != LT_CHALLENGE && league != LT_QUALIFYING) {
        m_quickMessages->HideArrow();
        ShowPart(object(), "Top/RightShine", false);
    }
    if (league == LT_ENTERTAINMENT) m_quickMessages->set_ShowAll(true);
    if (auto* const bookings = GameUtils::GetComponentInChild<UIAppointment>(&object(), kBookings)) {
        bookings->set_hasOtherPeople(HasOtherPeople(*m_match));
    }
}

void UIMatch::OnUpdate(const StageTime& time) {
    if (!m_match || !m_match->mCurScene) return;
    UpdateCountDownEffect();
    UpdateCheckBall();
    m_quickMessages->UpdateCooldowns(time.realSeconds());
    m_statistics->Update(time.seconds());
    const UBasketball* const ball = m_match->mCurScene->mBall();
    // The alarm, the "check ball" message, the cooldowns and the statistics above go on without a
    // ball; only the steps below wait for one.
    if (!ball) return;
    m_quickMessages->Follow(*ball, _matchView->mainRole());
    for (UIMatchMessageBlob* bubbles : {m_awayBlobs.get(), m_homeBlobs.get()}) {
        if (bubbles) bubbles->UpdateView();
    }
}

// Hides the "check ball" message. It isn't a child of this object, so it would remain visible behind the match result.
void UIMatch::OnDisabled() {
    if (m_goCheckBallMsg) m_goCheckBallMsg->SetActive(false);
    // Lets UpdateCheckBall() see a change, so a message that is still due slides in again once the
    // HUD is enabled.
    m_showCheckballTip = false;
}

void UIMatch::Destroy() {
    const auto giveBack = [](const Component* board, const char* path) {
        if (board) ViewBase::ReleaseObject(&board->object(), path);
    };
    // Each board's reference is cleared as the board is given back, so a second Destroy() can't
    // return the same board twice.
    giveBack(std::exchange(m_timerBoard, nullptr).get(), kTimerBoard);
    giveBack(std::exchange(m_leftScoreBoard, nullptr).get(), kScoreBoard);
    giveBack(std::exchange(m_rightScoreBoard, nullptr).get(), kScoreBoard);
    ViewBase::ReturnToPool(m_goFoulMsg, kFoul);
    ViewBase::ReturnToPool(m_goCheckBallMsg, kCheckBall);
    ViewBase::ReturnToPool(m_goExit, kPauseButton);
    // The button is now the pool's, and its handler captures this object.
    m_pauseClick = {};
    // OnUpdate() tests this first, so it no longer touches the parts returned above.
    m_match = nullptr;
    _matchView = nullptr;
}

// --- parts

TimerBoard* UIMatch::timerBoard() const {
    return m_timerBoard.get();
}

SceneObject* UIMatch::leftBall() const {
    return m_leftBall.get();
}

SceneObject* UIMatch::rightBall() const {
    return m_rightBall.get();
}

SceneObject* UIMatch::goExit() const {
    return m_goExit.get();
}

ScoreBoard_new* UIMatch::leftScoreBoard() const {
    return m_leftScoreBoard.get();
}

ScoreBoard_new* UIMatch::rightScoreBoard() const {
    return m_rightScoreBoard.get();
}

UIMatchMessageBlob* UIMatch::m_msgHomeBlobs() const {
    return m_homeBlobs.get();
}

UIMatchMessageBlob* UIMatch::m_msgAwayBlobs() const {
    return m_awayBlobs.get();
}

SceneObject* UIMatch::count24UI() const {
    return mCounter24 ? &mCounter24->object() : nullptr;
}

// --- scores and match clock

void UIMatch::set_leftScore(int32_t score) {
    m_leftScoreBoard->Refresh(score);
}

void UIMatch::set_rightScore(int32_t score) {
    m_rightScoreBoard->Refresh(score);
}

void UIMatch::set_winScore(int32_t score) {
    m_leftScoreBoard->winScore = m_rightScoreBoard->winScore = score;
}

void UIMatch::set_spritePrefix(const std::string& prefix) {
    m_leftScoreBoard->spritePrefix = m_rightScoreBoard->spritePrefix = prefix;
}

void UIMatch::set_digitCount(int32_t count) {
    m_leftScoreBoard->digitCount = m_rightScoreBoard->digitCount = count;
}

void UIMatch::UpdateGameTime(float seconds) {
    m_timerBoard->UpdateTime(seconds);
}

void UIMatch::ShowGameCounterUI(bool show) {
    m_timerBoard->SetVisible(show);
}

void UIMatch::VisibleScoreBoardUI(bool visible) {
    // LeftNode and RightNode, which hold the shot clock, aren't in this list, so the shot clock
    // keeps its own visibility.
    for (const std::string_view part : {"Bg", "LeftName", "RightName", "LeftScore", "RightScore", "TimerNode"}) {
        ShowPart(PartOf(object(), "Top"), part, visible);
    }
}

void UIMatch::UpdateStatistics(uint32_t score, uint32_t rebound, uint32_t assist, uint32_t block, bool init) {
    // StatisticsBoard assigns the values to its labels by position, so this order must match its
    // list of label paths.
    m_statistics->SetValues({score, rebound, assist, block}, init);
}

void UIMatch::EnableStatisticsVisible(bool enable) {
    m_statistics->Enable(enable);
}

// --- the shot clock

bool UIMatch::isAttacking() const {
    const Player* const me = _matchView->mainRole();
    // Without a main role the answer is false, which puts the shot clock on the right and keeps
    // the alarm off.
    return me && me->m_team->m_role == MatchRole::eOffense;
}

void UIMatch::Show24CounterUI(bool show) {
    if (!mCounter24) return;
    SceneObject& counter = mCounter24->object();
    counter.SetActive(show);
    if (!show) return;
    // The left side stands for the player's own team on offense. The side is chosen only here, so
    // after a change of possession the clock stays where it is until this is called again with
    // true.
    counter.SetParent(&PartOf(object(), isAttacking() ? "Top/LeftNode" : "Top/RightNode"));
    counter.transform.set_localPosition({});
    mCounter24->RightOrLeft(!isAttacking());
}

void UIMatch::Update24CountTime(float time, bool stop, bool invalidate) {
    if (mCounter24) mCounter24->UpdateTime(time, invalidate);
}

void UIMatch::HightlightTime(bool highlight, const SceneObject* effectTemplate) {
    SceneObject* const clock = count24UI();
    if (!clock) return;
    // The effect is found by its name below the clock and not kept in a member. A template with
    // another name wouldn't be found, and each call would add one more copy.
    SceneObject* effect = clock->Find("TapEffect(Clone)");
    if (!highlight && effect) effect->Destroy();
    // Highlighting without a template leaves an existing effect as it is.
    if (!highlight || !effectTemplate) return;
    if (!effect) {
        effect = &Instantiate(*effectTemplate, clock);
        ShowPart(*effect, "Finger", false);
        ShowPart(*effect, "Arrow", false);
        effect->transform.set_localEulerAngles({0, 0, 180});
    }
    AdjustDepth(*effect, 1000);
    effect->transform.set_localPosition({-8, 0, 0});
}

void UIMatch::MakeCountDownEffect() {
    m_goCountDownFullScreen = MakeForMatch("Prefab/Effect/UiUse/daojishi_red", mCenterAnchor.get());
    // Stays hidden until UpdateCountDownEffect() finds the time urgent. If the prefab is missing,
    // that method returns at once.
    if (m_goCountDownFullScreen) m_goCountDownFullScreen->SetActive(false);
}

// The screen's edges glow in the last three seconds of the shot clock, if this player's team has the ball.
void UIMatch::UpdateCountDownEffect() {
    if (!m_goCountDownFullScreen) return;
    const IM::Number left = m_match->m_gameTime->m_count24Time();
    // Both limits are included: the glow shows at exactly 3 and at 0, but not at 3.1 or below
    // zero.
    const bool isUrgent = m_match->m_gameTime->m_game24CountEnable() && left >= IM::Number::zero &&
                          left <= IM::Number::FromInt(3) && m_match->curState() == MatchStateType::ePlaying &&
                          isAttacking();
    // Only the step from hidden to shown restarts the pulse; a restart on each update would hold
    // it at its beginning. The object is still inactive here, so the search for tweens has to
    // include inactive ones.
    if (isUrgent && !m_goCountDownFullScreen->activeSelf()) {
        // Otherwise the pulse would continue where the last alarm ended.
        for (Tween* pulse : m_goCountDownFullScreen->GetComponentsBelow<Tween>(Inactive::Include)) {
            pulse->PlayForward();
            pulse->ResetToBeginning();
        }
    }
    m_goCountDownFullScreen->SetActive(isUrgent);
    if (auto* const glow = m_goCountDownFullScreen->GetComponentBelow<TextureWidget>()) {
        // Set on each update, also while the glow is hidden, so the size follows a change of the
        // screen's.
        const Vector2 screen = UIManager::Current()->m_uiRoot->rect().size();
        glow->SetSize(static_cast<int>(screen.x), static_cast<int>(screen.y));
    }
}

// --- messages

void UIMatch::ShowMsg(MSGType msg, bool show) {
    // Any type other than eFoul_24 is taken as the "check ball" message.
    if (msg == MSGType::eFoul_24) return ShowFoul(show);
    // Only notes the wish, and UpdateCheckBall() acts on it. EnableCheckBallTip() is asked just
    // once here, so a later change of its answer counts only from the next call.
    m_isCheckBallDue = show && _matchView->EnableCheckBallTip();
}

// Shows the "check ball" message, except while AssistTipView shows a tip in the same position or with the same text.
// Such a tip replaces the message immediately.
void UIMatch::UpdateCheckBall() {
    const AssistTipView* const advice = _matchView->assistTipView();
    const bool show = m_isCheckBallDue && !(advice && advice->isShown());
    // Only a change goes further. Otherwise each update would start the slide anew and the message
    // would never arrive.
    if (std::exchange(m_showCheckballTip, show) == show) return;
    SceneObject* const sliding = m_goCheckBallMsg->Find("Sprite");
    if (!sliding) return;
    if (!show) {
        // If the message is still due, a tip has displaced it and it must go at once, hence 0
        // seconds. If it is no longer due, it slides out in 0.3 seconds. The object stays active,
        // because hiding it now would cut off the slide.
        TweenPosition::Begin(*sliding, m_isCheckBallDue ? 0 : 0.3f, kCheckBallAway);
        return;
    }
    // An earlier slide may have been interrupted halfway, so the way in starts from a fixed place.
    sliding->transform.set_localPosition(kCheckBallAway);
    TweenPosition::Begin(*sliding, 0.5f, kCheckBallShown);
    m_goCheckBallMsg->SetActive(!GlobalConst::GIS_RECORD_VEDIO_HIDE_PART());
}

void UIMatch::ShowFoul(bool show) {
    m_goFoulMsg->SetActive(show);
    // The clip plays only when the message changes from hidden to shown, so repeated calls with
    // true don't restart it.
    if (!std::exchange(m_showFou24Tip, show) && show) PlayClip(*m_goFoulMsg, "Foul_24");
}

// --- the best player's badge

void UIMatch::ShowMvpAnimate(PlayerView* playerView) {
    const Transform* const model = playerView ? playerView->transform() : nullptr;
    PartOf(object(), "Mvp")
        .GetOrAdd<MvpBadge>()
        .Show(model ? &model->object() : nullptr, [view = Ref<PlayerView>(playerView)] {
            // The badge may call this later, when the view has gone, so the callback holds a Ref
            // and tests it.
            if (view) view->SetCrownState(true);
        });
}

// --- the pause

void UIMatch::set_enableBack(bool enable) {
    m_goExit->SetActive(enable);
}

void UIMatch::OnPauseClick() {
    AskToLeave([] {
        // Runs only after the player confirms, and asks for the match again because it may have
        // changed while the dialog was open. A match that is over is still left through here as
        // long as its result hasn't been sent.
        MatchMsgCenter& session = MatchMsgCenter::Instance();
        const GameMatch* const match = session.match();
        if (match && !(match->curState() == MatchStateType::eOver && session.matchResultSent()))
            session.OptionExitMatch();
    });
}

LuaComponent* UIMatch::PopPauseDlg(SceneObject* parent, std::function<void()> onConfirm,
                                   std::function<void()> onContinue) {
    // The buttons pass the clicked object, which neither callback needs.
    return CommonFunction::PopPauseDlg(
        parent, [onConfirm](SceneObject&) { onConfirm(); }, [onContinue](SceneObject&) { onContinue(); });
}

void UIMatch::AskToLeave(std::function<void()> leave) {
    Client& client = *Client::Current();
    const GameMatch* const match = client.mCurMatch();
    // Without a match neither the dialog nor `leave` runs.
    if (!match) return;
    // Remembered so that "continue" restores the earlier state and doesn't end a pause that was
    // there before the dialog.
    const bool wasPaused = client.pause();
    // A match with other people can't be paused.
    if (!match->isPVP()) client.set_pause(true);
    // The callbacks run later, so they fetch the client again and don't capture the local
    // reference.
    const auto resume = [wasPaused] { Client::Current()->set_pause(wasPaused); };
    const auto confirm = [leave] {
        // Unlike `resume`, this ends the pause whatever the earlier state was, and does so before
        // `leave` runs.
        Client::Current()->set_pause(false);
        leave();
    };
    LuaComponent* const dialog = PopPauseDlg(&BasePanel(), confirm, resume);
    if (!dialog) return resume();  // otherwise nothing would end the pause
    dialog->StartRoutine(CloseWithMatch(dialog->object(), match));
}

}  // namespace hc
