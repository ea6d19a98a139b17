// This module's interface to the session's wait screen, NetLoading. NetLoading is a component in the template
// "Prefab/GUI/NetLoading", which UIManager instantiates together with the UI root.
#pragma once

#include "stage/objects/Component.h"

namespace hc {

class NetLoadingBase : public Component {
public:
    // Returns whether the wait screen is shown.
    virtual bool play() const = 0;
};

}  // namespace hc
