// Components that the template of a particle effect may carry.
#pragma once

#include <string>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

// Beside a panel that clips: the particles below are cut off at its edges, as its widgets are.
class ParticleClipper : public Component {
public:
    static constexpr const char* ShaderName = "Custom/ParticleClipperS";
    static constexpr float ClipInterval = 0.5f;  // seconds

    // In the world: left, bottom, right, top.
    Vector4 CalcClipArea() const;
    void Clip();

protected:
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;

private:
    float m_wait = 0;
};

// Makes a whole effect larger. Its particles grow by the length of the scale, which is more than ScaleSize.
class ParticleScale : public Component {
public:
    float ScaleSize = 1;

protected:
    void OnStarted() override;
};

// Gives the particles beside it words of the player's language as their pictures, in the words' own size.
class SetShaderReplace : public Component {
public:
    std::string TextureName;  // sprites of the language's atlas
    std::string node_2400Name;

protected:
    void OnCreated() override;
};

}  // namespace hc
