// Small components that scenes carry.
#pragma once

#include <functional>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

// Tells when something enters the TriggerBox beside it. An answer of true ends the object.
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

// Marks meshes that never move. The screen joins equal draw calls by itself, so nothing is left to be done here.
class CombineScene : public Component {
public:
    bool isInit = false;

protected:
    void OnStarted() override { isInit = true; }
};

// Makes its object outlive scenes.
class DontDestory : public Component {
protected:
    void OnStarted() override;
};

}  // namespace hc
