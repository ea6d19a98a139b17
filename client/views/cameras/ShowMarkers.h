// What the template of a show is made of, beside paths and cameras: how long it lasts, and who stands where.
#pragma once

#include <string>

#include "stage/objects/Component.h"

namespace hc {

class Camera;

// A player stands where its object is, and plays a clip.
class UResultPose : public Component {
public:
    int side = 0;      // 0 is the home team
    int idx = 0;       // within the team; in a goal show, the order of the poses
    std::string pose;  // empty for none
    bool withBall = false;
};

// On a child whose name contains "Track".
class UTrack : public Component {
public:
    float time = 0;             // seconds
    Ref<Camera> ScreenShotCam;  // its last picture flies away when the show is over
};

// How long the camera of an ending flies.
class UPathTime : public Component {
public:
    float time = 0;
};

}  // namespace hc
