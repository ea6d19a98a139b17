/*
 * Projects meshes without perspective into a buffer of samples and averages these into a picture
 * with transparency. FramingAround measures the subjects along the camera's axes to find a centre
 * and a scale, and TakePhoto draws them with one renderer. They share its depth buffer, so a
 * nearer subject hides a farther one. Filled triangles go in first and ink outlines second, before
 * the samples are read out.
 */
#include "tools/dataforge/people/Photo.h"

#include <algorithm>
#include <cmath>

#include "tools/dataforge/figures/FigureMesh.h"

namespace hc {

namespace {

constexpr int kSamples = 3;  // along each side of a pixel
// The hull grows by 1.9 * 3 = 5.7 samples, so the line is as thick on a small subject as on a
// large one.
constexpr float kOutlinePixels = 1.9f;
constexpr Colour kInk = {0.1f, 0.08f, 0.13f, 1};

// Turns the world into camera space, where x points right, y up, and a smaller z is nearer. With
// the half turn, a `round` of 0 looks at the figure's front.
Quaternion ToCamera(float round, float up) {
    return Quaternion::Euler(up, 180 + round, 0).Inverse();
}

// Takes one texel without blending. A u of 1 would be column 256 in a picture 256 wide, so the
// clamp brings it back to 255. The picture's own alpha is ignored.
Colour ColourAt(const Picture& picture, const Vector2& uv) {
    const int x = std::clamp(static_cast<int>(uv.x * static_cast<float>(picture.width)), 0, picture.width - 1);
    const int y = std::clamp(static_cast<int>(uv.y * static_cast<float>(picture.height)), 0, picture.height - 1);
    const uint8_t* const pixel = &picture.pixels[4 * static_cast<size_t>(y * picture.width + x)];
    return Colour32(pixel[0], pixel[1], pixel[2], 255);
}

class SoftwareRenderer {
public:
    explicit SoftwareRenderer(const Framing& framing)
        : m_framing(framing)
        , m_width(framing.width * kSamples)
        , m_height(framing.height * kSamples)
        , m_samples(static_cast<size_t>(m_width) * m_height) {}

    // Draws a subject, or its outline as an inverted hull: the back faces of a slightly larger mesh.
    void Draw(const Subject& subject, bool isOutline) {
        const Quaternion turn = ToCamera(m_framing.round, m_framing.up);
        const float scale = static_cast<float>(m_height) / m_framing.metres;
        std::vector<Corner> corners;
        for (const Vertex& vertex : subject.mesh->vertices) {
            const Vector3 normal = turn * NormalOf(vertex);
            Vector3 p = turn * (vertex.position - m_framing.middle) * scale;
            if (isOutline) p += normal * (kOutlinePixels * kSamples);
            corners.push_back({{p.x + static_cast<float>(m_width) / 2, static_cast<float>(m_height) / 2 - p.y, p.z},
                               normal,
                               vertex.uv});
        }
        const std::vector<uint32_t>& indices = subject.mesh->indices;
        for (size_t i = 0; i < indices.size(); i += 3) {
            const Corner &a = corners[indices[i]], &b = corners[indices[i + 1]], &c = corners[indices[i + 2]];
            // Swapping b and c reverses the winding, so Fill keeps the triangles that face away
            // and drops those in front. The hull then lies behind the subject, and its ink shows
            // where it sticks out past the edge.
            isOutline ? Fill(a, c, b, nullptr) : Fill(a, b, c, &subject);
        }
    }

    Picture ToPicture() const {
        Picture picture = {m_framing.width, m_framing.height, {}};
        for (int y = 0; y < picture.height; ++y) {
            for (int x = 0; x < picture.width; ++x) {
                const Colour32 pixel = PixelAt(x, y);
                picture.pixels.insert(picture.pixels.end(), {pixel.r, pixel.g, pixel.b, pixel.a});
            }
        }
        return picture;
    }

private:
    // Marks a sample that nothing has covered, so real depths must stay below it.
    static constexpr float kNothing = 1e9f;
    struct Corner {
        Vector3 place;  // in samples; z is the depth
        Vector3 normal;
        Vector2 uv;
    };
    struct Sample {
        float depth = kNothing;
        Colour32 colour;
    };

    // Returns twice the triangle's area, above 0 if it is clockwise.
    static float Area(const Vector3& a, const Vector3& b, const Vector3& c) {
        return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
    }

    static Colour Shade(const Subject& subject, const Vector3& normal, const Vector2& uv) {
        static const Vector3 key = Normalized(Vector3{-0.55f, 0.5f, -0.7f});
        const Colour shade = subject.isSkin ? Colour{0.84f, 0.7f, 0.7f, 1} : Colour{0.68f, 0.7f, 0.84f, 1};
        // The normal is in camera space, so the light stays at the camera's upper left from any
        // side. A `facing` up to 0.14 gives the shade and from 0.24 the lit tone; the narrow ramp
        // between them softens the border.
        const float facing = Dot(Normalized(normal), key), lit = 0.93f + 0.07f * facing;
        return ColourAt(subject.picture, uv) * Lerp(shade, {lit, lit, lit, 1}, Clamp01((facing - 0.14f) / 0.1f));
    }

    // Fills a triangle with the subject's texture and shading, or with ink if `subject` is nullptr.
    void Fill(const Corner& a, const Corner& b, const Corner& c, const Subject* subject) {
        const float area = Area(a.place, b.place, c.place);
        if (area <= 0) return;
        const auto [left, right] = std::minmax({a.place.x, b.place.x, c.place.x});
        const auto [top, bottom] = std::minmax({a.place.y, b.place.y, c.place.y});
        for (int y = std::max(0, static_cast<int>(top)); y <= std::min(m_height - 1, static_cast<int>(bottom)); ++y) {
            for (int x = std::max(0, static_cast<int>(left)); x <= std::min(m_width - 1, static_cast<int>(right));
                 ++x) {
                const Vector3 p = {static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f, 0};
                // These are the weights of a, b and c: at corner a they are 1, 0 and 0. A negative
                // weight means that the sample lies outside.
                const float u = Area(p, b.place, c.place) / area, v = Area(a.place, p, c.place) / area, w = 1 - u - v;
                Sample& sample = m_samples[static_cast<size_t>(y) * m_width + x];
                const float depth = a.place.z * u + b.place.z * v + c.place.z * w;
                // The tolerance keeps rounding from leaving gaps along an edge that two triangles
                // share. At equal depth the earlier drawing stays, so ink doesn't replace a fill.
                if (std::min({u, v, w}) < -1e-5f || depth >= sample.depth) continue;
                sample.depth = depth;
                sample.colour = !subject ? kInk
                                         : Shade(*subject, a.normal * u + b.normal * v + c.normal * w,
                                                 a.uv * u + b.uv * v + c.uv * w);
            }
        }
    }

    Colour32 PixelAt(int x, int y) const {
        Vector3 sum;
        float covered = 0;
        for (int i = 0; i < kSamples * kSamples; ++i) {
            const Sample& sample =
                m_samples[static_cast<size_t>(y * kSamples + i / kSamples) * m_width + x * kSamples + i % kSamples];
            if (sample.depth == kNothing) continue;
            const Colour colour = sample.colour;
            sum += {colour.r, colour.g, colour.b};
            ++covered;
        }
        // Averages the covered samples alone, so the background doesn't darken an edge. With 3 of
        // 9 samples inked, the pixel has the full ink colour and an alpha of 1/3. The 1 avoids a
        // division by zero where nothing was drawn.
        sum = sum / std::max(covered, 1.0f);
        return Colour{sum.x, sum.y, sum.z, covered / (kSamples * kSamples)};
    }

    const Framing m_framing;
    const int m_width, m_height;
    // Must be declared after the sizes, because members are initialised in this order.
    std::vector<Sample> m_samples;
};

}  // namespace

// The box is measured in camera space, and its centre is turned back because Draw subtracts it
// before turning. A figure 0.5 wide and 2 high gives 2 * 1.12 = 2.24 metres. At least one vertex
// is needed, since the box starts inside out.
Framing FramingAround(const std::vector<Subject>& subjects, int size, float round, float up) {
    constexpr float kMargin = 1.12f;
    const Quaternion turn = ToCamera(round, up);
    Vector3 low = Vector3::one * 1e9f, high = -low;
    for (const Subject& subject : subjects) {
        for (const Vertex& vertex : subject.mesh->vertices) {
            const Vector3 p = turn * vertex.position;
            low = {std::min(low.x, p.x), std::min(low.y, p.y), 0};
            high = {std::max(high.x, p.x), std::max(high.y, p.y), 0};
        }
    }
    return {size,  size, turn.Inverse() * ((low + high) * 0.5f), std::max(high.x - low.x, high.y - low.y) * kMargin,
            round, up};
}

Picture TakePhoto(const std::vector<Subject>& subjects, const Framing& framing) {
    SoftwareRenderer renderer(framing);
    for (const bool isOutline : {false, true}) {
        for (const Subject& subject : subjects) renderer.Draw(subject, isOutline);
    }
    return renderer.ToPicture();
}

}  // namespace hc
