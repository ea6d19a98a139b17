// What platform and relay have in common. A client first says who he is and which server he wants, and from then on
// keeps the line alive with heartbeats. Nothing is enciphered for him until he has shown his session, so that a stranger
// learns nothing of another's key.
#pragma once

#include <optional>

#include "standin/wire/Line.h"

namespace hc::standin {

class Gateway : public Service {
public:
    void OnPack(Line& line, const Pack& pack) override;

protected:
    // What that player's bodies are enciphered with; none turns him away.
    virtual std::optional<uint32_t> KeyFor(PlayerId player, uint32_t server) = 0;
    // Whatever comes after the handshake, heartbeats too.
    virtual void Serve(Line& line, const Pack& pack) = 0;

    static void LetIn(Line& line) { line.isLetIn = line.enciphers = true; }

private:
    void ShakeHands(Line& line, const Pack& pack);
};

}  // namespace hc::standin
