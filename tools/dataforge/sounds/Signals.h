// Signals: whistles, horns, bells and buttons.
#pragma once

#include "tools/dataforge/sounds/Waves.h"

namespace hc::sounds {

Wave Whistle();
Wave Chirp();  // a short blow of the whistle
Wave Horn(double seconds);
Wave Beep(double pitch, double seconds);
Wave Click();
// Bells that ring one after the other. `steps` are semitones above the middle A (440 Hz). The last bell rings on.
Wave Bells(double beat, std::initializer_list<int> steps);

// A whistled note. Its pitch, in hertz, changes by the factor `glide` until its end.
struct Note {
    double pitch, glide;
};
// Returns a player's call to his team. Players whistle with their mouths, because the court is loud.
Wave Call(std::initializer_list<Note> notes);

}  // namespace hc::sounds
