/*
 * Collects the lines of one frame in a single mesh, which a hidden helper component draws in one
 * call. DrawLine creates that component when it is first used, and arcs are split into lines. The
 * mesh is emptied by the first line of a later frame, not at the end of a frame, so drawing has to
 * compare frame numbers.
 */
#include "stage/effects/Gizmos.h"

#include "stage/draw/DrawList.h"
#include "stage/objects/World.h"

namespace hc {

// Draws each line as a streak that turns towards the camera, like a particle.
class Gizmos::Lines : public Component {
public:
    void Add(const Vector3& from, const Vector3& to, const Colour& colour) {
        constexpr float kHalfWidth = 0.015f;
        const uint64_t frame = World::Instance().time().frame;
        // True for the first line of a new frame: the lines of the earlier frame are dropped
        // before this one is added.
        if (std::exchange(m_frame, frame) != frame) {
            m_mesh.vertices.clear();
            m_mesh.indices.clear();
        }

        Vertex vertex;
        vertex.colour = colour;
        // A normal that isn't zero marks the quad as a streak. Times 127, each component fits into
        // an int8_t.
        const Vector3 along = Normalized(to - from) * 127;
        vertex.normal = {static_cast<int8_t>(along.x), static_cast<int8_t>(along.y), static_cast<int8_t>(along.z)};
        const auto first = static_cast<uint32_t>(m_mesh.vertices.size());
        // Goes around the quad, with two vertices at each end. They share a position and differ
        // only in the side, so the line is 0.03 wide in total.
        for (const auto& [end, side] : {std::pair(from, -1.0f), {to, -1.0f}, {to, 1.0f}, {from, 1.0f}}) {
            vertex.position = end;
            vertex.uv2 = {kHalfWidth * side, 0};
            m_mesh.vertices.push_back(vertex);
        }
        for (const uint32_t index : {0u, 1u, 2u, 0u, 2u, 3u}) m_mesh.indices.push_back(first + index);
        m_mesh.MarkChanged();
    }

protected:
    void OnCreated() override {
        m_material.shader = "Unlit/Color";
        m_material.renderQueue = Material::kBlendedQueue;
        m_material.isBlended = true;
    }

    void OnDraw(DrawList& list) override {
        // Without new lines the mesh still holds those of an earlier frame, which must not appear
        // again.
        if (m_frame != World::Instance().time().frame) return;
        DrawCall call;
        call.object = &object();
        call.material = &m_material;
        call.mesh = &m_mesh;
        call.isBillboard = true;
        list.Add(call);
    }

private:
    Mesh m_mesh;
    Material m_material;
    uint64_t m_frame = 0;
};

void Gizmos::DrawLine(const Vector3& from, const Vector3& to, const Colour& colour) {
    if (!m_lines) m_lines = SceneObject::Create("Gizmos").AddComponent<Lines>();
    m_lines->Add(from, to, colour);
}

void Gizmos::DrawWireArc(const Vector3& centre, const Vector3& axis, const Vector3& start, float degrees, float radius,
                         const Colour& colour) {
    // Steps of about 5 degrees: 92 degrees give 18 steps of 5.11. Less than 5 degrees, or a
    // negative angle, draws nothing.
    const int steps = static_cast<int>(degrees / 5);
    const auto pointAt = [&](int step) {
        const float angle = degrees * static_cast<float>(step) / static_cast<float>(steps);
        // `start` should have length 1, or the arc's radius isn't `radius`.
        return centre + Quaternion::AngleAxis(angle, axis) * start * radius;
    };
    for (int step = 0; step < steps; ++step) DrawLine(pointAt(step), pointAt(step + 1), colour);
}

}  // namespace hc
