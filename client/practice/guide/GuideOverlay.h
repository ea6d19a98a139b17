// Draws a step of a guide over a screen: a mask with a hole over the control to press, hints on that control, a bubble
// with the coach's words, and darkened buttons. It also checks whether a control is visible and can be tapped. Names of
// screens and controls are paths below the base panel.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "base/Ref.h"
#include "client/practice/guide/GuideConfig.h"

namespace hc {

class Animator;
class BoxCollider;
class DragToScroll;
class SceneObject;
class Widget;

class GuideOverlay {
public:
    // Called for the clicks that can end a step: onSecondButtonClick for a click on the bubble's second button, and
    // onFinishClick for all others.
    std::function<void()> onFinishClick, onSecondButtonClick;

    void LoadTemplates();

    void HighlightControls(const GuideStep& step);
    void ShowTip(const GuideStep& step);
    // Adds hints as children of `node`. The hint BlinkArea covers `control`. `pos` and `rotations` may have fewer
    // entries than `buttonEffects`: the remaining hints are at the node's origin, and aren't rotated.
    void AddControlEffect(const std::vector<ControlEffect>& buttonEffects, const std::vector<Vector2>& pos,
                          const std::vector<Vector3>& rotations, SceneObject& node, Widget* control);
    // Hides or shows everything except the coach.
    void Hide(bool hide);
    // Removes everything that was drawn for the step, and restores the darkened buttons.
    void StepClear();

    // Returns whether a screen is visible and, if a button is given, whether a tap would reach that button.
    bool IsUIVisible(const std::string& uiName, const std::string& checkCoverButton = {});
    static bool IsAnimating(const Animator& animator);
    static bool AtBeginning(const Animator& animator);

    bool guideHiding = false;

private:
    void AddMaskPanel(const GuideStep& step);
    void AddHoleMask(const GuideStep& step, SceneObject& target);
    void PointWithoutHole(const GuideStep& step);
    void RoundCorners(SceneObject& panel, SceneObject& target) const;
    SceneObject& AddCentre(SceneObject& target);
    void PointAtButton(const GuideStep& step, SceneObject& button, SceneObject& parent, SceneObject& target);
    SceneObject& AddEffectNode(SceneObject& parent, SceneObject& target);
    SceneObject* MakeEffect(ControlEffect effect, const Vector3* rotation, SceneObject& node, Widget* control) const;
    void DisableButtons(const GuideStep& step);
    void ResumeButtonState();
    void FinishOnClick(SceneObject& object);

    void FillBubble(const GuideStep& step);
    SceneObject* ShowTipButton(const GuideStep& step);
    void FinishOnMaskClick();
    void ShowSecondButton(const GuideStep& step);
    void ShowFrame(const GuideStep& step, const SceneObject* button);
    void ShowInstructor(const GuideStep& step);

    bool IsUncovered(const SceneObject& button);

    Ref<SceneObject> m_maskTemplate, m_spotTemplate, m_tipTemplate, m_tapTemplate, m_arrowTemplate, m_haloTemplate,
        m_blinkTemplate;
    std::vector<Ref<SceneObject>> masks, effects;
    Ref<SceneObject> tip, panelInstructor;
    Ref<BoxCollider> shutter;                    // the collider that covered the button at the last check
    OrderedMap<std::string, bool> buttonStates;  // by path: whether a darkened button was enabled before
    Ref<DragToScroll> m_disabledScroll;
    std::vector<Subscription> m_clicks;
};

}  // namespace hc
