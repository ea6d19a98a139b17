// The wait screen: shown while a lost line to the platform is mended, with the seconds that are left. There is one,
// which the manager of screens keeps.
#pragma once

#include "client/ui/ReconnectOverlay.h"

namespace hc {

class Label;

class NetLoading : public ReconnectOverlay {
public:
    // None while there is no UI root.
    static NetLoading* Current();

    bool play() const override;
    void Show(int secondsLeft);
    void Hide();

    // The same as the network manager's MendLine.
    void ReconnectToPS();

protected:
    void OnCreated() override;

private:
    Ref<Label> m_info;
};

}  // namespace hc
