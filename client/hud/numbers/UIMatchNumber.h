// Shows numbers that pop up over points of the court, and move and fade along curves. They are created as children of
// the object with the tag "Number".
#pragma once

#include <memory>
#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"
#include "stage/play/Curve.h"

namespace hc {

class Atlas;
class UINumber;

class UIMatchNumber : public Component {
public:
    // `direction`: 1 to the right, -1 to the left.
    void DrawUINumberSpring(const Vector3& worldPosition, int32_t value, int32_t direction);

    // --- set in the XML template
    float m_SpringNumberIntervalAdjustment = 1;
    Vector2 m_SpringNumberPosOffset;
    float m_SpringNumberSize = 1;
    Vector2 m_SpringNumberWorldSpawnOffset;
    float m_SpringRamdonSpawnRange = 5;
    Curve m_springEffectorOffsetX{{{0, 0}, {3, 40}}}, m_springEffectorOffsetY = m_springEffectorOffsetX;
    Curve m_springEffectorScale{{{0, 0}, {0.25f, 1}}};
    Curve m_springEffectorRed{{{1, 1}, {3, 0}}}, m_springEffectorGreen = m_springEffectorRed,
                                                 m_springEffectorBlue = m_springEffectorRed,
                                                 m_springEffectorAlpha = m_springEffectorRed;
    std::shared_ptr<const Atlas> m_pfNumAtlas;
    Ref<SceneObject> m_resNumber;

protected:
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;

private:
    UINumber* Spawn(int32_t value);

    Ref<SceneObject> m_NumberRoot;
    std::vector<Ref<UINumber>> m_SpringNumbers;
    int32_t m_iDepth = 1000;  // depth of the next number; cycles from 1000 to 1999
};

}  // namespace hc
