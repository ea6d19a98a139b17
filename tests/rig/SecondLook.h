// Nothing may be drawn before it is ready: a card without its words, a figure that has no pose yet, a button that goes
// at once. The next frame tells. So whenever something new has been drawn, this plays one more frame, in which no time
// passes, and looks again. What was new must look as it did; and a screen that was new must have been whole.
//
// `playtest NAME --twice` does so on the whole way of any playtest.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/Ref.h"

namespace hc {

class SceneObject;

class SecondLook {
public:
    // After a frame. Tells of each thing that was half built, with what was wrong with it. Behind a loading screen that
    // covers all, nothing counts.
    std::vector<std::string> Look();

private:
    // One thing on the screen: its places, and how it is painted.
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
