// The sounds of the people around the court. Each person has his own voice, or claps with his own hands, so a crowd
// sounds alive, and no two cheers are alike. `seed` picks the people.
#pragma once

#include "tools/dataforge/sounds/Waves.h"

namespace hc::sounds {

// Many people who talk among themselves, as a loop.
Wave Murmur(double seconds);
// Shouts of joy from a number of people (`throats`), and clapping from half as many.
Wave Cheer(double seconds, int throats, uint64_t seed);
// Wonder is an "ooh" that rises, Pity an "aww" that sinks.
Wave Wonder(uint64_t seed);
Wave Pity(uint64_t seed);

}  // namespace hc::sounds
