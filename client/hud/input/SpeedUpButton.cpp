/*
 * Runs the client at one of several speeds, taken from a list that needs at least one entry. The
 * start and every click go through SetSpeed(), which keeps index, time scale, caption and picture
 * in step. Destruction puts the time scale back to 1, so the speed doesn't outlast the button.
 */
#include "client/hud/input/SpeedUpButton.h"

#include "base/Debug.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/session/Client.h"
#include "client/ui/Screens.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"

namespace hc {

using Levels = std::vector<SpeedUpButton::SpeedLevel>;

void SpeedUpButton::OnStarted() {
    SetSpeed(0);
    AddClick(PartOf(object(), "Button"),
             [this](SceneObject&) { SetSpeed(index + 1 < speedLevels.size() ? index + 1 : 0); });
}

void SpeedUpButton::OnDestroyed() {
    if (Client* const client = Client::Current()) client->timeScale = 1;
}

void SpeedUpButton::SetSpeed(size_t level) {
    // Throws for a level outside the list, before `index` or the time scale has changed.
    const SpeedLevel& chosen = speedLevels.at(level);
    index = level;
    if (Client* const client = Client::Current()) client->timeScale = chosen.speed;
    if (Label* const label = object().GetComponentBelow<Label>()) label->set_text(chosen.text);
    if (level > 1) return Debug::LogError("Not Enough picture to support more speed mode!");
    PartOf<Sprite>(object(), "Button").set_flip(level == 1 ? Flip::Horizontally : Flip::None);
}

std::string TypeText<Levels>::Write(const Levels& levels) {
    std::string text;
    for (const auto& level : levels) FormatTo(text, "{0}{1} {2}", text.empty() ? "" : "; ", level.speed, level.text);
    return text;
}

Levels TypeText<Levels>::Read(std::string_view text) {
    Levels levels;
    for (std::string_view level : Split(text, ';')) {
        level = Trim(level);
        if (level.empty()) continue;
        // Without a space, find() returns npos. Capping it at the length makes the whole piece the
        // speed and leaves the caption empty.
        const size_t gap = std::min(level.find(' '), level.size());
        levels.push_back({ParseStrict<float>(level.substr(0, gap)), std::string(Trim(level.substr(gap)))});
    }
    return levels;
}

}  // namespace hc
