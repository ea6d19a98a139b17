// Records every match that begins while this window is open. "Save" writes the record to a file, and must be clicked
// before the player leaves the match. In the hall, "Load" and "Replay" play it again.
#pragma once

#include "stage/tools/DeveloperWindow.h"

namespace hc {

class GameMatch;

class MatchReplayMenu : public DeveloperWindow {
protected:
    void OnUpdate(const StageTime& time) override;
    void OnWindow() override;

private:
    const GameMatch* _match = nullptr;  // the last frame's match; never dereferenced, since it may have ended
};

}  // namespace hc
