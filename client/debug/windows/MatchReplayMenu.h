// Records every match that begins while it is open. "Save" keeps the record for as long as the match is there; in the
// hall, "Load" and "Replay" play it again.
#pragma once

#include "stage/tools/DeveloperWindow.h"

namespace hc {

class GameMatch;

class MatchReplayMenu : public DeveloperWindow {
protected:
    void OnUpdate(const StageTime& time) override;
    void OnWindow() override;

private:
    const GameMatch* _match = nullptr;  // only compared: it may have ended
};

}  // namespace hc
