/*
 * Gives access to the parts of a bubble by looking them up by name on each call, so no pointers to
 * them are kept. Text, portrait and position go through Part(), which throws if the part is
 * missing, while showing and hiding go through IsShown() and ShowPart(), which tolerate that. Taps
 * and the space key both end in Tell(), which calls the current handler.
 */
#include "client/ui/widgets/GuideTip.h"

#include "base/Format.h"
#include "client/common/GlobalConst.h"
#include "stage/objects/SceneObject.h"
#include "stage/touch/EventListener.h"
#include "stage/touch/TouchInput.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

// Calls a copy of the handler, since a handler may replace itself. `sender` is nullptr if the template lacks the part.
void Tell(GuideTip::OnClick handler, SceneObject* sender) {
    if (handler && sender) handler(sender);
}

}  // namespace

template <class T>
T& GuideTip::Part(std::string_view name) const {
    // Hidden objects are searched too, so a part can be filled before it is shown.
    const SceneObject* const child = object().Find(name);
    T* const part = child ? child->GetComponentBelow<T>(Inactive::Include) : nullptr;
    if (!part) throw MissingError(Format("{0} has no part {1}.", ToString(), name));
    return *part;
}

void GuideTip::OnCreated() {
    // The listener refers to the handler member itself, not to a copy, so a handler assigned after
    // creation is still called. The argument must therefore be a member that outlives the
    // subscription.
    const auto listen = [this](std::string_view name, const OnClick& handler) {
        SceneObject* const area = object().Find(name);
        if (!area) return Subscription();
        return EventListener::Get(*area).onClick.Add([&handler](SceneObject& sender) { Tell(handler, &sender); });
    };
    m_buttonClick = listen("Button", onFirstButtonClick);
    m_screenClick = listen("FullscreenHitArea", onFullscreenClick);
}

void GuideTip::OnUpdate(const StageTime& time) {
    if (!TouchInput::Instance().WentUp(Key::Space)) return;
    // One key release calls both handlers, the button's first. The second is read only afterwards,
    // so if the first replaces `onFullscreenClick`, the new one is called at once.
    Tell(onFirstButtonClick, object().Find("Button"));
    Tell(onFullscreenClick, object().Find("FullscreenHitArea"));
}

std::string GuideTip::tip() const {
    return Part<Label>("Tip").text();
}

void GuideTip::set_tip(const std::string& text) {
    Part<Label>("Tip").set_text(text);
}

std::string GuideTip::firstButtonText() const {
    return Part<Label>("Button").text();
}

void GuideTip::set_firstButtonText(const std::string& text) {
    Part<Label>("Button").set_text(text);
}

std::string GuideTip::instructor() const {
    return Part<Sprite>("Instructor").spriteName();
}

void GuideTip::set_instructor(const std::string& spriteName) {
    Sprite& picture = Part<Sprite>("Instructor");
    picture.set_spriteName(spriteName);
    // Must follow the change of sprite, because the size is taken from the sprite that is set.
    picture.MakePixelPerfect();
}

Vector3 GuideTip::instructorPos() const {
    return Part<Sprite>("Instructor").transform().localPosition();
}

void GuideTip::set_instructorPos(const Vector3& position) {
    Part<Sprite>("Instructor").transform().set_localPosition(position);
}

bool GuideTip::IsShown(std::string_view name) const {
    const SceneObject* const part = object().Find(name);
    return part && part->activeSelf();
}

void GuideTip::ShowPart(std::string_view name, bool isShown) {
    if (SceneObject* const part = object().Find(name)) part->SetActive(isShown);
}

void GuideTip::Show() {
    // While recording hides such parts, this also hides a bubble that was visible.
    object().SetActive(!GlobalConst::GIS_RECORD_VEDIO_HIDE_PART());
}

void GuideTip::Hide() {
    object().SetActive(false);
}

void GuideTip::AutoHide(float delay) {
    StartRoutine(HideAfter(delay));
}

Routine GuideTip::HideAfter(float delay) {
    co_await WaitSeconds(delay);
    Hide();
}

}  // namespace hc
