// What the client asks of whoever shows a match and takes the player's input. The session knows no view; the program
// gives it a presenter when it starts, and with the blank one a match plays unseen.
#pragma once

#include <cstdint>

namespace hc {

class GameMatch;

class IMatchPresenter {
public:
    virtual ~IMatchPresenter() = default;

    // The match is new: makes and enables its view, starts loading (the client's state is `gameLoading` from then on)
    // and switches input on. Loading ends with Client::OnMatchLoaded(). False when no view shows such a match.
    virtual bool Begin(GameMatch& match) = 0;
    // Scaled seconds. Update follows the turns of a frame while the match runs; LateUpdate comes from Begin to End.
    virtual void Update(float seconds) = 0;
    virtual void LateUpdate(float seconds) = 0;
    // While the client catches up with a match that went on without it. It comes back with fresh statistics.
    virtual void Hide() = 0;
    virtual void Show() = 0;
    // With every reset of the client, also without a match: ends the view and lets go of all input. It may come from
    // inside Update or from a listener; the match's memory stays until the next frame.
    virtual void End() = 0;

    // A quick message of the player with this index.
    virtual void OnBroadcast(uint32_t messageID, uint32_t playerIndex) = 0;
    virtual bool isLoadingScreenOpen() const = 0;
};

}  // namespace hc
