// Tests what is heard: the same samples in each run, and nothing without a listener.
#include <cmath>

#include "StageTest.h"
#include "base/Errors.h"
#include "stage/maths/Maths.h"
#include "stage/render/Assets.h"
#include "stage/sound/AudioClip.h"
#include "stage/sound/AudioListener.h"
#include "stage/sound/AudioSource.h"
#include "stage/sound/SoundOutput.h"

namespace hc {
namespace {

// Judges sound by recording it: SoundOutput fills an AudioClip while World::Frame() advances the
// time, and the tests compare samples or the list of playing sources. The sounds are generated
// tones, so lengths and peaks are known exactly. Record() gets a pointer to a local clip, so
// Record(nullptr) must end the recording before that clip goes out of scope. World, SoundOutput
// and the listener's volume outlive a test, so the destructor resets them.
class SoundTest : public StageTest {
protected:
    ~SoundTest() override { StartAfresh(); }

    // The listener's volume is static, so destroying the world doesn't restore it.
    static void StartAfresh() {
        World::Destroy();
        SoundOutput::Destroy();
        AudioListener::set_volume(1);
    }
    static std::shared_ptr<AudioClip> Tone(const char* name, float pitch, float seconds) {
        auto clip = std::make_shared<AudioClip>();
        clip->name = name;
        for (int i = 0; i < static_cast<int>(seconds * 44100); ++i)
            clip->samples.push_back(
                static_cast<int16_t>(12000 * std::sin(static_cast<float>(i) * pitch * 2 * kPi / 44100)));
        return clip;
    }
    static AudioSource& Add(const char* name, const std::shared_ptr<AudioClip>& clip) {
        AudioSource& source = SceneObject::Create(name).AddComponent<AudioSource>();
        source.set_clip(clip);
        return source;
    }
    // Plays the sounds of a shot: two bounces, the rim, and music in the background. Returns the recording as a WAV
    // file, and what plays after each tenth of a second.
    static std::pair<std::string, std::string> PlayShot() {
        AudioClip heard;
        SoundOutput::Instance().Record(&heard);
        SceneObject::Create("Ears").AddComponent<AudioListener>();
        AudioSource& band = Add("Band", Tone("Street", 110, 0.25f));
        band.set_loop(true);
        band.set_volume(0.3f);
        AudioSource& ball = Add("Ball", Tone("Bounce", 90, 0.15f));
        AudioSource& rim = Add("Rim", Tone("Ring", 500, 0.3f));
        rim.set_pitch(2);

        std::string log;
        // Five frames of 0.02 s make one step, logged at its end. So the ball's 0.15 s are listed
        // after the step that starts them, but not after the next. The rim's 0.3 s take only 0.15
        // s at pitch 2: it is listed after step 4 and gone after step 5.
        for (int tenth = 0; tenth < 8; ++tenth) {
            if (tenth == 0) band.Play();
            if (tenth == 1 || tenth == 3) ball.Play();
            if (tenth == 4) rim.Play();
            if (tenth == 5) band.set_mute(true);
            if (tenth == 7) band.Stop();
            for (int i = 0; i < 5; ++i) World::Instance().Frame(0.02);
            log += Format("{0}\n{1}", tenth, SoundOutput::Instance().ToText());
        }
        SoundOutput::Instance().Record(nullptr);
        return {heard.ToWav(), log};
    }
    // Returns the loudest sample of the next tenth of a second.
    static int Listen() {
        AudioClip heard;
        SoundOutput::Instance().Record(&heard);
        for (int i = 0; i < 5; ++i) World::Instance().Frame(0.02);
        SoundOutput::Instance().Record(nullptr);
        int loudest = 0;
        for (const int16_t sample : heard.samples) loudest = std::max(loudest, std::abs(sample));
        return loudest;
    }
};

TEST_F(SoundTest, ASceneSoundsTheSameInEachRun) {
    const auto [first, log] = PlayShot();
    EXPECT_EQ(log,
              "0\nBand: Street, volume 0.3, loop\n"
              "1\nBand: Street, volume 0.3, loop\nBall: Bounce\n"
              "2\nBand: Street, volume 0.3, loop\n"
              "3\nBand: Street, volume 0.3, loop\nBall: Bounce\n"
              "4\nBand: Street, volume 0.3, loop\nRim: Ring, pitch 2\n"
              "5\nBand: Street, volume 0.3, loop, mute\n"
              "6\nBand: Street, volume 0.3, loop, mute\n"
              "7\n");
    // 0.8 s of two channels with 16-bit samples, 4 bytes for each pair, behind a header of 44
    // bytes: 141164 bytes.
    EXPECT_EQ(first.size(), 44 + 4 * 44100 * 8 / 10);
    StartAfresh();
    const auto [second, _] = PlayShot();
    // EXPECT_EQ would print both binary files if they differed.
    EXPECT_TRUE(first == second);
}

TEST_F(SoundTest, VolumesMultiplyAndSilenceIsSilent) {
    // The tone must outlast all calls of Listen(), 1.5 s in total. One wave is 100 samples long,
    // so each recording contains peaks.
    AudioSource& source = Add("Source", Tone("Tone", 441, 60));
    source.Play();
    EXPECT_EQ(Listen(), 0) << "Nobody listens yet.";

    AudioListener& ears = SceneObject::Create("Ears").AddComponent<AudioListener>();
    Listen();  // changes of volume are gradual
    const int full = Listen();
    EXPECT_GT(full, 3000);
    struct {
        float listener, source;
        bool mute;
        float expected;
    } const cases[] = {
        {0.5f, 1, false, 0.5f}, {0.5f, 0.5f, false, 0.25f}, {1, 1, true, 0}, {0, 1, false, 0}, {1, 1, false, 1}};
    // Each case starts from the volumes of the one before. The first Listen() lets the change
    // finish, the second measures: 0.5 for both listener and source must give 0.25 of `full`.
    for (const auto& now : cases) {
        AudioListener::set_volume(now.listener);
        source.set_volume(now.source);
        source.set_mute(now.mute);
        Listen();
        EXPECT_NEAR(static_cast<float>(Listen()) / static_cast<float>(full), now.expected, 0.02f);
    }
    ears.set_enabled(false);
    Listen();
    EXPECT_EQ(Listen(), 0);
}

// Otherwise the loudspeaker clicks.
TEST_F(SoundTest, StoppedSoundEndsWithoutAJump) {
    SceneObject::Create("Ears").AddComponent<AudioListener>();
    // A wave of 50 Hz takes 0.02 s. Listen() ends after five whole waves, where the tone crosses
    // zero, and 0.005 s more is a quarter wave.
    AudioSource& source = Add("Source", Tone("Tone", 50, 60));
    source.Play();
    Listen();
    AudioClip heard;
    SoundOutput::Instance().Record(&heard);
    World::Instance().Frame(0.005);  // now the wave is at its peak
    source.Stop();
    // The source counts as stopped at once, though its sound still has to fade out in the next
    // frame.
    EXPECT_FALSE(source.isPlaying());
    World::Instance().Frame(0.02);
    SoundOutput::Instance().Record(nullptr);
    int jump = 0;
    // The channels alternate, so neighbouring samples of one channel are two apart. The tone
    // itself changes by at most 12000 * 2 * kPi * 50 / 44100, about 85, per sample.
    for (size_t i = 2; i < heard.samples.size(); ++i)
        jump = std::max(jump, std::abs(heard.samples[i] - heard.samples[i - 2]));
    EXPECT_LT(jump, 400);
    Listen();
    EXPECT_EQ(Listen(), 0);
}

TEST_F(SoundTest, SourceStopsAtEndOfClipOrWhenObjectIsInactive) {
    SceneObject::Create("Ears").AddComponent<AudioListener>();
    // The clip still plays after the first 0.1 s and has ended after the second.
    AudioSource& source = Add("Source", Tone("Tone", 441, 0.15f));
    source.Play();
    Listen();
    EXPECT_TRUE(source.isPlaying());
    Listen();
    EXPECT_FALSE(source.isPlaying());

    // A looping clip has no end, so only the inactive object can stop it.
    source.set_loop(true);
    source.Play();
    source.object().SetActive(false);
    EXPECT_FALSE(source.isPlaying());
    source.Play();
    source.object().SetActive(true);
    EXPECT_FALSE(source.isPlaying()) << "It doesn't begin by itself.";
    source.Play();
    EXPECT_TRUE(source.isPlaying());
}

TEST_F(SoundTest, PreloadedSoundStaysInMemoryWhileReferenced) {
    Assets& assets = Assets::Instance();
    assets.Override("Street.wav", std::make_shared<std::string>(Tone("Street", 110, 0.1f)->ToWav()));
    std::shared_ptr<const void> ahead = assets.ReadSoundAhead("Street");
    std::shared_ptr<const AudioClip> clip = assets.sound("Street");
    // Now `clip` alone keeps the sound in memory. The look-up with a small letter must find this
    // same object.
    ahead.reset();
    EXPECT_EQ(assets.sound("street"), clip);
    const std::weak_ptr<const AudioClip> left = clip;
    clip.reset();
    // This fails if Assets keeps an owning reference of its own.
    EXPECT_TRUE(left.expired());
}

TEST_F(SoundTest, AudioClipIsWrittenAndReadAsWav) {
    const std::shared_ptr<AudioClip> clip = Tone("Tone", 441, 0.1f);
    const std::string file = clip->ToWav();
    const AudioClip read = AudioClip::Decode(file);
    EXPECT_EQ(read.samples, clip->samples);
    EXPECT_EQ(read.rate, 44100);
    EXPECT_FLOAT_EQ(read.length(), 0.1f);
    EXPECT_THROW(AudioClip::Decode("RIFF and nothing behind it"), FormatError);
    EXPECT_THROW(AudioClip::Decode(""), FormatError);
}

}  // namespace
}  // namespace hc
