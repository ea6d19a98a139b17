// A turn is the unit of play over the network: one input per account slot, and the clients that lost or regained their
// connection. On the wire, each input and each client state is packed into 32 bits. The engine uses the unpacked
// records below. An invalid direction or command counts as None, so that every client plays the same turn.
#pragma once

#include <cstdint>
#include <vector>

#include "matchcore/terms/Command.h"
#include "matchcore/terms/Directions.h"
#include "schema/Namespaces.h"
#include "schema/core/Frames.h"

namespace hc {

struct TurnInput {
    InputDirection dir = InputDirection::Forward;
    Command cmd = Command::Null;

    friend bool operator==(const TurnInput&, const TurnInput&) = default;

    uint32_t Pack() const { return static_cast<uint32_t>(dir) | static_cast<uint32_t>(cmd) << 8; }
    static TurnInput Unpack(uint32_t word);
};

struct TurnClientState {
    int32_t index = 0;  // account slot
    int32_t state = 0;  // 0 or 1: disconnected; 2: reconnected

    friend bool operator==(const TurnClientState&, const TurnClientState&) = default;

    uint32_t Pack() const { return static_cast<uint32_t>(state) | static_cast<uint32_t>(index) << 8; }
    static TurnClientState Unpack(uint32_t word);
};

struct TurnInfo {
    int32_t turnID = 0;
    std::vector<TurnInput> inputs;  // input i belongs to account slot i
    std::vector<TurnClientState> client_states;

    static TurnInfo Unpack(const core::FrameInfo& frame);
};

}  // namespace hc
