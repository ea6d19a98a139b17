// A small band, and what it plays from. A piece is written down as musicians would: chords, a tune, a groove, and the
// order of its parts, so that a new one needs no new code. Whoever hears it again and again should find something new
// each time: the parts take turns, the tune gets a second voice, the drums fall silent and come back.
#pragma once

#include <string_view>

#include "tools/dataforge/sounds/Waves.h"

namespace hc::sounds {

// Two bars, a character for each sixteenth. Drums and chords: how hard, from 1 to 9. The bass has the chord's root `r`,
// its fifth `f`, the octave `o`, and `n`, which leads to the next chord.
struct Groove {
    std::string_view kick, snare, hat, bass, chords;
    bool isSoft;  // fingers snap in place of the snare
};

enum class Lead { Vibes, Guitar, Horn };

struct Piece {
    double tempo;  // quarters a minute
    double swing;  // by how much of its length every second sixteenth is late
    const Groove& groove;
    Lead lead;
    // A letter for each four bars: `i` keys alone, `v` the band without a tune, `V` with it, `W` with a second voice
    // too, `C` the chorus, `b` the chorus's chords without drums.
    std::string_view form;
    // The key's first note, and a chord for each bar.
    std::string_view key;
    std::string_view verse, chorus;
    // Four bars, a character for each sixteenth: steps of the key's minor pentatonic, `.` where the last one rings on.
    std::string_view verseTune, chorusTune;
};

extern const Groove kStroll, kStreet, kDrive;

// As a loop.
Wave Play(const Piece& piece);

}  // namespace hc::sounds
