// Components in the XML template of a show, such as the opening or a goal celebration. They set how long the show
// lasts, where the players stand and which clips they play.
#pragma once

#include <string>

#include "stage/objects/Component.h"

namespace hc {

class Camera;

// Marks where a player stands during a show, and which clip he plays.
class UResultPose : public Component {
public:
    int side = 0;      // 0 is the home team
    int idx = 0;       // index within the team; in a goal show, the poses are sorted by it
    std::string pose;  // name of the clip; empty for no pose
    std::string next;  // name of the clip that follows it; if empty, he keeps the last pose
    bool withBall = false;
};

// The settings of a track. Belongs on a child object of the show. The child's name must contain "Track".
class UTrack : public Component {
public:
    float time = 0;  // seconds
    // The camera for the screenshot that covers the cut at the end of the show (see FlyingScreenshot).
    Ref<Camera> ScreenShotCam;
};

// How long the camera flies at the end of a match, in seconds.
class UPathTime : public Component {
public:
    float time = 0;
};

}  // namespace hc
