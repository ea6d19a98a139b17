#include "client/views/scenery/TemplateData.h"

#include <algorithm>

#include "client/ui/Screens.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

void TemplateLightmapData::OnEnabled() {
    m_first = Renderer::lightmaps.size();
    Renderer::lightmaps.insert(Renderer::lightmaps.end(), m_Lightmaps.begin(), m_Lightmaps.end());
    Shift(static_cast<int>(m_first));
}

// Removes the XML template's lightmaps, but leaves gaps in the list, so that the lightmaps of other templates keep
// their indices.
void TemplateLightmapData::OnDisabled() {
    Shift(-static_cast<int>(m_first));
    auto& all = Renderer::lightmaps;
    for (size_t i = m_first; i < std::min(all.size(), m_first + m_Lightmaps.size()); ++i) all[i].reset();
    while (!all.empty() && !all.back()) all.pop_back();
}

void TemplateLightmapData::Shift(int places) const {
    for (const Ref<Renderer>& renderer : m_RendererInfo) {
        if (renderer) renderer->lightmapIndex += places;
    }
}

void SceneObjParameter::OnCreated() {
    Renderer& renderer = PartOf<Renderer>(object(), ".");
    renderer.lightmapIndex = lightmapIndex;
    renderer.lightmapScaleOffset = lightmapScaleOffset;
}

}  // namespace hc
