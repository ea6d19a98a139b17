#include "stage/touch/EventListener.h"

#include "stage/objects/SceneObject.h"

namespace hc {

EventListener& EventListener::Get(SceneObject& object) {
    EventListener* const known = object.GetComponent<EventListener>();
    return known ? *known : object.AddComponent<EventListener>();
}

}  // namespace hc
