// Decodes the pictures of an Ogg Theora file, one after the other. Its other streams are passed over: there is no
// sound.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace hc {

class TheoraReader {
public:
    // Throws FormatError for what is no such file.
    explicit TheoraReader(const std::string& content);
    ~TheoraReader();

    int width() const;
    int height() const;
    double secondsPerFrame() const;

    // False after the last one. Throws FormatError for one that is damaged.
    bool NextFrame();
    // The last one decoded: red, green, blue, alpha; rows from the top.
    void ReadPixels(std::vector<uint8_t>& pixels) const;

private:
    struct State;

    std::unique_ptr<State> m_state;
};

}  // namespace hc
