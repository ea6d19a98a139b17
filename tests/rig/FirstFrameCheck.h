// Finds what is drawn before it is ready: a card without its text, a figure without a pose, a button that disappears in
// the next frame. When something new has been drawn, this class runs another frame, in which no time passes, and
// compares the two. New things must look the same in both, and a new screen must have been complete in the first.
//
// With `playtest NAME --first-frames`, any playtest makes this comparison after each frame.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/Ref.h"

namespace hc {

class SceneObject;

class FirstFrameCheck {
public:
    // Call this after each frame. Returns a line for each fault. Ignores all faults behind a loading screen, which
    // covers them.
    std::vector<std::string> Look();

private:
    // A widget or a mesh on the screen: its positions, and its textures and colours.
    struct Sight {
        std::string path;
        std::vector<float> places;
        std::vector<float> paint;
    };
    struct Order {
        bool operator()(const Ref<SceneObject>& a, const Ref<SceneObject>& b) const;
    };
    using Sights = std::map<Ref<SceneObject>, Sight, Order>;

    void Remember(Sights sights);
    static Sights See();
    static void SeeWidgets(Sights& sights);
    static void SeeMeshes(Sights& sights);

    Sights m_known;
};

}  // namespace hc
