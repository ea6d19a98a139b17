/*
 * Shows each side's score on four digit sprites, which are looked up once on creation and renamed
 * in every late update, so a new score or sprite prefix appears without further calls.
 */
#include "client/hud/boards/UIMatchReboundStorm.h"

#include "base/Format.h"
#include "client/ui/Screens.h"
#include "stage/widgets/Sprite.h"

namespace hc {

void UIMatchReboundStorm::OnCreated() {
    UIMatchStorm::OnCreated();
    constexpr std::array<std::string_view, 4> kPlaces = {"Units", "Tens", "Hundreds", "Thousands"};
    for (size_t i = 0; i < kPlaces.size(); ++i) {
        m_left.digits[i] = PartOf<Sprite>(PartOf(object(), "LeftScore"), kPlaces[i]);
        m_right.digits[i] = PartOf<Sprite>(PartOf(object(), "RightScore"), kPlaces[i]);
    }
}

void UIMatchReboundStorm::OnLateUpdate(const StageTime& time) {
    for (const Side* side : {&m_left, &m_right}) {
        auto rest = static_cast<uint32_t>(side->score);
        // Splits off the units first: 57 gives 7, 5, 0, 0. From 10000 on the higher digits are
        // dropped, so 12345 shows as 2345.
        for (const Ref<Sprite>& digit : side->digits) {
            if (digit) digit->set_spriteName(Format("{0}{1}", _spritePrefix, rest % 10));
            rest /= 10;
        }
    }
}

}  // namespace hc
