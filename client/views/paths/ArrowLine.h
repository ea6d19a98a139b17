// A strip of arrows that run along the floor, and what points one from a player to the ball: for drills.
#pragma once

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class BallView;

// Beside a MeshRenderer, whose picture repeats.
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

// On a child of a player's model.
class UPlayerToBallArrowLine : public Component {
protected:
    void OnStarted() override;
    void OnLateUpdate(const StageTime& time) override;

private:
    Ref<BallView> m_ballView;
    Ref<ArrowLine> m_line;
};

}  // namespace hc
