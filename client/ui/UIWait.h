// The wait spinner, which is shown while the client waits for a server's response. At first, an almost invisible mask
// only blocks taps. After a delay, the icon appears and the mask darkens gradually, so that a short wait doesn't flash.
// If the wait times out, the spinner disappears with a message, and the session may reconnect
// (ISessionControl::OnWaitTimedOut). UIManager owns the only instance.
#pragma once

#include <string>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class Widget;

class UIWait : public Component {
public:
    // Returns nullptr while there is no UI root.
    static UIWait* Current();

    bool m_bWaiting = false;
    bool m_bJustShow = false;  // a time-out of the current wait causes no message and no reconnection
    std::string timeoutTip;    // message after a time-out; empty for the default message
    Event<> onTimedOut;

    // Shows the spinner. `ActionDelay` below 0 stands for the configured delay, `timeout` below 0 for no time-out. With
    // `bUIOnly`, a time-out doesn't start a reconnection. Does nothing during another wait or a reconnection.
    void ShowWait(bool bUIOnly, float ActionDelay, float timeout);
    // Shows the spinner while the phone or the player is busy, for example with a payment. This may take long, so a
    // time-out hides the spinner without a message or a reconnection.
    void ShowPatiently(float timeout);
    void StopWait();
    // Restarts the time-out after a sign of life from the server. From then on, it lasts at least this long.
    void Renew(float seconds = 0);

protected:
    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;
    void OnDisabled() override { m_bJustShow = false; }

private:
    Routine _StartWait(float delay);
    void ShowIcon(bool isShown);
    void ColourMask();
    float ConfigDelay();
    void TimeOut();

    float m_timeout = -1;
    float m_timeoutCount = 0;
    float m_configDelay = -1;
    bool m_isDarkening = false;
    float m_darkness = 0;     // from 0 to 1
    double m_stoppedAt = -1;  // when the last wait ended, in seconds of real time
    bool m_bUIOnly = false;
    Ref<Widget> mask;
    Ref<SceneObject> icon;
};

}  // namespace hc
