/*
 * Connects a VideoPlayer with a play button. Load() starts the video in any case; when its first
 * frame is there, the listener either lets it run or pauses it, depending on `autoPlay`. Play()
 * and Pause() keep the button in step with the video.
 */
#include "client/platform/movie/MediaPlayer.h"

#include "base/Debug.h"
#include "client/platform/movie/VideoPlayer.h"
#include "client/ui/Screens.h"
#include "stage/render/Assets.h"

namespace hc {

void MediaPlayer::OnCreated() {
    _playerCtrl = PartOf<VideoPlayer>(object(), ".");
    _btnPlay = PartOf(object(), "PlayBtn");
    _btnPlay->SetActive(!autoPlay);
    Listen();
}

void MediaPlayer::OnDestroyed() {
    // Uses Existing(), since the assets may already be gone when this object is destroyed.
    if (Assets* const assets = Assets::Existing()) assets->ForgetUnused();
}

void MediaPlayer::Listen() {
    VideoPlayer& video = *_playerCtrl;
    AddClick(*_btnPlay, [this](SceneObject&) { Play(); });
    m_subscriptions.push_back(
        video.onReady.Add([&video] { Debug::LogFormat("视频加载完毕： ,name: {0}", video.fileName()); }));
    // Pausing only now leaves the first picture visible behind the button.
    m_subscriptions.push_back(video.onFirstFrame.Add([this] { autoPlay ? Play() : Pause(); }));
    m_subscriptions.push_back(video.onEnd.Add([this, &video] {
        // Load() and Play() set `autoPlays`, so after either of them a repeating video doesn't
        // bring the button back.
        if (video.loops && !video.autoPlays) _btnPlay->SetActive(true);
    }));
    m_subscriptions.push_back(video.onError.Add([&video](MEDIAPLAYER_ERROR code, MEDIAPLAYER_ERROR extra) {
        Debug::LogErrorFormat("播放视频失败，name:{0} code：{1}  extra:{2}", video.fileName(), code, extra);
    }));
}

void MediaPlayer::Load(const std::string& name) {
    const std::string address = VideoPlayer::AddressOf(name);
    Debug::LogFormat("加载视频路径===>{0}", address);
    _playerCtrl->Load(address);
    _playerCtrl->loops = _playerCtrl->autoPlays = true;
}

void MediaPlayer::Play() {
    _playerCtrl->Play();
    _playerCtrl->autoPlays = true;
    _btnPlay->SetActive(false);
}

void MediaPlayer::Pause() {
    _playerCtrl->Pause();
    _btnPlay->SetActive(true);
}

}  // namespace hc
