// Asks the player to rate the game in its store. Scripts tell of moments that may be right for it, and the table
// "AppCmt" decides. Whatever he answers, this device never asks again.
#pragma once

#include <cstdint>

#include "base/Singleton.h"

namespace hc {

class AppCmtGuideManager : public Singleton<AppCmtGuideManager> {
public:
    int flag = 0;  // 1 once he has answered

    void TryTrigger(uint32_t type, uint32_t value);
    void GetSwitchState();
    void SavePassedState();
};

}  // namespace hc
