// The interface through which lower modules, which can't include the module `session`, control the session. Current()
// is nullptr while there is no session.
#pragma once

#include "base/Singleton.h"

namespace hc {

class GameMatch;

class ISessionControl : public CurrentOne<ISessionControl> {
public:
    virtual ~ISessionControl() = default;

    // Ends the session and shows the login screen.
    virtual void ReturnToLogin() = 0;
    // Called when the wait spinner has been visible for too long without a response from the server.
    virtual void OnWaitTimedOut(bool isUIOnly) = 0;
    virtual GameMatch* currentMatch() const = 0;
};

// Returns to the login screen from anywhere in the game. Does nothing without a session.
inline void ReturnToLogin() {
    if (ISessionControl* const session = ISessionControl::Current()) session->ReturnToLogin();
}

}  // namespace hc
