// A press of the stick and of a button, as skills are filed under it. Only direction and command make two of them
// the same; no direction counts as one.
#pragma once

#include <functional>

#include "matchcore/fixmath/Vector2.h"
#include "matchcore/terms/Command.h"
#include "matchcore/terms/Directions.h"

namespace hc {

struct SkillInput {
    EDirection moveDir = EDirection::eNone;
    IM::Vector2 moveAngleRange{};  // from x to y, in degrees
    InputDirType inputType = InputDirType::eJoyStick;
    Command cmd = Command::Null;

    friend constexpr bool operator==(const SkillInput& a, const SkillInput& b) {
        return a.cmd == b.cmd && a.FiledDirection() == b.FiledDirection();
    }
    constexpr EDirection FiledDirection() const { return moveDir == EDirection::eNull ? EDirection::eNone : moveDir; }
};

}  // namespace hc

template <>
struct std::hash<hc::SkillInput> {
    size_t operator()(const hc::SkillInput& input) const noexcept {
        return static_cast<size_t>(input.FiledDirection()) ^ static_cast<size_t>(input.cmd);
    }
};
