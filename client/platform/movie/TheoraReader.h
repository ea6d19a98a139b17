// Decodes the frames of an Ogg Theora file, one after the other. Ignores the file's other streams, such as sound.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace hc {

class TheoraReader {
public:
    // Throws FormatError if `content` is no Ogg Theora file.
    explicit TheoraReader(const std::string& content);
    ~TheoraReader();

    int width() const;
    int height() const;
    double secondsPerFrame() const;

    // Decodes the next frame. Returns false after the last one. Throws FormatError if the frame is damaged.
    bool NextFrame();
    // Writes the decoded frame to `pixels`: red, green, blue and alpha of each pixel, with the top row first.
    void ReadPixels(std::vector<uint8_t>& pixels) const;

private:
    struct State;

    std::unique_ptr<State> m_state;
};

}  // namespace hc
