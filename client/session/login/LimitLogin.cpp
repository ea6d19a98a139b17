/*
 * Counts failed logins and keeps the time at which a lock ends. While the program runs, that time
 * refers to Clock::Seconds(); OnApplicationQuit() stores it as system time, and Init() converts it
 * back. CheckIsFailCountOut() shows the popup and hands its label to OnUpdate(), which counts down
 * in it until the lock is over.
 */
#include "client/session/login/LimitLogin.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/Debug.h"
#include "client/common/CommonFunction.h"
#include "client/common/Texts.h"
#include "client/script/LuaComponent.h"
#include "client/ui/Popups.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/Preferences.h"
#include "stage/widgets/Label.h"

namespace hc {

namespace {

using CommonFunction::GetConstString;

constexpr int32_t kFailuresBeforeLock = 3;
constexpr double kFirstLockSeconds = 10;
constexpr double kLaterLockSeconds = 300;
constexpr const char* kEndTimeKey = "LIMIT_LOGIN_END_TIME_KEY";
constexpr const char* kFailTimesKey = "LIMIT_LOGIN_FAIL_TIMES_KEY";

// Returns the system time in seconds since 1970. The number wraps round in 2106, so only use the difference between two
// times.
uint32_t WallSeconds() {
    return static_cast<uint32_t>(CommonFunction::ConvertDateTimeInt(Clock::SystemTime()));
}

}  // namespace

void LimitLogin::Init() {
    const Preferences& stored = Preferences::Instance();
    m_LoginFailCount = stored.GetInt(kFailTimesKey, 0);
    const auto end = static_cast<uint32_t>(stored.GetInt(kEndTimeKey, 0));
    // The unsigned difference, read as signed, stays right when the clock wraps round. An end 30
    // seconds ahead gives 30; one 30 seconds ago gives -30, which means no lock. A stored 0 also
    // means no lock.
    const double left = end != 0 ? static_cast<int32_t>(end - WallSeconds()) : 0;
    // Limited to the longest lock, because the clock may have been set back.
    m_LimitLoginEndTime = left > 0 ? Clock::Seconds() + std::min(left, kLaterLockSeconds) : 0;
}

void LimitLogin::OnApplicationQuit() {
    Preferences::Instance().SetInt(kFailTimesKey, m_LoginFailCount);
    // Fractions are cut off: 9.7 remaining seconds are stored as 9.
    const uint32_t end = remaining() > 0 ? WallSeconds() + static_cast<uint32_t>(remaining()) : 0;
    Preferences::Instance().SetInt(kEndTimeKey, static_cast<int32_t>(end));
}

void LimitLogin::OnUpdate() {
    if (!m_CountDownTipsLal) return;
    // The text is set before the label is released, so the popup ends with the message that the
    // player may log in again.
    m_CountDownTipsLal->set_text(GetTimeTipStr(static_cast<int32_t>(remaining())));
    if (remaining() == 0) m_CountDownTipsLal = nullptr;  // another message may reuse the popup
}

double LimitLogin::remaining() const {
    // Never negative, so callers can test for exactly 0 to see that there is no lock.
    return std::max(0.0, m_LimitLoginEndTime - Clock::Seconds());
}

bool LimitLogin::CheckIsFailCountOut() {
    Debug::LogFormat("CheckIsFailCountOut {0}", m_LoginFailCount);
    if (remaining() == 0) return false;
    const LuaComponent* const popup = CommonFunction::ShowPopupMsg(
        Format(GetConstString("LIMIT_LOGIN_COUNT_DOWN"), static_cast<int32_t>(remaining())));
    const SceneObject* const message = popup ? popup->object().Find("Window/Message") : nullptr;
    m_CountDownTipsLal = message ? message->GetComponent<Label>() : nullptr;
    return true;
}

void LimitLogin::AddLoginFailCount() {
    Debug::LogFormat("AddLoginFailCount:{0}", m_LoginFailCount);
    // Failure 3 locks for 10 seconds, failures 6, 9 and so on for 300. Those in between only
    // count.
    if (++m_LoginFailCount % kFailuresBeforeLock != 0) return;
    m_LimitLoginEndTime =
        Clock::Seconds() + (m_LoginFailCount == kFailuresBeforeLock ? kFirstLockSeconds : kLaterLockSeconds);
}

void LimitLogin::OnLoginFail(msg::ErrorID result) {
    using enum msg::ErrorID;
    // PlatNetwork passes in successful results too. They aren't in this list, so they count
    // nothing.
    for (const auto counted :
         {LOGIN_SERVER_BUSY, LOGIN_SERVER_REPEAT, LOGIN_EMPTY_CDKEY, LOGIN_LOADING, ACCOUNT_FROZEN}) {
        if (result == counted) AddLoginFailCount();
    }
}

void LimitLogin::OnLoginSuccess() {
    m_LoginFailCount = 0;
    m_LimitLoginEndTime = 0;
    m_CountDownTipsLal = nullptr;
    // Stored at once, so an old lock can't return if the program ends without OnApplicationQuit().
    Preferences::Instance().SetInt(kFailTimesKey, 0);
    Preferences::Instance().SetInt(kEndTimeKey, 0);
}

std::string LimitLogin::GetTimeTipStr(int32_t seconds) {
    // 125 seconds are shown as 2 and 5, and 59 as seconds alone.
    if (seconds >= 60) return Format(GetConstString("LIMIT_LOGIN_COUNTDOWN_MINUTE"), seconds / 60, seconds % 60);
    if (seconds >= 1) return Format(GetConstString("LIMIT_LOGIN_COUNTDOWN_SCONDE"), seconds);
    return GetConstString("ACCOUNT_LOGIN_AGIN");
}

}  // namespace hc
