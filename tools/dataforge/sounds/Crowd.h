// The people around the court. Each of them has a throat of his own, which a mouth shapes into vowels, or two hands; so
// a crowd breathes, and no two cheers are alike. `seed` picks the people.
#pragma once

#include "tools/dataforge/sounds/Waves.h"

namespace hc::sounds {

// Many who talk among themselves, as a loop.
Wave Murmur(double seconds);
// For joy, with hands: so many throats.
Wave Cheer(double seconds, int throats, uint64_t seed);
// "Ooh", which rises, and "aww", which sinks.
Wave Wonder(uint64_t seed);
Wave Pity(uint64_t seed);

}  // namespace hc::sounds
