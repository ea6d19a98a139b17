// Small components that change the sprite beside them, or copy one below them.
#pragma once

#include <string>

#include "stage/objects/Component.h"

namespace hc {

// Goes round through the sprites "1", "2" and so on, for ever.
class SpriteFrameAnimation : public Component {
public:
    float deltaTime = 0.1f;  // seconds for each
    int32_t spriteCount = 1;

protected:
    void OnStarted() override { StartRoutine(Run()); }

private:
    Routine Run();
};

// Plays numbered sprites by the device's clock: no pause stops it.
class FrameAnimation : public Component {
public:
    void Play();
    // Back to the sprite that it had before.
    void Stop();

    std::string spritePrefix;
    int32_t beginFrame = 0, endFrame = 0;
    float frameRate = 10;
    bool makePixelPerfect = false;
    bool loop = true;
    bool autoStart = true;

protected:
    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;

private:
    bool playing = false;
    double startTime = 0;
    std::string originSprite;
};

// Its sprite only gives a shape, and isn't drawn.
class ClipSprite : public Component {
protected:
    void OnCreated() override;
};

// For a picture with words: it comes from the atlas of the player's language.
class SpriteReplace : public Component {
public:
    bool saveOldSize = false;  // a little larger than its pixels

protected:
    void OnCreated() override;
};

// Repeats its child "Frame", each copy's tweens later than the last one's: rings that run outwards.
class BoxHighlight : public Component {
public:
    void CreateNewFrameAnim(float delay);

    float interval = 0;
    int32_t countExtra = 0;

protected:
    void OnStarted() override;
};

}  // namespace hc
