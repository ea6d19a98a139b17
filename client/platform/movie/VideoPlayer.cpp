/*
 * Load() only notes the file name; the next OnUpdate() reads the file, decodes its first frame and
 * creates the texture. Later updates pass the elapsed real time to Advance(), which decodes what
 * is due and copies the newest frame into the texture. Rewind() builds a new reader from
 * m_content, so the file's bytes stay in memory for looping. Damaged data surfaces as a
 * FormatError, which OnUpdate() turns into onError.
 */
#include "client/platform/movie/VideoPlayer.h"

#include <utility>

#include "base/Files.h"
#include "client/common/GlobalConst.h"
#include "client/platform/movie/TheoraReader.h"
#include "client/resources/FileRequest.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/ui/Screens.h"
#include "stage/draw/Texture.h"
#include "stage/widgets/TextureWidget.h"

namespace hc {

using enum MEDIAPLAYER_ERROR;

VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() = default;

std::string VideoPlayer::AddressOf(const std::string& name) {
    const std::string own = GlobalConst::PersistentDataPath().string() + "/" + name;
    std::error_code ignored;  // the player may not be allowed to look into that folder
    return std::filesystem::is_regular_file(own, ignored) ? "file://" + own : name;
}

void VideoPlayer::Load(const std::string& name) {
    m_fileName = name;
    m_reader.reset();
    m_isToOpen = true;
    m_isPlaying = false;
    // Without a picture, the widget would be white until the next frame.
    TextureWidget* const screen = object().GetComponent<TextureWidget>();
    if (screen && !screen->texture()) screen->set_shade({1, 1, 1, 0});
}

void VideoPlayer::OnUpdate(const StageTime& time) {
    try {
        // The flag is cleared before Open() runs, so a file that fails is tried once and not again
        // on each update.
        if (std::exchange(m_isToOpen, false)) return Open();
        if (m_reader && m_isPlaying) Advance(time.realDelta);
    } catch (const FormatError&) {
        Fail(MEDIA_ERROR_MALFORMED);
    }
}

void VideoPlayer::Open() {
    const bool isAddress = m_fileName.starts_with("file://");
    std::optional<std::string> content =
        ReadFile(FileOfAddress(isAddress ? m_fileName : ResourceLoadManager::streamingAssetsPath() + "/" + m_fileName));
    if (!content) return Fail(MEDIA_ERROR_IO);
    m_content = std::move(*content);
    Rewind();
    // The size comes from the reader, so Rewind() must run first.
    m_texture = std::make_shared<Texture>(m_fileName, m_reader->width(), m_reader->height());
    ShowFrame();
    TextureWidget& screen = PartOf<TextureWidget>(object(), ".");
    screen.set_texture(m_texture);
    screen.set_shade({});
    if (autoPlays) Play();
    onReady();
    onFirstFrame();
}

void VideoPlayer::Rewind() {
    m_reader = std::make_unique<TheoraReader>(m_content);
    if (!m_reader->NextFrame()) throw FormatError("The movie has no frames.");
    m_shownFor = 0;
}

// Decodes all frames that are due, since each frame builds on the previous one. Shows only the newest of them.
void VideoPlayer::Advance(double seconds) {
    // The remainder carries over: with 0.04 seconds per frame, 0.1 seconds decode two frames and
    // leave 0.02.
    m_shownFor += seconds;
    if (m_shownFor < m_reader->secondsPerFrame()) return;
    bool hasEnded = false;
    for (; !hasEnded && m_shownFor >= m_reader->secondsPerFrame(); m_shownFor -= m_reader->secondsPerFrame()) {
        hasEnded = !m_reader->NextFrame();
    }
    if (hasEnded && loops) Rewind();
    ShowFrame();
    if (!hasEnded) return;
    // Set before onEnd, so that a handler's call to Play() or Load() isn't overwritten. A movie
    // with `loops` but without `autoPlays` stops on its first frame.
    m_isPlaying = loops && autoPlays;
    onEnd();
}

void VideoPlayer::ShowFrame() {
    m_reader->ReadPixels(m_texture->EditPixels());
    m_texture->MarkChanged();
}

void VideoPlayer::Fail(MEDIAPLAYER_ERROR error) {
    m_reader.reset();
    onError(error, MEDIA_ERROR_UNKNOWN);
}

}  // namespace hc
