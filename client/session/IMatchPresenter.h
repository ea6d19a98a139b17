// Shows a match and takes the player's input. The session doesn't depend on any view: the program gives its presenter
// to the Client at startup. With the HeadlessPresenter, a match runs without a view.
#pragma once

#include <cstdint>

namespace hc {

class GameMatch;

class IMatchPresenter {
public:
    virtual ~IMatchPresenter() = default;

    // Creates and enables the view of a new match, starts loading, and switches input on. Sets the client's state to
    // `gameLoading`, and calls Client::OnMatchLoaded() when everything is loaded. Returns false if there is no view for
    // such a match.
    virtual bool Begin(GameMatch& match) = 0;
    // Called after the turns of each frame while the match runs. The seconds are scaled like the match.
    virtual void Update(float seconds) = 0;
    // Called in every frame from Begin() to End(), with scaled seconds.
    virtual void LateUpdate(float seconds) = 0;
    // Hides the view while the client catches up with a match that went on without it.
    virtual void Hide() = 0;
    // Shows the view again, with current statistics.
    virtual void Show() = 0;
    // Ends the view and releases all input. Every Client::Reset() calls this, even without a match, and possibly from
    // inside Update() or a listener. The match object still exists until the next frame.
    virtual void End() = 0;

    // Shows a quick message of the player with this index.
    virtual void OnBroadcast(uint32_t messageID, uint32_t playerIndex) = 0;
    virtual bool isLoadingScreenOpen() const = 0;
};

}  // namespace hc
