// What his clips can't know of a player's pose: where on the court his feet came down, and where the ball is.
//
// A foot that is down stays there, and hip and knee follow, however the body moves over it. Before the leg looks
// stretched or twisted he takes a step. Whoever stands, runs or guards watches a ball that is in the air or loose, as
// far as a neck turns. Whoever is about to have the ball, or to block it, has his hands where it is: the trunk bends as
// far as that takes, and the arms do the rest.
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
    // The player's view has its body, or none, by now.
    explicit Posture(const PlayerView& view);

    // In each frame, once the clips have posed him and he is where he is seen.
    void Correct(float deltaTime);
    // After that, once the ball is where it is seen. `share` says how far his hands have left what the clips do.
    void ReachFor(const Vector3& ball, float share, bool isOneHanded);
    // He is seen elsewhere, or in a show: his clips alone say how he stands.
    void LetGo();

private:
    struct Limb {
        Ref<SceneObject> upper, lower, end;  // thigh, calf and foot; upper arm, forearm and hand
    };
    struct Leg : Limb {
        Ref<SceneObject> toes;
        bool isDown = false;
        bool isStepping = false;
        Vector3 place{};  // where its toes are seen
        Vector3 shift{};  // from the clip's place to there, as it was let go
        float left = 0;   // of the way back to the clip, from 1 down to 0
    };

    void Place(Leg& leg, const Leg& other, float deltaTime);
    bool MustStep(const Leg& leg, const Leg& other, const Vector3& toes) const;
    static void Reach(const Leg& leg, const Vector3& shift);
    static void SolveLimb(const Limb& limb, const Vector3& shift, const Vector3& bendTo);
    Vector3 Grip(bool isOneHanded) const;
    void GiveWay(const Vector3& way);
    std::optional<Vector3> WatchedBall() const;
    void TurnHead(float deltaTime);

    const PlayerView& m_view;
    std::array<Leg, 2> m_legs;
    std::array<Limb, 2> m_arms;               // the right one first
    std::array<Ref<SceneObject>, 4> m_trunk;  // from the pelvis up
    Ref<SceneObject> m_chest, m_head;
    Vector3 m_gaze, m_gazeSpeed;  // as his chest faces
    float m_attention = 0;        // how much of it is seen
    float m_attentionSpeed = 0;
};

}  // namespace hc
