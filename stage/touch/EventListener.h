// Raises events for the touches of its object, so that other code can subscribe to them:
// EventListener::Get(button).onClick.Add(...). Each event passes the listener's own object first. Set replaces all
// handlers, Add appends one.
#pragma once

#include <string>

#include "base/Event.h"
#include "stage/objects/Component.h"
#include "stage/touch/TouchTarget.h"

namespace hc {

class EventListener : public Component, public TouchTarget {
public:
    // Returns the object's listener. Adds one if there is none.
    static EventListener& Get(SceneObject& object);

    Event<SceneObject&> onClick;
    Event<SceneObject&, bool> onPress;
    Event<SceneObject&> onDragStart;
    Event<SceneObject&, Vector2> onDrag;
    Event<SceneObject&> onDragEnd;
    Event<SceneObject&, SceneObject&> onDragOver;  // this object, and the one that is dragged over it
    Event<SceneObject&, SceneObject&> onDrop;      // this object, and the one that is dropped on it
    Event<SceneObject&, bool> onSelect;
    Event<SceneObject&, Key> onKey;

protected:
    void OnPress(bool isDown) override { onPress(object(), isDown); }
    void OnClick() override { onClick(object()); }
    void OnDragStart() override { onDragStart(object()); }
    void OnDrag(Vector2 delta) override { onDrag(object(), delta); }
    void OnDragEnd() override { onDragEnd(object()); }
    void OnDragOver(SceneObject& dragged) override { onDragOver(object(), dragged); }
    void OnDrop(SceneObject& dragged) override { onDrop(object(), dragged); }
    // Handlers for drops count, too, because objects that have them are often dropped on each other.
    bool usesDrags() const override {
        return !(onDragStart.empty() && onDrag.empty() && onDragEnd.empty() && onDragOver.empty() && onDrop.empty());
    }
    void OnSelect(bool isSelected) override { onSelect(object(), isSelected); }
    void OnKey(Key key) override { onKey(object(), key); }
};

}  // namespace hc
