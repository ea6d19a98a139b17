// A dialogue box with the portrait and the name of a player on the court, and what he says. It is on the left or on the
// right of the screen. A tap, the space key or the end of a delay calls `onNext`.
#pragma once

#include <functional>
#include <string>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class UIPlayPlot : public Component {
public:
    static constexpr int kLeft = 0, kRight = 1;

    // Opens the box. `id` is the id of the speaker's role, or of a computer player. "%self%" in the text becomes the
    // account's name. If `delay` is 0, the box waits for the player.
    void Show(int side, uint32_t id, const std::string& text, float delay);
    void Hide();

    std::function<void()> onNext;
    // Whether the speakers' portraits are in the atlas that is set in the XML template. Otherwise each role has its own
    // atlas.
    bool bPractise = false;

protected:
    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;

private:
    void ShowSpeaker(const SceneObject& dialog, uint32_t id) const;
    void GoOn() const;
    Routine GoOnAfter(float seconds);

    Subscription m_click;
};

}  // namespace hc
