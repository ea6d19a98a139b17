/*
 * Collects a frame's cameras and draw calls, and turns them into sorted, batched lists of indices
 * for each camera. Add completes the sort key of a call, and Finish does the rest in steps that
 * build on each other: it orders the cameras, drops covered ones, picks simpler meshes, aligns
 * tree orders, appends shadow calls, then culls and batches for each camera. The calls stay in
 * m_calls, and cameras refer to them by index. Bones must be added before the call that uses them,
 * and Finish must run once after each filling, since a second run would append shadows and
 * post-processing steps again.
 */
#include "stage/draw/DrawList.h"

#include <algorithm>

#include "base/Format.h"
#include "stage/draw/Texture.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

// A camera's view frustum: what lies outside one of its six planes isn't seen.
class Frustum {
public:
    explicit Frustum(const Matrix4& toClip) {
        for (int side = 0; side < 6; ++side) {
            const int row = side / 2;
            const float sign = side % 2 ? -1.0f : 1.0f;
            // In clip space a visible point has -w <= x <= w, and likewise for y and z. Each plane
            // is thus the matrix's last row plus or minus one of the others: side 0 is w + x >= 0,
            // and side 1 is w - x >= 0.
            const auto part = [&](int column) { return toClip.At(3, column) + sign * toClip.At(row, column); };
            m_normals[side] = {part(0), part(1), part(2)};
            m_offsets[side] = part(3);
            const float length = Length(m_normals[side]);
            // With normals of length 1, Touches gets distances that it can compare with a radius.
            // A plane without a direction is left as it is, to avoid dividing by 0.
            if (length > 0) {
                m_normals[side] *= 1 / length;
                m_offsets[side] /= length;
            }
        }
    }

    bool Touches(const Sphere& sphere) const {
        for (int side = 0; side < 6; ++side) {
            // A sphere is dropped only if it lies wholly behind one plane: with a radius of 3, a
            // distance of -2 keeps it and -4 drops it. Near a corner of the frustum an unseen
            // sphere can pass, which costs time but loses nothing visible.
            if (Dot(m_normals[side], sphere.centre) + m_offsets[side] < -sphere.radius) return false;
        }
        return true;
    }

private:
    std::array<Vector3, 6> m_normals;
    std::array<float, 6> m_offsets;
};

// Whether two consecutive calls can be drawn together, as instances.
bool DifferOnlyInTransform(const DrawCall& a, const DrawCall& b) {
    // `faded` needs no comparison: Add derives it from the material, and shadow calls have it set
    // to 0.
    return a.mesh == b.mesh && a.material == b.material && a.shadow == b.shadow && a.boneCount == 0 &&
           b.boneCount == 0 && a.clip == b.clip && a.lightmap == b.lightmap &&
           a.lightmapScaleOffset == b.lightmapScaleOffset && a.firstIndex == b.firstIndex &&
           a.indexCount == b.indexCount && a.pages == b.pages && a.order.writesColour == b.order.writesColour &&
           a.order.isMirrored == b.order.isMirrored;
}

bool Shows(const CameraView& camera, const DrawCall& call) {
    return call.isForOwnCamera ? call.object == camera.object : (call.layers & camera.layers) != 0;
}

}  // namespace

bool DrawCall::hasOutline() const {
    static const Name outline("_Outline");
    return material->value(outline).w > 0;
}

bool DrawCall::isClosed() const {
    static const Name closed("_Closed");
    return hasOutline() || material->value(closed).x > 0;
}

void DrawList::Clear() {
    // m_groups and m_frame are left alone on purpose. If m_frame started again from 0, groups of
    // earlier frames could look up to date and pass on old tree orders.
    m_cameras.clear();
    m_calls.clear();
    m_bones.clear();
    m_shadows.clear();
    m_postProcessSteps.clear();
    m_light = {};
    m_hasLight = false;
}

void DrawList::AddCamera(CameraView camera) {
    m_cameras.push_back(std::move(camera));
}

void DrawList::SetOnlyCamera(CameraView camera) {
    m_cameras.clear();
    AddCamera(std::move(camera));
}

void DrawList::Add(DrawCall call) {
    static const Name mainTexture("_MainTex"), faded("_Faded");
    if (!call.pages[0]) call.pages[0] = call.material->texture(mainTexture).get();
    if (call.indexCount == 0) call.indexCount = static_cast<uint32_t>(call.mesh->indices.size());
    if (call.indexCount == 0) return;
    call.order.renderQueue = call.material->renderQueue;
    call.order.treeOrder = call.object->treeOrder();
    // For a mesh with bones this reads m_bones, so AddBones must have been called and firstBone
    // set before.
    call.order.isMirrored = PlaceOf(call).isMirroring();
    call.layers = call.object->layer.mask();
    call.faded = call.material->isBlended ? 0 : call.material->value(faded).x;
    // A fading mesh must be drawn after the opaque ones that show through it. A material with an
    // even later queue keeps it.
    if (call.faded > 0) call.order.renderQueue = std::max(call.order.renderQueue, Material::kBlendedQueue);
    m_calls.push_back(call);
    if (call.faded == 0) return;
    // The second call is the depth pre-pass. It sorts before the first one, because false is less
    // than true and the members ahead of writesColour are equal. It casts no shadow, or the shadow
    // would be drawn twice.
    call.order.writesColour = call.castsShadow = false;
    m_calls.push_back(call);
}

const Matrix4& DrawList::PlaceOf(const DrawCall& call) const {
    return call.boneCount > 0 ? m_bones[call.firstBone] : call.toWorld;
}

void DrawList::AddPostProcessSteps(const SceneObject& camera, std::vector<PostProcessStep> steps) {
    m_postProcessSteps.emplace_back(&camera, std::move(steps));
}

uint32_t DrawList::AddBones(const std::vector<Matrix4>& bones) {
    // An index stays valid when m_bones grows and moves, which a pointer wouldn't. If the list
    // already holds 20 bones, the result is 20.
    const auto first = static_cast<uint32_t>(m_bones.size());
    m_bones.insert(m_bones.end(), bones.begin(), bones.end());
    return first;
}

void DrawList::Finish() {
    const auto isEarlier = [](const CameraView& a, const CameraView& b) {
        // `!a.target` is false for cameras with a target, so they come first: one with a target
        // and depth 5 precedes a screen camera of depth 0. Cameras that compare equal stay in the
        // order in which they were added.
        return std::pair(!a.target, a.depth) < std::pair(!b.target, b.depth);
    };
    if (!std::ranges::is_sorted(m_cameras, isEarlier)) std::ranges::stable_sort(m_cameras, isEarlier);
    DropCoveredCameras();
    constexpr float kMostPixels = 0.75f;
    // This comes after cameras are dropped, so that those don't influence the choice, and before
    // GroupInstances, which groups by the mesh chosen here.
    for (DrawCall& call : m_calls) UseSimplerMesh(call, kMostPixels);
    GroupInstances();
    AddShadows();
    for (CameraView& camera : m_cameras) {
        CullAndBatch(camera);
        for (const auto& [object, steps] : m_postProcessSteps) {
            if (object == camera.object)
                camera.postProcessSteps.insert(camera.postProcessSteps.end(), steps.begin(), steps.end());
        }
    }
}

void DrawList::DropCoveredCameras() {
    const auto isOnScreen = [](const CameraView& camera) { return !camera.target; };
    const auto coversAll = [](const CameraView& camera) {
        return !camera.target && camera.clearsColour && camera.clearsDepth && camera.area == Vector4{0, 0, 1, 1};
    };
    const auto last = std::find_if(m_cameras.rbegin(), m_cameras.rend(), coversAll);
    // Relies on the sorting: the cameras with a target stand at the front and are kept, as later
    // ones may use their images. With the cameras T (has a target), A, B (covers all) and C, only
    // A is erased. `std::prev(last.base())` is the covering camera itself, which stays.
    if (last != m_cameras.rend()) m_cameras.erase(std::ranges::find_if(m_cameras, isOnScreen), std::prev(last.base()));
}

// Replaces the call's mesh by its simplest version whose surface is less than `mostPixels` from the original's.
void DrawList::UseSimplerMesh(DrawCall& call, float mostPixels) const {
    // This also keeps the index range of calls that draw only a part of such a mesh, since the
    // last line sets the count for a whole mesh.
    if (!call.mesh->simpler) return;
    // At 50 pixels per metre, an error of 0.01 is half a pixel and passes a limit of 0.75, while
    // 0.02 is a whole pixel and ends the search. If no camera shows the call, this is 0 and the
    // simplest mesh is taken.
    const float pixels = PixelsPerMetre(call);
    while (call.mesh->simpler && call.mesh->simpler->error * pixels < mostPixels) call.mesh = call.mesh->simpler.get();
    call.indexCount = static_cast<uint32_t>(call.mesh->indices.size());
}

// Returns how large a metre of the call's mesh is for the camera that shows it largest.
float DrawList::PixelsPerMetre(const DrawCall& call) const {
    float most = 0;
    for (const CameraView& camera : m_cameras) {
        if (!Shows(camera, call)) continue;
        const Matrix4& lens = camera.projection;
        // This is the w by which the projection divides: it grows with distance in a perspective
        // view, and is constant in an orthographic one.
        const float depth = lens.At(3, 2) * camera.view.Point(call.bounds.centre).z + lens.At(3, 3);
        // Clip space is 2 units high, hence half the rows. With 1080 rows, a lens value of 2 and a
        // depth of 10, a metre covers 540 * 2 / 10 = 108 pixels. The lower limit keeps centres at
        // or behind the camera from giving infinite or negative sizes.
        most = std::max(most, camera.rows / 2 * lens.At(1, 1) / std::max(depth, 0.01f));
    }
    return most * Length(PlaceOf(call).Column(1));
}

void DrawList::GroupInstances() {
    // The depth buffer lets opaque meshes be drawn in any order. So all calls with the same mesh and material get the
    // tree order of the first of them. Sorting then puts them next to each other, and they can be drawn as instances.
    ++m_frame;
    // Keeps entries for meshes and materials that are no longer drawn from piling up. With 500
    // calls, the table is emptied once it exceeds 3000 entries.
    if (m_groups.size() > 4 * m_calls.size() + 1000) m_groups.clear();
    for (DrawCall& call : m_calls) {
        if (call.isWidget || call.boneCount > 0 || call.isTranslucent()) continue;
        Group& group = m_groups[{call.mesh, call.material}];
        // A new group has frame 0 and so counts as out of date. If meshes A, B, A have the tree
        // orders 3, 7, 12, they get 3, 7, 3, and both A's can become neighbours.
        if (group.frame != m_frame) group = {m_frame, call.order.treeOrder};
        call.order.treeOrder = group.treeOrder;
    }
}

void DrawList::AddShadows() {
    // The count is taken first, because the loop appends to m_calls, and the copies still have
    // castsShadow set: they would cast shadows in turn.
    const size_t count = m_calls.size();
    for (size_t i = 0; i < count; ++i) {
        if (!m_calls[i].castsShadow) continue;
        const int place = ShadowOf(m_calls[i]);
        if (place < 0) continue;
        const GroundShadow& shadow = m_shadows[place];
        // A copy, since push_back can move the calls. Its fading is reset, because ShadowOf has
        // already put it into the shadow's alpha.
        DrawCall call = m_calls[i];
        call.shadow = place;
        call.faded = 0;
        call.order.renderQueue = Material::kShadowQueue;
        // The largest error of the shadow's simpler mesh. It is larger than for the object itself, because a shadow is
        // one plain colour, and lies flat on the ground.
        constexpr float kMostPixels = 1.5f;
        UseSimplerMesh(call, kMostPixels);
        if (call.bounds.radius > 0) {
            const float height = call.bounds.centre.y - shadow.ground;
            // Slides the centre along the light onto the ground, and widens the radius for the
            // slant. With toLight (1, 2, 0) and a height of 2, the centre moves by (-1, -2, 0),
            // and the radius grows by about 1.12. ShadowOf guarantees that toLight.y is at least
            // 0.05.
            call.bounds.centre -= shadow.toLight * (height / shadow.toLight.y);
            call.bounds.radius *= Length(shadow.toLight) / shadow.toLight.y;
        }
        m_calls.push_back(call);
    }
}

// Returns the index of the material's own shadow, else of the light's; -1 if neither casts one.
int DrawList::ShadowOf(const DrawCall& call) {
    static const Name colour("_ShadowColor");
    static const Name direction("_LightDir");
    static const Name fallOff("_ShadowFalloff");
    GroundShadow shadow;
    if (const Vector4& own = call.material->value(colour); own.w > 0) {
        const Vector4& light = call.material->value(direction);
        shadow = {{own.x, own.y, own.z, own.w}, {light.x, light.y, light.z}, light.w, call.material->value(fallOff).x};
    } else if (m_light.shadowLayers & call.layers) {
        shadow = m_light.shadow;
    }
    // An alpha of 0.5 on a mesh that has faded by 0.4 becomes 0.3. If no shadow was chosen above,
    // the alpha is still 0, and the next check returns -1.
    shadow.colour.a *= 1 - call.faded;
    // Light from the side or from below casts no shadow onto the ground.
    if (shadow.colour.a <= 0 || shadow.toLight.y < 0.05f) return -1;
    // Equal shadows share one index. Otherwise DifferOnlyInTransform would keep their calls from
    // being drawn together.
    const auto known = std::find(m_shadows.begin(), m_shadows.end(), shadow);
    const auto place = static_cast<int>(known - m_shadows.begin());
    if (known == m_shadows.end()) m_shadows.push_back(shadow);
    return place;
}

void DrawList::CullAndBatch(CameraView& camera) {
    const Frustum frustum(camera.projection * camera.view);
    m_seen.clear();
    for (uint32_t i = 0; i < m_calls.size(); ++i) {
        const DrawCall& call = m_calls[i];
        if (!Shows(camera, call)) continue;
        if (call.bounds.radius > 0 && !frustum.Touches(call.bounds)) continue;
        // The order is copied, because nearness depends on the camera while m_calls serves them
        // all. Negated distances put far calls first: -10 sorts before -2.
        Seen& seen = m_seen.emplace_back(Seen{call.order, i});
        if (call.isTranslucent() && !call.isWidget) {
            const float distance = camera.view.Point(call.toWorld.Column(3)).z;
            // An invalid transform must not break the sorting.
            if (std::isfinite(distance)) seen.order.nearness = -distance;
        }
    }
    std::sort(m_seen.begin(), m_seen.end(), [](const Seen& a, const Seen& b) {
        const auto order = a.order <=> b.order;
        // The index decides ties, so the result is the same each time although std::sort isn't
        // stable.
        return order == 0 ? a.call < b.call : order < 0;
    });

    camera.calls.clear();
    camera.batches.clear();
    camera.calls.reserve(m_seen.size());
    camera.batches.reserve(m_seen.size());
    for (const Seen& seen : m_seen) {
        // Only neighbours in the sorted list join, so batching never changes the drawing order: A,
        // A, B, A gives batches of 2, 1 and 1.
        const bool joins =
            !camera.calls.empty() && DifferOnlyInTransform(m_calls[camera.calls.back()], m_calls[seen.call]);
        if (joins) {
            ++camera.batches.back();
        } else {
            camera.batches.push_back(1);
        }
        camera.calls.push_back(seen.call);
    }
}

size_t DrawList::CountTriangles() const {
    size_t triangles = 0;
    for (const CameraView& camera : m_cameras) {
        for (const uint32_t place : camera.calls) {
            const DrawCall& call = m_calls[place];
            // An outline draws the mesh a second time, but not for shadows or the depth pre-pass.
            // 300 indices count as 100 triangles, or 200 with an outline.
            triangles +=
                call.indexCount / 3 * (call.hasOutline() && call.shadow < 0 && call.order.writesColour ? 2 : 1);
        }
    }
    return triangles;
}

std::string DrawList::ToText() const {
    std::string text;
    for (const CameraView& camera : m_cameras) {
        text += camera.object->path();
        if (camera.target) text += " into " + camera.target->name;
        text += '\n';
        size_t next = 0;
        for (const uint32_t count : camera.batches) {
            const DrawCall& call = m_calls[camera.calls[next]];
            // Only the first call of a batch is named. For batches of 2 and 1, the calls at 0 and
            // 2 are listed.
            next += count;
            text += Format("    {0}: order {1}, queue {2}, depth {3}/{4}, {5}", call.object->path(),
                           call.order.sortingOrder, call.order.renderQueue, call.order.panelDepth,
                           call.order.widgetDepth, call.shadow < 0 ? call.material->shader : "shadow");
            for (const Texture* page : call.pages) {
                if (page) text += " " + page->name;
            }
            text += Format(", {0} triangles", call.indexCount / 3);
            if (count > 1) text += Format(", {0} times", count);
            text += '\n';
        }
        const auto nameOf = [](const auto& texture) { return texture ? texture->name : "picture"; };
        for (const PostProcessStep& step : camera.postProcessSteps)
            text += Format("    {0}: {1} into {2}\n", step.material->shader, nameOf(step.from), nameOf(step.to));
    }
    return text;
}

}  // namespace hc
