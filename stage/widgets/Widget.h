// The base of sprites, textures and labels. A plain Widget is an invisible frame for others. Sizes are in units of the
// UI root, and an object has at most one widget.
//
// Widgets don't draw themselves: the nearest panel above joins the quads of its widgets into one mesh. It rebuilds only
// the quads of widgets that have changed.
//
// Depth orders the widgets of a panel: higher ones cover lower ones.
#pragma once

#include <array>
#include <vector>

#include "base/EnumNames.h"
#include "stage/maths/Colour.h"
#include "stage/widgets/RectComponent.h"

namespace hc {

class Panel;
class Texture;

// The point of a widget that lies at its object's position.
enum class Pivot { TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight };
HC_ENUM_NAMES(Pivot, TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight)
// Returns the pivot as a point between 0, 0 (lower left) and 1, 1 (upper right).
Vector2 PivotPoint(Pivot pivot);

enum class KeepAspect { Free, ByWidth, ByHeight };
HC_ENUM_NAMES(KeepAspect, Free, ByWidth, ByHeight)

// Four corners, clockwise from the lower left, in the widget's space.
struct WidgetQuad {
    struct Corner {
        Vector2 position;
        Vector2 uv;
        Colour32 colour;
    };
    const Texture* texture = nullptr;
    std::array<Corner, 4> corners;
    bool isText = false;  // text is aligned with the screen's pixels, unless it is rotated
};

class Widget : public RectComponent {
public:
    Widget() = default;

    int width() const;
    int height() const;
    void set_width(int width);
    void set_height(int height);
    void SetSize(int width, int height);
    float aspectRatio() const { return m_aspectRatio; }
    void set_aspectRatio(float ratio);
    KeepAspect keepAspect() const { return m_keepAspect; }
    void set_keepAspect(KeepAspect keep);

    // Changing the pivot moves the rectangle, not the object.
    Pivot pivot() const { return m_pivot; }
    void set_pivot(Pivot pivot);
    int depth() const { return m_depth; }
    void set_depth(int depth);
    const Colour& colour() const { return m_colour; }
    void set_colour(const Colour& colour);
    float alpha() const override { return m_colour.a; }
    void set_alpha(float alpha) { set_colour({m_colour.r, m_colour.g, m_colour.b, alpha}); }
    // A colour that multiplies those of this widget and of all widgets below it in the panel. Buttons use it to darken
    // or fade.
    const Colour& shade() const { return m_shade; }
    void set_shade(const Colour& shade);
    // The part of the rectangle into which the picture is squeezed, not cropped: left, bottom, right, top, each from 0
    // to 1. Bars use it. Labels ignore it.
    const Vector4& drawRegion() const { return m_drawRegion; }
    void set_drawRegion(const Vector4& region);

    // Resizes a sprite or texture so that one of its pixels is one unit, and a label to fit its text. Does nothing for
    // a plain Widget.
    virtual void MakePixelPerfect() {}

    Rect rect() const override;
    void SetRect(const Rect& inParent) override;
    // Returns whether any part of the widget can be seen: it is on, not transparent, and not clipped away by its panel.
    bool isVisible() const;

    Panel* panel() const;
    // Makes the panel rebuild the widget's quads. Call it after changing the widget's appearance.
    void MarkChanged();

    // --- for the panel
    virtual void BuildQuads(std::vector<WidgetQuad>& filled) const {}
    bool TakeChanged() {
        RefreshSize();
        return std::exchange(m_isChanged, false);
    }
    void FindPanel();
    std::vector<WidgetQuad> quads;  // result of the last BuildQuads()

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnMovedInTree() override;

    // For widgets that compute their size from their content. After MarkSizeDirty(), the next query of the size calls
    // WorkOutSize(), which passes the new size to TakeSize().
    void MarkSizeDirty();
    virtual void WorkOutSize() {}
    void TakeSize(int width, int height);
    // Called after SetSize() has changed the size.
    virtual void OnResized() {}
    Rect drawnRect() const;
    // The widget's colour without its alpha, which the panel applies.
    Colour32 tint() const { return Colour{m_colour.r, m_colour.g, m_colour.b, 1}; }

private:
    void RefreshSize() const {
        if (m_isSizeDirty) const_cast<Widget*>(this)->UpdateSize();
    }
    void UpdateSize();
    SceneObject& PlaceForPanel() const;

    int m_width = 100;
    int m_height = 100;
    int m_depth = 0;
    Pivot m_pivot = Pivot::Centre;
    KeepAspect m_keepAspect = KeepAspect::Free;
    float m_aspectRatio = 1;
    Colour m_colour;
    Colour m_shade;
    Vector4 m_drawRegion = {0, 0, 1, 1};
    Ref<Panel> m_panel;
    bool m_isChanged = true;
    bool m_isSizeDirty = false;
};

}  // namespace hc
