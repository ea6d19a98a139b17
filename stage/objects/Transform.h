// A scene object's position, rotation and scale, in its parent's space and in the world. Every object has exactly one
// transform. A change marks the transforms below as dirty; matrices are computed when they are asked for.
#pragma once

#include <cstdint>

#include "stage/maths/Matrix4.h"

namespace hc {

class SceneObject;

class Transform {
public:
    explicit Transform(SceneObject& object) : m_object(object) {}
    Transform(const Transform&) = delete;
    Transform& operator=(const Transform&) = delete;

    SceneObject& object() const { return m_object; }

    // Position, rotation and scale in the parent's space.
    const Vector3& localPosition() const { return m_position; }
    void set_localPosition(const Vector3& position);
    const Quaternion& localRotation() const { return m_rotation; }
    void set_localRotation(const Quaternion& rotation);
    Vector3 localEulerAngles() const { return m_rotation.eulerAngles(); }
    void set_localEulerAngles(const Vector3& degrees) { set_localRotation(Quaternion::Euler(degrees)); }
    const Vector3& localScale() const { return m_scale; }
    void set_localScale(const Vector3& scale);
    void set_local(const Vector3& position, const Quaternion& rotation, const Vector3& scale);

    // Position, rotation and scale in the world.
    Vector3 position() const { return localToWorld().Column(3); }
    void set_position(const Vector3& position);
    Quaternion rotation() const;
    void set_rotation(const Quaternion& rotation);
    Vector3 eulerAngles() const { return rotation().eulerAngles(); }
    void set_eulerAngles(const Vector3& degrees) { set_rotation(Quaternion::Euler(degrees)); }
    Vector3 scale() const;  // along the object's own axes, with the scale of all parents

    Vector3 right() const { return rotation() * Vector3::right; }
    Vector3 up() const { return rotation() * Vector3::up; }
    Vector3 forward() const { return rotation() * Vector3::forward; }
    void set_forward(const Vector3& direction) { set_rotation(Quaternion::LookRotation(direction)); }

    // Conversions between the object's own space and the world.
    const Matrix4& localToWorld() const;
    Matrix4 worldToLocal() const { return localToWorld().Inverse(); }
    Vector3 ToWorld(const Vector3& localPoint) const { return localToWorld().Point(localPoint); }
    Vector3 ToLocal(const Vector3& worldPoint) const { return worldToLocal().Point(worldPoint); }

    // Changes whenever localToWorld() does. Compare it to find out whether something made from the matrix is out of
    // date.
    uint32_t version() const {
        localToWorld();
        return m_version;
    }

private:
    friend class SceneObject;
    const Transform* Parent() const;
    void MarkChanged() const;

    SceneObject& m_object;
    Vector3 m_position;
    Quaternion m_rotation;
    Vector3 m_scale = Vector3::one;
    // Whether m_localToWorld is valid. If it is invalid, the matrices of all transforms below are invalid, too.
    mutable bool m_isUpToDate = false;
    mutable uint32_t m_version = 0;
    mutable Matrix4 m_localToWorld;
};

}  // namespace hc
