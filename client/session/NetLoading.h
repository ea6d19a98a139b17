// The wait screen: shown while a lost line to the platform is mended, with the seconds that are left, and over a match
// between persons whose turns don't come, or are caught up with. There is one, which the manager of screens keeps.
#pragma once

#include <string_view>

#include "client/ui/NetLoadingBase.h"
#include "stage/maths/Colour.h"

namespace hc {

class Label;
class Sprite;

class NetLoading : public NetLoadingBase {
public:
    // None while there is no UI root.
    static NetLoading* Current();

    bool play() const override;
    // An opaque one hides what lies below, in place of dimming it.
    void Show(std::string_view words, bool isOpaque = false);
    void Hide();

protected:
    void OnCreated() override;

private:
    Ref<Label> m_info;
    Ref<Sprite> m_mask;
    Colour m_dimming;
};

}  // namespace hc
