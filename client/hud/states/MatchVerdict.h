// Fills the banner at the end of a match, which says whether the player has won, and shows the final score. If he has
// won, it also shows confetti.
#pragma once

#include "stage/objects/Component.h"

namespace hc {

class MatchVerdict : public Component {
protected:
    void OnEnabled() override;
};

}  // namespace hc
