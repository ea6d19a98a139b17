#include "tests/rig/FlashCheck.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "base/Format.h"
#include "stage/draw/DrawList.h"
#include "stage/objects/World.h"
#include "stage/widgets/Depths.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"

namespace hc {

namespace {

constexpr long kBrief = 4;  // frames; what is shown for longer is no flash
constexpr size_t kKept = 12;
constexpr int kColumns = 32, kRows = 18;  // of an image's cells
// Average differences between two images; channels are from 0 to 1. A cut has at least `kCut`, and `kCutToMotion` times
// as much as the motion before and after it. An image between two cuts is a flash if it differs from both neighbours by
// `kStrange`.
constexpr float kCut = 0.015f, kCutToMotion = 1.5f, kStrange = 0.012f;

// Returns the average colours of the image's cells.
std::vector<float> CellsOf(const Picture& image) {
    std::vector<float> sums(kColumns * kRows * 3), cells;
    std::vector<int> counts(kColumns * kRows);
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            const size_t cell = static_cast<size_t>(y * kRows / image.height * kColumns + x * kColumns / image.width);
            const size_t pixel = 4 * (static_cast<size_t>(y) * image.width + x);
            for (size_t channel = 0; channel < 3; ++channel) sums[3 * cell + channel] += image.pixels[pixel + channel];
            ++counts[cell];
        }
    }
    for (size_t i = 0; i < sums.size(); ++i) sums[i] /= 255.0f * static_cast<float>(std::max(counts[i / 3], 1));
    return sums;
}

float Difference(const std::vector<float>& a, const std::vector<float>& b) {
    float sum = 0;
    for (size_t i = 0; i < a.size(); ++i) sum += std::abs(a[i] - b[i]);
    return sum / static_cast<float>(a.size());
}

// Returns how far an image differs from both others. It doesn't if it is a mixture of them, as in a fade.
float Strangeness(const std::vector<float>& cells, const std::vector<float>& before, const std::vector<float>& after) {
    float sum = 0;
    for (size_t i = 0; i < cells.size(); ++i) {
        const auto [low, high] = std::minmax(before[i], after[i]);
        sum += std::max({low - cells[i], cells[i] - high, 0.0f});
    }
    return sum / static_cast<float>(cells.size());
}

// The photo that flies past when play begins. The image may change quickly meanwhile.
constexpr std::string_view kPhoto = "/screenNode";
// Its tips may be shown for a moment only, such as "SHOOT OR PASS!".
constexpr std::string_view kTips = "/TipPanel";
// Labels that may get their text later than their window: what the player has just won, and the commands on the match's
// buttons, which are updated before the frame's turns are played.
constexpr std::array<std::string_view, 2> kLateLabels = {"/Gain", "/Button/Caption"};

constexpr std::string_view kBasePanelPath = "/BasePanel/";

// Returns the path of the window that contains a widget; empty if it is in none.
std::string WindowAbove(const std::string& path) {
    const size_t panel = path.find(kBasePanelPath);
    return panel == path.npos ? "" : path.substr(0, path.find('/', panel + kBasePanelPath.size()));
}

// Returns the lowest panel on which this object or an object below it shows something, or nullptr.
const Panel* GroundOf(const SceneObject& screen) {
    const Panel* lowest = nullptr;
    for (const Widget* widget : screen.GetComponentsBelow<Widget>()) {
        if (widget->quads.empty() || !widget->isVisible()) continue;
        if (!lowest || IsLower(*widget->panel(), *lowest)) lowest = widget->panel();
    }
    return lowest;
}

// Returns the panel with the uppermost loading screen's background, or nullptr.
const Panel* LoadingScreenPanel() {
    const Panel* highest = nullptr;
    for (const char* name : {"UILoading(Clone)", "UISwitchLoading(Clone)", "UIChallengeLoading_1(Clone)"}) {
        const SceneObject* const screen = World::Instance().Find(name);
        const Panel* const panel = screen ? GroundOf(*screen) : nullptr;
        if (panel && (!highest || IsLower(*highest, *panel))) highest = panel;
    }
    return highest;
}

}  // namespace

std::vector<std::string> FlashCheck::Look(Picture image) {
    ++m_frame;
    m_faults.clear();
    LookAtImage(std::move(image));
    LookAtWidgets();
    return {m_faults.begin(), m_faults.end()};
}

void FlashCheck::Report(std::string path, std::string_view what) {
    m_faults.insert(Format("{0} {1}", path, what));
}

// Looks for two cuts in quick succession. The images before the first cut and after the second must be calm, or it is
// only a fast movement.
void FlashCheck::LookAtImage(Picture image) {
    m_cells.push_back(CellsOf(image));
    m_images.push_back(std::move(image));
    if (m_images.size() > kKept) m_images.pop_front();
    if (m_cells.size() > kBrief + 4) m_cells.pop_front();
    if (m_cells.size() < 5) return;
    const size_t after = m_cells.size() - 2;
    const bool isPhotoShown = std::ranges::any_of(m_windows, [this](const auto& window) {
        return window.first.ends_with(kPhoto) && window.second.last + kBrief > m_frame;
    });
    for (size_t first = 2; first < after; ++first) {
        const size_t before = first - 1;
        float strangeness = 1;
        for (size_t i = first; i < after; ++i)
            strangeness = std::min(strangeness, Strangeness(m_cells[i], m_cells[before], m_cells[after]));
        const float cut =
            std::min(Difference(m_cells[before], m_cells[first]), Difference(m_cells[after - 1], m_cells[after]));
        const float motion =
            std::max(Difference(m_cells[before - 1], m_cells[before]), Difference(m_cells[after], m_cells[after + 1]));
        if (strangeness < kStrange || cut < kCut || cut < kCutToMotion * motion || isPhotoShown) continue;
        Report("The image", Format("was a different one for {0} frames ({1:F3})", after - first, strangeness));
        m_cells.erase(m_cells.begin(), m_cells.begin() + static_cast<ptrdiff_t>(after));
        break;
    }
}

void FlashCheck::LookAtWidgets() {
    const Panel* const cover = LoadingScreenPanel();
    const uint32_t screens = Layer("GUI").mask();
    std::set<std::string> windows;
    // An opaque wait screen hides the match, whose windows are then switched off.
    const SceneObject* const waitMask = World::Instance().Find("NetLoading/Mask");
    if (waitMask && waitMask->GetComponent<Widget>()->finalAlpha() > 0.99f) {
        for (auto& [window, sight] : m_windows) sight.last += sight.last == m_frame - 1;
    }
    for (const Widget* widget : World::Instance().FindComponents<Widget>()) {
        if (widget->quads.empty() || !widget->isVisible() || widget->finalAlpha() < 0.1f) continue;
        const Panel& panel = *widget->panel();
        const std::string path = widget->object().path();
        const std::string window = WindowAbove(path);
        const bool isTip = window.ends_with(kTips);
        if (!(panel.object().layer.mask() & screens) || window.empty() || isTip || (cover && IsLower(panel, *cover)))
            continue;
        windows.insert(window);
        if (cover && window != WindowAbove(cover->object().path())) Report(window, "covered the loading screen");
    }
    for (const std::string& window : windows) {
        const auto known = m_windows.find(window);
        if (known == m_windows.end()) {
            m_windows[window] = {m_frame, m_frame};
        } else if (known->second.last < m_frame - 1) {
            const long gap = m_frame - 1 - known->second.last;
            if (gap <= kBrief) Report(window, Format("disappeared for {0} frames", gap));
            known->second.first = m_frame;
        }
        m_windows[window].last = m_frame;
    }
    for (const auto& [window, sight] : m_windows) {
        const long frames = sight.last - sight.first + 1;
        if (sight.last == m_frame - 1 && frames <= kBrief) Report(window, Format("was shown for {0} frames", frames));
    }
    LookAtLabels();
}

void FlashCheck::LookAtLabels() {
    for (const Label* label : World::Instance().FindComponents<Label>()) {
        const std::string path = label->object().path();
        const auto window = m_windows.find(WindowAbove(path));
        if (window == m_windows.end() || window->second.last < m_frame) continue;
        const long age = m_frame - window->second.first;
        const auto endsPath = [&path](std::string_view name) { return path.ends_with(name); };
        if (age > kBrief || std::ranges::any_of(kLateLabels, endsPath)) continue;
        if (label->text().empty()) {
            m_emptyLabels.insert(*label);
        } else if (m_emptyLabels.erase(*label) > 0) {
            Report(path, Format("got its text {0} frames after its window", age));
        }
    }
    std::erase_if(m_emptyLabels, [](const Ref<Label>& label) { return !label; });
}

Picture FlashCheck::FilmStrip() const {
    Picture strip;
    for (const Picture& image : m_images)
        strip.width += image.width + 4, strip.height = std::max(strip.height, image.height);
    strip.pixels.assign(4 * static_cast<size_t>(strip.width) * strip.height, 255);
    int left = 0;
    for (const Picture& image : m_images) {
        for (int y = 0; y < image.height; ++y) {
            std::copy_n(image.pixels.begin() + 4 * static_cast<ptrdiff_t>(y) * image.width, 4 * image.width,
                        strip.pixels.begin() + 4 * (static_cast<ptrdiff_t>(y) * strip.width + left));
        }
        left += image.width + 4;
    }
    return strip;
}

}  // namespace hc
