// A stick direction and a command, the key by which skills are looked up. Inputs with the same direction and command
// are equal, whatever their other fields contain. EDirection::eNull and eNone both mean no direction.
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
        return a.cmd == b.cmd && a.CanonicalDirection() == b.CanonicalDirection();
    }
    constexpr EDirection CanonicalDirection() const {
        return moveDir == EDirection::eNull ? EDirection::eNone : moveDir;
    }
};

}  // namespace hc

template <>
struct std::hash<hc::SkillInput> {
    size_t operator()(const hc::SkillInput& input) const noexcept {
        return static_cast<size_t>(input.CanonicalDirection()) ^ static_cast<size_t>(input.cmd);
    }
};
