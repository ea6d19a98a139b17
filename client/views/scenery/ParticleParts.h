// Components that the template of a particle effect may carry.
#pragma once

#include <string>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

// Clips the particles below it at the edges of the clipping panel on the same object.
class ParticleClipper : public Component {
public:
    static constexpr const char* ShaderName = "Custom/ParticleClipperS";
    static constexpr float ClipInterval = 0.5f;  // seconds

    // Returns the panel's left, bottom, right and top in world space.
    Vector4 CalcClipArea() const;
    void Clip();

protected:
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;

private:
    float m_wait = 0;
};

// Scales a whole effect. Its particles grow by the length of the scale vector, which is more than ScaleSize.
class ParticleScale : public Component {
public:
    float ScaleSize = 1;

protected:
    void OnStarted() override;
};

// Gives the particle system on the same object pictures of words in the player's language, at the pictures' own size.
class SetShaderReplace : public Component {
public:
    std::string TextureName;  // sprites of the language's atlas
    std::string node_2400Name;

protected:
    void OnCreated() override;
};

}  // namespace hc
