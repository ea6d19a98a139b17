#include "stage/widgets/Widget.h"

#include <cmath>

#include "stage/objects/SceneObject.h"
#include "stage/widgets/Panel.h"

namespace hc {

Vector2 PivotPoint(Pivot pivot) {
    const int place = static_cast<int>(pivot);
    return {static_cast<float>(place % 3) / 2, 1 - static_cast<float>(place / 3) / 2};
}

// --- size

int Widget::width() const {
    RefreshSize();
    return m_width;
}

int Widget::height() const {
    RefreshSize();
    return m_height;
}

void Widget::set_width(int width) {
    SetSize(width, this->height());
}

void Widget::set_height(int height) {
    SetSize(this->width(), height);
}

void Widget::SetSize(int width, int height) {
    const auto round = [](float size) { return static_cast<int>(std::lround(size)); };
    if (m_keepAspect == KeepAspect::ByWidth) height = round(static_cast<float>(width) / m_aspectRatio);
    if (m_keepAspect == KeepAspect::ByHeight) width = round(static_cast<float>(height) * m_aspectRatio);
    if (m_width == width && m_height == height) return;
    TakeSize(width, height);
    OnResized();
}

void Widget::TakeSize(int width, int height) {
    if (m_width == width && m_height == height) return;
    m_width = std::max(width, 0);
    m_height = std::max(height, 0);
    MarkChanged();
}

void Widget::set_aspectRatio(float ratio) {
    m_aspectRatio = std::max(ratio, 0.001f);
    SetSize(m_width, m_height);
}

void Widget::set_keepAspect(KeepAspect keep) {
    m_keepAspect = keep;
    SetSize(m_width, m_height);
}

void Widget::MarkSizeDirty() {
    m_isSizeDirty = true;
    MarkChanged();
}

void Widget::UpdateSize() {
    m_isSizeDirty = false;
    WorkOutSize();
}

// --- appearance

void Widget::set_pivot(Pivot pivot) {
    if (m_pivot == pivot) return;
    m_pivot = pivot;
    MarkChanged();
}

void Widget::set_depth(int depth) {
    if (m_depth == depth) return;
    m_depth = depth;
    if (Panel* const above = panel()) above->MarkOrderChanged();
}

void Widget::set_colour(const Colour& colour) {
    if (m_colour == colour) return;
    const bool isSameTint = m_colour.r == colour.r && m_colour.g == colour.g && m_colour.b == colour.b;
    m_colour = colour;
    // The panel applies the alpha, so a new alpha alone needs no new quads.
    Panel* const above = panel();
    if (!isSameTint) {
        MarkChanged();
    } else if (above) {
        above->MarkChanged();
    }
}

void Widget::set_shade(const Colour& shade) {
    if (m_shade == shade) return;
    m_shade = shade;
    if (Panel* const above = panel()) above->MarkChanged();
}

void Widget::set_drawRegion(const Vector4& region) {
    if (m_drawRegion == region) return;
    m_drawRegion = region;
    MarkChanged();
}

Rect Widget::rect() const {
    const Vector2 size = {static_cast<float>(width()), static_cast<float>(height())};
    const Vector2 point = PivotPoint(m_pivot);
    const Vector2 corner = {-point.x * size.x, -point.y * size.y};
    return {corner.x, corner.y, corner.x + size.x, corner.y + size.y};
}

Rect Widget::drawnRect() const {
    const Rect whole = rect();
    return {whole.left + whole.width() * m_drawRegion.x, whole.bottom + whole.height() * m_drawRegion.y,
            whole.left + whole.width() * m_drawRegion.z, whole.bottom + whole.height() * m_drawRegion.w};
}

void Widget::SetRect(const Rect& inParent) {
    SetSize(static_cast<int>(std::lround(inParent.width())), static_cast<int>(std::lround(inParent.height())));
    const Vector2 point = PivotPoint(m_pivot);
    const Vector2 at = {inParent.left + point.x * inParent.width(), inParent.bottom + point.y * inParent.height()};
    transform().set_localPosition({at.x, at.y, transform().localPosition().z});
}

bool Widget::isVisible() const {
    Panel* const above = panel();
    if (!isOn() || !above || !above->isOn() || finalAlpha() < 0.001f) return false;
    const std::optional<Rect> clip = above->finalClip();
    return !clip || clip->Overlaps(MapRect(rect(), transform(), &above->transform()));
}

// --- the panel

Panel* Widget::panel() const {
    return m_panel.get();
}

void Widget::MarkChanged() {
    m_isChanged = true;
    if (Panel* const above = panel()) above->MarkChanged();
}

// Returns the object that gets a panel when there is none above the widget. It is the highest object in the tree that
// has a RectComponent: the UI root of a screen, or the highest widget of a sign in the scene.
SceneObject& Widget::PlaceForPanel() const {
    SceneObject* place = &object();
    for (SceneObject* at = place->parent(); at; at = at->parent()) {
        if (at->GetComponent<RectComponent>()) place = at;
    }
    return *place;
}

void Widget::FindPanel() {
    Panel* found = object().GetComponentAbove<Panel>();
    if (!found) {
        found = &PlaceForPanel().AddComponent<Panel>();
        found->isSubstitute = true;
    } else if (found->isSubstitute) {
        const SceneObject* const parent = found->object().parent();
        if (Panel* const above = parent ? parent->GetComponentAbove<Panel>() : nullptr) {
            found->Destroy();
            found = above;
        }
    }
    if (Panel* const old = panel()) old->MarkTreeChanged();
    m_panel = found;
    found->MarkTreeChanged();
}

void Widget::OnEnabled() {
    m_isChanged = true;
    FindPanel();
}

void Widget::OnDisabled() {
    if (Panel* const above = panel()) above->MarkTreeChanged();
}

void Widget::OnMovedInTree() {
    if (isOn()) FindPanel();
}

}  // namespace hc
