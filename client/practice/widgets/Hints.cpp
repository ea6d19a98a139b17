/*
 * Creates copies of templates, marks control buttons with a ring, and turns the stick hint. The
 * functions in Hints keep no state: whether a button is marked is read from its child objects.
 * TouchGuideUp finds its parts in OnCreated(), which must run before its angle or sprites are set.
 */
#include "client/practice/widgets/Hints.h"

#include "client/common/Hierarchy.h"
#include "client/hud/HudParts.h"
#include "client/hud/input/UController.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/Animator.h"
#include "stage/play/ClipPlayer.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Sprite.h"

namespace hc {

SceneObject* Hints::Make(std::string_view path, SceneObject* parent) {
    const SceneObject* const original =
        ResourceLoadManager::Instance().LoadPrefab(path, true, ResourceTag::etGameMatch);
    return original ? &Instantiate(*original, parent) : nullptr;
}

SceneObject* Hints::HighlightButton(UController* controller, Command command, bool highlight) {
    constexpr int kInFront = 1000;
    const UController::Button* const button = controller ? controller->GetButton(command) : nullptr;
    if (!button || !button->btn) return nullptr;
    SceneObject& object = button->btn->object();
    // A copy's name ends in "(Clone)". Finding the ring by that name prevents a second one when a
    // button is highlighted twice.
    SceneObject* ring = object.Find("TapEffect(Clone)");
    if (ring && !highlight) {
        ring->DestroyNow();  // immediately, because the next step may add a ring to the same button
    } else if (!ring && highlight && (ring = Make("Prefab/GUI/TapEffect", &object))) {
        // Shows only the outer ring, so that the button stays readable.
        for (const char* part : {"Finger", "Tap", "Diffusion"}) ShowPart(*ring, part, false);
        ring->transform.set_localScale(Vector3::one * 1.5f);
        UIManager::AdjustDepth(*ring, kInFront);
    }
    return &object;
}

void Hints::SkipEntryAnimation(UController& controller) {
    Animator* const animator = controller.object().GetComponent<Animator>();
    if (!animator) return;
    if (auto* const player = controller.object().GetComponent<ClipPlayer>(); player && animator->state()) {
        ClipState& entry = *const_cast<ClipState*>(animator->state());
        // Puts the clip at its end and applies that pose. The animator is destroyed afterwards, so
        // it can't move the buttons again.
        entry.time = entry.clip->length;
        player->Sample();
    }
    animator->DestroyNow();
}

void TouchGuideUp::OnCreated() {
    // Relies on the template's nesting: the first child of "Point" is turned, and that node's
    // first child carries the finger's sprite.
    point = PartOf<Sprite>(object(), "Point");
    fingerNode = point->object().child(0);
    finger = fingerNode->child(0).GetComponent<Sprite>();
}

float TouchGuideUp::angle() const {
    return transform().localEulerAngles().z;
}

void TouchGuideUp::set_angle(float degrees) {
    transform().set_localEulerAngles({0, 0, degrees});
    // The opposite angle cancels the parent's rotation: at 30 degrees the finger gets -30, which
    // adds up to 0.
    fingerNode->transform.set_localEulerAngles({0, 0, -degrees});
}

void TouchGuideUp::Wear(const std::string& fingerSprite, const std::string& pointSprite) const {
    finger->set_spriteName(fingerSprite);
    point->set_spriteName(pointSprite);
}

}  // namespace hc
