// The wait spinner, shown while a server's answer is due. An all but invisible mask swallows taps at once; after a
// delay it darkens and the icon turns; and when the time is out, the session hears of it. There is one, the manager's.
#pragma once

#include <string>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class Widget;

class UIWait : public Component {
public:
    // None while there is no UI root.
    static UIWait* Current();

    bool m_bWaiting = false;
    bool m_bJustShow = false;  // for this wait: its time-out only hides it
    std::string timeoutTip;    // empty: the usual one
    Event<> onTimedOut;

    // A delay below 0 is the configured one; a time-out below 0 never comes. With `bUIOnly` it brings no reconnection.
    // Does nothing during another wait or a reconnection.
    void ShowWait(bool bUIOnly, float ActionDelay, float timeout);
    // For the phone, or the player himself, who may take their time: a time-out only hides it.
    void ShowPatiently(float timeout);
    void StopWait();
    // The other side has given a sign of life: its time counts anew.
    void Renew() { m_timeoutCount = 0; }

protected:
    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;
    void OnDisabled() override { m_bJustShow = false; }

private:
    Routine _StartWait(float delay);
    void Darken(bool isDark);
    float ConfigDelay();
    void TimeOut();

    float m_timeout = -1;
    float m_timeoutCount = 0;
    float m_configDelay = -1;
    bool m_bUIOnly = false;
    Ref<Widget> mask;
    Ref<SceneObject> icon;
};

}  // namespace hc
