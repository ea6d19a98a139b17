/*
 * Reads the attached player's stamina in every late update, and turns it into the fill and colour
 * of one sprite. Nothing is cached, so a change of player shows in the next update. Until a player
 * with stamina is attached, each update logs an error and draws nothing new.
 */
#include "client/ui/widgets/UIStaminaBar.h"

#include "base/Debug.h"
#include "client/common/Hierarchy.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/Stamina.h"
#include "stage/widgets/Sprite.h"

namespace hc {

void UIStaminaBar::OnCreated() {
    m_progBar = GameUtils::GetComponentInChild<Sprite>(&object(), "Bar/Stamina");
}

void UIStaminaBar::OnLateUpdate(const StageTime& time) {
    constexpr Colour32 kRed = {223, 6, 0, 255}, kYellow = {251, 196, 52, 255}, kGreen = {120, 218, 19, 255};
    if (!m_progBar || !m_attachedPlayer || !m_attachedPlayer->m_stamina) {
        return Debug::LogErrorFormat("UIStaminaBar.Update, {0} {1}", !m_progBar, !m_attachedPlayer);
    }
    const Stamina& stamina = *m_attachedPlayer->m_stamina;
    const auto most = static_cast<float>(stamina.m_maxStamina);
    // A maximum of 0 counts as empty, which avoids a division by zero. With 50 of 100 the share is
    // 0.5, and the fill becomes 0.5 * 0.33 + 0.34 = 0.505.
    const float share = most > 0 ? static_cast<float>(stamina.m_curStamina) / most : 0;
    // The visible arc is the middle third of the sprite's circle.
    m_progBar->set_fillAmount(share * 0.33f + 0.34f);
    // The comparisons are strict: a share equal to a limit gets the lower colour.
    m_progBar->set_colour(share > static_cast<float>(Stamina::fSufficientValue)     ? kGreen
                          : share > static_cast<float>(Stamina::fInsufficientValue) ? kYellow
                                                                                    : kRed);
}

void UIStaminaBar::OnDestroyed() {
    if (m_progBar) m_progBar->DestroyNow();
    m_attachedPlayer = nullptr;
}

}  // namespace hc
