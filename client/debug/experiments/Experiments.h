// Small components for trying out scenes and screens. Only XML templates and scripts use them.
#pragma once

#include <string>

#include "stage/objects/Component.h"

namespace hc {

// One of two tiles of a strip that scrolls to the left for ever.
class ScrollingTile : public Component {
public:
    static constexpr float kWidth = 1280;

    void set_y(uint32_t y);

    float speed = 1;  // units per frame

protected:
    explicit ScrollingTile(float startX) : m_startX(startX) {}
    void OnCreated() override { MoveTo(m_startX); }
    void OnUpdate(const StageTime& time) override;

private:
    void MoveTo(float x);

    const float m_startX;
};

class DBG_0 : public ScrollingTile {
public:
    DBG_0() : ScrollingTile(0) {}
};

class DBG_1 : public ScrollingTile {
public:
    DBG_1() : ScrollingTile(kWidth) {}

    float posx = kWidth;
};

// A filled radar chart with made-up values.
class gameTest : public Component {
public:
    int32_t count = 6;  // number of corners, at most 6

protected:
    void OnCreated() override;
};

// Keeps an animated model in its place, even if its animations would move it.
class AnimationBlenderTester : public Component {
public:
    std::string curAction;

protected:
    void OnCreated() override;
    void OnLateUpdate(const StageTime& time) override;

private:
    Ref<SceneObject> m_root;
};

// These components do nothing. They exist so that XML templates that contain them can be read without errors.
class BallEditor : public Component {
public:
    bool isConfigLoad = false;
};
class ModelScale : public Component {
public:
    float scaleSize = 0.5f;
};
class UIModelRotate_Hall : public Component {
public:
    float speed = 0.5f;
};
class PlayerShowManager : public Component {};
class texture : public Component {};
class NewBehaviourScript : public Component {};
class PeltoManager : public Component {};
class UIChallengeResultLog : public Component {};

}  // namespace hc
