// A small band, and the notation from which it plays. A piece is written down as musicians would do it: chords, a tune,
// a groove, and the order of its parts. So a new piece needs no new code. Players hear the music again and again, so it
// varies: the parts take turns, the tune gets a second voice, and the drums fall silent and come back.
#pragma once

#include <string_view>

#include "tools/dataforge/sounds/Waves.h"

namespace hc::sounds {

// The accompaniment: two bars, with a character for each sixteenth and `.` for silence. Drums and chords have a
// strength from 1 to 9. The bass has notes: the chord's root `r`, its fifth `f`, the octave `o`, and `n`, which leads
// to the next chord.
struct Groove {
    std::string_view kick, snare, hat, bass, chords;
    bool hasSnaps;  // whether snapping fingers replace the snare drum
};

enum class Lead { Vibes, Guitar, Horn };

struct Piece {
    double tempo;  // quarter notes per minute
    double swing;  // delay of every second sixteenth, as a share of its length
    const Groove& groove;
    Lead lead;
    // A letter for every four bars: `i` the verse's chords with little rhythm, `v` the band without a tune, `V` with
    // the tune, `W` its answer in two voices, `C` the chorus, `b` the chorus's chords with little rhythm.
    std::string_view form;
    std::string_view key;            // the key's first note, such as "A"
    std::string_view verse, chorus;  // a chord for each bar
    // Four bars, with a character for each sixteenth: a step of the key's minor pentatonic scale, or `.` to hold the
    // last note.
    std::string_view verseTune, chorusTune;
    std::string_view answer = {};  // answers the verse's tune over the same chords; only for a form with a `W`
};

extern const Groove kStroll, kStreet, kDrive;

// Returns the piece as a loop.
Wave Play(const Piece& piece);

}  // namespace hc::sounds
