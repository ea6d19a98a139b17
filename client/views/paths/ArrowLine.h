// Components for practice drills: a strip of arrows that move along the floor, and a component that points such a strip
// from a player to the ball.
#pragma once

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class BallView;

// Needs a MeshRenderer on the same object, with a texture that repeats.
class ArrowLine : public Component {
public:
    float m_moveSpeed = 1;  // arrows a second

    const Vector3& m_startPos() const { return _startPos; }
    void set_m_startPos(const Vector3& position);
    float m_length() const { return _length; }
    void set_m_length(float length);

protected:
    void OnUpdate(const StageTime& time) override;

private:
    Vector3 _startPos;
    float _length = 0;
    bool m_dirty = true;
};

// Points a strip of arrows to the ball. Belongs on a child of a player's model.
class UPlayerToBallArrowLine : public Component {
protected:
    void OnStarted() override;
    void OnLateUpdate(const StageTime& time) override;

private:
    Ref<BallView> m_ballView;
    Ref<ArrowLine> m_line;
};

}  // namespace hc
