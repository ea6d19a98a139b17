#include "tools/dataforge/sounds/Crowd.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace hc::sounds {

namespace {

// The formants of a vowel: the pitches at which the hollows of a mouth resonate.
struct Vowel {
    double f1, f2, f3;
};
constexpr Vowel kAh = {760, 1250, 2500}, kEh = {560, 1700, 2450}, kOh = {480, 850, 2400}, kOo = {350, 760, 2250},
                kUh = {600, 1100, 2350};

// How the pitch of a voice moves: to a peak, and then to the end, both as factors of its first pitch.
struct Melody {
    double peak, end;
};

// The sound of a throat without a mouth: air in pulses. No throat is steady, so each pulse comes a little early or
// late, and the pitch wanders.
Wave Pulses(double seconds, double pitch, Melody melody, Random& random) {
    Wave wave = Silence(seconds);
    const auto count = static_cast<double>(wave.size());
    const double wander = random(4, 7) * 2 * std::numbers::pi / kRate, from = random(0, 6);
    double phase = random(0, 1), last = 0, step = 0, strength = 1;
    for (size_t i = 0; i < wave.size(); ++i) {
        if (i % 64 == 0) {
            const double at = static_cast<double>(i) / count;
            const double glide = at < 0.35 ? 1 + (melody.peak - 1) * at / 0.35
                                           : melody.peak + (melody.end - melody.peak) * (at - 0.35) / 0.65;
            step = pitch * glide * (1 + 0.012 * std::sin(from + wander * static_cast<double>(i))) / kRate;
        }
        phase += step;
        if (phase >= 1) {
            phase = std::max(phase - 1 + step * random(-0.3, 0.3), 0.0);
            strength = random(0.8, 1.1);
        }
        // The slope of a parabola is a sawtooth wave. It has less aliasing than one that is sampled directly.
        const double parabola = phase * (1 - phase);
        wave[i] = static_cast<float>((parabola - last) / step * strength);
        last = parabola;
    }
    return wave;
}

// Values for `effort` in Say(): the louder people speak, the wider they open their mouths, and the louder are a vowel's
// higher formants.
constexpr double kTalks = 1, kCalls = 1.5, kShouts = 2.4;

Wave Say(const Vowel& vowel, double effort, double seconds, double pitch, Melody melody, Random& random) {
    const Wave air = Pulses(seconds, pitch, melody, random);
    const double size = random(0.92, 1.12);  // factor on the vowel's formants, greater for a smaller head
    Wave wave;
    AddResonance(wave, air, vowel.f1 * size, 110, 1);
    AddResonance(wave, air, vowel.f2 * size, 140, effort);
    AddResonance(wave, air, vowel.f3 * size, 260, 0.6 * effort);
    return wave;
}

// Adds the clapping of one person, which gets slower and softer.
void Clap(Wave& into, double from, double seconds, double loudness, Random& random) {
    const double hollow = random(850, 1500);
    const Wave air = Fade(0.0008, random(0.004, 0.007), Noise(0.04, static_cast<uint64_t>(hollow)));
    Wave hands;
    AddResonance(hands, air, hollow, 600, 1);
    AddResonance(hands, air, hollow * 0.45, 250, 0.5);
    double pause = random(0.19, 0.27);
    for (double at = 0; at < seconds; at += pause * random(0.94, 1.08), pause *= 1.01) {
        Add(into, hands, from + at, loudness * random(0.7, 1) * std::pow(1 - at / seconds, 0.7));
    }
}

// Many people who call the same vowel, nearly together.
Wave Chorus(const Vowel& vowel, double seconds, Melody melody, uint64_t seed) {
    Random random(seed);
    Wave wave;
    for (int person = 0; person < 26; ++person) {
        const double pitch = person % 5 < 3 ? random(120, 210) : random(230, 340);
        const double length = seconds * random(0.55, 0.9);
        const Wave voice = Say(vowel, kCalls, length, pitch, melody, random);
        const double attack = random(0.05, 0.12);
        const double at = std::pow(random(0, 1), 2) * 0.2;
        Add(wave, Fade(attack, seconds * 0.3, Swell(voice)), at, random(0.3, 1));
    }
    Add(wave, Echo(0.5, wave), 0.02, 0.3);
    return wave;
}

}  // namespace

Wave Murmur(double seconds) {
    constexpr Vowel kVowels[] = {kAh, kEh, kOh, kOo, kUh};
    const Wave hiss = Swell(BandPass(2300, 4200, Noise(0.09, 5)));  // the sound of an "s"
    Random random(6);
    Wave wave;
    for (int person = 0; person < 44; ++person) {
        const double pitch = person % 2 ? random(95, 150) : random(170, 245);
        const double distance = std::pow(random(1, 2.4), 2);  // 1 for the nearest people
        const double rate = random(0.13, 0.2);                // seconds per syllable, before random changes
        // Everybody begins at another moment, and talks on beyond the loop's end. So the loop has no quiet start.
        double at = random(0, seconds);
        for (const double end = at + seconds; at < end; at += random(0.3, 1.6)) {
            // The pitch sinks from a sentence's first word to its last. Now and then somebody is excited.
            const double mood = random(0, 1) < 0.12 ? 1.5 : 1;
            const auto syllables = static_cast<int>(random(4, 13));
            for (int i = 0; i < syllables && at < end; ++i) {
                const double length = rate * random(0.8, 1.7);
                const double height = pitch * mood * (1.12 - 0.22 * i / syllables) * random(0.94, 1.08);
                const Vowel& vowel = kVowels[static_cast<size_t>(random(0, 5))];
                // Talk comes in waves: if some are louder, so are the others.
                const double tide = 1 + 0.1 * std::sin(2 * std::numbers::pi * 2 * at / seconds);
                const Melody melody = {random(0.98, 1.1), random(0.85, 1)};
                const Wave voice = Say(vowel, kTalks * mood, length * 1.25, height, melody, random);
                Add(wave, Swell(voice), at, tide * mood * random(0.6, 1) / distance);
                if (random(0, 1) < 0.3) Add(wave, hiss, at, random(0.02, 0.06) / distance);
                at += length;
            }
        }
    }
    Add(wave, Echo(0.7, wave), 0.03, 0.35);
    return Loop(seconds, wave);
}

Wave Cheer(double seconds, int throats, uint64_t seed) {
    constexpr Vowel kVowels[] = {kAh, kAh, kEh, kOh};
    Random random(seed);
    Wave wave;
    for (int person = 0; person < throats; ++person) {
        const double pitch = person % 3 ? random(190, 300) : random(330, 470);
        // The first cheers are the loudest, and some people cheer again.
        for (double at = std::pow(random(0, 1), 2) * 0.35; at < seconds * 0.6; at += random(0.5, 1.6)) {
            const double length = seconds * random(0.25, 0.5), left = 1 - at / seconds;
            const Vowel& vowel = kVowels[static_cast<size_t>(random(0, 4))];
            const Melody melody = {random(1.1, 1.35), random(0.75, 1.05)};
            const Wave voice = Say(vowel, kShouts, length, pitch, melody, random);
            const double attack = random(0.03, 0.09);
            Add(wave, Fade(attack, length, Swell(voice)), at, random(0.35, 1) * left);
        }
    }
    for (int person = 0; person < throats / 2; ++person) {
        const double from = random(0.1, 0.5);
        const double length = (seconds - from) * random(0.6, 1);
        Clap(wave, from, length, random(0.8, 3), random);
    }
    Add(wave, Echo(0.6, wave), 0.025, 0.3);
    return wave;
}

Wave Wonder(uint64_t seed) {
    return Chorus(kOo, 1, {1.35, 1.1}, seed);
}

Wave Pity(uint64_t seed) {
    return Chorus(kOh, 1.2, {1.02, 0.68}, seed);
}

}  // namespace hc::sounds
