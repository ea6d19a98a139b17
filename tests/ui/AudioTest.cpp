/*
 * Checks which clips sound in each channel, and how loudly, while simulated time runs. Music is
 * requested from the AudioManager singleton, either as a single track or as a playlist, and
 * changes by fading the old track out and then the new one in on the same source. Effects get
 * sources of their own within a channel. The checks read the sources directly, so the right number
 * of frames must pass between a request and a look at its outcome.
 */
#include "client/ui/audio/AudioManager.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "stage/render/Assets.h"
#include "stage/sound/AudioClip.h"
#include "stage/sound/AudioListener.h"
#include "stage/sound/AudioSource.h"
#include "tests/ui/AtLogin.h"

namespace hc {
namespace {

using Names = std::vector<std::string>;

class Audio : public AtLogin {
protected:
    // Gives the login music time to reach full volume, from which the fades below are counted.
    Audio() { client.Run(3); }

    static AudioManager& audio() { return AudioManager::Instance(); }
    static float musicVolume() { return audio().m_BgmChannel()->GetAudioSource(0)->volume(); }
    static Names Playing(uint32_t channel) {
        Names names;
        for (const Ref<AudioSource>& source : audio().FindChannel(channel)->sources) {
            // The stem drops folder and extension, so "UIBgm/locker" is listed as "locker".
            if (source->isPlaying()) names.push_back(std::filesystem::path(source->clip()->name).stem());
        }
        return names;
    }
    static void PlayTracks(const Names& names) {
        // A new player replaces the one in use, so no earlier playlist mixes in. The tracks must
        // be in place before Play.
        audio().m_bgmPlayer = std::make_shared<BGMPlayer>();
        for (const std::string& name : names) audio().m_bgmPlayer->m_tracks.push_back({name});
        audio().m_bgmPlayer->Play(PlaySequence::eNormal);
    }
    void Frames(int count) { client.Run(count / client.setup.framesPerSecond); }
};

TEST_F(Audio, MusicFadesOutOverFortyFramesAndTheNextOneIn) {
    EXPECT_NEAR(musicVolume(), 1, 0.001);
    audio().PlayTrack("UIBgm/locker");
    // Half of the 40 frames of fading out: the old track still plays, at volume 0.5.
    Frames(20);
    EXPECT_EQ(Playing(AudioManager::kMusic), Names{"Loginbgm"});
    EXPECT_NEAR(musicVolume(), 0.5, 0.001);
    // Frame 60 is 40 frames out and 20 in, so the new track is at about 0.5. The tolerance of 0.03
    // leaves room for one step of 1/40, or 0.025.
    Frames(40);
    EXPECT_EQ(Playing(AudioManager::kMusic), Names{"locker"});
    EXPECT_NEAR(musicVolume(), 0.5, 0.03);
    Frames(30);
    EXPECT_NEAR(musicVolume(), 1, 0.001);
}

TEST_F(Audio, AChangeOfMusicAtAnyMomentOfAFadeLeavesOnlyTheLastTrack) {
    // These are the start of a fade, its middle, the frames around the switch at 40, and the
    // middle of fading in.
    for (const int frames : {0, 20, 39, 40, 41, 60}) {
        audio().PlayTrack("UIBgm/locker");
        Frames(frames);
        for (const char* next : {"chalk", "tunnel"}) {
            audio().PlayTrack(Format("UIBgm/{0}", next));
            // A whole change takes 80 frames, so 90 are enough for it to end at full volume.
            Frames(90);
            EXPECT_EQ(Playing(AudioManager::kMusic), Names{next}) << frames;
            EXPECT_NEAR(musicVolume(), 1, 0.001) << frames;
        }
    }
}

TEST_F(Audio, OneTrackFollowsTheOther) {
    PlayTracks({"UIBgm/tunnel", "UIBgm/chalk"});
    client.Run(audio().GetClip("UIBgm/tunnel")->length());
    EXPECT_EQ(Playing(AudioManager::kMusic), Names{"tunnel"});
    client.Run(2);
    EXPECT_EQ(Playing(AudioManager::kMusic), Names{"chalk"});
}

TEST_F(Audio, SingleTrackLoopsAndRestartsAfterStop) {
    PlayTracks({"UIBgm/tunnel"});
    const float length = audio().GetClip("UIBgm/tunnel")->length();
    // Half a second past its end, a lone track plays on at full volume: its repetition has no
    // fade.
    client.Run(length + 0.5);
    EXPECT_EQ(Playing(AudioManager::kMusic), Names{"tunnel"});
    EXPECT_NEAR(musicVolume(), 1, 0.001);
    audio().StoppAllSound();
    // Nobody calls Play after the stop; the player takes up its track again by itself.
    client.Run(length + 1);
    EXPECT_EQ(Playing(AudioManager::kMusic), Names{"tunnel"});
}

TEST_F(Audio, AMissingTrackIsLoggedOnceAndAnotherPlays) {
    client.log().ExpectError("UIBgm/nowhere");
    PlayTracks({"UIBgm/nowhere"});
    client.Run(2);
    // The track stays missing during all frames of these two seconds, yet is logged once rather
    // than per frame.
    EXPECT_EQ(client.log().Count("找不到对应的音乐UIBgm/nowhere"), 1u);
    PlayTracks({"UIBgm/nowhere", "UIBgm/chalk"});
    client.Run(2);
    EXPECT_EQ(Playing(AudioManager::kMusic), Names{"chalk"});
}

TEST_F(Audio, ADamagedSoundIsLoggedWithItsPathAndTheGameGoesOn) {
    // The replaced file starts like a WAV file but has no sound data, so the failure comes from
    // decoding, not from a missing file.
    Assets::Instance().Override("Audio/UIBgm/tunnel.wav", std::make_shared<std::string>("RIFF, and then no sound"));
    client.log().ExpectError("Audio/UIBgm/tunnel");
    audio().PlaySound(audio().GetClip("UIBgm/tunnel"));
    EXPECT_EQ(Playing(AudioManager::kEffects), Names{});
    audio().PlaySound(audio().GetClip("UI/Click"));
    EXPECT_EQ(Playing(AudioManager::kEffects), Names{"Click"});
}

TEST_F(Audio, OverlapStopsOtherSoundsAndIdleSourcesAreRemoved) {
    const AudioManager::Clip click = audio().GetClip("UI/Click");
    for (const uint32_t channel : {1, 1, 2, 2}) audio().PlaySound(click, channel);
    EXPECT_EQ(Playing(1).size(), 2u);
    // The last argument stops the other sounds of this channel: two clicks become the one just
    // started.
    audio().PlaySound(click, 1, true);
    EXPECT_EQ(Playing(1).size(), 1u);
    client.Run(4);
    // Sources that have finished are removed here, while the UI channel keeps its two.
    EXPECT_EQ(audio().FindChannel(1)->sources.size(), 0u);
    EXPECT_EQ(audio().m_UIChannel()->sources.size(), 2u);
}

TEST_F(Audio, MasterVolumeFadesToSilenceInItsFadeTime) {
    audio().set_volume(0);
    client.Run(0.5);
    // The fade takes 1.5 seconds, so after 0.5 a third is gone and about 0.667 is left.
    EXPECT_NEAR(AudioListener::volume(), 1 - 0.5 / 1.5, 0.01);
    client.Run(1.1);
    // After 1.6 seconds the fade is over, and the volume must be exactly zero, not merely close.
    EXPECT_EQ(AudioListener::volume(), 0);
}

TEST_F(Audio, UnloadedSoundCanBePlayedAgain) {
    MatchSoundPlayer& player = MatchSoundPlayer::Instance();
    MatchSoundPlayer::ClipPtr kept;
    player.ManageSoundClip("Misc/Rim_01", audio().GetClip("Misc/Rim_01"));
    EXPECT_TRUE(player.TryGetClip("Misc/Rim_01", kept));
    player.UnLoadSound();
    EXPECT_FALSE(player.TryGetClip("Misc/Rim_01", kept));
    // The result is dropped on purpose: what was told until now must not satisfy the search below.
    client.Tell();
    audio().PlaySound(audio().GetClip("Misc/Rim_01"));
    client.Frame();
    EXPECT_NE(client.Tell().find("sound Rim_01"), std::string::npos);
}

TEST_F(Audio, AMutedManagerStartsNoMusic) {
    audio().set_mute(true);
    audio().PlayTrack("UIBgm/chalk");
    client.Run(3);
    // Muting doesn't stop the login music. Its source counts as playing but is mute, and the
    // requested track neither replaces it nor is read ahead.
    EXPECT_EQ(Playing(AudioManager::kMusic), Names{"Loginbgm"});
    EXPECT_TRUE(audio().m_BgmChannel()->GetAudioSource(0)->mute());
    EXPECT_FALSE(audio().ReadAhead("UIBgm/chalk"));
}

}  // namespace
}  // namespace hc
