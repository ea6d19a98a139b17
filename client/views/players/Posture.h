// Corrects a player's pose after his clips have posed the model. The clips don't know where on the court his feet came
// down, nor where the ball is.
//  - Feet: a foot on the floor stays in its position while the body moves over it. Hip and knee adapt, by two-bone
//    inverse kinematics. Before the leg looks stretched or twisted, the player takes a step.
//  - Head: a player who stands, runs or guards looks at a ball that is in the air or loose, as far as his neck turns.
//  - Hands: a player who is about to get the ball, or to block it, reaches for it. His trunk bends first, and his arms
//    do the rest.
#pragma once

#include <array>
#include <optional>

#include "base/Ref.h"
#include "stage/maths/Quaternion.h"

namespace hc {

class PlayerView;
class SceneObject;

class Posture {
public:
    // Finds the bones of the view's PlayerModel, which must already be set. Without a body, there are no corrections.
    explicit Posture(const PlayerView& view);

    // Corrects feet and head. Call this in each frame, after the clips have posed the model and it has been moved.
    void Correct(float deltaTime);
    // Moves the hands to the ball. Call this after Correct(), when the ball has its final position for this frame.
    // `share` is 0 if the hands stay where the clips have them, and 1 if they are at the ball.
    void ReachFor(const Vector3& ball, float share, bool isOneHanded);
    // Drops all corrections. Call this when a show begins.
    void Reset();

private:
    struct Limb {
        Ref<SceneObject> upper, lower, end;  // thigh, calf and foot; upper arm, forearm and hand
    };
    struct Leg : Limb {
        Ref<SceneObject> toes;
        bool isDown = false;
        bool isStepping = false;
        Vector3 place{};  // where the toes are displayed
        // Offset from the toes' position in the clip to `place`, at the moment when the foot was lifted.
        Vector3 shift{};
        float left = 0;  // remaining part of `shift`, from 1 down to 0
    };

    void Place(Leg& leg, const Leg& other, float deltaTime);
    bool MustStep(const Leg& leg, const Leg& other, const Vector3& toes) const;
    static void Reach(const Leg& leg, const Vector3& shift);
    static void SolveLimb(const Limb& limb, const Vector3& shift, const Vector3& bendTo);
    Vector3 Grip(bool isOneHanded) const;
    void MovePelvis(const Vector3& way);
    std::optional<Vector3> WatchedBall() const;
    void TurnHead(float deltaTime);

    const PlayerView& m_view;
    bool m_hasAllBones = false;  // without one of the bones below, only the head is corrected
    std::array<Leg, 2> m_legs;
    std::array<Limb, 2> m_arms;               // right arm first
    std::array<Ref<SceneObject>, 4> m_trunk;  // from the pelvis up
    Ref<SceneObject> m_chest, m_head;
    Vector3 m_gaze, m_gazeSpeed;  // direction of the gaze, relative to the chest, and how fast it changes
    float m_attention = 0;        // how far the head follows the gaze, from 0 to 1
    float m_attentionSpeed = 0;
};

}  // namespace hc
