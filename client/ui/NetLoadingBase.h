// What the screens know of the overlay that counts while a lost line is mended. The session derives the real one and
// puts it on the template "Prefab/GUI/NetLoading"; the manager of screens makes that along with the root.
#pragma once

#include "stage/objects/Component.h"

namespace hc {

class NetLoadingBase : public Component {
public:
    // It is shown, and counts.
    virtual bool play() const = 0;
};

}  // namespace hc
