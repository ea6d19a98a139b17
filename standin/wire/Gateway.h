// The handshake and the heartbeat, which platform and relay have in common. A client first sends its account id and the
// id of the requested server, and then keeps the connection alive with heartbeats. Messages to a client are obfuscated
// only after it has sent a valid session. Otherwise a stranger could connect with another player's id, and work out
// that player's key from an obfuscated message whose content he knows.
#pragma once

#include <optional>

#include "standin/wire/Line.h"

namespace hc::standin {

class Gateway : public Service {
public:
    void OnPack(Line& line, const Pack& pack) override;

protected:
    // Returns the key that obfuscates this player's messages, or nullopt to refuse the connection.
    virtual std::optional<uint32_t> KeyFor(PlayerId player, uint32_t server) = 0;
    // Handles every packet after the handshake, heartbeats included.
    virtual void Serve(Line& line, const Pack& pack) = 0;

    static void LetIn(Line& line) { line.isAuthenticated = line.enciphers = true; }

private:
    void ShakeHands(Line& line, const Pack& pack);
};

}  // namespace hc::standin
