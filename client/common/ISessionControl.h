// The few orders that the rooms below `session` give to it. Current() is none while there is no session.
#pragma once

#include "base/Singleton.h"

namespace hc {

class GameMatch;

class ISessionControl : public CurrentOne<ISessionControl> {
public:
    virtual ~ISessionControl() = default;

    // Gives up the session and shows the login screen.
    virtual void ReturnToLogin() = 0;
    // The player has watched the spinner for too long, and no answer has come.
    virtual void OnWaitTimedOut(bool isUIOnly) = 0;
    virtual GameMatch* currentMatch() const = 0;
};

// From wherever the player is; nothing where there is no session to give up.
inline void ReturnToLogin() {
    if (ISessionControl* const session = ISessionControl::Current()) session->ReturnToLogin();
}

}  // namespace hc
