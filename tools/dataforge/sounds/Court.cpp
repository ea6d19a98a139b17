#include "tools/dataforge/sounds/Court.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace hc::sounds {

// A ball that bounces on stone: the ground gives a short thump, the shell a knock, and the air inside rings. Small
// speakers play only the last two. No two bounces are alike, since the ball turns, and the ground isn't even.
Wave Bounce(double strength, uint64_t seed) {
    Random random(seed);
    const double ground = random(0.92, 1.08);
    const double shell = random(0.94, 1.06);
    const double knock = random(0.8, 1.25);
    Wave wave = Fade(0.0015, 0.035, Tone(125 * ground, 0.3, {{1, 0.75}, {1.6, 0.3}}, 0.75));
    Add(wave, Fade(0.001, 0.03, Tone(430 * shell, 0.25, {{1, 0.8}, {1.37, 0.45, 0.02}}, 0.92)), 0,
        0.55 + 0.25 * strength);
    Add(wave, Fade(0.001, 0.045, Tone(985 * shell, 0.25, {{1, 0.5}, {1.52, 0.2, 0.02}})), 0.001, 0.3 + 0.3 * strength);
    Add(wave, Fade(0.0005, 0.005, BandPass(700 * knock, 3200 * knock, Noise(0.05, seed))), 0, 0.4 + 1.3 * strength);
    return wave;
}

// A ball that is caught with two hands, one a little after the other.
Wave Catch(uint64_t seed) {
    Random random(seed);
    Wave wave;
    for (const double at : {0.0, random(0.008, 0.018)}) {
        Add(wave, Fade(0.0008, 0.011, BandPass(350, 2400, Noise(0.09, seed + 40))), at);
        Add(wave, Fade(0.001, 0.018, Tone(random(260, 330), 0.12, {{1, 0.4}, {2.1, 0.2}}, 0.8)), at, 0.7);
    }
    return wave;
}

// A ball that leaves the hand: a breath of air.
Wave Release() {
    return Swell(BandPass(500, 1900, Noise(0.26, 11)));
}

// A ball that falls through the net. The cords rustle, first louder and then softer, and lower as the ball gets down to
// their loose ends. At the end, they flick back.
Wave Net(uint64_t seed) {
    Random random(seed);
    const auto rustle = [](double pitch, const Wave& noise) {
        Wave wave;
        AddResonance(wave, noise, pitch, pitch * 0.9, 1);
        return wave;
    };
    Wave wave = Silence(0.34);
    for (int cord = 0; cord < 90; ++cord) {
        const double at = random(0, 0.2);
        const double near = 1 - std::abs(at - 0.085) / 0.1;
        const Wave stroke = Fade(0.002, random(0.005, 0.012), Noise(0.05, seed * 100 + static_cast<uint64_t>(cord)));
        Add(wave, rustle(4000 - 7000 * at, stroke), at, std::max(near, 0.1) * random(0.3, 1));
    }
    Add(wave, rustle(2600, Fade(0.004, 0.014, Noise(0.08, seed + 7))), 0.155 + random(0, 0.02), 0.8);
    return LowPass(5200, HighPass(1250, std::move(wave)));
}

// Iron that is struck: the overtones are inharmonic, and each fades at its own pace.
Wave Rim(double pitch) {
    Wave wave = Tone(pitch, 1.1,
                     {{1, 0.8, 0.16}, {1.676, 0.7, 0.22}, {2.728, 0.5, 0.14}, {4.436, 0.35, 0.09}, {7.083, 0.2, 0.05}});
    Add(wave, Fade(0.0005, 0.008, BandPass(300, 5000, Noise(0.05, 4))), 0, 0.8);
    return wave;
}

// A flat hand that meets the ball.
Wave Slap(uint64_t seed) {
    Random random(seed);
    const double pitch = 390 * random(0.94, 1.06);
    Wave wave = Fade(0.0004, 0.008, BandPass(800, 3600, Noise(0.1, seed)));
    Add(wave, Fade(0.0006, 0.022, Tone(pitch, 0.16, {{1, 0.8}, {2.4, 0.5, 0.03}, {0.5, 0.5}}, 0.85)), 0, 0.8);
    return wave;
}

// A dunk: ball and hands come down on the ring, the board booms, and the basket's stand shakes.
Wave Slam(uint64_t seed) {
    Random random(seed);
    const double pitch = random(0.94, 1.06);
    const Wave rim = Rim(312 * pitch);
    Wave wave = Fade(0.001, 0.09, Tone(92 * pitch, 0.7, {{1, 0.9}, {1.9, 0.7}, {3.3, 0.5, 0.06}}, 0.8));
    Add(wave, Fade(0.0006, 0.03, BandPass(250, 2600, Noise(0.3, seed))), 0, 2.2);
    Add(wave, rim, 0.006, 0.75);
    Add(wave, rim, 0.13, 0.25);  // the ring springs back
    Add(wave, Net(seed), 0.03, 0.6);
    Add(wave, Echo(0.8, wave), 0.02, 0.2);
    return wave;
}

Wave Thud(double pitch, double decay, double scuff, uint64_t seed) {
    Wave wave = Fade(0.0015, decay, Tone(pitch, decay * 6, {{1, 0.8}, {2.3, 0.7, decay}, {4.1, 0.4, decay / 2}}, 0.7));
    Add(wave, Fade(0.002, decay / 2, BandPass(450, 2300, Noise(decay * 5, seed))), 0, scuff);
    return wave;
}

// A rubber sole that grips the floor. It sticks and slips hundreds of times a second, so it scrapes more than it sings.
Wave Squeak(double pitch, uint64_t seed) {
    const Wave scrape = BandPass(900, 4200, Noise(0.11, seed));
    Wave wave = Tone(pitch, 0.11, {{1, 0.5}, {2, 0.2}, {3, 0.1}}, 1.12);
    const Wave slips = LowPass(160, Noise(0.11, seed + 1));
    for (size_t i = 0; i < wave.size(); ++i) wave[i] *= 0.4f + 6 * std::abs(slips[i]);
    Add(wave, scrape, 0, 0.7);
    return Swell(std::move(wave));
}

// An arm or a body that moves through the air. The faster it is, the higher the pitch.
Wave Whoosh(double seconds, uint64_t seed) {
    const Wave air = Noise(seconds, seed);
    Wave slow, fast;
    AddResonance(slow, air, 420, 300, 1);
    AddResonance(fast, air, 850, 500, 0.9);
    Wave wave = Swell(std::move(slow));
    Add(wave, Swell(Swell(std::move(fast))));
    return LowPass(1900, std::move(wave));
}

}  // namespace hc::sounds
