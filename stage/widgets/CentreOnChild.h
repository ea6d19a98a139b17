// Pages of a scroll view: when a drag has ended, the list comes to rest with the nearest child in the middle. It stands
// on the object that holds the children, such as a grid.
#pragma once

#include "base/Event.h"
#include "stage/maths/Vector.h"
#include "stage/objects/SceneObject.h"

namespace hc {

class ScrollView;

class CentreOnChild : public Component {
public:
    Event<SceneObject&> onCentre;  // another child moves to the middle
    Event<> onFinished;            // and has arrived

    void CentreOn(SceneObject& child);
    void CentreOnNearest();
    SceneObject* centred() const { return m_centred.get(); }

protected:
    void OnStarted() override;

private:
    // How far the panel must move.
    Vector2 WayTo(const SceneObject& child) const;

    Ref<ScrollView> m_view;
    Ref<SceneObject> m_centred;
    Subscription m_dragFinished, m_stopped;
    bool m_isOnItsWay = false;
};

}  // namespace hc
