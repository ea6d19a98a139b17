/*
 * Splits the packed words of a frame into records and keeps their order, because an input's
 * position is its account slot.
 */
#include "matchcore/terms/TurnInfo.h"

namespace hc {

TurnInput TurnInput::Unpack(uint32_t word) {
    const auto dir = static_cast<InputDirection>(word & 0xFF);
    const auto cmd = static_cast<Command>(word >> 8 & 0xFF);
    // The range check relies on None being the highest direction, while commands are looked up by
    // name. If both are valid, 0x0302 gives direction 2 and command 3.
    return {dir <= InputDirection::None ? dir : InputDirection::None, EnumName(cmd).empty() ? Command::None : cmd};
}

TurnClientState TurnClientState::Unpack(uint32_t word) {
    return {static_cast<int32_t>(word >> 8 & 0xFF), static_cast<int32_t>(word & 0xFF)};
}

TurnInfo TurnInfo::Unpack(const core::FrameInfo& frame) {
    TurnInfo turn;
    turn.turnID = static_cast<int32_t>(frame.frame_num);
    for (const uint32_t word : frame.inputs) turn.inputs.push_back(TurnInput::Unpack(word));
    for (const uint32_t word : frame.client_states) turn.client_states.push_back(TurnClientState::Unpack(word));
    return turn;
}

}  // namespace hc
