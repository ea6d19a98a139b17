/*
 * Draws clips as a PNG sheet, so that a person can judge their motion at a glance. Each clip gets
 * a strip with a title and two rows of figures, seen from the side and from the front, at 12
 * moments. WriteClipSheet first measures the clips, because the canvas needs its full height when
 * it is created, and then draws the strips from top to bottom. A figure becomes a list of strokes
 * in metres, which DrawFigure sorts by depth and converts to pixels.
 */
#include "tools/dataforge/ClipSheet.h"

#include <stb/stb_easy_font.h>
#include <stb/stb_image_write.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "base/Errors.h"
#include "base/Format.h"

namespace hc {

namespace {

using pose::Bone;
using pose::Figure;
using pose::Vec;

constexpr int MOMENTS = 12;
constexpr double PIXELS_PER_METRE = 62;
// At 62 pixels per metre, a cell shows about 0.9 m to each side of the root.
constexpr int CELL_WIDTH = 112;
constexpr int TITLE_HEIGHT = 16;
constexpr int FLOOR_HEIGHT = 10;  // pixels of a row that are below the floor
constexpr double RIM_HEIGHT = 3.1;

// Must stay three bytes in the order red, green, blue, because Save hands the pixels to the PNG
// writer as they are.
struct Colour {
    uint8_t r, g, b;
};
constexpr Colour PAPER{250, 248, 244}, INK{60, 60, 70}, FLOOR{200, 196, 188}, RIM{235, 150, 90}, BALL{232, 128, 32};
constexpr Colour RIGHT{206, 62, 56}, LEFT{52, 98, 190}, TRUNK{96, 100, 112};

class Canvas {
public:
    Canvas(int width, int height)
        : m_width(width), m_height(height), m_pixels(static_cast<size_t>(width * height), PAPER) {}

    // Clips the area to the canvas. The start is rounded down and the end is exclusive, so a
    // fractional area covers the pixels that it touches: from 10.6 to 11.6 it fills 10 and 11.
    void Fill(double x0, double y0, double x1, double y1, Colour colour) {
        for (int y = std::max(0, static_cast<int>(y0)); y < std::min<double>(m_height, y1); ++y) {
            for (int x = std::max(0, static_cast<int>(x0)); x < std::min<double>(m_width, x1); ++x) At(x, y) = colour;
        }
    }

    // Draws a line with round ends, or a dot if both ends are the same.
    void Capsule(double x0, double y0, double x1, double y1, double radius, Colour colour) {
        // The lower bound keeps the division below defined when both ends are the same. Then t is
        // 0, and the distance is measured from that one point.
        const double dx = x1 - x0, dy = y1 - y0, length2 = std::max(1e-9, dx * dx + dy * dy);
        const auto low = [&](double a, double b) { return std::max(0, static_cast<int>(std::min(a, b) - radius - 1)); };
        const auto high = [&](double a, double b) { return static_cast<int>(std::max(a, b) + radius + 2); };
        for (int y = low(y0, y1); y < std::min(m_height, high(y0, y1)); ++y) {
            for (int x = low(x0, x1); x < std::min(m_width, high(x0, x1)); ++x) {
                const double t = std::clamp(((x - x0) * dx + (y - y0) * dy) / length2, 0.0, 1.0);
                const double away = std::hypot(x - x0 - t * dx, y - y0 - t * dy);
                // Softens the edge over one pixel. With a radius of 5, a pixel 4.5 away is fully
                // covered, one 5 away by half, and one 5.5 away not at all.
                Blend(At(x, y), colour, std::clamp(radius - away + 0.5, 0.0, 1.0));
            }
        }
    }

    void Text(int x, int y, const std::string& text, Colour colour) {
        // The layout in which stb_easy_font writes its corners: three floats and four bytes of
        // colour. The library's colour isn't used, since Fill gets its own.
        struct Corner {
            float x, y, z;
            unsigned char colour[4];
        };
        std::vector<Corner> corners(text.size() * 80 + 4);
        // A copy, because the library takes a pointer to characters that aren't const.
        std::string letters = text;
        const int quads = stb_easy_font_print(static_cast<float>(x), static_cast<float>(y), letters.data(), nullptr,
                                              corners.data(), static_cast<int>(corners.size() * sizeof(Corner)));
        // Four corners make one upright rectangle; the first is its top left and the third its
        // bottom right.
        for (size_t i = 0; i < static_cast<size_t>(quads) * 4; i += 4) {
            Fill(corners[i].x, corners[i].y, corners[i + 2].x, corners[i + 2].y, colour);
        }
    }

    void Save(const std::filesystem::path& file) const {
        if (!stbi_write_png(file.c_str(), m_width, m_height, 3, m_pixels.data(), m_width * 3)) {
            throw Error(Format("{0} can't be written.", file.string()));
        }
    }

private:
    // Doesn't check the range, so callers must clip to the canvas first, as Fill and Capsule do.
    Colour& At(int x, int y) { return m_pixels[static_cast<size_t>(y * m_width + x)]; }
    static void Blend(Colour& under, Colour over, double share) {
        // A share of 0 keeps the old colour and 1 replaces it. From 200 to 100, a share of 0.25
        // gives 175.
        const auto mix = [&](uint8_t a, uint8_t b) { return static_cast<uint8_t>(a + (b - a) * share); };
        under = {mix(under.r, over.r), mix(under.g, over.g), mix(under.b, over.b)};
    }

    int m_width, m_height;
    std::vector<Colour> m_pixels;
};

struct Limb {
    Bone from, to;
    double radius;  // metres
    Colour colour;
};
constexpr Limb LIMBS[] = {
    {Bone::Pelvis, Bone::Spine1, 0.085, TRUNK},      {Bone::Spine1, Bone::Neck, 0.1, TRUNK},
    {Bone::Neck, Bone::Head, 0.04, TRUNK},           {Bone::RClavicle, Bone::RUpperArm, 0.05, TRUNK},
    {Bone::LClavicle, Bone::LUpperArm, 0.05, TRUNK}, {Bone::RUpperArm, Bone::RForearm, 0.042, RIGHT},
    {Bone::RForearm, Bone::RHand, 0.034, RIGHT},     {Bone::LUpperArm, Bone::LForearm, 0.042, LEFT},
    {Bone::LForearm, Bone::LHand, 0.034, LEFT},      {Bone::RThigh, Bone::RCalf, 0.062, RIGHT},
    {Bone::RCalf, Bone::RFoot, 0.046, RIGHT},        {Bone::LThigh, Bone::LCalf, 0.062, LEFT},
    {Bone::LCalf, Bone::LFoot, 0.046, LEFT},         {Bone::RFoot, Bone::RToe, 0.032, RIGHT},
    {Bone::LFoot, Bone::LToe, 0.032, LEFT},
};

// A line to draw, in metres; a dot if both ends are the same.
struct Stroke {
    Vec from, to;
    double radius;
    Colour colour;
};

std::vector<Stroke> StrokesOf(const Figure& figure, bool hasBall) {
    std::vector<Stroke> strokes;
    for (const Limb& limb : LIMBS) {
        strokes.push_back({figure[limb.from].position, figure[limb.to].position, limb.radius, limb.colour});
    }
    const Vec skull = (figure[Bone::Head].position + figure[Bone::HeadNub].position) * 0.5;
    // The nose lies 9 cm in front of the middle of the skull and has a radius of 3 cm, so it
    // sticks out 2 cm from the skull's 10 cm. It shows where the head is turned.
    const Vec nose = skull + figure[Bone::Head].rotation * Vec{0, 0.0, 0.09};
    strokes.push_back({skull, skull, 0.1, TRUNK});
    strokes.push_back({nose, nose, 0.03, TRUNK});
    for (const auto& [hand, colour] : {std::pair(Bone::RHand, RIGHT), std::pair(Bone::LHand, LEFT)}) {
        const Vec wrist = figure[hand].position;
        // The skeleton's limbs end at the wrist, so the hand is added as a stroke of 15 cm against
        // the bone's up axis.
        strokes.push_back({wrist, wrist - figure[hand].rotation.up * 0.15, 0.026, colour});
    }
    if (hasBall) strokes.push_back({figure[Bone::Ball].position, figure[Bone::Ball].position, pose::BALL_RADIUS, BALL});
    return strokes;
}

// Draws one figure in its cell. Seen from the side, the player faces right; seen from the front, his left is on the
// right.
void DrawFigure(Canvas& canvas, const Figure& figure, bool hasBall, bool fromFront, int left, int floor) {
    const auto across = [&](Vec v) { return fromFront ? -v.x : v.z; };
    // Greater values are nearer to the viewer. From the side he is seen from his right, so the
    // right limbs cover the left ones.
    const auto near = [&](Vec v) { return fromFront ? v.z : v.x; };
    const double middle = left + CELL_WIDTH / 2.0;
    canvas.Fill(left, floor, left + CELL_WIDTH, floor + 1, FLOOR);
    const double root = across(figure.rootPosition);
    // The figure stays in the middle of its cell, and the marks on the floor, one per half metre,
    // show how the root moves. With the root at 0.7, they stand at 0, 0.5, 1 and 1.5. The longer,
    // dark one at 0 is where the clip began. Halves are exact in a double, so the comparison with
    // 0 works.
    for (double tick = std::ceil((root - 0.9) * 2) / 2; tick < root + 0.9; tick += 0.5) {
        const double x = middle + (tick - root) * PIXELS_PER_METRE;
        canvas.Fill(x, floor, x + 1, floor + (tick == 0 ? 8 : 4), tick == 0 ? INK : FLOOR);
    }
    std::vector<Stroke> strokes = StrokesOf(figure, hasBall);
    // Draws from far to near, so that nearer strokes cover the others. The sum of both ends orders
    // them just as their middle would. Strokes of equal depth keep the order of StrokesOf.
    std::stable_sort(strokes.begin(), strokes.end(),
                     [&](const Stroke& a, const Stroke& b) { return near(a.from + a.to) < near(b.from + b.to); });
    for (const Stroke& stroke : strokes) {
        canvas.Capsule(middle + across(stroke.from) * PIXELS_PER_METRE, floor - stroke.from.y * PIXELS_PER_METRE,
                       middle + across(stroke.to) * PIXELS_PER_METRE, floor - stroke.to.y * PIXELS_PER_METRE,
                       stroke.radius * PIXELS_PER_METRE, stroke.colour);
    }
}

struct Strip {
    // Not owned; the clip must outlive the strip.
    const pose::Clip* clip;
    int height;  // of each of the two rows, in pixels
};

Strip Measure(const pose::Clip& clip) {
    const pose::Motion motion(clip, pose::Body::normal);
    // Rows are at least 1.8 m high, so that low clips keep a normal size: 111 pixels and 10 below
    // the floor make 121. Each frame is measured, not just those drawn, and 0.15 m is added above
    // the highest bone.
    double top = 1.8;
    for (int frame = 0; frame <= clip.frames; ++frame) {
        const Figure figure = motion.At(frame);
        for (const auto& bone : figure.bones) top = std::max(top, bone.position.y + 0.15);
    }
    return {&clip, static_cast<int>(top * PIXELS_PER_METRE) + FLOOR_HEIGHT};
}

void DrawStrip(Canvas& canvas, const Strip& strip, int top) {
    const pose::Clip& clip = *strip.clip;
    const pose::Motion motion(clip, pose::Body::normal);
    canvas.Text(4, top + 4, Format("{0}  ({1} frames)  {2}", clip.name, clip.frames, clip.about), INK);
    for (int i = 0; i < MOMENTS; ++i) {
        // A loop starts again at its end, so its last moment stops one step short: 24 frames give
        // 0, 2, up to 22. Other clips show their last frame too, in steps of 24 / 11.
        const double frame = static_cast<double>(clip.frames) * i / (clip.loop ? MOMENTS : MOMENTS - 1);
        const Figure figure = motion.At(frame);
        for (const bool fromFront : {false, true}) {
            const int floor = top + TITLE_HEIGHT + strip.height * (fromFront ? 2 : 1) - FLOOR_HEIGHT;
            const int left = i * CELL_WIDTH;
            // The rim's line is drawn only if the row is high enough for it, which means that the
            // clip reaches about 3.1 m. It comes before the figure, so the figure covers it.
            if (floor - RIM_HEIGHT * PIXELS_PER_METRE > floor - strip.height + FLOOR_HEIGHT) {
                canvas.Fill(left, floor - RIM_HEIGHT * PIXELS_PER_METRE, left + CELL_WIDTH,
                            floor - RIM_HEIGHT * PIXELS_PER_METRE + 1, RIM);
            }
            DrawFigure(canvas, figure, motion.HasBall(frame), fromFront, left, floor);
        }
        canvas.Text(i * CELL_WIDTH + 4, top + TITLE_HEIGHT, std::to_string(static_cast<int>(frame + 0.5)), INK);
    }
}

}  // namespace

void WriteClipSheet(const std::vector<const pose::Clip*>& clips, const std::filesystem::path& file) {
    std::vector<Strip> strips;
    int height = 0;
    for (const pose::Clip* clip : clips) {
        strips.push_back(Measure(*clip));
        height += TITLE_HEIGHT + 2 * strips.back().height;
    }
    // Without clips, the image is still one pixel high rather than empty.
    Canvas canvas(MOMENTS * CELL_WIDTH, std::max(height, 1));
    int top = 0;
    for (const Strip& strip : strips) {
        DrawStrip(canvas, strip, top);
        // Must advance by the same amount that was added to the height above, or the strips would
        // overlap or run off the canvas.
        top += TITLE_HEIGHT + 2 * strip.height;
    }
    canvas.Save(file);
}

}  // namespace hc
