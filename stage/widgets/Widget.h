// A rectangle that can be seen: base of sprites, textures and labels, and by itself a frame for others. Its size counts
// in units of the UI root. It draws nothing on its own: the nearest panel above joins all its widgets into one mesh,
// and asks only those that have changed for their quads. An object has one widget at most.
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

// Which point of the widget stands where its object is.
enum class Pivot { TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight };
HC_ENUM_NAMES(Pivot, TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight)
// From 0, 0 at the lower left to 1, 1.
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
    bool isText = false;  // drawn pixel by pixel, where that can be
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

    // Another pivot leaves the object where it is: the rectangle moves.
    Pivot pivot() const { return m_pivot; }
    void set_pivot(Pivot pivot);
    int depth() const { return m_depth; }
    void set_depth(int depth);
    const Colour& colour() const { return m_colour; }
    void set_colour(const Colour& colour);
    float alpha() const override { return m_colour.a; }
    void set_alpha(float alpha) { set_colour({m_colour.r, m_colour.g, m_colour.b, alpha}); }
    // Darkens or fades it with all widgets below it in its panel, and leaves its colour alone: buttons use it.
    const Colour& shade() const { return m_shade; }
    void set_shade(const Colour& shade);
    // The part of its rectangle that is filled: left, bottom, right, top, each from 0 to 1. Bars use it.
    const Vector4& drawRegion() const { return m_drawRegion; }
    void set_drawRegion(const Vector4& region);

    // The size at which a pixel of its picture is a unit.
    virtual void MakePixelPerfect() {}

    Rect rect() const override;
    void SetRect(const Rect& inParent) override;
    // Some of it can be seen within its panel.
    bool isVisible() const;

    Panel* panel() const;
    // For subclasses, whose looks have changed, and for whoever has changed what they show.
    void MarkChanged();

    // --- for the panel
    virtual void BuildQuads(std::vector<WidgetQuad>& filled) const {}
    bool TakeChanged() {
        RefreshSize();
        return std::exchange(m_isChanged, false);
    }
    void FindPanel();
    std::vector<WidgetQuad> quads;  // as last filled

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnMovedInTree() override;

    // The size follows from something else, and is worked out when somebody asks.
    void MarkSizeDirty();
    virtual void WorkOutSize() {}
    void TakeSize(int width, int height);
    // Somebody has set another size.
    virtual void OnResized() {}
    Rect drawnRect() const;
    // Its colour without the alpha, which the panel adds.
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
