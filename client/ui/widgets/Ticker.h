// A band of four items that runs to the left without end: the one that has left comes in again behind the last.
#pragma once

#include <vector>

#include "stage/objects/Component.h"

namespace hc {

class basketballLabel_subItem : public Component {
public:
    void setPosition(float x, float y);

    float _speed = 1;  // units a frame

protected:
    void OnUpdate(const StageTime& time) override;
};

class basketballLabel_sender : public Component {
protected:
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;

private:
    std::vector<Ref<SceneObject>> _items;
    size_t _curIndex = 0;  // the next to go behind
};

// Marks labels that stand still where a band could run.
class BasketBallMatchLabel : public Component {};

}  // namespace hc
