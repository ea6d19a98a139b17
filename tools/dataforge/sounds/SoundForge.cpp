/*
 * Turns two tables, one of short effects and one of music, into WAV files. WriteSounds() walks
 * through both: a row's recipe yields raw samples, AsLoudAs() brings them to the wanted loudness
 * while SoftClip() holds down the peaks, and ToWav() encodes the result. Effects are judged by
 * their loudest moment and lose their silent end. Music is judged by its average and keeps its
 * exact length, so that it still loops. The target folder is emptied before the first file is
 * written.
 */
#include "tools/dataforge/sounds/SoundForge.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "base/Files.h"
#include "tools/dataforge/sounds/Court.h"
#include "tools/dataforge/sounds/Crowd.h"
#include "tools/dataforge/sounds/Music.h"
#include "tools/dataforge/sounds/Signals.h"
#include "tools/dataforge/sounds/WavFile.h"

namespace hc {

using namespace sounds;

namespace {

// In LUFS after the mixer, like the loudness of an effect, but averaged over the whole piece. So
// it can't be compared directly with the numbers in kSounds, which describe only the loudest tenth
// of a second.
constexpr double kLoudnessOfMusic = -18.5;
// Decibels that a sound loses in the game's mixer, which spreads it over two speakers.
constexpr double kLostInMixer = 1.5;

// One effect and its recipe. Seeds, pitches and lengths stand inside the recipe, so a new version
// of a sound is a new row with other arguments.
struct Sound {
    std::string_view path;  // below "Audio/"
    // SoftClip() limits the peaks, so a sound with few loud moments can't reach every value.
    // Asking for too much flattens its peaks and still ends below the target.
    double loudness;        // of the sound's loudest tenth of a second, after the game's mixer, in LUFS
    // A plain function pointer. Only lambdas without captures convert to it, so a row can't depend
    // on anything outside its own arguments and constants.
    Wave (*make)();
};

// Sounds that decide a match are louder than those that fill it. Frequent sounds are soft, and have several versions.
// Paths that differ only in a last letter are versions of one sound.
// clang-format off
constexpr Sound kSounds[] = {
    {"Misc/Bound_04", -17, [] { return Bounce(1, 1); }},
    {"Misc/Bound_03", -19, [] { return Bounce(0.7, 2); }},
    {"Misc/Bound_03b", -19, [] { return Bounce(0.7, 3); }},
    {"Misc/Bound_03c", -19, [] { return Bounce(0.7, 4); }},
    {"Misc/Bound_02", -26, [] { return Bounce(0.2, 8); }},  // each further bounce, until the ball lies still
    {"Misc/Bound_01", -21, [] { return Bounce(0.4, 5); }},
    {"Misc/Bound_01b", -21, [] { return Bounce(0.4, 6); }},
    {"Misc/Bound_01c", -21, [] { return Bounce(0.4, 7); }},
    {"Misc/Pass_01", -26, [] { return Whoosh(0.46, 10); }},  // begins 0.23 s before the ball leaves the hands
    {"Misc/3point_01", -25, Release},
    {"Misc/net_01", -17, [] { return Net(1); }},
    {"Misc/net_01b", -17, [] { return Net(2); }},
    {"Misc/net_01c", -17, [] { return Net(3); }},
    {"Misc/Rim_01", -15.5, [] { return Rim(312); }},
    {"Misc/Whistle_01", -15, Whistle},
    {"Misc/Whistle_02", -20, Chirp},
    {"Misc/Crowd_01", -13.8, [] { return Murmur(8); }},
    {"Misc/Cheer_01", -19, [] { return Cheer(1.8, 16, 1); }},
    {"Misc/Cheer_01b", -19, [] { return Cheer(1.7, 14, 2); }},
    {"Misc/Cheer_01c", -19, [] { return Cheer(1.9, 18, 3); }},
    {"Misc/Cheer_02", -16, [] { return Cheer(3, 40, 4); }},
    {"Misc/Cheer_02b", -16, [] { return Cheer(2.8, 36, 5); }},
    {"Misc/Cheer_02c", -16, [] { return Cheer(3.2, 44, 6); }},
    {"Misc/Cheer_03", -14, [] { return Cheer(2, 80, 7); }},
    {"Misc/Cheer_03b", -14, [] { return Cheer(2, 80, 8); }},
    {"Misc/Ooh_01", -21, [] { return Wonder(1); }},
    {"Misc/Ooh_01b", -21, [] { return Wonder(2); }},
    {"Misc/Ooh_01c", -21, [] { return Wonder(3); }},
    {"Misc/Aww_01", -22, [] { return Pity(1); }},
    {"Misc/Aww_01b", -22, [] { return Pity(2); }},
    {"Misc/Aww_01c", -22, [] { return Pity(3); }},
    {"Misc/Aww_02", -17, [] { return Pity(4); }},
    {"Misc/Aww_02b", -17, [] { return Pity(5); }},
    {"Misc/Step_01", -37, [] { return Thud(190, 0.013, 1.6, 1); }},
    {"Misc/Step_01b", -38, [] { return Thud(215, 0.012, 1.8, 2); }},
    {"Misc/Step_01c", -37, [] { return Thud(180, 0.014, 1.5, 3); }},
    {"Misc/Step_01d", -38, [] { return Thud(230, 0.011, 1.9, 4); }},
    {"Misc/Step_01e", -39, [] { return Thud(200, 0.015, 1.7, 5); }},
    {"Misc/Step_01f", -38, [] { return Thud(185, 0.011, 2.2, 6); }},
    {"Misc/Squeak_01", -30, [] { return Squeak(1900, 1); }},
    {"Misc/Squeak_01b", -31, [] { return Squeak(2100, 2); }},
    {"Misc/Squeak_01c", -31, [] { return Squeak(2300, 3); }},
    {"Misc/Land_01", -26, [] { return Thud(125, 0.028, 1.6, 7); }},
    {"Misc/Land_01b", -26, [] { return Thud(140, 0.025, 1.8, 8); }},
    {"Misc/Fall_01", -19, [] { return Thud(92, 0.06, 2, 9); }},
    {"Misc/Whoosh_01", -27, [] { return Whoosh(0.2, 12); }},
    {"Misc/Whoosh_01b", -27, [] { return Whoosh(0.23, 13); }},
    {"Misc/Whoosh_02", -24, [] { return Whoosh(0.5, 14); }},
    {"Misc/Catch_01", -25, [] { return Catch(20); }},
    {"Misc/Catch_01b", -25, [] { return Catch(21); }},
    {"Misc/Catch_01c", -25, [] { return Catch(22); }},
    {"Misc/Slap_01", -16.5, [] { return Slap(11); }},
    {"Misc/Slap_01b", -16.5, [] { return Slap(14); }},
    {"Misc/Dunk_01", -10, [] { return Slam(1); }},
    {"Misc/Dunk_01b", -10, [] { return Slam(11); }},
    {"Misc/Tick_01", -21, [] { return Beep(660, 0.16); }},
    {"Misc/Tick_02", -23, [] { return Beep(990, 0.12); }},
    {"Misc/Tick_03", -32, [] { return Beep(660, 0.16); }},
    {"Misc/Go_01", -18, [] { return Beep(1320, 0.5); }},
    {"Misc/Buzzer_01", -13.3, [] { return Horn(0.5); }},
    {"Misc/Buzzer_02", -12, [] { return Horn(1.3); }},
    {"Misc/Chime_01", -20, [] { return Bells(0.08, {7, 12, 19}); }},
    {"Misc/Opening_01", -19, [] { return Bells(0.14, {0, 3, 7, 12}); }},
    {"Misc/Overtime_01", -18, [] { return Bells(0.16, {7, 7, 7, 10}); }},
    {"Misc/Win_01", -16, [] { return Bells(0.14, {3, 7, 10, 15, 10, 15}); }},
    {"Misc/Lose_01", -18, [] { return Bells(0.22, {7, 5, 3, 2, 0}); }},
    {"MatchMsg/pass", -20, [] { return Call({{1500, 1.4}, {1500, 1.4}}); }},
    {"MatchMsg/screen", -20, [] { return Call({{1300, 1}, {1300, 1}}); }},
    {"MatchMsg/lob", -20, [] { return Call({{1200, 2}}); }},
    {"MatchMsg/move", -20, [] { return Call({{1400, 1.1}, {1600, 1.1}, {1800, 1.1}}); }},
    {"MatchMsg/defence", -20, [] { return Call({{1700, 1}, {1300, 1}}); }},
    {"MatchMsg/rebound", -20, [] { return Call({{1800, 0.7}, {1300, 1.5}}); }},
    {"MatchMsg/nice", -20, [] { return Call({{1200, 1.7}, {2000, 0.6}}); }},
    {"MatchMsg/sorry", -22, [] { return Call({{1400, 0.85}, {1150, 0.8}}); }},
    {"UI/moveStar", -22, [] { return Whoosh(0.35, 12); }},
    {"UI/getStar", -17, [] { return Bells(0.09, {12, 19}); }},
    {"UI/lostStar", -18, [] { return Bells(0.12, {7, 1}); }},
    {"UI/getDan", -16, [] { return Bells(0.1, {3, 7, 10, 15, 19}); }},
    {"UI/lostDan", -18, [] { return Bells(0.16, {10, 6, 3, -2}); }},
    {"UI/screamTip", -19, [] { return Bells(0.08, {15}); }},
    {"UI/screamProgress", -19, [] { return Bells(0.07, {0, 3, 5, 7, 10, 12}); }},
    {"UI/screamGenStar", -17, [] { return Bells(0.07, {12, 15, 19, 24}); }},
    {"UI/screamMoveStar", -22, [] { return Whoosh(0.5, 12); }},
    {"UI/screamProtect", -17, [] { return Bells(0.14, {7, 7, 15}); }},
    {"UI/Click", -25, Click},
};
// clang-format on

struct Track {
    std::string_view path;
    // Refers to its groove and texts without owning them. That works here because the literals and
    // the grooves live as long as the program.
    Piece piece;
};

// The texts of a row are, in order: form, key, the chords of verse and chorus, then the tunes.
// Each tune has 64 characters, 4 bars of 16 sixteenths, and a third tune appears just in the rows
// whose form has a `W`. The form sets the length: "VCi" is 3 * 4 = 12 bars or 48 quarters, which
// take about 31 seconds at a tempo of 92.
const Track kMusic[] = {
    {"UIBgm/Loginbgm",
     {92, 0.16, kStroll, Lead::Vibes, "VCi", "A", "Am9 Fmaj9 Dm9 E7", "Fmaj9 G6 Em7 Am9",
      "5.....4.3...4...5.....6.7.......7...6.5.4...3...4...............",
      "7...6...5.....4.5...............7...6...5.6...7.8..............."}},
    {"UIBgm/locker",
     {84, 0.2, kStroll, Lead::Vibes, "ivVCbVWC", "D", "Dm9 G9 Cmaj9 Fmaj9", "Bbmaj9 C6 Am7 Dm9",
      "..5.6.5...4.3.....4.3...........5.7.8...7.5.....4...............",
      "7.....6.5...6.....6.5...4.......5.....4.3...4...5...............",
      "..8.6.5...4.6.....7.5...........4.7.8...7.6.....3...........5.6."}},
    {"UIBgm/chalk",
     {88, 0.18, kStroll, Lead::Guitar, "ivVCWbVC", "A", "Cmaj9 Am9 Fmaj9 G9", "Fmaj9 Em7 Dm9 G9",
      "3...4.5.....6.5.4...3...........3...4.5.....7.6.5...4...........",
      "8...7.6...7.....6...5.4...5.....4...5.6...5.....4...............",
      "8...8.9.....8.6.5...4...........5...6.8.....8.6.7..............."}},
    {"UIBgm/tunnel",
     {100, 0.1, kStreet, Lead::Vibes, "vVC", "E", "Em9 Em9 Cmaj9 D9", "Cmaj9 D9 Em9 Bm7",
      "5..5..4.3.......5..5..6.5.......5..5..4.3...4...5...............",
      "7.....6.5.....4.6...............5.....4.3.....4.2..............."}},
    {"UIBgm/harbour",
     {96, 0.14, kStreet, Lead::Guitar, "ivVCvWCbvVWC", "A", "Am9 Cmaj9 G6 Dm9", "Fmaj9 G6 Am9 Em7",
      "5.4.3...5.4.6.......5.4.3.......5.4.3...5.6.7...6...5...........",
      "7...7.6.5...6...7...8.7.6.......5...5.4.3...4...5...............",
      "6.7.8...9.8.6.......8.6.4.......3.4.3...3.4.8...7...5.......5.6."}},
    {"UIBgm/sidestep",
     {104, 0.12, kStreet, Lead::Horn, "ivVCvVWCbvVWC", "D", "Dm9 Fmaj9 C6 Gm9", "Bbmaj9 C6 Dm9 Am7",
      "5..5..6...5.4...3...............5..5..6...7.6...5...............",
      "8..7..6...7.....7..5..4...5.....7..6..5...4.....5...............",
      "6..6..8...6.5...3...............4..4..6...4.8...7.........6.7..."}},
    {"UIBgm/lastbucket",
     {112, 0.08, kDrive, Lead::Horn, "ivVCvVWCbvWC", "A", "Am9 Fmaj9 C6 G9", "Dm9 Em7 Fmaj9 G9",
      "5...5.6.7.......6...5...........5...5.6.7...8...7...............",
      "5..6..7...6.5...7..8..7.........5..6..7...8.7...9...............",
      "8...8.9.8.......6...5...........5...5.6.8...6...7...........4.4."}},
    {"UIBgm/BgmOverTime",
     {124, 0.04, kDrive, Lead::Horn, "vVCVbWCC", "E", "Em9 Cmaj9 D6 Bm7", "Cmaj9 D6 Em9 Em9",
      "5.5...4.5...........3.4.5.......5.5...6.7...........6...5.......",
      "7...6.7...8.....6...5.6...7.....8...7.8...7.....5...............",
      "6.6...5.6...........8.6.5.......4.4...5.6...........6...8......."}},
};

// Compresses peaks above `straight`, so that a short sound can be as loud as a long one.
float SoftClip(float sample, float straight) {
    // The most that a peak can rise above `straight`. Effects thus stay within 0.4 + 0.3 = 0.7 and
    // music within 0.65 + 0.3 = 0.95, inside the range from -1 to 1 that ToWav() demands.
    constexpr float kRoom = 0.3f;
    const float height = std::abs(sample);
    if (height < straight) return sample;
    // The curve leaves the straight part with the same slope, so there is no audible kink. With
    // `straight` at 0.4, a sample of 1 becomes 0.4 + 0.3 * tanh(2), about 0.69, and -1 becomes
    // -0.69.
    return std::copysign(straight + kRoom * std::tanh((height - straight) / kRoom), sample);
}

// Finds the gain by trial, because clipping takes away some of the loudness that the gain adds.
// Each try measures the clipped result and raises the gain by what is still missing, until less
// than a tenth of a decibel is left or five tries are over. A silent wave stays silent.
Wave AsLoudAs(double loudness, double (*measure)(const Wave&), float straight, const Wave& wave) {
    Wave result = wave;
    // Makes the file louder by what the mixer will take away: for -17 in the match, the file needs
    // -15.5.
    loudness += kLostInMixer;
    double gain = 0, missing = loudness - measure(wave);
    for (int tries = 0; tries < 5 && std::abs(missing) > 0.1; ++tries) {
        // The gain adds up in decibels over the tries. If 14.5 dB leave the clipped sound 1 dB too
        // soft, the next try uses 15.5 dB.
        gain += missing;
        const auto factor = static_cast<float>(std::pow(10, gain / 20));
        // Starts from the untouched `wave` each time. Working on `result` would clip the sound
        // again with every try, and the summed gain would be applied twice.
        std::ranges::transform(wave, result.begin(), [&](float sample) { return SoftClip(sample * factor, straight); });
        missing = loudness - measure(result);
    }
    return result;
}

// Removes the inaudible end of a sound.
Wave Trimmed(Wave wave) {
    while (!wave.empty() && std::abs(wave.back()) < 0.0005f) wave.pop_back();
    // The start is never cut, since a sound's timing counts from there. The limit is about 16
    // steps of a 16-bit sample and applies to final samples, so trimming has to follow AsLoudAs().
    // A wave that is this quiet throughout comes back empty.
    return wave;
}

// Returns whether a sound's file is packed, see ToWav(). Long sounds are, to save space. Short ones keep their full
// quality.
bool IsPacked(const Wave& wave) {
    // `kRate` samples last one second. For effects, the length after trimming counts.
    return wave.size() > kRate;
}

}  // namespace

void WriteSounds(const std::filesystem::path& folder) {
    // Also removes the files of sounds that have left the tables. Anything else kept in this
    // folder is lost, too.
    std::filesystem::remove_all(folder);
    const auto write = [&](std::string_view path, const Wave& wave) {
        WriteFile(folder / std::string(path).append(".wav"), ToWav(wave, IsPacked(wave)));
    };
    for (const Sound& sound : kSounds) {
        // Measures before trimming, which does no harm: the loudest tenth of a second isn't in the
        // silent end.
        write(sound.path, Trimmed(AsLoudAs(sound.loudness, PeakLoudnessOf, 0.4f, sound.make())));
    }
    for (const Track& track : kMusic) {
        // Not trimmed, because a shorter loop would come back too early and break the beat. The
        // higher limit of 0.65 leaves more of the music undistorted than the 0.4 for effects.
        write(track.path, AsLoudAs(kLoudnessOfMusic, LoudnessOf, 0.65f, Play(track.piece)));
    }
}

}  // namespace hc
