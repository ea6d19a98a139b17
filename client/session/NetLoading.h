// The wait screen: shown while a lost line to the platform is mended, with the seconds that are left, and over a match
// between persons whose turns don't come. There is one, which the manager of screens keeps.
#pragma once

#include <string_view>

#include "client/ui/ReconnectOverlay.h"

namespace hc {

class Label;

class NetLoading : public ReconnectOverlay {
public:
    // None while there is no UI root.
    static NetLoading* Current();

    bool play() const override;
    void Show(std::string_view words);
    void Hide();

protected:
    void OnCreated() override;

private:
    Ref<Label> m_info;
};

}  // namespace hc
