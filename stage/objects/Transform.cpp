/*
 * Computes world matrices lazily. Setters store local values and call MarkChanged(), which
 * invalidates the cached matrices from here downwards. localToWorld() rebuilds them on request,
 * parents first, and raises the version once per rebuild, however many changes came before.
 */
#include "stage/objects/Transform.h"

#include "stage/objects/SceneObject.h"

namespace hc {

const Transform* Transform::Parent() const {
    const SceneObject* const parent = m_object.parent();
    return parent ? &parent->transform : nullptr;
}

void Transform::MarkChanged() const {
    // If this matrix is invalid, those below are too, so the walk can stop here.
    if (!m_isUpToDate) return;
    m_isUpToDate = false;
    for (size_t i = 0; i < m_object.childCount(); ++i) m_object.child(i).transform.MarkChanged();
}

const Matrix4& Transform::localToWorld() const {
    if (!m_isUpToDate) {
        const Transform* const parent = Parent();
        const Matrix4 place = Matrix4::Compose(m_position, m_rotation, m_scale);
        m_localToWorld = parent ? parent->localToWorld() * place : place;
        m_isUpToDate = true;
        ++m_version;
    }
    return m_localToWorld;
}

void Transform::set_localPosition(const Vector3& position) {
    set_local(position, m_rotation, m_scale);
}

void Transform::set_localRotation(const Quaternion& rotation) {
    set_local(m_position, rotation, m_scale);
}

void Transform::set_localScale(const Vector3& scale) {
    set_local(m_position, m_rotation, scale);
}

void Transform::set_local(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    if (m_position == position && m_rotation == rotation && m_scale == scale) return;
    m_position = position;
    m_rotation = rotation;
    m_scale = scale;
    MarkChanged();
}

void Transform::set_position(const Vector3& position) {
    const Transform* const parent = Parent();
    set_localPosition(parent ? parent->ToLocal(position) : position);
}

Quaternion Transform::rotation() const {
    const Transform* const parent = Parent();
    return parent ? parent->rotation() * m_rotation : m_rotation;
}

void Transform::set_rotation(const Quaternion& rotation) {
    const Transform* const parent = Parent();
    // World rotation is parent * local, so the parent's inverse goes on the left: a parent turned
    // by 90 degrees about Y and a wanted 120 leave 30. Normalizing removes rounding errors.
    set_localRotation(parent ? (parent->rotation().Inverse() * rotation).Normalized() : rotation);
}

Vector3 Transform::scale() const {
    const Matrix4& m = localToWorld();
    // The columns are the object's axes in the world. Lengths lose the sign: a scale of -3 below a
    // parent with scale 2 gives 6.
    return {Length(m.Column(0)), Length(m.Column(1)), Length(m.Column(2))};
}

}  // namespace hc
