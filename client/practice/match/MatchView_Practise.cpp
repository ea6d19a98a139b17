/*
 * Builds and drives the panel of a practice match: the tip, the strip of objectives, the reward,
 * the back button and the hints on the controls. The PractiseBehaviour decides what appears, and
 * the view reads its states and table row back before it shows a reward. Parts of the panel are
 * looked up by path at each use, and Part() returns nullptr if there is no panel. The tip opens
 * and closes through tweens, so m_isTipReopening, m_nextTip and m_tipClosed carry a request over
 * until the closing tween ends. Free practice has a smaller view, which keeps the normal HUD
 * without its scoreboard.
 */
#include "client/practice/match/MatchView_Practise.h"

#include "base/Debug.h"
#include "client/common/Hierarchy.h"
#include "client/common/Texts.h"
#include "client/halltables/PractiseConfig.h"
#include "client/hud/HudParts.h"
#include "client/hud/IMatchUI.h"
#include "client/hud/boards/UIMatch.h"
#include "client/hud/input/UController.h"
#include "client/practice/match/GameMatch_Practise.h"
#include "client/practice/widgets/Hints.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/session/Client.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/Popups.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "client/ui/audio/AudioManager.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/Animator.h"
#include "stage/play/Tween.h"
#include "stage/touch/BoxCollider.h"
#include "stage/touch/EventListener.h"
#include "stage/touch/TouchInput.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

constexpr uint32_t kEffectsChannel = 1;

const char* IconOf(ObjectiveState state) {
    switch (state) {
        case ObjectiveState::Completed:
            return "gameInterface_ozd_ball-g";
        case ObjectiveState::Failed:
            return "gameInterface_ozd_ball-gray";
        default:
            return "gameInterface_ozd_ball-y";
    }
}

Loaded<Atlas> MatchAtlas(std::string_view path) {
    return ResourceLoadManager::Instance().GetAtlas(path, true, ResourceTag::etMatchAtlas);
}

}  // namespace

MatchView_Practise::MatchView_Practise(GameMatch_Practise& match)
    : MatchView(match), trackPlayer(*this), m_practice(match) {
    // Entries with goods 0 are skipped, and if several others exist, the last one counts. Without
    // an award, `num` stays 0, and ShowIconTip() then does nothing for a completed objective.
    for (const auto& [goods, amount] : match.practise()->awards) {
        if (goods != 0) num = amount;
    }
}

PractiseBehaviour& MatchView_Practise::behaviour() const {
    return *m_practice.practise_behaviour();
}

// ---- life cycle

void MatchView_Practise::OnBegin() {
    CreateGUI();
    InputManager::Instance().AddListener(this);
}

void MatchView_Practise::OnUpdate(float deltaTime) {
    MatchView::OnUpdate(deltaTime);
    trackPlayer.Update(deltaTime);
    // The exchange empties m_onStickPush before the call. The function from ShowTouchGuide()
    // clears that same member through HideTouchGuide(), and would otherwise destroy itself while
    // it runs.
    if (m_onStickPush && InputManager::Instance().HvDirection != Vector2()) std::exchange(m_onStickPush, {})();
    // The space key works like a tap, as it does in a dialogue.
    const SceneObject* const arrow = Part("Tip/Arrow");
    // Checks the whole hierarchy, because the arrow may be active itself while the tip that
    // contains it is hidden.
    const bool isWaiting = arrow && arrow->activeInHierarchy();
    if (isWaiting && onTipClick && TouchInput::Instance().WentUp(Key::Space)) onTipClick();
}

// Ends the pause, because the player may leave while the lesson has paused the match. Removes all highlights, because
// the next match uses the same controls.
void MatchView_Practise::OnDestroy() {
    if (Client* const client = Client::Current()) {
        client->timeScale = 1;
        client->set_pause(false);
    }
    if (m_uiController) {
        for (const UController::Button& button : m_uiController->m_btns) {
            // A button may have no valid commands at this moment, and front() must not be called
            // on an empty list.
            if (!button.validCmds.empty()) HighlightButton(button.validCmds.front(), false);
        }
    }
    for (const Ref<SceneObject>& own : {_ui_practise, _touch_guide_obj, _goOpening}) {
        if (own) own->Destroy();
    }
    MatchView::OnDestroy();
    if (InputManager* const input = InputManager::Existing()) input->RemoveListener(this);
}

void MatchView_Practise::CreateCustomGUI() {
    if (!m_practice.running) return;
    if (behaviour().EnableMatchUI()) MatchView::CreateCustomGUI();
    if (behaviour().EnablePractiseUI()) {
        // A second call ends here if the panel exists. Otherwise the lesson would set up its parts
        // again, and the tutorial button would get another subscription.
        if (_ui_practise) return;
        _ui_practise = UIManager::Current()->CreateUI("UIPractise");
        if (_ui_practise) PostCreateUI();
    }
    // These two calls come after the panel is made, because SetTutorialClick() looks for the
    // button in it and does nothing if it finds none.
    behaviour().OnCreateUIMatch();
    behaviour().SetTutorialClick();
}

void MatchView_Practise::PostCreateUI() {
    for (const char* part :
         {"Title/Label", "Signal/Grid", "Tutorial", "ButtonBack/ButtonBack", "Tip/Text", "Tip/Arrow", "HPTip"}) {
        // A missing part is only logged. SetText() and ShowPart() skip parts that they can't find,
        // so the match can go on without it.
        if (!Part(part)) Debug::LogErrorFormat("The practice panel does without {0}.", part);
    }
    ShowPart("Tip", false);
    HideTipArrow();
    SetText("Title/Label", CommonFunction::GetConstString(m_practice.practise()->title));
    // The click belongs to the root of the panel, whose collider is enabled only together with the
    // arrow. onTipClick is read at each tap, so a lesson can replace it at any time.
    AddClick(*_ui_practise, [this](SceneObject&) {
        if (onTipClick) onTipClick();
    });
    // The player needs a way out: most drills never end by themselves once he has completed them, and a new one may be
    // too hard.
    _ui_back_button = Hints::Make("Prefab/GUI/ButtonPause", backButtonPlace());
    if (!_ui_back_button) return;
    AddClick(*_ui_back_button,
             [](SceneObject&) { UIMatch::AskToLeave([] { MatchMsgCenter::Instance().OptionExitMatch(); }); });
}

void MatchView_Practise::CreateUIController() {
    if (!m_practice.running) return;
    // The base class goes first, because the lesson is handed the controller that m_uiController
    // holds afterwards.
    MatchView::CreateUIController();
    if (m_uiController) behaviour().OnCreateUIController(*m_uiController);
}

SceneObject* MatchView_Practise::Part(std::string_view path) const {
    return _ui_practise ? _ui_practise->Find(path) : nullptr;
}

void MatchView_Practise::SetText(std::string_view path, const std::string& text) const {
    if (auto* const label = GameUtils::GetComponentInChild<Label>(_ui_practise.get(), path)) label->set_text(text);
}

void MatchView_Practise::ShowPart(std::string_view path, bool isShown) const {
    if (SceneObject* const part = Part(path)) part->SetActive(isShown);
}

bool MatchView_Practise::HideBackButton() {
    const bool isShown = _ui_back_button && _ui_back_button->activeSelf();
    if (isShown) _ui_back_button->SetActive(false);
    return isShown;
}

void MatchView_Practise::ShowBackButton() {
    if (_ui_back_button) _ui_back_button->SetActive(true);
}

// ---- the tip

void MatchView_Practise::SetTipArrow(bool isShown) {
    ShowPart("Tip/Arrow", isShown);
    // The collider on the panel's root follows the arrow, so that the panel takes taps only while
    // the tip waits for one.
    if (_ui_practise) PartOf<BoxCollider>(*_ui_practise, ".").set_enabled(isShown);
}

// The tip has four tweens: the first two open it, the others close it.
void MatchView_Practise::PlayTipTweens(bool opens) {
    const std::vector<Tween*> tweens = Part("Tip")->GetComponents<Tween>();
    for (size_t i = 0; i < tweens.size(); ++i) {
        // When closing, i = 3 gives (3 < 2) == false, which is true, so this tween plays. i = 0
        // gives true == false, so it is switched off and can't work against the closing pair. The
        // tip must exist here; the callers check that.
        const bool plays = (i < 2) == opens;
        tweens[i]->set_enabled(plays);
        if (!plays) continue;
        tweens[i]->ResetToBeginning();
        tweens[i]->PlayForward();
    }
}

// While the old tip is still closing, the text is parked in m_nextTip, and OpenTip() puts it in.
// If this is called several times before then, the last text wins.
void MatchView_Practise::set_tip(const std::string& text) {
    if (m_isTipReopening) {
        m_nextTip = text;
    } else {
        SetText("Tip/Text", text);
    }
}

void MatchView_Practise::OpenTip() {
    m_isTipReopening = false;
    if (m_nextTip) SetText("Tip/Text", *std::exchange(m_nextTip, std::nullopt));
    PlayTipTweens(true);
}

// A hidden tip opens at once. A visible one plays its closing tweens first, and OpenTip() runs
// when the fourth tween has finished. Call this before set_tip(), because it decides whether the
// new text has to wait.
void MatchView_Practise::ShowGuideTip() {
    SceneObject* const pane = Part("Tip");
    if (!pane) return;
    if (!pane->activeSelf()) {
        pane->SetActive(true);
        return OpenTip();
    }
    PlayTipTweens(false);
    Tween& closing = *pane->GetComponents<Tween>().at(3);
    // A tween that stops with a paused match would keep the old text during the pause.
    m_isTipReopening = closing.ignoresTimeScale;
    // HideGuideTip() stores its subscription in the same member, so the later of the two calls
    // decides whether the tip hides or opens again once it has closed.
    m_tipClosed = closing.onFinished.Set([this] { OpenTip(); });
}

// If the tip was about to open again, m_isTipReopening stays set. A text that is set in the
// meantime is then kept until the next OpenTip().
void MatchView_Practise::HideGuideTip() {
    SceneObject* const pane = Part("Tip");
    if (!pane || !pane->activeSelf()) return;
    HideTipArrow();
    PlayTipTweens(false);
    m_tipClosed = pane->GetComponents<Tween>().at(3)->onFinished.Set([this] { ShowPart("Tip", false); });
}

// ---- objectives

void MatchView_Practise::SetSignal(const std::vector<ObjectiveState>& states) {
    if (!Part("Signal/Grid")) return;
    Widget& strip = PartOf<Widget>(*_ui_practise, "Signal");
    Grid& grid = PartOf<Grid>(*_ui_practise, "Signal/Grid");
    // The strip is rebuilt from nothing on each call, so the number of states may differ from the
    // last time.
    CommonFunction::ClearChild(&grid.object());
    for (size_t i = 0; i < states.size(); ++i) {
        SceneObject& cell = SceneObject::Create(std::to_string(i + 1), &grid.object());
        cell.layer = grid.object().layer;
        Sprite& icon = cell.AddComponent<Sprite>();
        icon.set_atlas(MatchAtlas("Atlas/Match/MatchUI"));
        icon.set_spriteName(IconOf(states[i]));
        icon.SetSize(static_cast<int>(grid.cellWidth), static_cast<int>(grid.cellHeight));
        icon.set_depth(strip.depth() + 1);
    }
    grid.LayOut();
    // The width follows the number of cells plus 4. For example, three cells of width 40 give 40 *
    // 3 + 4 = 124.
    strip.set_width(static_cast<int>(grid.cellWidth * static_cast<float>(states.size()) + 4));
    grid.transform().set_localPosition({0, static_cast<float>(strip.height() / 2), 0});
}

void MatchView_Practise::ShowIconTip(bool succeed) {
    // This also skips the sound. A failed objective gets past this line even if there is no award.
    if (succeed && num == 0) return;
    if (succeed && Part("HPTip") && !behaviour().isCompletedAlready() && CanStillWin()) ShowReward();
    AudioManager& audio = AudioManager::Instance();
    const std::string& sound = succeed ? m_practice.practise()->complete_sound : m_practice.practise()->failed_sound;
    if (!audio.mute() && !sound.empty()) audio.PlaySound(audio.GetClip(sound), kEffectsChannel);
}

bool MatchView_Practise::CanStillWin() const {
    const PractiseData& row = *m_practice.practise();
    // The number of objectives that may fail. With num_total 5 and num_complete 3, two may fail,
    // and a third failure rules the reward out. The minimum keeps the unsigned subtraction from
    // wrapping round if num_complete is larger than num_total.
    const uint32_t spare = row.num_total - std::min(row.num_complete, row.num_total);
    return std::ranges::count(behaviour().states(), ObjectiveState::Failed) <= spare;
}

// The panel for the reward has slots for three digits, followed by a coin. If the number has only two digits, the coin
// is in the third slot.
void MatchView_Practise::ShowReward() const {
    // ShowIconTip() has checked that this part exists.
    const SceneObject& reward = *Part("HPTip");
    // At least two digits and at most three, to fit the slots: 7 becomes "07", and 1200 becomes
    // "999".
    const std::string digits = Format("{0:D2}", std::min(num, 999u));
    const std::array<const char*, 3> places = {"+", "2", "3"};
    for (size_t i = 0; i < digits.size(); ++i)
        PartOf<Sprite>(reward, places[i]).set_spriteName(std::string("t_") + digits[i]);
    // An award of 50 puts t_5 and t_0 in the slots "+" and "2", and the coin in "3". The panel's
    // separate "Icon" is then hidden, so that only one coin shows. An award of 120 fills all three
    // slots and leaves "Icon" as it is.
    if (digits.size() < places.size()) {
        Sprite& coin = PartOf<Sprite>(reward, "3");
        coin.set_atlas(MatchAtlas("Atlas/icon/iconGoods"));
        coin.set_spriteName("com_property_gold");
        coin.SetSize(60, 60);
        PartOf(reward, "Icon").SetActive(false);
    }
    PartOf<Animator>(reward, ".").SetTrigger("HP_go");
}

// ---- hints

void MatchView_Practise::HighlightButton(Command command, bool highlight) {
    Hints::HighlightButton(m_uiController.get(), command, highlight);
}

void MatchView_Practise::ShowTouchGuide(std::function<void()> onPush) {
    // HideTouchGuide() only deactivates the object and keeps the reference. That is why a later
    // call ends here, and its `onPush` is never called.
    if (_touch_guide_obj || !m_uiController) return;
    _touch_guide_obj = Hints::Make("Prefab/GUI/UIGuide2", m_uiController->joystick.get());
    m_onStickPush = [this, onPush] {
        HideTouchGuide();
        if (onPush) onPush();
    };
}

void MatchView_Practise::HideTouchGuide() {
    // A guide that is hidden before the player pushes the stick also drops its `onPush`.
    m_onStickPush = {};
    if (_touch_guide_obj) _touch_guide_obj->SetActive(false);
}

// ---- camera flight

void MatchView_Practise::PlayTrack(const std::string& id) {
    _goOpening = Hints::Make("Prefab/Camera/" + id);
    if (!_goOpening) Debug::LogErrorFormat("There is no camera track {0}.", id);
    trackPlayer.LoadTrack(_goOpening.get());
    trackPlayer.Play();
}

void MatchView_Practise::StopTrack() {
    if (_goOpening) _goOpening->Destroy();
    trackPlayer.Stop();
    if (m_cam) m_cam->set_enabled(true);
}

void MatchView_Practise::OnClick(int touchId, Vector2 position, bool& pass) {
    // This only calls onFinish and doesn't stop the track itself, so a flight without onFinish
    // ignores taps.
    if (trackPlayer.m_play() && trackPlayer.onFinish) trackPlayer.onFinish();
}

// ---- free practice

void MatchView_FreePractise::CreateCustomGUI() {
    MatchView::CreateCustomGUI();
    if (!m_uiMatch) return;
    m_uiMatch->VisibleScoreBoardUI(false);
    ShowPart(*m_uiMatch.object, "Top/LeftShine", false);
    m_exitClick = EventListener::Get(*m_uiMatch->goExit()).onClick.Set([](SceneObject&) {
        // The current match is looked up when the player confirms, not when the button is set up.
        UIMatch::AskToLeave([] { MatchMsgCenter::BackToHallByMatch(Client::Current()->mCurMatch()); });
    });
}

}  // namespace hc
