#include "client/ui/UIWait.h"

#include "base/Debug.h"
#include "client/common/ISessionControl.h"
#include "client/common/Texts.h"
#include "client/ui/Popups.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

constexpr Colour kUnseenMask = {1, 0, 0, 2 / 255.0f};
constexpr Colour kDarkMask = {1, 0, 0, 180 / 255.0f};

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
    // Without a delay, the mask is dark from the first frame, so that it doesn't flicker when one wait follows another.
    Darken(delay <= 0);
    if (delay > 0) StartRoutine(_StartWait(delay));
}

void UIWait::ShowPatiently(float timeout) {
    ShowWait(false, -1, timeout);
    m_bJustShow = m_bWaiting;
}

void UIWait::Darken(bool isDark) {
    icon->SetActive(isDark);
    mask->set_colour(isDark ? kDarkMask : kUnseenMask);
}

float UIWait::ConfigDelay() {
    if (m_configDelay >= 0) return m_configDelay;
    const CommonConfig* const settings = ConfigManager::Instance().TryGetConfig<CommonConfig>();
    // The table may be registered, but not read yet. Then the next call tries again.
    if (settings && !settings->configs.empty()) m_configDelay = settings->GetFloat("gUIWaitDelay");
    return m_configDelay;
}

Routine UIWait::_StartWait(float delay) {
    co_await WaitRealSeconds(delay);
    Darken(true);
}

void UIWait::StopWait() {
    m_bWaiting = false;
    object().SetActive(false);
}

void UIWait::OnUpdate(const StageTime& time) {
    if (!m_bWaiting || m_timeout < 0) return;
    m_timeoutCount += time.realSeconds();
    if (m_timeoutCount > m_timeout) TimeOut();
}

void UIWait::TimeOut() {
    if (timeoutTip.empty()) timeoutTip = CommonFunction::GetConstString("WT_RSP_TIMEOUT");
    const bool isSilent = m_bJustShow;
    StopWait();
    if (isSilent) return;
    CommonFunction::ShowTip(timeoutTip);
    Debug::LogWarning("UIWait wait time out");
    if (ISessionControl* const session = ISessionControl::Current()) session->OnWaitTimedOut(m_bUIOnly);
    onTimedOut();
}

}  // namespace hc
