/*
 * Gathers the widgets below a panel, joins their quads into one mesh and passes it to the draw
 * list in batches. Changes mostly just set dirty flags, and OnDraw() does the work in a fixed
 * order: tree, screen, transforms, sorting, mesh. Earlier steps set flags that later ones read. In
 * m_nodes a parent comes before its children, so one forward pass can hand down matrices and
 * shades; m_order holds the drawing order separately. Clipping goes into the draw calls and not
 * into the mesh, so it needs no rebuild.
 */
#include "stage/widgets/Panel.h"

#include <algorithm>
#include <cmath>

#include "stage/draw/Texture.h"
#include "stage/objects/World.h"
#include "stage/text/GlyphAtlas.h"
#include "stage/widgets/UIRoot.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

// Pixels per unit for the texts of widgets without a UI root, such as name plates in the scene. The texts are drawn at
// this resolution, and then scaled.
constexpr float kFreePixelsPerUnit = 2;

Vector4 RegionOf(const Rect& rect) {
    return {rect.centre().x, rect.centre().y, rect.width(), rect.height()};
}

}  // namespace

void Panel::OnEnabled() {
    m_material.shader = "UI/Widget";
    m_isTreeDirty = true;
    // Widgets below may still belong to another panel, such as one further up, and have to look
    // for theirs again.
    for (Widget* widget : object().GetComponentsBelow<Widget>()) {
        if (widget->isOn() && widget->panel() != this) widget->FindPanel();
    }
}

void Panel::set_alpha(float alpha) {
    if (m_alpha == alpha) return;
    m_alpha = alpha;
    // The alpha is multiplied into the vertex colours, so the mesh must be rebuilt.
    m_isMeshDirty = true;
}

// --- clipping

void Panel::set_clipOffset(Vector2 offset) {
    if (m_clipOffset == offset) return;
    m_clipOffset = offset;
    onClipMove(*this);
}

Vector4 Panel::finalClipRegion() const {
    return {m_clipRegion.x + m_clipOffset.x, m_clipRegion.y + m_clipOffset.y, m_clipRegion.z, m_clipRegion.w};
}

std::optional<Rect> Panel::finalClip() const {
    const SceneObject* const parent = object().parent();
    // The search starts at the parent, so the panel can't find itself. The panel above has already
    // included the clips further up, so one step is enough here.
    const Panel* const above = parent ? parent->GetComponentAbove<Panel>() : nullptr;
    std::optional<Rect> outer = above ? above->finalClip() : std::nullopt;
    if (outer) outer = MapRect(*outer, above->transform(), &transform());
    // A panel that doesn't clip still passes on the clip from above.
    if (!m_isClipping) return outer;
    return outer ? rect().Intersection(*outer) : rect();
}

Vector2 Panel::ConstrainOffset(const Rect& content) const {
    const Rect open = rect();
    // Used only for content larger than the region, so a gap can be at one end only. For a region
    // from 0 to 100, content from 20 to 200 moves by -20, content from -150 to 80 by 20, and
    // content from -50 to 150 stays.
    const auto offset = [](float low, float high, float openLow, float openHigh) {
        return low > openLow ? openLow - low : high < openHigh ? openHigh - high : 0.0f;
    };
    return {content.width() <= open.width() ? open.left - content.left
                                            : offset(content.left, content.right, open.left, open.right),
            content.height() <= open.height() ? open.top - content.top
                                              : offset(content.bottom, content.top, open.bottom, open.top)};
}

Rect Panel::rect() const {
    if (m_isClipping) {
        const Vector4 region = finalClipRegion();
        return Rect::Around({region.x, region.y}, {region.z, region.w});
    }
    const UIRoot* const root = object().GetComponentAbove<UIRoot>();
    return root ? MapRect(root->rect(), root->transform(), &transform()) : Rect();
}

void Panel::SetRect(const Rect& inParent) {
    const Vector3& place = transform().localPosition();
    // The object stays in place and only the region changes. rect() adds the clip offset again, so
    // it is subtracted here: for a left edge of 100, a position of 30 and an offset of 10, the
    // region begins at 60.
    set_clipRegion(RegionOf(inParent.Moved(-Vector2{place.x, place.y} - m_clipOffset)));
}

void Panel::UpdateClip(const Rect& clip) {
    // The lower bound avoids a division by zero if the clip is empty.
    const Vector2 half = {std::max(clip.width() / 2, 0.01f), std::max(clip.height() / 2, 0.01f)};
    const Vector3 centre = {clip.centre().x, clip.centre().y, 0};
    const Vector3 scale = {1 / half.x, 1 / half.y, 1};
    // Maps world space to a space in which the clip reaches from -1 to 1. For a clip from 100 to
    // 300, the centre is 200 and half the width 100, so 300 becomes 1. The softness is scaled
    // likewise: 20 units become 0.2.
    m_clip.toRegion = Matrix4::Compose(-Scale(centre, scale), Quaternion::identity, scale) * transform().worldToLocal();
    m_clip.softness = {clipSoftness.x / half.x, clipSoftness.y / half.y};
}

// --- finding and sorting the widgets

bool Panel::AddNode(const SceneObject& object, size_t parent) {
    // Returns whether the object or one below it has a widget for this panel.
    if (!object.activeInHierarchy()) return false;
    const bool isOwn = &object == &this->object();
    Widget* widget = nullptr;
    for (size_t i = 0; i < object.componentCount(); ++i) {
        Component& component = object.component(i);
        auto* const rectangle = dynamic_cast<RectComponent*>(&component);
        if (!rectangle) continue;
        // Another panel, even one that is off, ends the search, since what is below belongs to it.
        // All components are looked at, because the panel may come after a widget.
        if (!isOwn && dynamic_cast<Panel*>(rectangle)) return false;
        if (!widget && rectangle->isOn()) widget = dynamic_cast<Widget*>(rectangle);
    }
    const size_t place = m_nodes.size();
    // Added before the children, which need its index as their parent. This also keeps parents in
    // front.
    m_nodes.push_back({&object.transform, widget, parent, 0, {}, {}});
    bool isNeeded = widget || isOwn;
    // `|=` visits every child; `||` would stop at the first one with a widget.
    for (size_t i = 0; i < object.childCount(); ++i) isNeeded |= AddNode(object.child(i), place);
    // Children that weren't needed have removed themselves by now, so the last node is this one.
    if (!isNeeded) m_nodes.pop_back();
    return isNeeded;
}

void Panel::FindNodes() {
    m_isTreeDirty = false;
    m_nodes.clear();
    AddNode(object(), 0);
    // m_order holds indices into m_nodes, which are no longer valid.
    m_isOrderDirty = m_isMeshDirty = true;
}

void Panel::FollowTransforms() {
    // Node 0 is the panel itself, so its matrix stays as it was made.
    for (size_t i = 1; i < m_nodes.size(); ++i) {
        Node& node = m_nodes[i];
        const uint32_t version = node.transform->version();
        // This relies on a transform's version changing also when an object above it moves.
        // Otherwise the child would keep a matrix made from its parent's old one.
        if (node.version == version) continue;
        node.version = version;
        // Multiplies the transforms from parent to parent, without a detour through world space. So moving the panel
        // causes no rounding differences, which would require a new mesh.
        const Transform& at = *node.transform;
        const Matrix4 toPanel =
            m_nodes[node.parent].toPanel * Matrix4::Compose(at.localPosition(), at.localRotation(), at.localScale());
        // If only the panel has moved, the versions may differ but the product is the same, and
        // the mesh can stay.
        if (node.toPanel == toPanel) continue;
        node.toPanel = toPanel;
        m_isMeshDirty = true;
    }
}

// Rebuilds all widgets if the screen's scale has changed or the glyph atlas was emptied. In both cases, texts need new
// glyphs.
void Panel::FollowScreen() {
    const UIRoot* const root = object().GetComponentAbove<UIRoot>();
    const float pixelsPerUnit = root ? root->pixelsPerUnit() : kFreePixelsPerUnit;
    const uint32_t generation = GlyphAtlas::Instance().generation(World::Instance().time().frame);
    if (pixelsPerUnit != m_pixelsPerUnit || generation != m_glyphGeneration) {
        m_pixelsPerUnit = pixelsPerUnit;
        m_glyphGeneration = generation;
        for (const Node& node : m_nodes) {
            if (node.widget) node.widget->MarkChanged();
        }
    }
    // Compared on every draw, because set_alpha() of a panel above marks only that panel's own
    // mesh.
    const float alphaAbove = finalAlpha();
    if (alphaAbove != m_alphaAbove) m_isMeshDirty = true;
    m_alphaAbove = alphaAbove;
}

void Panel::SortWidgets() {
    m_isOrderDirty = false;
    m_order.clear();
    for (size_t i = 0; i < m_nodes.size(); ++i) {
        if (m_nodes[i].widget) m_order.push_back(i);
    }
    // Stable, so widgets of equal depth stay in tree order, in which they were added above.
    std::stable_sort(m_order.begin(), m_order.end(),
                     [this](size_t a, size_t b) { return m_nodes[a].widget->depth() < m_nodes[b].widget->depth(); });
}

// --- building the mesh

void Panel::BuildMesh() {
    ++m_buildCount;
    m_mesh.vertices.clear();
    m_mesh.indices.clear();
    m_batches.clear();
    // Shades go from parent to child, so they are computed in tree order, before the quads are
    // added in drawing order. An object without a widget passes its parent's shade on.
    for (size_t i = 0; i < m_nodes.size(); ++i) {
        Node& node = m_nodes[i];
        node.shade = i == 0 ? Colour{1, 1, 1, m_alphaAbove} : m_nodes[node.parent].shade;
        if (!node.widget) continue;
        node.shade = node.shade * node.widget->shade();
        node.shade.a *= node.widget->alpha();
    }
    for (const size_t place : m_order) {
        const Node& node = m_nodes[place];
        Widget& widget = *node.widget;
        // Widgets that haven't changed keep their quads, even if the mesh is rebuilt because of
        // others.
        if (widget.TakeChanged()) {
            widget.quads.clear();
            widget.BuildQuads(widget.quads);
        }
        // Checked only after the quads were updated, so an invisible widget is up to date when it
        // fades in.
        if (node.shade.a < 0.001f) continue;
        for (const WidgetQuad& quad : widget.quads) AddQuad(quad, node);
    }
    m_mesh.MarkChanged();
    m_isMeshDirty = false;  // only now, because TakeChanged() may set it again
}

void Panel::AddQuad(const WidgetQuad& quad, const Node& node) {
    // Must come before the indices are added, as a new batch begins at the current end of the
    // index list.
    const uint8_t page = PageOf(*quad.texture, *node.widget);
    const auto first = static_cast<uint32_t>(m_mesh.vertices.size());
    const Matrix4& toPanel = node.toPanel;
    const bool isShaded = node.shade != Colour();
    // Moves text so that its pixels coincide with those of the screen, which keeps it sharp.
    Vector3 shift;
    // Rotated text is left alone. All corners get the shift of the first, so the glyph keeps its
    // size. At 2 pixels per unit, 10.3 moves to 10.5.
    if (quad.isText && toPanel.At(1, 0) == 0) {
        const Vector2 corner = quad.corners[0].position;
        const Vector3 place = toPanel.Point({corner.x, corner.y, 0});
        shift = {std::round(place.x * m_pixelsPerUnit) / m_pixelsPerUnit - place.x,
                 std::round(place.y * m_pixelsPerUnit) / m_pixelsPerUnit - place.y, 0};
    }
    for (const WidgetQuad::Corner& corner : quad.corners) {
        Vertex& vertex = m_mesh.vertices.emplace_back();
        vertex.position = toPanel.Point({corner.position.x, corner.position.y, 0}) + shift;
        vertex.uv = corner.uv;
        vertex.colour = isShaded ? Colour32(Colour(corner.colour) * node.shade) : corner.colour;
        vertex.page = page;
    }
    for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) m_mesh.indices.push_back(first + corner);
}

uint8_t Panel::PageOf(const Texture& texture, const Widget& widget) {
    if (!m_batches.empty()) {
        // Only the last batch may take the quad; in an earlier one it would be drawn below quads
        // that it should cover. Pages fill from the front, so the first empty one means that the
        // texture is new to this batch.
        auto& pages = m_batches.back().pages;
        for (size_t i = 0; i < pages.size(); ++i) {
            if (!pages[i]) pages[i] = &texture;
            if (pages[i] == &texture) return static_cast<uint8_t>(i);
        }
    }
    m_batches.push_back({{&texture}, static_cast<uint32_t>(m_mesh.indices.size()), widget.depth()});
    return 0;
}

DrawOrder Panel::OrderOf(const Widget* widget) const {
    DrawOrder order;
    order.sortingOrder = sortingOrder;
    order.renderQueue = renderQueue;
    order.panelDepth = depth;
    order.widgetDepth = widget ? widget->depth() : 0;
    order.treeOrder = (widget ? widget->object() : object()).treeOrder();
    return order;
}

void Panel::OnDraw(DrawList& list) {
    if (m_isTreeDirty) FindNodes();
    FollowScreen();
    FollowTransforms();
    if (m_isOrderDirty) SortWidgets();
    if (m_isMeshDirty) BuildMesh();
    if (m_batches.empty()) return;

    const std::optional<Rect> clip = finalClip();
    if (clip) UpdateClip(*clip);
    m_material.renderQueue = renderQueue;
    for (size_t i = 0; i < m_batches.size(); ++i) {
        const Batch& batch = m_batches[i];
        // A batch ends where the next one begins, and the last one at the end of the mesh.
        const size_t end = i + 1 < m_batches.size() ? m_batches[i + 1].firstIndex : m_mesh.indices.size();
        DrawCall call;
        call.object = &object();
        call.order.sortingOrder = sortingOrder;
        call.order.panelDepth = depth;
        call.order.widgetDepth = batch.depth;
        call.isWidget = true;
        // The call points to the panel's own material, mesh and clip, so these must stay valid as
        // long as the list is used.
        call.material = &m_material;
        call.pages = batch.pages;
        call.mesh = &m_mesh;
        call.firstIndex = batch.firstIndex;
        call.indexCount = static_cast<uint32_t>(end) - batch.firstIndex;
        call.toWorld = transform().localToWorld();
        call.clip = clip ? &m_clip : nullptr;
        list.Add(call);
    }
}

}  // namespace hc
