// Small components for objects in scenes.
#pragma once

#include <functional>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

// Calls `onTrigger` when an object enters the TriggerBox of this object. If `onTrigger` returns true, this object is
// destroyed.
class SceneTrigger : public Component {
public:
    bool oneShot = false;
    bool triggered = false;
    bool destroyed = false;
    std::function<bool(SceneObject& own, SceneObject& entering)> onTrigger;

protected:
    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;

private:
    Subscription m_entered;
};

// Marks meshes that never move, and so could be combined. Has no effect: equal meshes are drawn as instances anyway.
class CombineScene : public Component {
public:
    bool isInit = false;

protected:
    void OnStarted() override { isInit = true; }
};

// Keeps its object when another scene is loaded.
class DontDestory : public Component {
protected:
    void OnStarted() override;
};

}  // namespace hc
