// A path for a camera or another object: a Catmull-Rom spline through its nodes. Path holds the nodes, and TweenPath
// moves an object along them.
//
//     <object name="Ending"><Path nodes="0 2 -5; 3 3 0; 0 4 5"/></object>
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "stage/play/Tween.h"

namespace hc {

class Path : public Component {
public:
    std::vector<Vector3> nodes;  // relative to the object's position; its rotation and scale have no effect

    std::vector<Vector3> worldNodes() const;
    // Returns the path on the active object of that name, or nullptr if there is none.
    static Path* Find(std::string_view objectName);
};

// Returns a point on a smooth curve through all nodes. A `share` of 0 is the first node and 1 the last, and each
// section between two nodes takes the same share. A higher `tension` makes wider bends.
Vector3 PointOnPath(std::span<const Vector3> nodes, float share, float tension = 0.5f);

class TweenPath : public Tween {
public:
    std::vector<Vector3> nodes;  // in the world
    // The object that the moving object faces. The turn towards it takes `lookTime` seconds.
    Ref<SceneObject> lookAt;
    float lookTime = 0.5f;
    bool looksAhead = true;  // faces along the path if `lookAt` is empty

    // Moves the object from where it is to the first node, and on through the others.
    static TweenPath& Begin(SceneObject& object, float seconds, std::span<const Vector3> nodes);

protected:
    void OnEnabled() override;
    void OnUpdate(const StageTime& time) override;
    void Show(float part) override;

private:
    void Turn(float seconds);

    float m_part = 0;
    float m_elapsedLookTime = 0;  // seconds since the object began to turn
};

template <>
struct TypeText<std::vector<Vector3>> {
    static std::string Write(const std::vector<Vector3>& points);
    static std::vector<Vector3> Read(std::string_view text);
};

}  // namespace hc
