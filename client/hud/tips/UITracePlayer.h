// Keeps a marker of the HUD above a player's head.
#pragma once

#include "stage/objects/Component.h"

namespace hc {

class MatchView;
class PlayerView;

class UITracePlayer : public Component {
public:
    void Reset(MatchView* matchView, PlayerView* playerView);

protected:
    void OnUpdate(const StageTime& time) override { Follow(); }

private:
    void Follow();

    Ref<MatchView> _matchView;
    Ref<PlayerView> _playerView;
};

}  // namespace hc
