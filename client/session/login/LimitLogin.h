// Locks the login after every third failure, not counting wrong passwords: for ten seconds the first time, and for five
// minutes from then on. Only a successful login resets the count. Count and lock survive a restart.
#pragma once

#include <cstdint>
#include <string>

#include "base/Ref.h"
#include "base/Singleton.h"
#include "schema/Namespaces.h"

namespace zarn::proto::msg {
enum class ErrorID : int32_t;
}

namespace hc {

class Label;

class LimitLogin : public Singleton<LimitLogin> {
public:
    // ---- called by the program
    void Init();
    void OnUpdate();
    void OnApplicationQuit();

    // ---- called for each attempt
    // Returns true while the login is locked, and then shows a popup with the remaining time.
    bool CheckIsFailCountOut();
    void AddLoginFailCount();
    // Counts a failure only if the server was busy, the credential was empty, the account was already being logged in,
    // or the account is frozen or still being loaded.
    void OnLoginFail(msg::ErrorID result);
    void OnLoginSuccess();

    static std::string GetTimeTipStr(int32_t seconds);

private:
    double remaining() const;

    int32_t m_LoginFailCount = 0;
    double m_LimitLoginEndTime = 0;  // when the lock ends, as Clock::Seconds(); 0 if there is no lock
    Ref<Label> m_CountDownTipsLal;
};

}  // namespace hc
