// The wait screen that counts down while a lost line to the platform is mended. Meanwhile it connects again whenever a
// connect has failed, but not more often than every two seconds. The network manager says when it is
// needed. There is one, which the manager of screens keeps.
#pragma once

#include <functional>
#include <vector>

#include "base/Event.h"
#include "client/ui/ReconnectOverlay.h"

namespace hc {

class Label;

class NetLoading : public ReconnectOverlay {
public:
    // None while there is no UI root.
    static NetLoading* Current();

    bool play() const override { return m_play; }
    void set_play(bool play);
    // One of the network manager's counted attempts.
    void ReconnectToPS();

    float waitTime = 15;
    // What follows when the time is out; runs once.
    std::function<void()> onReconnectTimeOut;

protected:
    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;

private:
    void OnConnected();
    void OnConnectFailed();
    void ShowRemainTime() const;
    bool isCoolingDown() const;
    void Connect();

    Ref<Label> m_info;
    std::vector<Subscription> m_subscriptions;
    bool m_play = false;
    float m_remainTime = 0;
    double m_lastReconnTime = 0;
    bool m_reconnDelayed = false;  // a connect is due as soon as it may come
};

}  // namespace hc
