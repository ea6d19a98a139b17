// Small components that change the sprite of their object, or copy a child.
#pragma once

#include <string>

#include "stage/objects/Component.h"

namespace hc {

// Shows the sprites "1", "2" and so on in an endless loop.
class SpriteFrameAnimation : public Component {
public:
    float deltaTime = 0.1f;  // seconds per sprite
    int32_t spriteCount = 1;

protected:
    void OnStarted() override { StartRoutine(Run()); }

private:
    Routine Run();
};

// Plays an animation of numbered sprites. It runs in real time, so a pause of the game doesn't stop it.
class FrameAnimation : public Component {
public:
    void Play();
    // Ends the animation, and shows the original sprite again.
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

// Disables the sprite of its object: the sprite only defines a shape, and isn't drawn.
class ClipSprite : public Component {
protected:
    void OnCreated() override;
};

// For a sprite that contains words: takes it from the atlas of the player's language.
class SpriteReplace : public Component {
public:
    bool saveOldSize = false;  // despite the name, enlarges the sprite to 130% of its size in pixels

protected:
    void OnCreated() override;
};

// Adds copies of its child "Frame", each with a later start of its tweens. They look like rings that spread outwards.
class BoxHighlight : public Component {
public:
    void CreateNewFrameAnim(float delay);

    float interval = 0;
    int32_t countExtra = 0;

protected:
    void OnStarted() override;
};

}  // namespace hc
