/*
 * Draws a strip of moving arrows and aims it at the ball. UPlayerToBallArrowLine creates the strip
 * as its own child, then turns itself to the ball in each late update and passes on the distance
 * as the strip's length. ArrowLine only marks such changes, and rebuilds its mesh at most once in
 * an update.
 */
#include "client/views/paths/ArrowLine.h"

#include <cmath>

#include "client/common/Geometry.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/views/MatchView.h"
#include "client/views/RenderQueue.h"
#include "client/views/court/BallView.h"
#include "client/views/court/SceneView.h"
#include "client/views/paths/ExtendShape.h"
#include "stage/objects/Instantiate.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

void ArrowLine::set_m_startPos(const Vector3& position) {
    _startPos = position;
    m_dirty = true;
}

void ArrowLine::set_m_length(float length) {
    constexpr float kNoticed = 0.01f;
    // Compares with the last accepted length, so small changes add up: after 3.000, a length of
    // 3.006 is ignored but 3.012 is taken.
    if (std::abs(length - _length) < kNoticed) return;
    _length = length;
    m_dirty = true;
}

void ArrowLine::OnUpdate(const StageTime& time) {
    constexpr float kWidth = 0.5f;
    MeshRenderer* const renderer = object().GetComponent<MeshRenderer>();
    if (!renderer || !renderer->material) return;
    Material& material = renderer->OwnMaterial();
    if (std::exchange(m_dirty, false)) {
        // One arrow is as long as the strip is wide, so a length of 3 repeats the texture 6 times.
        material.textureScale = {1, _length / kWidth};
        renderer->mesh = ExtendShape::Strip(1, _length, kWidth, _startPos);
    }
    // Subtracting the rounded part drops whole repeats, which look the same, so the offset stays
    // small. With a step of 0.05, -1.03 becomes -0.08.
    material.textureOffset.y -= std::ceil(material.textureOffset.y) + m_moveSpeed * time.seconds();
}

void UPlayerToBallArrowLine::OnStarted() {
    const MatchView* const match = MatchView::Current();
    const SceneObject* const original =
        ResourceLoadManager::Instance().LoadPrefab("Prefab/Indicator/ArrowIndicator", true, ResourceTag::etGameMatch);
    if (!match || !original || !object().parent()) return;

    const Vector3 scale = object().parent()->transform.scale();
    // Cancels the scale of the player's model, so that the strip's length is in world units.
    transform().set_localScale({1 / scale.x, 1 / scale.y, 1 / scale.z});
    SceneObject& line = Instantiate(*original, &object());
    line.transform.set_localPosition(Vector3::up * 0.1f);
    line.GetComponentBelow<Renderer>(Inactive::Include)->OwnMaterial().renderQueue = RenderQueue::ArrowLine;
    m_line = line.GetComponentBelow<ArrowLine>(Inactive::Include);
    m_ballView = match->sceneView()->GetBallViewOwner();
}

void UPlayerToBallArrowLine::OnLateUpdate(const StageTime& time) {
    const SceneObject* const ball = m_ballView ? m_ballView->sceneObject() : nullptr;
    if (!ball || !m_line) return;
    const Vector3 from = transform().position();
    const Vector3 way = GameUtils::HorizonalNormalized(ball->transform.position(), from);
    m_line->set_m_length(GameUtils::HorizonalDistance(ball->transform.position(), from));
    // With the ball directly above or below there is no direction, and the strip keeps its last
    // one.
    if (way != Vector3::zero) transform().set_forward(way);
}

}  // namespace hc
