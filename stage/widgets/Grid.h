// Components that lay out their object's children: Grid in cells of equal size, Table by the size of each child. They
// do so when they start and on request: LayOut() immediately, LayOutLater() in this frame's layout step. If
// LayOutLater() is called or the children change while the component is off, it lays them out when it is switched on.
#pragma once

#include <optional>
#include <vector>

#include "base/Event.h"
#include "stage/objects/Component.h"
#include "stage/widgets/Widget.h"

namespace hc {

// Horizontal: line after line, each from left to right. Vertical: column after column.
enum class Arrangement { Horizontal, Vertical };
HC_ENUM_NAMES(Arrangement, Horizontal, Vertical)

// The common base of Grid and Table.
class ChildLayout : public Component {
public:
    Event<> onLayOut;
    // Which point of the layout is at the object's position. A Grid's layout reaches only to the centres of its outer
    // cells. So with TopLeft, the centre of the first cell is at the object's position.
    Pivot pivot = Pivot::TopLeft;
    bool hidesInactive = true;  // inactive children take up no space

    void LayOut();
    void LayOutLater() { m_isDirty = true; }
    // Lays the children out now if LayOutLater() was called. Otherwise does nothing.
    void Refresh() {
        if (m_isDirty) LayOut();
    }
    // The children that are laid out, in order.
    std::vector<SceneObject*> Children() const;
    // Space that a scroll view includes although no children fill it yet. nullopt if there is none.
    virtual std::optional<Rect> Reserved() const { return {}; }

protected:
    void OnEnabled() override { LayOutLater(); }
    void OnLayout() override { Refresh(); }
    virtual void Place(const std::vector<SceneObject*>& children) {}

private:
    bool m_isDirty = true;
};

class Grid : public ChildLayout {
public:
    Arrangement arrangement = Arrangement::Horizontal;
    float cellWidth = 200;
    float cellHeight = 200;
    int cellsPerLine = 0;  // 0: all cells in one line
    // How many cells a virtual list reserves space for, although only some of them exist. 0: as many as there are
    // children.
    int reservedCells = 0;

    void AddChild(SceneObject& child);
    // Returns the centre of a cell in this object's space.
    Vector2 PlaceOf(int index) const;
    std::optional<Rect> Reserved() const override;

protected:
    // Lays out again only if the children have changed. A virtual list may have moved its cells, which must then stay
    // where they are.
    void OnEnabled() override;
    void Place(const std::vector<SceneObject*>& children) override;

private:
    Vector2 PlaceAmong(int index, int count) const;

    std::vector<Ref<SceneObject>> m_placed;
};

class Table : public ChildLayout {
public:
    int columns = 0;  // 0: all in one line
    Vector2 padding;  // on both sides of each child
    bool growsUp = false;

protected:
    void Place(const std::vector<SceneObject*>& children) override;
};

}  // namespace hc
