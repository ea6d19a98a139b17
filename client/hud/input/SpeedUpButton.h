// Changes Client::timeScale: each click selects the next speed level, and after the last one the first. No template in
// this repository uses this button.
#pragma once

#include <string>
#include <vector>

#include "base/TypeText.h"
#include "stage/objects/Component.h"

namespace hc {

class SpeedUpButton : public Component {
public:
    struct SpeedLevel {
        float speed = 1;
        std::string text;
    };

    std::vector<SpeedLevel> speedLevels;

    void SetSpeed(size_t level);

protected:
    void OnStarted() override;
    void OnDestroyed() override;

private:
    size_t index = 0;
};

// Converts the speed levels to and from their text in an XML template, such as "1 normal; 2 double". Each level has a
// speed and a caption.
template <>
struct TypeText<std::vector<SpeedUpButton::SpeedLevel>> {
    static std::string Write(const std::vector<SpeedUpButton::SpeedLevel>& levels);
    static std::vector<SpeedUpButton::SpeedLevel> Read(std::string_view text);
};

}  // namespace hc
