// Locks the login for a while after every third failure: ten seconds the first time, five minutes from then on. Only a
// success ends the count, and both count and lock outlast a restart.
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
    // ---- with the program
    void Init();
    void OnUpdate();
    void OnApplicationQuit();

    // ---- with each attempt
    // True while a lock runs; a popup then counts it down.
    bool CheckIsFailCountOut();
    void AddLoginFailCount();
    // Counts the results that tell of too many attempts, or of a barred account.
    void OnLoginFail(msg::ErrorID result);
    void OnLoginSuccess();

    static std::string GetTimeTipStr(int32_t seconds);

private:
    double remaining() const;

    int32_t m_LoginFailCount = 0;
    double m_LimitLoginEndTime = 0;  // on the clock; 0 for no lock
    Ref<Label> m_CountDownTipsLal;
};

}  // namespace hc
