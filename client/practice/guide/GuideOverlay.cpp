/*
 * Shows one guide step on top of the hall: masks that darken the screen around a control, hints
 * that point at it, a bubble with text and buttons, and an instructor. HighlightControls builds
 * the masks and hints, and ShowTip builds the bubble; the masks must come first, because a bubble
 * without a usable button makes them clickable instead. Taps are reported through onFinishClick
 * and onSecondButtonClick. Whatever a step creates or switches off is remembered in members, from
 * which StepClear removes or restores it before the next step. Optional parts are built inside
 * CatchAndLog, so that a missing one doesn't stop the rest.
 */
#include "client/practice/guide/GuideOverlay.h"

#include "base/Debug.h"
#include "client/common/Texts.h"
#include "client/hud/HudParts.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/ui/CatchAndLog.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/Animator.h"
#include "stage/play/ClipPlayer.h"
#include "stage/render/Camera.h"
#include "stage/text/Utf8.h"
#include "stage/touch/BoxCollider.h"
#include "stage/touch/EventListener.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Anchor.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/ProgressBar.h"
#include "stage/widgets/ScrollView.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

using enum GuideCompleteCondition;

// The panel depths stack the bubble over the masks and the instructor over the bubble.
constexpr int kMaskDepth = 10000, kTipDepth = 10001, kInstructorDepth = 10002;
constexpr float kScreenMaskZ = -600, kHoleMaskZ = -650, kTipZ = -670;
constexpr float kUnseen = 0.01f;  // alpha of an invisible mask that still receives clicks
// Both kinds of mask panel have this name, which is how AddMaskPanel notices that one exists
// already.
constexpr const char* kMaskPanel = "GuideMaskPanel";

SceneObject* FindControl(const std::string& name) {
    SceneObject* const control = BasePanel().Find(name);
    if (!control) Debug::LogErrorFormat("Highlight control not found: {0}", name);
    return control;
}

// Returns the control to highlight: the first entry, or the second one if the list begins with the keyword "Light".
// Returns nullptr if the control isn't a widget.
SceneObject* FindTarget(const std::vector<std::string>& controls) {
    // {"Light", "A"} gives "A", and {"A", "B"} gives "A" too. A lone "Light" is looked up like a
    // control. The list must not be empty.
    const std::string& name = controls.size() > 1 && controls[0] == "Light" ? controls[1] : controls[0];
    SceneObject* const target = FindControl(name);
    // If the control is missing, FindControl has already logged that, so nullptr goes back without
    // a second message.
    if (!target || target->GetComponent<Widget>()) return target;
    Debug::LogErrorFormat("Highlight control not widget: {0}", name);
    return nullptr;
}

SceneObject& AddObject(std::string_view name, SceneObject& parent) {
    SceneObject& object = SceneObject::Create(name, &parent);
    object.layer = Layer("GUI");
    return object;
}

SceneObject& AddPanel(std::string_view name, int depth, float z) {
    SceneObject& panel = AddObject(name, BasePanel());
    panel.transform.set_localPosition({0, 0, z});
    panel.AddComponent<Panel>().depth = depth;
    return panel;
}

// Scrolls the list around the control, if there is one with a scroll bar, so that the control
// comes into view. The vertical bar has priority if the list has both.
void MakeControlVisible(const SceneObject& control) {
    ScrollView* const list = control.GetComponentAbove<ScrollView>();
    ScrollBar* const bar = !list ? nullptr : list->verticalBar ? list->verticalBar.get() : list->horizontalBar.get();
    if (!bar) return;
    list->InvalidateBounds();
    // The place among the siblings serves as the scroll position: the fourth of eight children
    // gives 3 / 8 = 0.375, and the last one 0.875. Without the casts the integer division would
    // always give 0.
    const float share = static_cast<float>(control.siblingIndex()) / static_cast<float>(control.parent()->childCount());
    bar->set_value(share);
    list->MoveToPart(list->verticalBar ? Vector2{0, share} : Vector2{share, 0});
}

// Tries the control itself, then its first child, then its parent, and colours the first sprite it
// finds. Disabling and restoring a button both go through here, so they reach the same sprite as
// long as the objects don't change.
void SecuritySetButtonColor(const SceneObject& control, const Colour& colour) {
    Sprite* sprite = control.GetComponent<Sprite>();
    if (!sprite && control.childCount() > 0) sprite = control.child(0).GetComponent<Sprite>();
    if (!sprite && control.parent()) sprite = control.parent()->GetComponent<Sprite>();
    // Changes only the shade, so that the button gets its own colour back when the step ends.
    if (sprite) sprite->set_shade(colour);
}

// Sets the text of a button. If its label has an anchor, also makes it wide enough: the label's edge `held` stays, and its
// edge `free` moves to the left if `way` is -1, or to the right if it is 1.
void FitCaption(SceneObject& button, const std::string& key, AnchorEdge Anchor::*held, AnchorEdge Anchor::*free,
                int way) {
    Label& label = PartOf<Label>(button, "Label");
    label.set_text(CommonFunction::GetConstString(key));
    Anchor* const anchor = label.object().GetComponent<Anchor>();
    if (!anchor) return;
    // Copying the whole edge makes both offsets count from the same line. Each character is taken
    // to be as wide as the label is high: with height 20, four characters, `way` -1 and a held
    // offset of -10, the free offset becomes -10 - 80 = -90. The character count is cast to int
    // because an unsigned factor would spoil the negative product.
    anchor->*free = anchor->*held;
    (anchor->*free).offset += way * label.height() * static_cast<int>(CountCharacters(label.text()));
}

// Puts the arrow on the edge of the frame that the step names; the step's offset shifts it along
// that edge. For a frame of 300 by 100, Left with offset 20 gives (-150, 20). The frame must have
// its final size by now.
void PlaceArrow(SceneObject& arrow, const Widget& frame, const GuideStep& step) {
    const auto halfWidth = static_cast<float>(frame.width() / 2);
    const auto halfHeight = static_cast<float>(frame.height() / 2);
    const auto place = [&arrow](float angle, float x, float y) {
        arrow.transform.set_localEulerAngles({0, 0, angle});
        arrow.transform.set_localPosition({x, y, 0});
    };
    arrow.SetActive(step.tipArrowType != GuideTipArrow::None);
    switch (step.tipArrowType) {
        case GuideTipArrow::Top:
            return place(180, step.tipArrowOffset, halfHeight);
        case GuideTipArrow::Bottom:
            return place(0, step.tipArrowOffset, -halfHeight);
        case GuideTipArrow::Left:
            return place(-90, -halfWidth, step.tipArrowOffset);
        case GuideTipArrow::Right:
            return place(90, halfWidth, step.tipArrowOffset);
        default:
            return;
    }
}

void DestroyAll(std::vector<Ref<SceneObject>>& objects) {
    // The exchange empties the member before anything is destroyed. Entries can be null, because
    // StepClear adds the bubble and the instructor without checking whether they exist.
    for (const Ref<SceneObject>& object : std::exchange(objects, {})) {
        if (!object) continue;
        // Destroy() takes effect later in the frame. Until then, an active mask would cover the next step's button.
        object->SetActive(false);
        object->Destroy();
    }
}

}  // namespace

// Must run before the first step is shown, because the other methods dereference the templates
// without a check. Only the one for the rounded corners may be missing.
void GuideOverlay::LoadTemplates() {
    const auto load = [](const std::string& name) {
        return ResourceLoadManager::Instance().LoadPrefab("Prefab/GUI/" + name, true, ResourceTag::etUIGuild);
    };
    m_maskTemplate = load("GuideMask");
    m_spotTemplate = load("GuideSpot");
    m_tipTemplate = load("GuideTip");
    m_tapTemplate = load("TapEffect");
    m_arrowTemplate = load("ArrowEffect");
    m_haloTemplate = load("YellowHalo");
    m_blinkTemplate = load("BlinkArea");
}

// ---- masks

void GuideOverlay::HighlightControls(const GuideStep& step) {
    const std::vector<std::string>& controls = step.highlightCtrls;
    // Steps that disable buttons get no hole, whatever control they name.
    const bool wantsHole = !controls.empty() && controls.front() != "All" && step.disabledButtons.empty();
    SceneObject* const target = wantsHole ? FindTarget(controls) : nullptr;
    if (controls.empty()) {
        AddMaskPanel(step);
    } else if (target) {
        // Four outcomes: no controls give a mask over the whole screen; a control that was found
        // gives a hole; "All", a missing control or disabled buttons lead to PointWithoutHole; and
        // "Light" together with disabled buttons adds neither mask nor hint.
        AddHoleMask(step, *target);
    } else if (wantsHole || controls.front() != "Light") {
        PointWithoutHole(step);
    }
    DisableButtons(step);
}

// Handles steps without a hole in the mask, and screens that lack the control to highlight. The player must be able to
// complete such a step, too.
void GuideOverlay::PointWithoutHole(const GuideStep& step) {
    // Here the hints hang below the button itself, because there is no mask panel to hold them. If
    // a step ends both by its button and by a click anywhere, the button wins and no mask is
    // added.
    if (step.EndsBy(ClickHighlightButton)) {
        if (SceneObject* const button = FindControl(step.highlightButton))
            PointAtButton(step, *button, *button, *button);
    } else if (step.EndsBy(ClickAnywhere)) {
        AddMaskPanel(step);
    }
}

void GuideOverlay::AddMaskPanel(const GuideStep& step) {
    // One mask panel is enough. `masks` also holds the centres of holes, which have another name,
    // and can hold null entries.
    if (std::ranges::any_of(masks, [](const auto& mask) { return mask && mask->name == kMaskPanel; })) return;
    Debug::LogFormat("Create full screen tip, {0}", step.ID);
    SceneObject& panel = AddPanel(kMaskPanel, kMaskDepth, kScreenMaskZ);
    masks.push_back(panel);
    SceneObject& mask = Instantiate(*m_maskTemplate, &panel);
    if (step.EndsBy(ClickAnywhere)) FinishOnClick(mask);
}

// Builds the hole from four mask pieces around an almost transparent centre that covers the
// target. The pieces are anchored to the centre, not to the target.
void GuideOverlay::AddHoleMask(const GuideStep& step, SceneObject& target) {
    const bool isLight = step.highlightCtrls.front() == "Light";
    // Scrolling comes first, because the pieces are laid out around the place that the target has
    // then.
    MakeControlVisible(target);

    SceneObject& panel = AddPanel(kMaskPanel, kMaskDepth, kHoleMaskZ);
    masks.push_back(panel);
    SceneObject& centre = AddCentre(target);
    if (step.EndsBy(ClickAnywhere)) FinishOnClick(centre);
    // An edge consists of a target, a relative position and an offset. `low` is the left or bottom
    // side of the centre, `high` the right or top side, and `free` is tied to nothing.
    const AnchorEdge free, low{centre, 0, 0}, high{centre, 1, 0};
    // The edges are given in the order left, right, bottom, top. The pivot is on the side that
    // touches the hole, so a piece extends away from it.
    const auto addSide = [&](std::string_view side, Pivot pivot, std::array<AnchorEdge, 4> edges) {
        SceneObject& piece = InstantiateAs(side, *m_maskTemplate, &panel);
        Widget& widget = PartOf<Widget>(piece, ".");
        widget.set_depth(0);
        widget.set_pivot(pivot);
        if (isLight) widget.set_colour({1, 1, 1, kUnseen});
        Anchor& anchor = piece.AddComponent<Anchor>();
        std::tie(anchor.left, anchor.right, anchor.bottom, anchor.top) = std::tuple_cat(edges);
        anchor.Solve();
        if (step.EndsBy(ClickAnywhere)) FinishOnClick(piece);
    };
    // For a target from x 100 to 200 and y 40 to 80, the top piece starts at y 80 and the bottom
    // one ends at y 40. The left piece ends at x 100 and the right one starts at x 200, both
    // between y 40 and 80, so the side pieces fill just the strip beside the hole.
    addSide("MaskTop", Pivot::Bottom, {free, free, high, free});
    addSide("MaskBottom", Pivot::Top, {free, free, free, low});
    addSide("MaskLeft", Pivot::BottomRight, {free, low, low, high});
    addSide("MaskRight", Pivot::BottomLeft, {high, free, low, high});
    // Visible corners would give away a mask that is meant to be invisible.
    if (!isLight) CatchAndLog([&] { RoundCorners(panel, target); });

    // These hints get no positions, so they sit at the middle of the node; effect_position applies
    // to the button's hints.
    if (!step.ctrlEffects.empty()) {
        AddControlEffect(step.ctrlEffects, {}, step.effectsRotation, AddEffectNode(panel, target),
                         target.GetComponent<Widget>());
    }
    SceneObject* const button = step.highlightButton.empty() ? nullptr : FindControl(step.highlightButton);
    if (!button) return;
    if (!button->GetComponent<BoxCollider>()) PartOf<Widget>(centre, ".").set_depth(1000);
    PointAtButton(step, *button, panel, target);
    if (!step.EndsBy(ClickHighlightButton)) return;
    // The centre lies over the same area as the target. With its collider off, it can't take the
    // tap that the button is waiting for.
    CatchAndLog([&] { PartOf<BoxCollider>(centre, ".").set_enabled(false); });
    // Otherwise a drag that starts on the button could scroll it out of the hole. StepClear
    // switches dragging on again.
    m_disabledScroll = button->GetComponent<DragToScroll>();
    if (m_disabledScroll) m_disabledScroll->set_enabled(false);
}

// Rounds the corners of the hole in the mask, like those of buttons and cards. If the target is a square sprite that
// isn't sliced, it is a round button, so the hole becomes a circle. The template for this is optional.
void GuideOverlay::RoundCorners(SceneObject& panel, SceneObject& target) const {
    if (!m_spotTemplate) return;
    SceneObject& spot = Instantiate(*m_spotTemplate, &panel);
    const Sprite* const button = target.GetComponent<Sprite>();
    if (button && button->type() == SpriteType::Simple && button->width() == button->height()) {
        Sprite& corners = PartOf<Sprite>(spot, ".");
        corners.set_type(SpriteType::Simple);
        corners.set_spriteName("hole_round");
    }
    spot.AddComponent<Anchor>().Cover(target);
}

// Adds the centre of the mask as a sibling of the target, and draws it just behind the target. So both move together.
// If their parent is a grid, the centre becomes the grid's sibling instead, because the grid would give it a cell.
SceneObject& GuideOverlay::AddCentre(SceneObject& target) {
    SceneObject* parent = target.parent();
    if (parent->GetComponent<Grid>()) parent = parent->parent();
    SceneObject& centre = InstantiateAs("MaskCenter", *m_maskTemplate, parent);
    masks.push_back(centre);
    // The centre inherits the rotation of its parent. Just the turn around z is removed, in world
    // angles, so the centre stays upright below a turned parent.
    const Vector3 angles = centre.transform.eulerAngles();
    centre.transform.set_eulerAngles({angles.x, angles.y, 0});
    Widget& widget = PartOf<Widget>(centre, ".");
    // The centre takes the lowest depth of the target, and then the target moves up by one. If the
    // target's lowest depth is 5, the centre gets 5 and the target 6. Reading the depth after the
    // shift would put both on the same level.
    widget.set_depth(UIManager::GetMinDepth(target));
    widget.set_alpha(kUnseen);
    UIManager::AdjustDepth(target, 1);
    centre.AddComponent<Anchor>().Cover(target);
    return centre;
}

// `parent` owns the hints, `target` determines where they are, and `button` receives the click. In
// a hole mask these are three different objects if the step highlights a larger area than its
// button.
void GuideOverlay::PointAtButton(const GuideStep& step, SceneObject& button, SceneObject& parent, SceneObject& target) {
    AddControlEffect(step.buttonEffects, step.effectPos, step.effectsRotation, AddEffectNode(parent, target),
                     button.GetComponent<Widget>());
    if (!step.EndsBy(ClickHighlightButton)) return;
    if (!button.GetComponent<BoxCollider>()) {
        Debug::LogErrorFormat("Guide: Highlight button have no BoxCollider. {0}", step.highlightButton);
    }
    FinishOnClick(button);
}

// What Add returns is kept in m_clicks, which StepClear empties. The handler captures `this` and
// looks up the callback when the tap arrives.
void GuideOverlay::FinishOnClick(SceneObject& object) {
    m_clicks.push_back(EventListener::Get(object).onClick.Add([this](SceneObject&) { onFinishClick(); }));
}

void GuideOverlay::DisableButtons(const GuideStep& step) {
    for (const std::string& name : step.disabledButtons) {
        const SceneObject* const button = BasePanel().Find(name);
        if (!button) {
            Debug::LogErrorFormat("Disabled button not found: {0}", name);
            continue;
        }
        BoxCollider* const collider = button->GetComponent<BoxCollider>();
        // Keeps the first state recorded for a name. If a button is listed twice, its collider is
        // already off the second time, and recording that would leave it off after the step. A
        // button without a collider is recorded as false.
        buttonStates.InsertIfAbsent(name, collider && collider->enabled());
        if (collider) collider->set_enabled(false);
        SecuritySetButtonColor(*button, {0, 0, 0, 1});
    }
}

// Looks up each button by name again and skips those that no longer exist. Colliders return to
// their recorded state, so one that was off before the step stays off.
void GuideOverlay::ResumeButtonState() {
    for (const auto& [name, wasEnabled] : buttonStates) {
        const SceneObject* const button = BasePanel().Find(name);
        if (!button) continue;
        if (auto* const collider = button->GetComponent<BoxCollider>()) collider->set_enabled(wasEnabled);
        SecuritySetButtonColor(*button, {1, 1, 1, 1});
    }
    buttonStates.Clear();
}

// ---- hints

SceneObject& GuideOverlay::AddEffectNode(SceneObject& parent, SceneObject& target) {
    // An empty node that covers the target. Hints are placed relative to it, so they follow the
    // target. It is listed in `effects` too, so hiding and clearing reach it even if no hint could
    // be made.
    SceneObject& node = AddObject("EffectNode", parent);
    node.AddComponent<Widget>();
    node.AddComponent<Anchor>().Cover(target);
    effects.push_back(node);
    return node;
}

void GuideOverlay::AddControlEffect(const std::vector<ControlEffect>& buttonEffects, const std::vector<Vector2>& pos,
                                    const std::vector<Vector3>& rotations, SceneObject& node, Widget* control) {
    // Positions and rotations are matched to the effects by index, and both lists may be shorter.
    // With two effects and one position, the second effect sits at the node's origin.
    for (size_t k = 0; k < buttonEffects.size(); ++k) {
        const Vector3* const rotation = k < rotations.size() ? &rotations[k] : nullptr;
        // Each hint is guarded separately, so one that fails doesn't cost the step the others.
        SceneObject* const effect = CatchAndLog([&] { return MakeEffect(buttonEffects[k], rotation, node, control); });
        if (!effect) continue;
        effect->transform.set_localPosition(k < pos.size() ? Vector3{pos[k].x, pos[k].y, 0} : Vector3{});
        // Later hints lie above earlier ones: their depths rise by 100, 101 and so on.
        UIManager::AdjustDepth(*effect, static_cast<int>(k) + 100);
        effects.push_back(effect);
    }
}

// The rotation from the table affects just the finger; the arrows have fixed angles, with TopArrow
// as the unturned template. Returns nullptr for a value that isn't one of the enumerators, and the
// caller skips it.
SceneObject* GuideOverlay::MakeEffect(ControlEffect effect, const Vector3* rotation, SceneObject& node,
                                      Widget* control) const {
    const auto arrow = [&](float angle) {
        SceneObject& made = Instantiate(*m_arrowTemplate, &node);
        made.transform.set_localEulerAngles({0, 0, angle});
        return &made;
    };
    switch (effect) {
        case ControlEffect::Finger: {
            SceneObject& tap = Instantiate(*m_tapTemplate, &node);
            CatchAndLog([&] { PartOf(tap, "Arrow").SetActive(false); });
            if (rotation) CatchAndLog([&] { PartOf(tap, "Finger").transform.set_localEulerAngles(*rotation); });
            return &tap;
        }
        case ControlEffect::BlinkArea: {
            SceneObject& area = Instantiate(*m_blinkTemplate, &node);
            // Without a widget to cover, the area keeps the size from its template.
            if (control) area.AddComponent<Anchor>().Cover(control->object());
            return &area;
        }
        case ControlEffect::Halo:
            return &Instantiate(*m_haloTemplate, &node);
        case ControlEffect::LeftArrow:
            return arrow(90);
        case ControlEffect::RightArrow:
            return arrow(-90);
        case ControlEffect::TopArrow:
            return arrow(0);
        case ControlEffect::BottomArrow:
            return arrow(180);
    }
    return nullptr;
}

// ---- the bubble (skips parts that are missing from its XML template)

void GuideOverlay::ShowTip(const GuideStep& step) {
    if (tip) tip->Destroy();
    tip = Instantiate(*m_tipTemplate, &BasePanel());
    CatchAndLog([&] { PartOf<Panel>(*tip, ".").depth = kTipDepth; });
    tip->transform.set_localPosition({step.tipPos.x, step.tipPos.y, kTipZ});
    // Without text the bubble disappears, buttons included, but the instructor can still appear.
    // No button handlers are added in this case.
    if (step.tipText.empty()) {
        for (const char* part : {"Tip", "Button", "Frame"}) ShowPart(*tip, part, false);
    } else {
        FillBubble(step);
    }
    // Must follow FillBubble, because it may mirror the frame that was laid out there.
    CatchAndLog([&] { ShowInstructor(step); });
}

void GuideOverlay::FillBubble(const GuideStep& step) {
    CatchAndLog([&] { PartOf<Label>(*tip, "Tip").set_text(step.tipText); });
    const SceneObject* const button = ShowTipButton(step);
    if (!step.secondButtonText.empty()) CatchAndLog([&] { ShowSecondButton(step); });
    CatchAndLog([&] { ShowFrame(step, button); });
}

// Shows the bubble's button with the step's caption, or a symbol for "go on", and returns it. If the step wants
// neither, hides the button and returns nullptr.
SceneObject* GuideOverlay::ShowTipButton(const GuideStep& step) {
    // A leading backslash marks a keyword, not a caption. "OK" uses the part "Button", "\NEXT"
    // uses the part "Next", and an empty text or another keyword shows neither.
    const bool hasCaption = !step.tipButtonText.empty() && step.tipButtonText.front() != '\\';
    if (!hasCaption) ShowPart(*tip, "Button", false);
    if (!hasCaption && step.tipButtonText != "\\NEXT") return nullptr;
    // A missing part gives nullptr, but the method goes on, because the step still needs a way to
    // end.
    SceneObject* const button = CatchAndLog([&] { return &PartOf(*tip, hasCaption ? "Button" : "Next"); });
    BoxCollider* const collider = button ? button->GetComponent<BoxCollider>() : nullptr;
    // If something else ends the step, the button is shown but takes no taps.
    if (!step.EndsBy(ClickTipButton)) {
        if (collider) collider->set_enabled(false);
    } else if (collider) {
        FinishOnClick(*button);
    } else {
        FinishOnMaskClick();
    }
    if (!button) return nullptr;
    button->SetActive(true);
    // The right edge is held and the left one moves. The second button does the opposite, so the
    // two grow in different directions. If fitting fails, the button is still returned for the
    // layout of the frame.
    if (hasCaption) CatchAndLog([&] { FitCaption(*button, step.tipButtonText, &Anchor::right, &Anchor::left, -1); });
    return button;
}

// Makes a tap on the masks end the step. This is needed if the button is missing from the bubble's XML template,
// because the player couldn't tap anything else.
void GuideOverlay::FinishOnMaskClick() {
    // Works on the masks that exist at this moment, which is why HighlightControls has to run
    // before ShowTip.
    for (const Ref<SceneObject>& mask : masks) {
        if (!mask) continue;
        for (const BoxCollider* area : mask->GetComponentsBelow<BoxCollider>()) FinishOnClick(area->object());
    }
}

void GuideOverlay::ShowSecondButton(const GuideStep& step) {
    SceneObject& second = PartOf(*tip, "SecondButton");
    second.SetActive(true);
    m_clicks.push_back(EventListener::Get(second).onClick.Add([this](SceneObject&) { onSecondButtonClick(); }));
    FitCaption(second, step.secondButtonText, &Anchor::left, &Anchor::right, 1);
}

void GuideOverlay::ShowFrame(const GuideStep& step, const SceneObject* button) {
    Anchor& frame = PartOf<Anchor>(*tip, "Frame");
    frame.transform().set_localEulerAngles(step.tipRotation);
    // The template's bottom edge fits the part "Button". With the "go on" symbol, the frame ends
    // at the lower edge of the symbol instead. Without a button it ends below the object to which
    // its top is tied, with the same margin: a top offset of 20 gives a bottom offset of -20.
    if (!button || button->name != "Button")
        frame.bottom = {button ? Ref<SceneObject>(button) : frame.top.target, 0, -frame.top.offset};
    // PlaceArrow reads the width and height of the frame, so the anchor has to be solved first.
    frame.Solve();
    PlaceArrow(PartOf(frame.object(), "Arrow"), PartOf<Widget>(frame.object(), "."), step);
}

void GuideOverlay::ShowInstructor(const GuideStep& step) {
    Sprite& coach = PartOf<Sprite>(*tip, "Instructor");
    coach.object().SetActive(!step.instructor.empty());
    if (step.instructor.empty()) return;
    if (panelInstructor) panelInstructor->Destroy();
    panelInstructor = AddPanel("GuideInstructor", kInstructorDepth, kHoleMaskZ);
    // Moves the sprite out of the bubble into a panel of its own, so that it gets the higher
    // depth. It then no longer disappears with the bubble, so StepClear has to destroy that panel
    // as well.
    coach.object().SetParent(panelInstructor.get());
    coach.set_spriteName(step.instructor);
    // Adjusts the size to the new sprite, so it has to come after the change of sprite.
    coach.MakePixelPerfect();
    coach.transform().set_localPosition({step.instructorPos.x, step.instructorPos.y, 0});
    // The frame is mirrored if the instructor stands to the right of the bubble.
    if (step.instructorPos.x <= step.tipPos.x) return;

    PartOf<Sprite>(*tip, "Frame").set_flip(Flip::Horizontally);
    Anchor& frame = PartOf<Anchor>(*tip, "Frame");
    // Swaps the two margins and their signs: left -120 and right 30 become left -30 and right 120.
    frame.left.offset = -std::exchange(frame.right.offset, -frame.left.offset);
    frame.Solve();
}

// ---- hiding and clearing

void GuideOverlay::Hide(bool hide) {
    // Objects are switched off, not destroyed, so Hide(false) brings the same ones back. Buttons
    // that the step disabled stay disabled meanwhile.
    for (const auto* objects : {&masks, &effects}) {
        for (const Ref<SceneObject>& object : *objects) {
            if (object) object->SetActive(!hide);
        }
    }
    if (tip) tip->SetActive(!hide);
    guideHiding = hide;
}

void GuideOverlay::StepClear() {
    // The click handlers go first, then what the step switched off is restored, and finally its
    // objects are destroyed. Calling this without a step does no harm, because each part copes
    // with null or empty members.
    m_clicks.clear();
    if (m_disabledScroll) m_disabledScroll->set_enabled(true);
    ResumeButtonState();
    // The bubble and the instructor join the masks, so that DestroyAll hides them at once too.
    masks.push_back(std::exchange(tip, nullptr));
    masks.push_back(std::exchange(panelInstructor, nullptr));
    DestroyAll(effects);
    DestroyAll(masks);
    m_disabledScroll = nullptr;
    shutter = nullptr;
    guideHiding = false;
}

// ---- visibility checks

bool GuideOverlay::IsUIVisible(const std::string& uiName, const std::string& checkCoverButton) {
    const SceneObject* const screen = BasePanel().Find(uiName);
    if (!screen || !screen->activeInHierarchy()) {
        // Objects made from a template may have "(Clone)" after their name. "Shop" is tried again
        // as "Shop(Clone)"; the check of the ending stops the recursion after that one attempt.
        return !uiName.ends_with("(Clone)") && IsUIVisible(uiName + "(Clone)", checkCoverButton);
    }
    if (checkCoverButton.empty()) return true;
    const SceneObject* const button = BasePanel().Find(checkCoverButton);
    if (!button) Debug::LogFormat("Button not found: {0}", checkCoverButton);
    // A button without a collider can't be found by a touch test, so it counts as visible once it
    // exists.
    return button && (!button->GetComponent<BoxCollider>() || IsUncovered(*button));
}

// Tells whether a touch at the button's position would reach the button. It remembers the collider
// in the way in `shutter`.
bool GuideOverlay::IsUncovered(const SceneObject& button) {
    const UICamera* const touches = UICamera::Current();
    const Camera* const camera = touches ? touches->object().GetComponent<Camera>() : nullptr;
    if (!camera) return false;
    const Vector3 seen = camera->WorldToViewport(button.transform.position());
    // Viewport coordinates run from 0 to 1 across the screen, so a button at x = 1.2 is beyond the
    // right edge.
    if (seen.x < 0 || seen.x > 1 || seen.y < 0 || seen.y > 1) return false;
    if (const Animator* const animator = button.GetComponentAbove<Animator>()) {
        // Has to come before the next check: an animation at time 0 also counts as animating, and
        // that would report the button as uncovered before its screen has begun to move.
        if (AtBeginning(*animator)) return false;
        // The touch test is skipped during an animation. Looping animations never finish, so
        // waiting for their end would block the step for good.
        if (IsAnimating(*animator)) return true;
    }

    const Vector3 place = camera->WorldToScreen(button.transform.position());
    const std::optional<UICamera::Hit> hit = touches->Pick({place.x, place.y});
    if (!hit) return false;
    // The hit has to be the button object itself; a collider on one of its children counts as a
    // cover.
    BoxCollider* const cover = &hit->collider->object() == &button ? nullptr : hit->collider;
    // Logs a cover when it changes, so that repeated checks don't fill the log with the same line.
    if (cover && cover != shutter.get()) Debug::LogFormat("Guide, shuttered by {0}", cover->object().name);
    shutter = cover;
    return !cover;
}

bool GuideOverlay::IsAnimating(const Animator& animator) {
    const ClipState* const clip = animator.enabled() ? animator.state() : nullptr;
    // A clip that plays once is animating at time 0.4 and no longer at 1, unless a transition is
    // running. A disabled animator, or one without a clip, isn't animating.
    return clip && (animator.isInTransition() || clip->normalisedTime() < 1 || clip->wrap == ClipWrap::Loop);
}

bool GuideOverlay::AtBeginning(const Animator& animator) {
    const ClipState* const clip = animator.enabled() ? animator.state() : nullptr;
    return clip && !animator.isInTransition() && clip->normalisedTime() == 0;
}

}  // namespace hc
