// Finds what a player sees as a flash. It looks at the image of each frame and at its widgets, and reports:
//
// - an image that is there for a few frames only, and resembles neither the one before nor the one after
// - a window that is shown for a few frames only, or disappears for a few frames
// - a label that gets its text only after its window has appeared
// - a window that covers a loading screen
//
// With `playtest NAME --flashes`, any playtest makes this check after each frame. With `--pictures FOLDER`, each fault
// leaves a picture there that shows the last frames side by side.
#pragma once

#include <deque>
#include <map>
#include <set>
#include <string>
#include <unordered_set>
#include <vector>

#include "base/Ref.h"
#include "stage/draw/Picture.h"

namespace hc {

class Label;

class FlashCheck {
public:
    // Call this after each frame, with its image. Returns a line for each fault.
    std::vector<std::string> Look(Picture image);
    // Returns the last frames side by side, the newest at the right.
    Picture FilmStrip() const;

private:
    // The first and the last frame in which a window was shown.
    struct Sight {
        long first = 0, last = 0;
    };

    void LookAtImage(Picture image);
    void LookAtWidgets();
    void LookAtLabels();
    void Report(std::string path, std::string_view what);

    long m_frame = 0;
    std::deque<Picture> m_images;
    std::deque<std::vector<float>> m_cells;  // the images, reduced to a few cells
    std::map<std::string, Sight> m_windows;
    std::unordered_set<Ref<Label>> m_emptyLabels;  // labels that were empty when their window appeared
    std::set<std::string> m_faults;
};

}  // namespace hc
