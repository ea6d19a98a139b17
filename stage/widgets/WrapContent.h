// A virtual list: a few child cells show any number of rows. A cell that leaves the scroll view on one side is moved to
// the other, and filled again. The cells stand one `itemSize` apart, and together must be longer than the view.
#pragma once

#include <vector>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class Panel;
class ScrollView;

class WrapContent : public Component {
public:
    // Raised when a cell must be filled. Passes the child, its index among the children, and the row that it shows.
    // Rows count downwards or to the right.
    Event<SceneObject&, int, int> onInitializeItem;

    int itemSize = 100;
    // The first and last row. If they are equal, the list has no ends.
    int firstRow = 0;
    int lastRow = 0;

    // Moves the cells to the first rows, and fills each cell again.
    void LayOut();
    // Moves each cell that has scrolled out of the view to the opposite end. Runs whenever the view scrolls.
    void Wrap();

protected:
    void OnStarted() override;

private:
    int RowOf(const SceneObject& child) const;
    void Place(SceneObject& child, int index, int row);

    Ref<ScrollView> m_view;
    std::vector<Ref<SceneObject>> m_children;
    Subscription m_moved;
};

}  // namespace hc
