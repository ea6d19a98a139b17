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
    // An opaque wait screen stays for a quarter of a second at least, or it would be a flash.
    void Hide();

protected:
    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;

private:
    bool m_isOpaque = false, m_isEnding = false;
    float m_secondsToStay = 0;
    Ref<Label> m_info;
    Ref<Sprite> m_mask;
    Colour m_dimming;
};

}  // namespace hc
