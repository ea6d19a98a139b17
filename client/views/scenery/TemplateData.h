// Pictures that a template brings along: baked light, and others.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class Renderer;
class Texture;

// Light that was baked for a template. While it is on, its lightmaps stand after the scene's own; each of its
// renderers says by its own lightmapIndex which of them it shows, and by lightmapScaleOffset what part.
class TemplateLightmapData : public Component {
public:
    std::vector<Ref<Renderer>> m_RendererInfo;
    std::vector<std::shared_ptr<const Texture>> m_Lightmaps;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Shift(int places) const;

    size_t m_first = 0;  // in the scene's list
};

// Tells its renderer where in the baked light it stands.
class SceneObjParameter : public Component {
public:
    int lightmapIndex = 0;
    Vector4 lightmapScaleOffset = {1, 1, 1, 1};

protected:
    void OnCreated() override;
};

// Only holds what its template says of one picture.
class AloneImageHolder : public Component {
public:
    std::string name;
    bool SaveToBytes = false;
    std::shared_ptr<const hc::Texture> Texture;
    std::string Desc_ImageName;
    int Desc_ImageWidth = 0;
    int Desc_ImageHeight = 0;
    std::string ImageData;
};

}  // namespace hc
