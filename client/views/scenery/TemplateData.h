// Components for the textures of an XML template: its lightmaps, and single images.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class Renderer;
class Texture;

// The lightmaps of an XML template. While this component is enabled, they are in the scene's list, after the scene's
// own lightmaps. In the template, a renderer's lightmapIndex counts from the template's first lightmap, and
// lightmapScaleOffset selects a part of the lightmap.
class TemplateLightmapData : public Component {
public:
    std::vector<Ref<Renderer>> m_RendererInfo;
    std::vector<std::shared_ptr<const Texture>> m_Lightmaps;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Shift(int places) const;

    size_t m_first = 0;  // index of the XML template's first lightmap in the scene's list
};

// Sets the lightmap of the renderer on the same object.
class SceneObjParameter : public Component {
public:
    int lightmapIndex = 0;
    Vector4 lightmapScaleOffset = {1, 1, 1, 1};

protected:
    void OnCreated() override;
};

// Stores an XML template's data about one image. No C++ code reads this data.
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
