/*
 * Moves one label across the bar for each notice and reports back when it has left.
 * AnnouncementManager owns the queue and the visibility flag; this component only mirrors the flag
 * and plays the text that it is given.
 */
#include "client/hallui/login/UIAnnoucement.h"

#include "client/hallui/login/AnnouncementManager.h"
#include "client/ui/Screens.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/play/Tweens.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"

namespace hc {

namespace {

constexpr uint32_t kUsualSeconds = 10;

}  // namespace

void UIAnnoucement::OnCreated() {
    m_states = AnnouncementManager::Instance().onStateChange.Set([this] { ShowOrNot(); });
    ShowOrNot();
}

void UIAnnoucement::ShowOrNot() {
    // Switches only the child, so this component itself stays active while the bar is hidden.
    PartOf(object(), "Sprite").SetActive(AnnouncementManager::Instance().isShow);
}

void UIAnnoucement::PlayTween(const std::string& text) {
    Label& label = PartOf<Label>(object(), "Sprite/Message");
    label.set_text(text);
    // The label's width is read after the new text is set. With a bar of 600 and a label of 200,
    // `outside` is 300 + 100 = 400, so the label moves from 400 to -400 and is just out of sight
    // at both ends.
    const float outside = PartOf<Panel>(object(), "Sprite").viewSize().x / 2 + static_cast<float>(label.width() / 2);
    const Vector3 place = label.transform().localPosition();
    label.transform().set_localPosition({outside, place.y, place.z});

    const uint32_t setting = ConfigManager::GetConfig<CommonConfig>()->GetUInt("NoticeDuration");
    const auto seconds = static_cast<float>(setting < 1 ? kUsualSeconds : setting);
    m_scrolled = TweenPosition::Begin(label.object(), seconds, {-outside, place.y, place.z}).onFinished.Set([this] {
        // Cleared first, because OnScrolled() may start the next notice, and PlayTween() then sets
        // it again.
        isRunning = false;
        AnnouncementManager::Instance().OnScrolled();
    });
    isRunning = true;
}

}  // namespace hc
