/*
 * Runs one wait at a time, from ShowWait() to StopWait() or a time-out. ShowWait() activates the
 * object and shows the icon at once or leaves that to a routine; from then on, OnUpdate() darkens
 * the mask. OnUpdate() also counts towards the time-out. The darkness outlasts a wait, so that one
 * that follows closely can continue with it.
 */
#include "client/ui/UIWait.h"

#include <algorithm>

#include "base/Debug.h"
#include "client/common/ISessionControl.h"
#include "client/common/Texts.h"
#include "client/ui/Popups.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/objects/World.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

constexpr Colour kUnseenMask = {1, 0, 0, 2 / 255.0f};
constexpr Colour kDarkMask = {1, 0, 0, 180 / 255.0f};
constexpr float kSecondsToDarken = 1;
// If a wait without a delay begins within this time after another, the mask keeps its colour.
constexpr double kSecondsBetweenWaits = 0.2;

}  // namespace

UIWait* UIWait::Current() {
    const UIManager* const manager = UIManager::Current();
    return manager ? manager->m_uiWait.get() : nullptr;
}

void UIWait::OnCreated() {
    mask = PartOf<Widget>(object(), "Mask");
    icon = PartOf(object(), "Icon");
}

void UIWait::ShowWait(bool bUIOnly, float ActionDelay, float timeout) {
    const UIManager* const manager = UIManager::Current();
    if (m_bWaiting || (manager && manager->IsReconnecting())) return;
    m_bWaiting = true;
    m_bUIOnly = bUIOnly;
    m_timeout = timeout;
    m_timeoutCount = 0;

    object().SetActive(true);
    const float delay = ActionDelay >= 0 ? ActionDelay : ConfigDelay();
    // After a wait that ended at 10.0, one that starts at 10.1 without a delay keeps the darkness,
    // while one at 10.3 starts from 0.
    const bool continuesLast = World::Instance().time().realNow - m_stoppedAt < kSecondsBetweenWaits;
    if (delay > 0 || !continuesLast) m_darkness = 0;
    ShowIcon(delay <= 0);
    ColourMask();
    if (delay > 0) StartRoutine(_StartWait(delay));
}

void UIWait::ShowPatiently(float timeout) {
    ShowWait(false, -1, timeout);
    // If a reconnection has prevented the wait, the flag is false. If another wait is already
    // running, that one becomes silent, but keeps its own time-out.
    m_bJustShow = m_bWaiting;
}

void UIWait::Renew(float seconds) {
    m_timeoutCount = 0;
    // A wait without a time-out stays so. Otherwise the limit can only grow: 5 becomes 10 with
    // Renew(10), but stays 5 with Renew(3).
    if (m_timeout >= 0) m_timeout = std::max(m_timeout, seconds);
}

void UIWait::ShowIcon(bool isShown) {
    icon->SetActive(isShown);
    m_isDarkening = isShown;
}

// At half the darkness, the square is 0.25, so the alpha is 46.5 / 255 instead of 91 / 255.
void UIWait::ColourMask() {
    // The mask darkens slowly at first, so that the end of a short wait hardly changes the picture.
    mask->set_colour(Lerp(kUnseenMask, kDarkMask, m_darkness * m_darkness));
}

float UIWait::ConfigDelay() {
    // The result is -1 until the table has been read, which makes ShowWait() show the icon
    // immediately.
    if (m_configDelay >= 0) return m_configDelay;
    const CommonConfig* const settings = ConfigManager::Instance().TryGetConfig<CommonConfig>();
    // The table may be registered, but not read yet. Then the next call tries again.
    if (settings && !settings->configs.empty()) m_configDelay = settings->GetFloat("gUIWaitDelay");
    return m_configDelay;
}

Routine UIWait::_StartWait(float delay) {
    co_await WaitRealSeconds(delay);
    ShowIcon(true);
}

void UIWait::StopWait() {
    if (m_bWaiting) m_stoppedAt = World::Instance().time().realNow;
    m_bWaiting = false;
    object().SetActive(false);
}

void UIWait::OnUpdate(const StageTime& time) {
    if (m_isDarkening && m_darkness < 1) {
        m_darkness = std::min(m_darkness + time.realSeconds() / kSecondsToDarken, 1.0f);
        ColourMask();
    }
    if (!m_bWaiting || m_timeout < 0) return;
    m_timeoutCount += time.realSeconds();
    if (m_timeoutCount > m_timeout) TimeOut();
}

void UIWait::TimeOut() {
    if (timeoutTip.empty()) timeoutTip = CommonFunction::GetConstString("WT_RSP_TIMEOUT");
    // Read before StopWait(), because disabling the component resets m_bJustShow.
    const bool isSilent = m_bJustShow;
    // The wait ends before anyone is told, so that a handler can start a new one. ShowWait() does
    // nothing while m_bWaiting is set.
    StopWait();
    if (isSilent) return;
    CommonFunction::ShowTip(timeoutTip);
    Debug::LogWarning("UIWait wait time out");
    if (ISessionControl* const session = ISessionControl::Current()) session->OnWaitTimedOut(m_bUIOnly);
    onTimedOut();
}

}  // namespace hc
