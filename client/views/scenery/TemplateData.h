// Pictures that belong to a template: baked light, and others.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class Renderer;
class Texture;

// The baked light of a template. While this is enabled, its lightmaps follow the scene's own. A renderer's
// lightmapIndex says which of the template's lightmaps it shows, and lightmapScaleOffset which part.
class TemplateLightmapData : public Component {
public:
    std::vector<Ref<Renderer>> m_RendererInfo;
    std::vector<std::shared_ptr<const Texture>> m_Lightmaps;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Shift(int places) const;

    size_t m_first = 0;  // index of its first lightmap in the scene's list
};

// Sets the lightmap of the renderer on the same object.
class SceneObjParameter : public Component {
public:
    int lightmapIndex = 0;
    Vector4 lightmapScaleOffset = {1, 1, 1, 1};

protected:
    void OnCreated() override;
};

// Only stores what its template says about one picture.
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
