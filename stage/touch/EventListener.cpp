/*
 * Attaches a listener on demand, so that subscribing needs no setup.
 */
#include "stage/touch/EventListener.h"

#include "stage/objects/SceneObject.h"

namespace hc {

EventListener& EventListener::Get(SceneObject& object) {
    return object.GetOrAdd<EventListener>();
}

}  // namespace hc
