// The few commands that modules below `session` give to it. Current() is nullptr while there is no session.
#pragma once

#include "base/Singleton.h"

namespace hc {

class GameMatch;

class ISessionControl : public CurrentOne<ISessionControl> {
public:
    virtual ~ISessionControl() = default;

    // Gives up the session and shows the login screen.
    virtual void ReturnToLogin() = 0;
    // Called when the player has seen the wait screen for too long without a response.
    virtual void OnWaitTimedOut(bool isUIOnly) = 0;
    virtual GameMatch* currentMatch() const = 0;
};

// Returns to the login screen from anywhere in the game. Does nothing without a session.
inline void ReturnToLogin() {
    if (ISessionControl* const session = ISessionControl::Current()) session->ReturnToLogin();
}

}  // namespace hc
