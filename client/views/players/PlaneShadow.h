// A flat shadow on the floor, for a player or a ball. This component writes the shadow's colour, direction and falloff
// into the object's materials, and the renderer draws it.
#pragma once

#include <string>
#include <vector>

#include "stage/maths/Colour.h"
#include "stage/objects/Component.h"

namespace hc {

class Renderer;

class PlaneShadow : public Component {
public:
    static constexpr Colour kBlack = {0, 0, 0, 0.42745098f};

    // Adds a shadow to an object. If it has one already, changes the direction of the light. A shadow whose colour
    // nobody has set gets the colour of the scene's other shadows.
    static void AddTo(SceneObject& object, const Vector4& lightDirection);

    Colour m_color = kBlack;
    Vector4 m_lightDir = {0.6f, 1, -1, 0};  // direction towards the light; w is the floor's height
    float m_fallOff = 0.7f;                 // how far a player's shadow has faded at its far end, from 0 to 1

    // Writes the shadow's settings into the object's materials. If `lightDirection` is zero, m_lightDir doesn't change.
    void Init(const Vector4& lightDirection);
    // Changes all settings of the shadow, and writes them into the object's materials.
    void ChangeProperty(const Colour& colour, const Vector4& lightDirection, float fallOff);
    std::vector<Renderer*> GetRenderers() const;
};

// A named point in the XML template of a model.
class ModelTagPoint : public Component {
public:
    std::string sName;  // default: the object's name without the prefix "Bip01 "; empty if it has no such prefix

protected:
    void OnCreated() override;
};

}  // namespace hc
