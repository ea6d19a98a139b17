// Plays a movie file in real time, in the TextureWidget of its object.
#pragma once

#include <memory>
#include <string>

#include "base/EnumNames.h"
#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class Texture;
class TheoraReader;

enum class MEDIAPLAYER_ERROR {
    MEDIA_ERROR_UNKNOWN = 1,
    MEDIA_ERROR_SERVER_DIED = 100,
    MEDIA_ERROR_NOT_VALID_FOR_PROGRESSIVE_PLAYBACK = 200,
    MEDIA_ERROR_TIMED_OUT = -110,
    MEDIA_ERROR_IO = -1004,
    MEDIA_ERROR_MALFORMED = -1007,
    MEDIA_ERROR_UNSUPPORTED = -1010,
};
HC_ENUM_NAMES(MEDIAPLAYER_ERROR, MEDIA_ERROR_UNKNOWN, MEDIA_ERROR_SERVER_DIED,
              MEDIA_ERROR_NOT_VALID_FOR_PROGRESSIVE_PLAYBACK, MEDIA_ERROR_TIMED_OUT, MEDIA_ERROR_IO,
              MEDIA_ERROR_MALFORMED, MEDIA_ERROR_UNSUPPORTED)

class VideoPlayer : public Component {
public:
    VideoPlayer();
    ~VideoPlayer() override;

    bool loops = false;
    bool autoPlays = true;  // starts the movie after loading, and again at its end if it loops

    Event<> onReady, onFirstFrame, onEnd;
    Event<MEDIAPLAYER_ERROR, MEDIAPLAYER_ERROR> onError;  // the error, and details of it

    // Returns what to pass to Load() for a file: the address of its copy in the persistent folder or, without
    // one, `name` itself.
    static std::string AddressOf(const std::string& name);
    // Takes a "file://" address, or a name relative to the streaming folder. The next update raises onReady or onError.
    void Load(const std::string& name);
    const std::string& fileName() const { return m_fileName; }
    void Play() { m_isPlaying = true; }
    void Pause() { m_isPlaying = false; }

protected:
    void OnUpdate(const StageTime& time) override;

private:
    void Open();
    void Rewind();
    void Advance(double seconds);
    void ShowFrame();
    void Fail(MEDIAPLAYER_ERROR error);

    std::string m_fileName;
    std::string m_content;
    std::unique_ptr<TheoraReader> m_reader;
    std::shared_ptr<Texture> m_texture;
    double m_shownFor = 0;  // seconds for which the current frame has been shown
    bool m_isToOpen = false;
    bool m_isPlaying = false;
};

}  // namespace hc
