// Somebody on the court speaks: his picture, his name and a line, on the left or on the right. A tap, the space key or
// a delay tell its owner to go on.
#pragma once

#include <functional>
#include <string>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class UIPlayPlot : public Component {
public:
    static constexpr int kLeft = 0, kRight = 1;

    // A role or a computer player. "%self%" stands for the account's name. Without a delay it waits for the reader.
    void Show(int side, uint32_t id, const std::string& text, float delay);
    void Hide();

    std::function<void()> onNext;
    bool bPractise = false;  // the template's atlas has the speakers' pictures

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
