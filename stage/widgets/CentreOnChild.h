// Makes a scroll view snap to its children, like pages: after a drag, the nearest child moves to the centre. Add this
// component to the object that holds the children, such as a grid.
#pragma once

#include "base/Event.h"
#include "stage/maths/Vector.h"
#include "stage/objects/SceneObject.h"

namespace hc {

class ScrollView;

class CentreOnChild : public Component {
public:
    Event<SceneObject&> onCentre;  // another child starts to move to the centre
    Event<> onFinished;            // the child has arrived at the centre

    void CentreOn(SceneObject& child);
    void CentreOnNearest();
    SceneObject* centred() const { return m_centred.get(); }

protected:
    void OnStarted() override;

private:
    // Returns how far the panel must move to centre the child.
    Vector2 WayTo(const SceneObject& child) const;

    Ref<ScrollView> m_view;
    Ref<SceneObject> m_centred;
    Subscription m_dragFinished, m_stopped;
    bool m_isOnItsWay = false;
};

}  // namespace hc
