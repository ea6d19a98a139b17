// Asks the player to rate the game in its store. Scripts call TryTrigger() at suitable moments. The table "AppCmt"
// determines at which of them the player is asked. Once the player has answered, this device never asks again.
#pragma once

#include <cstdint>

#include "base/Singleton.h"

namespace hc {

class AppCmtGuideManager : public Singleton<AppCmtGuideManager> {
public:
    int flag = 0;  // 1 once the player has answered

    void TryTrigger(uint32_t type, uint32_t value);
    void GetSwitchState();
    void SavePassedState();
};

}  // namespace hc
