#include "tools/dataforge/movie/MovieForge.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "tools/dataforge/movie/TheoraWriter.h"

namespace hc {

namespace {

constexpr int kWidth = 1280, kHeight = 720, kFramesPerSecond = 30;
constexpr float kSeconds = 3.6f, kFadeSeconds = 0.4f;
constexpr float kThrownAt = 0.2f, kLandsAt = 1.9f;
constexpr std::array<float, 3> kInk = {0x12, 0x38, 0x4A};

// Where and how an image is drawn. `x` and `y` are its centre, in pixels from the movie's upper left corner.
struct Place {
    float x = 0, y = 0;
    float scale = 1;
    float turn = 0;  // clockwise, in radians
};

// Returns how far `time` has got between two moments, from 0 to 1.
float Progress(float time, float from, float to) {
    return std::clamp((time - from) / (to - from), 0.0f, 1.0f);
}

// Returns the bilinear mix of the four nearest pixels. Its colours are multiplied by its alpha, which goes up to 1.
std::array<float, 4> SampleBilinear(const Picture& picture, float x, float y) {
    const int left = static_cast<int>(x), top = static_cast<int>(y);
    const float across = x - static_cast<float>(left), down = y - static_cast<float>(top);
    std::array<float, 4> sum{};
    for (int row = 0; row < 2; ++row) {
        for (int column = 0; column < 2; ++column) {
            const uint8_t* const pixel = &picture.pixels[4 * ((top + row) * picture.width + left + column)];
            const float weight = (row ? down : 1 - down) * (column ? across : 1 - across) * pixel[3] / 255;
            for (int i = 0; i < 3; ++i) sum[i] += weight * pixel[i];
            sum[3] += weight;
        }
    }
    return sum;
}

// Draws an image into a frame of the movie. If `light` is less than 1, the image is mixed with the ink colour.
void Draw(Picture& frame, const Picture& picture, const Place& place, float light) {
    const float cosine = std::cos(place.turn) / place.scale, sine = std::sin(place.turn) / place.scale;
    const auto width = static_cast<float>(picture.width), height = static_cast<float>(picture.height);
    for (int y = 0; y < frame.height; ++y) {
        for (int x = 0; x < frame.width; ++x) {
            const float right = static_cast<float>(x) - place.x, down = static_cast<float>(y) - place.y;
            const float u = width / 2 + right * cosine + down * sine, v = height / 2 - right * sine + down * cosine;
            if (u < 0 || v < 0 || u >= width - 1 || v >= height - 1) continue;
            const std::array<float, 4> paint = SampleBilinear(picture, u, v);
            uint8_t* const pixel = &frame.pixels[4 * (y * frame.width + x)];
            for (int i = 0; i < 3; ++i) {
                const float dimmed = paint[i] * light + kInk[i] * paint[3] * (1 - light);
                pixel[i] = static_cast<uint8_t>(dimmed + pixel[i] * (1 - paint[3]));
            }
        }
    }
}

// The ball bounces two and a half times. At its last peak it is where the logo has its O.
Place BallAt(float time) {
    constexpr float kGround = 630, kTop = 296, kLeft = -90, kRight = 733;
    const float way = Progress(time, kThrownAt, kLandsAt);
    const float height = std::abs(std::sin(way * 2.5f * std::numbers::pi_v<float>));
    return {std::lerp(kLeft, kRight, way), std::lerp(kGround, kTop, height), std::lerp(0.6f, 1.05f, way), way * 12.85f};
}

// The logo swells for a moment, as if the ball had hit it.
Place LogoAt(float time) {
    const float rest = 1 - Progress(time, kLandsAt, kLandsAt + 0.4f);
    return {kWidth / 2.0f, 318, 0.9f * (1 + 0.25f * rest * std::sin(rest * std::numbers::pi_v<float>))};
}

}  // namespace

std::string MakeStartMovie(const Picture& harbour, const Picture& ball, const Picture& logo) {
    return EncodeTheora(static_cast<int>(kSeconds * kFramesPerSecond), kFramesPerSecond, [&](int number) {
        const float time = static_cast<float>(number) / kFramesPerSecond;
        const float light = Progress(time, 0, kFadeSeconds) * Progress(time, kSeconds, kSeconds - kFadeSeconds);
        Picture frame{kWidth, kHeight, std::vector<uint8_t>(size_t{4} * kWidth * kHeight)};
        Draw(frame, harbour, {kWidth / 2.0f, kHeight / 2.0f, std::lerp(0.66f, 0.58f, time / kSeconds)}, light);
        if (time < kLandsAt) {
            Draw(frame, ball, BallAt(time), light);
        } else {
            Draw(frame, logo, LogoAt(time), light);
        }
        return frame;
    });
}

}  // namespace hc
