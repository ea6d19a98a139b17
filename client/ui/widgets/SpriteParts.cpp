/*
 * Changes what a sprite shows by writing its name, atlas, size or enabled flag, and starts delayed
 * copies of a tweened child. SpriteFrameAnimation counts waits in a routine, while FrameAnimation
 * computes its frame from the time since Play(), so a slow update skips frames and doesn't delay
 * the end. Stop() relies on the name that Play() saved.
 */
#include "client/ui/widgets/SpriteParts.h"

#include "base/Clock.h"
#include "base/Debug.h"
#include "client/common/Texts.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/ui/Screens.h"
#include "stage/play/Tween.h"
#include "stage/widgets/Sprite.h"

namespace hc {

Routine SpriteFrameAnimation::Run() {
    // The wait comes first, so with a spriteCount of 3 the names written are 2, 3, 1, 2 and so on.
    for (int32_t shown = 1;;) {
        co_await WaitSeconds(deltaTime);
        shown = shown < spriteCount ? shown + 1 : 1;
        PartOf<Sprite>(object(), ".").set_spriteName(std::to_string(shown));
    }
}

void FrameAnimation::OnCreated() {
    if (!object().GetComponent<Sprite>()) {
        Debug::LogErrorFormat("{0} needs a sprite.", *this);
        set_enabled(false);
    }
    if (endFrame < beginFrame) Debug::LogError("End frame must larger than begin frame.");
}

void FrameAnimation::OnStarted() {
    if (autoStart) Play();
}

void FrameAnimation::Play() {
    // Saves the name only if nothing is playing. A restart would otherwise save a frame of the
    // animation as the original.
    if (!std::exchange(playing, true)) originSprite = PartOf<Sprite>(object(), ".").spriteName();
    startTime = Clock::Seconds();
}

void FrameAnimation::Stop() {
    playing = false;
    if (!originSprite.empty()) PartOf<Sprite>(object(), ".").set_spriteName(originSprite);
}

void FrameAnimation::OnUpdate(const StageTime& time) {
    if (!playing) return;
    // At least 1, so that the remainder below never divides by zero.
    const int64_t count = std::max(endFrame - beginFrame + 1, 1);
    const auto passed = static_cast<int64_t>((Clock::Seconds() - startTime) * frameRate);
    playing = loop || passed < count;
    Sprite& sprite = PartOf<Sprite>(object(), ".");
    // With frames 3 to 5 at 10 per second, 0.45 seconds give passed = 4 and frame 3 + 4 % 3 = 4.
    // Without loop, the animation would have ended on frame 5.
    sprite.set_spriteName(spritePrefix + std::to_string(playing ? beginFrame + passed % count : endFrame));
    if (makePixelPerfect) sprite.MakePixelPerfect();
}

void ClipSprite::OnCreated() {
    if (Sprite* const shape = object().GetComponent<Sprite>()) shape->set_enabled(false);
}

void SpriteReplace::OnCreated() {
    Sprite* const sprite = object().GetComponent<Sprite>();
    if (!sprite) return;
    sprite->set_atlas(ResourceLoadManager::Instance().GetAtlas(CommonFunction::GetLanguageAtlas()));
    sprite->MakePixelPerfect();
    // Multiplies before dividing, because 13 / 10 alone is 1 in integers. A width of 50 becomes
    // 65.
    if (saveOldSize) sprite->SetSize(sprite->width() * 13 / 10, sprite->height() * 13 / 10);
}

void BoxHighlight::OnStarted() {
    // Starts at 1, since the child itself is the ring without extra delay. An interval of 0.2
    // gives delays of 0.2, 0.4 and so on.
    for (int32_t i = 1; i <= countExtra; ++i) CreateNewFrameAnim(interval * static_cast<float>(i));
}

void BoxHighlight::CreateNewFrameAnim(float delay) {
    SceneObject& copy = *CommonFunction::InstantiateObject(&PartOf(object(), "Frame"), &object());
    copy.transform.set_localScale(Vector3::one);
    for (Tween* tween : copy.GetComponents<Tween>()) {
        tween->delay = delay;
        tween->PlayForward();
        tween->ResetToBeginning();
    }
}

}  // namespace hc
