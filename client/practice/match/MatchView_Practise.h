// The view of a practice match. It shows the court like any match. The HUD is replaced by a panel with the title, a
// strip of objectives, a tip and two buttons. The PractiseBehaviour decides what the panel shows, and whether there is
// a panel. Without one, all functions that concern the panel do nothing.
#pragma once

#include <optional>

#include "client/hud/input/InputManager.h"
#include "client/practice/match/PractiseBehaviour.h"
#include "client/views/MatchView.h"
#include "client/views/cameras/TrackPlayer.h"

namespace hc {

class Tween;

class MatchView_Practise : public MatchView, public InputManager::IListener {
public:
    explicit MatchView_Practise(GameMatch_Practise& match);

    // ---- the tip
    // While the tip closes in order to open again, it keeps its old text.
    void set_tip(const std::string& text);
    // Opens the tip. If it is already open, closes it first.
    void ShowGuideTip();
    void HideGuideTip();
    // While the tip's arrow is shown, a tap anywhere on the screen calls onTipClick.
    void ShowTipArrow() { SetTipArrow(true); }
    void HideTipArrow() { SetTipArrow(false); }
    std::function<void()> onTipClick;

    // ---- the rest of the panel
    SceneObject* ui_tutorial() const { return Part("Tutorial"); }
    void ShowTutorialButton(bool isShown) { ShowPart("Tutorial", isShown); }
    void HideTitle() { ShowPart("Title", false); }
    bool HideBackButton();  // returns whether the button was visible
    void ShowBackButton();
    // Returns the parent for a back button, or nullptr if this view has no panel.
    SceneObject* backButtonPlace() const { return Part("ButtonBack/ButtonBack"); }
    void ShowSignal() { ShowPart("Signal", true); }
    void HideSignal() { ShowPart("Signal", false); }
    void SetSignal(const std::vector<ObjectiveState>& states);
    void ShowIconTip(bool succeed);

    // ---- hints on the controls
    void HighlightButton(Command command, bool highlight);
    // Shows how to use the stick, until the player pushes it. Does this only once in a match.
    void ShowTouchGuide(std::function<void()> onPush = {});
    void HideTouchGuide();

    // ---- a flight of the camera, which a tap cuts short
    void PlayTrack(const std::string& id);
    void StopTrack();
    TrackPlayer2 trackPlayer;

    bool EnablePlayerTips() const override { return false; }
    bool EnableAssistTips() const override { return false; }
    bool EnableHoldShootTip() const override { return false; }
    bool EnableScreenShotAnim() const override { return false; }
    bool EnableAODView() const override { return false; }
    bool HasLoadingCards() const override { return false; }

    void OnBegin() override;
    void OnGrabBall(UBasketball* ball, bool bCatch) override {}
    void OnDropBall(UBasketball* ball) override {}
    void OnClick(int touchId, Vector2 position, bool& pass) override;

protected:
    void OnUpdate(float deltaTime) override;
    void OnDestroy() override;
    void CreateCustomGUI() override;
    void CreateUIController() override;

private:
    PractiseBehaviour& behaviour() const;
    SceneObject* Part(std::string_view path) const;
    void ShowPart(std::string_view path, bool isShown) const;
    void SetText(std::string_view path, const std::string& text) const;
    void PostCreateUI();
    void SetTipArrow(bool isShown);
    void PlayTipTweens(bool opens);
    void OpenTip();
    // Returns whether enough objectives are left for the reward.
    bool CanStillWin() const;
    void ShowReward() const;

    GameMatch_Practise& m_practice;
    uint32_t num = 0;  // amount of the practice's award; shown with each completed objective, but given only once
    Ref<SceneObject> _ui_practise, _ui_back_button, _touch_guide_obj, _goOpening;
    Subscription m_tipClosed;
    bool m_isTipReopening = false;
    std::optional<std::string> m_nextTip;  // text for when the tip opens again
    std::function<void()> m_onStickPush;   // called once
};

class MatchView_FreePractise : public MatchView {
public:
    explicit MatchView_FreePractise(GameMatch& match) : MatchView(match) { m_bShowGoalUIEffect = false; }

    bool EnableOpeningShow() const override { return false; }
    bool HasLoadingCards() const override { return false; }

protected:
    void CreateCustomGUI() override;

private:
    Subscription m_exitClick;
};

}  // namespace hc
