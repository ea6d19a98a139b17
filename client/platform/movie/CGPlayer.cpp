/*
 * Decides from a settings file whether the movie at the start is played, plays it, and lets the
 * player skip it after a while. OnStarted() begins to read the file. Once hasReadSettings() is
 * true, the owner checks PlayCGEnabled() and hasMovie() and calls PlayCG(). OnUpdate() then counts
 * down until the skip button appears. The movie's end, an error and a tap on the button all lead
 * to OnCGOver(), which tells the owner to go on.
 */
#include "client/platform/movie/CGPlayer.h"

#include <utility>

#include "base/Debug.h"
#include "base/ParseNumber.h"
#include "base/PlainNumber.h"
#include "base/Text.h"
#include "client/common/Texts.h"
#include "client/platform/LoginManager.h"
#include "client/platform/movie/VideoPlayer.h"
#include "client/resources/FileRequest.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/ui/Screens.h"
#include "stage/play/Preferences.h"
#include "stage/widgets/Label.h"

namespace hc {

void CGPlayer::OnCreated() {
    _CGPlayerCtrl = PartOf<VideoPlayer>(object(), "CGPlayer");
    _btnPassCG = PartOf(object(), "CGPlayer/BtnPassCG");
}

void CGPlayer::OnStarted() {
    try {
        Listen();
        PartOf<Label>(*_btnPassCG, "Label").set_text(CommonFunction::GetLanguageTextString("CLICK_JUMP"));
        StartRoutine(ReadSettings());
    } catch (const std::exception& exception) {
        // Whoever waits for the settings must not wait forever after a failure, so they count as
        // read, with the movie switched off.
        _playCG = false;
        m_hasReadSettings = true;
        Debug::LogErrorFormat("初始化CG动画失败！===>{0}", exception.what());
    }
}

void CGPlayer::Listen() {
    AddClick(*_btnPassCG, [this](SceneObject&) { OnCGOver(); });
    m_subscriptions.push_back(_CGPlayerCtrl->onEnd.Add([this] { OnCGOver(); }));
    m_subscriptions.push_back(_CGPlayerCtrl->onError.Add([this](MEDIAPLAYER_ERROR code, MEDIAPLAYER_ERROR extra) {
        Debug::LogErrorFormat("播放视频出错=====>code:{0},extra:{1}", code, extra);
        OnCGOver();
    }));
}

Routine CGPlayer::ReadSettings() {
    const std::string name = "movies/gameMovie.txt";
    const std::string own = VideoPlayer::AddressOf(name);
    // If AddressOf() returns the name unchanged, the file is read from the folder of the streaming
    // assets.
    FileRequest request(own != name ? own : ResourceLoadManager::streamingAssetsPath() + "/" + name);
    Debug::LogFormat("CG配置文件路径===>{0}", request.url);
    co_await request.Send();
    // Set even if the request failed: `_CGName` is then still empty, so hasMovie() returns false.
    // After a success, TakeSettings() runs without another co_await in between, so other code sees
    // the flag and the settings together.
    m_hasReadSettings = true;
    if (request.error.empty()) {
        // Only the first line counts. Without a line break, find_first_of() returns npos and
        // substr() takes the whole text.
        TakeSettings(std::string_view(request.bytes).substr(0, request.bytes.find_first_of("\r\n")));
    } else {
        Debug::LogWarningFormat("读取配置文件失败===>{0}   error: {1}", request.url, request.error);
    }
}

void CGPlayer::TakeSettings(std::string_view line) {
    if (line.empty()) {
        _playCG = false;
        return Debug::LogError("读取CG动画配置文件失败！");
    }
    const int seen = Preferences::Instance().GetInt(kSeenKey);
    const std::vector<std::string_view> cells = Split(line, '\t');
    // Leaves `_CGName` empty, so hasMovie() stays false although `_playCG` is still true.
    if (cells.size() < 4) return Debug::LogError("请检查配置文件格式是否正确===>CGConfig");
    Debug::LogFormat("CG动画配置===>{0},{1},{2},{3},{4}", cells[0], cells[1], cells[2], cells[3], seen);

    _CGName = cells[0];
    _CGState = ParseOr<uint32_t>(cells[1]);
    if (_CGState == kNever || (_CGState == kOnce && seen == 1)) {
        _playCG = false;
        return;
    }
    // With the rule 3 and the cells "8" and "2", the player waits 8 seconds the first time and 2
    // seconds on later starts.
    _CGPassTime = ParseOr<float>(PlainNumber(cells[_CGState == kShorterWaitOnceSeen && seen == 1 ? 3 : 2]));
    _CGFilePath = VideoPlayer::AddressOf(_CGName);
    Debug::LogFormat("加载视频路径===>{0}", _CGFilePath);
}

void CGPlayer::PlayCG() {
    _playingCG = true;
    _CGPlayerCtrl->object().SetActive(true);
    _CGPlayerCtrl->Load(_CGFilePath);
    // The movie counts as seen as soon as it starts, even if it is skipped or fails. Only the two
    // rules that look at this mark write it.
    if (_CGState != kOnce && _CGState != kShorterWaitOnceSeen) return;
    Preferences::Instance().SetInt(kSeenKey, 1);
    Preferences::Instance().Save();
}

void CGPlayer::OnUpdate(const StageTime& time) {
    // A negative time serves two purposes: from the settings, it means that the button never
    // appears; after the countdown, it keeps the code below from running again. With 0.01 seconds
    // left, a frame of 0.016 seconds shows the button.
    if (!_playCG || !_playingCG || _CGPassTime < 0) return;
    _CGPassTime -= time.seconds();
    if (_CGPassTime >= 0) return;
    _btnPassCG->SetActive(true);
    SDKManager::LoginManager::Instance().SetTouchEnable(true);
    Debug::Log("可以跳过CG动画");
}

void CGPlayer::OnCGOver() {
    // Stops the countdown, so the button can't appear over the last picture.
    _playingCG = false;
    // The last picture stays until the next scene has loaded. Otherwise the loading screen behind it would flash.
    constexpr double kSecondsToLoad = 0.2;
    if (_CGPlayerCtrl) _CGPlayerCtrl->object().DestroyAfter(kSecondsToLoad);
    // Calls onCGOver only once, even if the player skips the movie in the same frame in which the movie ends.
    if (const auto over = std::exchange(onCGOver, nullptr)) over();
}

}  // namespace hc
