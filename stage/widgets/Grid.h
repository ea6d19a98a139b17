// Lay out the children of their object: a grid in cells of one size, a table by how large each child is. Both do so
// when they start, and when they are asked: LayOut at once, LayOutLater in this frame's layout. What has changed while
// they were off they make up for when they are switched on.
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

// What the two share.
class ChildLayout : public Component {
public:
    Event<> onLayOut;
    Pivot pivot = Pivot::TopLeft;  // which point of the whole stands at the object
    bool hidesInactive = true;     // inactive children take up no place

    void LayOut();
    void LayOutLater() { m_isDirty = true; }
    // At once, if it is to happen anyway.
    void Refresh() {
        if (m_isDirty) LayOut();
    }
    // Those that have a place, in order.
    std::vector<SceneObject*> Children() const;
    // What a scroll view may scroll over beside the children that are there.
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
    int cellsPerLine = 0;  // 0: all in one
    // A long list that has only some of its cells keeps room for all. 0: for those that are there.
    int reservedCells = 0;

    void AddChild(SceneObject& child);
    // Where the middle of that cell stands.
    Vector2 PlaceOf(int index) const;
    std::optional<Rect> Reserved() const override;

protected:
    // A list may have moved its cells since they were laid out; they stay where they are.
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
