// The wait screen. It appears while a lost connection to the platform is restored, with the seconds that are left. In a
// match against others, it appears while turns are missing, or while the client catches up. UIManager keeps the only
// instance.
#pragma once

#include <string_view>

#include "client/ui/NetLoadingBase.h"
#include "stage/maths/Colour.h"

namespace hc {

class Label;
class Sprite;

class NetLoading : public NetLoadingBase {
public:
    // Returns nullptr while there is no UI root.
    static NetLoading* Current();

    bool play() const override;
    // Shows the text. The screens below get no touches, and are dimmed or, if `isOpaque`, hidden.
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
