/*
 * Makes the scenery components known to reflection, and defines how a list of textures becomes
 * text and is read back. The specialisation of TypeText has to stand before DescribeScenery,
 * because C++ requires it to be declared before the first use, here for m_Lightmaps.
 */
#include "client/views/scenery/DescribeScenery.h"

#include "client/views/scenery/BloomEffect.h"
#include "client/views/scenery/FreeCameras.h"
#include "client/views/scenery/ParticleParts.h"
#include "client/views/scenery/TemplateData.h"
#include "stage/objects/Describe.h"
#include "stage/render/Assets.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

// A list of textures is written as their paths, separated by ";".
template <>
struct TypeText<std::vector<std::shared_ptr<const Texture>>> {
    using Textures = std::vector<std::shared_ptr<const Texture>>;

    // The separator goes before each path but the first, so "a" and "b" give "a;b". A path must
    // not contain ";" itself, or Read would split it in two.
    static std::string Write(const Textures& textures) {
        std::string text;
        for (const auto& texture : textures) text += (text.empty() ? "" : ";") + texture->name;
        return text;
    }
    static Textures Read(std::string_view text) {
        Textures textures;
        // An empty list is written as empty text. This test turns it back into an empty list, not
        // into one with a nameless texture.
        if (Trim(text).empty()) return textures;
        // The order must stay as written, because a renderer's lightmapIndex is a position in this
        // list.
        for (const std::string_view path : Split(text, ';')) textures.push_back(Assets::Instance().texture(Trim(path)));
        return textures;
    }
};

void DescribeScenery() {
    // Has no members to describe, because its shader name and its interval are constants.
    DescribeComponent<ParticleClipper>("ParticleClipper");
    DescribeComponent<ParticleScale>("ParticleScale").HC_MEMBERS(ParticleScale, ScaleSize);
    DescribeComponent<SetShaderReplace>("SetShaderReplace").HC_MEMBERS(SetShaderReplace, TextureName, node_2400Name);
    DescribeComponent<TemplateLightmapData>("TemplateLightmapData")
        .HC_MEMBERS(TemplateLightmapData, m_RendererInfo, m_Lightmaps);
    DescribeComponent<SceneObjParameter>("SceneObjParameter")
        .HC_MEMBERS(SceneObjParameter, lightmapIndex, lightmapScaleOffset);
    DescribeComponent<AloneImageHolder>("AloneImageHolder")
        .HC_MEMBERS(AloneImageHolder, name, SaveToBytes, Texture, Desc_ImageName, Desc_ImageWidth, Desc_ImageHeight,
                    ImageData);
    DescribeComponent<BloomEffect>("BloomEffect")
        .HC_MEMBERS(BloomEffect, downSample, samplerScale, colorThreshold, bloomColor, bloomFactor);
    // The angles and the current distance are left out, because Init derives them from the
    // camera's position each time the component is enabled.
    DescribeComponent<UCamCtrl_Max>("UCamCtrl_Max")
        .HC_MEMBERS(UCamCtrl_Max, target, targetOffset, distance, maxDistance, minDistance, xSpeed, ySpeed, yMinLimit,
                    yMaxLimit, zoomRate, zoomDampening);
    DescribeComponent<SmoothFollowTarget>("SmoothFollowTarget")
        .HC_MEMBERS(SmoothFollowTarget, target, distance, height, heightDamping, rotationDamping, followAngle,
                    canFollow, move)
        .HC_FUNCTIONS(SmoothFollowTarget, setCanFollow);
}

}  // namespace hc
