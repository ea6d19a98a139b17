#include "tools/dataforge/sounds/Signals.h"

#include <cmath>
#include <numbers>

namespace hc::sounds {

// A referee's whistle: two close pitches, interrupted by the pea that dances inside.
Wave Whistle() {
    Wave wave = Tone(2650, 0.62, {{1, 0.6}, {1.055, 0.5}, {2.02, 0.08}});
    for (size_t i = 0; i < wave.size(); ++i) {
        const double pea = std::sin(2 * std::numbers::pi * 38 * static_cast<double>(i) / kRate);
        wave[i] *= static_cast<float>(0.62 + 0.38 * pea);
    }
    Add(wave, BandPass(2000, 6000, Noise(0.62, 5)), 0, 0.12);
    return Sustain(0.015, 0.05, std::move(wave));
}

Wave Chirp() {
    Wave wave = Whistle();
    wave.resize(kRate / 4);
    return Fade(0.001, 0.09, std::move(wave));
}

// The horn of a scoreboard: two tones that beat against each other, distorted by a speaker that is too small for them.
Wave Horn(double seconds) {
    Wave wave = Tone(233, seconds, {{1, 0.7}, {2, 0.6}, {3, 0.45}, {4, 0.3}, {5, 0.22}, {6, 0.14}, {7, 0.1}});
    Add(wave, Tone(233 * 1.012, seconds, {{1, 0.5}, {2, 0.45}, {3, 0.35}, {4, 0.25}, {5, 0.18}, {6, 0.1}}));
    for (float& sample : wave) sample = std::tanh(sample);
    return Sustain(0.01, 0.06, std::move(wave));
}

Wave Beep(double pitch, double seconds) {
    return Fade(0.004, seconds / 4, Tone(pitch, seconds, {{1, 1}, {2, 0.2}, {3, 0.1}}));
}

// A small wooden knock that falls in pitch.
Wave Click() {
    return Fade(0.001, 0.018, Tone(760, 0.09, {{1, 1}, {2.4, 0.25}}, 0.6));
}

Wave Bells(double beat, std::initializer_list<int> steps) {
    Wave wave;
    double at = 0;
    for (const int& step : steps) {
        const double ring = beat * (&step == steps.end() - 1 ? 5 : 2);
        const Wave bell = Tone(440 * std::exp2(step / 12.0), ring, {{1, 1}, {2, 0.3}, {4, 0.08}});
        Add(wave, Fade(0.004, ring / 5, bell), at);
        at += beat;
    }
    return wave;
}

Wave Call(std::initializer_list<Note> notes) {
    Wave wave;
    double at = 0;
    for (const Note& note : notes) {
        Add(wave, Swell(Tone(note.pitch, 0.16, {{}}, note.glide)), at);
        at += 0.17;
    }
    return wave;
}

}  // namespace hc::sounds
