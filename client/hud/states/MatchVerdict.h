// Greets the player at the end of a match: the words of its banner say whether he has won. If so, paper flies, too.
#pragma once

#include "stage/objects/Component.h"

namespace hc {

class MatchVerdict : public Component {
protected:
    void OnEnabled() override;
};

}  // namespace hc
