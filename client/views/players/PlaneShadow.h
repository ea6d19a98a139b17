// Lets a figure or a ball throw a flat shadow onto the floor, by writing it into their materials.
#pragma once

#include <string>
#include <vector>

#include "stage/maths/Colour.h"
#include "stage/objects/Component.h"

namespace hc {

class Renderer;

class PlaneShadow : public Component {
public:
    // For one that has a shadow already, this only changes where the light comes from.
    static void AddTo(SceneObject& object, const Vector4& lightDirection);

    Colour m_color = {0, 0, 0, 0.42745098f};
    Vector4 m_lightDir = {0.6f, 1, -1, 0};  // towards the light, and the height of the floor
    float m_fallOff = 0.7f;                 // so much fades over the length of a player's shadow

    // A direction of zero leaves the one that it has.
    void Init(const Vector4& lightDirection);
    void ChangeProperty(const Colour& colour, const Vector4& lightDirection, float fallOff);
    std::vector<Renderer*> GetRenderers() const;
};

// A named point in the template of a model.
class ModelTagPoint : public Component {
public:
    std::string sName;  // empty: that of its bone

protected:
    void OnCreated() override;
};

}  // namespace hc
