// Components in the template of a show, beside its paths and cameras: how long it lasts, and who stands where.
#pragma once

#include <string>

#include "stage/objects/Component.h"

namespace hc {

class Camera;

// Marks where a player stands during a show, and which clip he plays.
class UResultPose : public Component {
public:
    int side = 0;      // 0 is the home team
    int idx = 0;       // index within the team; in a goal show, the order of the poses
    std::string pose;  // name of the clip; empty for no pose
    bool withBall = false;
};

// The settings of a track. Belongs on a child object of the show, whose name must contain "Track".
class UTrack : public Component {
public:
    float time = 0;             // seconds
    Ref<Camera> ScreenShotCam;  // camera whose last picture flies away when the show is over
};

// How long the camera flies at the end of a match, in seconds.
class UPathTime : public Component {
public:
    float time = 0;
};

}  // namespace hc
