/*
 * Gives template objects their text, sound, sprites and size. Work that is needed once runs in
 * OnCreated() or OnStarted(), while the parts that follow touch or the display poll in OnUpdate()
 * and compare with what they stored before. Parts fetched with PartOf() must exist in the
 * template, or it throws.
 */
#include "client/ui/ScreenParts.h"

#include "client/common/Texts.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "client/ui/audio/AudioManager.h"
#include "stage/objects/World.h"
#include "stage/touch/EventListener.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Input.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"

namespace hc {

void TextKey::OnCreated() {
    const std::string text = CommonFunction::GetLanguageTextString(key);
    if (Input* const input = object().GetComponent<Input>()) {
        input->set_placeholder(text);
    } else if (Label& label = PartOf<Label>(object(), "."); label.text().empty()) {
        // Sets the text only if the label is still empty. If the object starts inactive, this function runs late, and
        // other code may already have set a text.
        label.set_text(text);
    }
}

void ButtonSound::OnClick() {
    const Button* const button = object().GetComponent<Button>();
    // A disabled Button silences the click, but an object without any Button still plays it.
    if (button && !button->enabled()) return;
    AudioManager& audio = AudioManager::Instance();
    if (audio.m_bInited) audio.PlaySound(audio.GetClip(clip), AudioManager::kInterface);
}

void ReturnButton::ButtonPressed(bool isPress) {
    PartOf<Sprite>(object(), ".").set_spriteName(isPress ? "return_pressed" : "return");
}

void ReturnButton::OnUpdate(const StageTime& time) {
    const UICamera* const camera = UICamera::Current();
    const bool isPressed = camera && camera->IsTapping(object());
    // exchange() stores the new state and returns the old one, so the sprite is set only when the
    // tap starts or ends.
    if (std::exchange(m_isPressed, isPressed) != isPressed) ButtonPressed(isPressed);
}

void FollowScreenShape::OnUpdate(const StageTime& time) {
    const Vector2 size = World::Instance().screenSize;
    if (std::exchange(m_size, size) != size && UIManager::Current()) UIManager::Current()->AdaptiveUI();
}

void UIAdapt::OnStarted() {
    // Both start as the current scale, so the check in OnUpdate() passes the first time.
    m_original = m_adapted = transform().localScale();
    OnUpdate({});
}

void UIAdapt::OnUpdate(const StageTime& time) {
    if (transform().localScale() != m_adapted) return;
    const Vector2 screen = World::Instance().screenSize;
    const float shape = screen.x / screen.y;
    // With ratio 16:9 on a 2400x1080 display, the factor is 1.78 / 2.22 = 0.8. It multiplies
    // m_original, not the current scale, so repeated updates don't shrink the object further.
    m_adapted = shape > ratio ? m_original * (ratio / shape) : m_original;
    transform().set_localScale(m_adapted);
}

void LoadBarAdaptive::OnCreated() {
    constexpr float kWidening = 1.33f;
    constexpr float kMostHeight = 554;
    const Vector2 screen = World::Instance().screenSize;
    // On 1920x1080 this gives 1920 * 1.33 * 554 / 1080 = 1309.9, cut to 1309. On displays no
    // higher than 554 the factor is 1.
    const float width = screen.x * kWidening * std::min(kMostHeight / screen.y, 1.0f);
    PartOf<Widget>(object(), ".").set_width(static_cast<int>(width));
}

void UICloseOnClick::OnStarted() {
    m_clicked = EventListener::Get(object()).onClick.Set([this](SceneObject&) { SelfClicked(); });
    SceneObject* const close = object().Find("ButtonClose");
    if (!close) return;
    // With a Button on the child, AddClick() subscribes to that button's own onClick.
    close->GetOrAdd<Button>();
    AddClick(*close, [this](SceneObject&) { SelfClicked(); });
}

void UICloseOnClick::SelfClicked() {
    const std::function<void()> callback = closeCallBack;  // a copy, since this component is destroyed before the call
    (object().parent() ? *object().parent() : object()).DestroyNow();
    if (callback) callback();
}

}  // namespace hc
