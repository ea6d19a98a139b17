/*
 * Ties text names to member pointers, so that generic code can reach fields of these types without
 * knowing them at compile time. A single function does all the work on its first call: it defines
 * the tag and the layer, then describes the material and the components.
 */
#include "stage/render/DescribeRendering.h"

#include "stage/objects/Describe.h"
#include "stage/render/Assets.h"
#include "stage/render/Camera.h"
#include "stage/render/Light.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

// The strings are what templates and scripts refer to. A C++ member can be renamed freely, but
// changing its string breaks them.
void DescribeRendering() {
    static bool isDone = false;
    // Sets the flag before the work starts, so later calls return here and nothing is registered
    // twice.
    if (std::exchange(isDone, true)) return;
    // Must match the tag by which Camera::Main finds its camera.
    Tag::Define("MainCamera");
    Layer::Define("GUI");

    ClassInfo::Describe<Material>("Material")
        .Member<&Material::shader>("shader")
        .Member<&Material::renderQueue>("renderQueue")
        .Member<&Material::isBlended>("isBlended")
        .Member<&Material::textureScale>("textureScale")
        .Member<&Material::textureOffset>("textureOffset");

    // `target` is left out, so a camera's texture can't be set through this description.
    DescribeComponent<Camera>("Camera")
        .Member<&Camera::isOrthographic>("isOrthographic")
        .Member<&Camera::fieldOfView>("fieldOfView")
        .Member<&Camera::size>("size")
        .Member<&Camera::nearZ>("nearZ")
        .Member<&Camera::farZ>("farZ")
        .Member<&Camera::depth>("depth")
        .Member<&Camera::layers>("layers")
        .Member<&Camera::area>("area")
        .Member<&Camera::clearsColour>("clearsColour")
        .Member<&Camera::clearsDepth>("clearsDepth")
        .Member<&Camera::background>("background");

    DescribeComponent<Light>("Light")
        .Member<&Light::colour>("colour")
        .Member<&Light::ambient>("ambient")
        .Member<&Light::shadows>("shadows")
        .Member<&Light::shadowLayers>("shadowLayers")
        .Member<&Light::shadowColour>("shadowColour")
        .Member<&Light::shadowFallOff>("shadowFallOff")
        .Member<&Light::ground>("ground");

    DescribeComponent<Renderer>("Renderer")
        .Member<&Renderer::material>("material")
        .Member<&Renderer::sortingOrder>("sortingOrder")
        .Member<&Renderer::castsShadows>("castsShadows")
        .Member<&Renderer::lightmapIndex>("lightmapIndex")
        .Member<&Renderer::lightmapScaleOffset>("lightmapScaleOffset");
    // Lists just the mesh and bones, since Renderer, the second type, already describes the rest,
    // such as `material`.
    DescribeComponent<MeshRenderer, Renderer>("MeshRenderer")
        .Member<&MeshRenderer::mesh>("mesh")
        .Member<&MeshRenderer::bones>("bones");
}

}  // namespace hc
