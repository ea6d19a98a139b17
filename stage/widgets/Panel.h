// A panel joins the widgets below it, down to the next panel, into one mesh. If its widgets use at most eight
// textures, counting those of the glyph atlas, the panel is drawn in a single call. The mesh is built in the panel's
// own space, and rebuilt only after something in it has changed. Moving or scrolling the whole panel costs nothing.
//
// Panels are drawn in order of their depth. A panel may clip: what lies outside its region is neither drawn nor
// touched.
#pragma once

#include <optional>

#include "base/Event.h"
#include "stage/draw/DrawList.h"
#include "stage/widgets/RectComponent.h"

namespace hc {

class Widget;
struct WidgetQuad;

class Panel : public RectComponent {
public:
    int depth = 0;
    int sortingOrder = 0;
    int renderQueue = Material::kBlendedQueue;
    // Whether a widget has added this panel because there was none above it. Such a panel ends when it gets below
    // another one.
    bool isSubstitute = false;

    float alpha() const override { return m_alpha; }
    void set_alpha(float alpha);

    // --- clipping, in the panel's own space
    bool isClipping() const { return m_isClipping; }
    void set_isClipping(bool isClipping) { m_isClipping = isClipping; }
    const Vector4& clipRegion() const { return m_clipRegion; }  // centre x and y, width, height
    void set_clipRegion(const Vector4& region) { m_clipRegion = region; }
    // Shifts the clip region. A scroll view moves the panel by the same distance in the opposite direction.
    Vector2 clipOffset() const { return m_clipOffset; }
    void set_clipOffset(Vector2 offset);
    Vector2 clipSoftness;  // width of the region's fading edges, in units
    Vector4 finalClipRegion() const;
    Event<Panel&> onClipMove;
    // The clip region as further clipped by the panels above, in this panel's space. nullopt if nothing clips.
    std::optional<Rect> finalClip() const;
    // Returns how far `content` must move so that it leaves no gap in the region. Content that is smaller than the
    // region is aligned with the region's upper left corner.
    Vector2 ConstrainOffset(const Rect& content) const;

    // The clip region, or the whole screen if the panel doesn't clip.
    Rect rect() const override;
    void SetRect(const Rect& inParent) override;
    Vector2 viewSize() const { return rect().size(); }
    float pixelsPerUnit() const { return m_pixelsPerUnit; }

    // Returns the drawing order of a widget, or of the panel itself for nullptr. Hit tests use the same order.
    DrawOrder OrderOf(const Widget* widget) const;

    // --- for widgets
    void MarkChanged() { m_isMeshDirty = true; }
    void MarkOrderChanged() { m_isOrderDirty = m_isMeshDirty = true; }
    void MarkTreeChanged() { m_isTreeDirty = true; }

    // How often the mesh was built, for tests and for tuning.
    int buildCount() const { return m_buildCount; }

protected:
    void OnEnabled() override;
    void OnDraw(DrawList& list) override;
    void OnMovedInTree() override { m_isTreeDirty = true; }

private:
    // An object that has a widget, or has one below it.
    struct Node {
        const Transform* transform;
        Widget* widget;  // may be nullptr
        size_t parent;
        uint32_t version;  // the transform's version when `toPanel` was computed
        Matrix4 toPanel;
        Colour shade;  // product of all shades and alphas from the panel down to this object
    };
    // One draw call: consecutive quads that use at most DrawCall::kPages textures.
    struct Batch {
        std::array<const Texture*, DrawCall::kPages> pages;
        uint32_t firstIndex;
        int depth;
    };

    bool AddNode(const SceneObject& object, size_t parent);
    void FindNodes();
    void FollowTransforms();
    void FollowScreen();
    void SortWidgets();
    void BuildMesh();
    void AddQuad(const WidgetQuad& quad, const Node& node);
    uint8_t PageOf(const Texture& texture, const Widget& widget);
    void UpdateClip(const Rect& clip);

    float m_alpha = 1;
    bool m_isClipping = false;
    Vector4 m_clipRegion = {0, 0, 200, 200};
    Vector2 m_clipOffset;

    std::vector<Node> m_nodes;
    std::vector<size_t> m_order;  // indices of the nodes with a widget, lowest depth first
    bool m_isTreeDirty = true;
    bool m_isOrderDirty = true;
    bool m_isMeshDirty = true;

    Mesh m_mesh;
    std::vector<Batch> m_batches;
    Material m_material;
    ClipRegion m_clip;
    float m_pixelsPerUnit = 1;
    float m_alphaAbove = 1;
    uint32_t m_glyphGeneration = 0;
    int m_buildCount = 0;
};

}  // namespace hc
