/*
 * Shows and hides the wait screen, and keeps an opaque one up for its shortest time. Hide() may
 * only mark the screen as ending; OnUpdate() then repeats the call until the time is up.
 */
#include "client/session/NetLoading.h"

#include <string>

#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Sprite.h"

namespace hc {

NetLoading* NetLoading::Current() {
    const UIManager* const manager = UIManager::Current();
    return manager ? dynamic_cast<NetLoading*>(manager->m_uiNetLoading.get()) : nullptr;
}

void NetLoading::OnCreated() {
    m_info = PartOf<Label>(object(), "Info");
    m_mask = PartOf<Sprite>(object(), "Mask");
    // Show() overwrites the mask's alpha, so the original is kept for the dimmed look.
    m_dimming = m_mask->colour();
    PartOf<Panel>(object(), ".").depth = UIManager::topPanelDepth;
    object().staysAcrossScenes = true;
}

bool NetLoading::play() const {
    return object().activeSelf();
}

void NetLoading::Hide() {
    m_isEnding = play() && m_secondsToStay > 0;
    if (m_isEnding) return;
    m_isOpaque = false;
    object().SetActive(false);
}

void NetLoading::OnUpdate(const StageTime& time) {
    m_secondsToStay -= time.realSeconds();
    if (m_isEnding) Hide();
}

void NetLoading::Show(std::string_view words, bool isOpaque) {
    constexpr float kShortestCover = 0.25f;
    // Only a change of opacity restarts the time, so new words don't prolong it. If an opaque
    // screen is hidden after 0.1 seconds, it stays for another 0.15.
    if (isOpaque != m_isOpaque) m_secondsToStay = isOpaque ? kShortestCover : 0;
    m_isOpaque = isOpaque;
    // Cancels a pending Hide(), which would otherwise close the screen just shown.
    m_isEnding = false;
    object().SetActive(true);
    m_mask->set_colour({m_dimming.r, m_dimming.g, m_dimming.b, isOpaque ? 1 : m_dimming.a});
    m_info->set_text(std::string(words));
}

}  // namespace hc
