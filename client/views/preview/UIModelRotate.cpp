/*
 * While enabled, turns the model about its own vertical axis by each drag's horizontal part: at
 * speed 0.5, a delta.x of 100 gives -50 degrees.
 */
#include "client/views/preview/UIModelRotate.h"

#include "stage/objects/SceneObject.h"
#include "stage/touch/EventListener.h"

namespace hc {

void UIModelRotate::OnEnabled() {
    if (!object().parent()) return;
    m_drags = EventListener::Get(*object().parent()).onDrag.Add([this](SceneObject&, Vector2 delta) {
        transform().set_localRotation(transform().localRotation() * Quaternion::Euler(0, -delta.x * speed, 0));
    });
}

}  // namespace hc
