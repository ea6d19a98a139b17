// An eye in the scene: it looks along its object's forward direction and draws the layers it is told to, onto the
// screen or into a texture. Those with a texture draw first, the others by depth.
//
// Three ways to name a point: in the world; in the viewport, from 0, 0 at the lower left of the camera's picture to
// 1, 1; on the screen, in pixels from its lower left corner. In the last two, z is the distance ahead of the eye.
#pragma once

#include <memory>
#include <optional>

#include "stage/maths/Colour.h"
#include "stage/maths/Matrix4.h"
#include "stage/objects/Component.h"
#include "stage/render/LayerMask.h"

namespace hc {

class Texture;
struct CameraView;
struct Picture;

class Camera : public Component {
public:
    // The one that looks at the scene: its object has the tag "MainCamera". None while there is none.
    static Camera* Main();
    // The one that draws this layer onto the screen, the last if there are several: for "GUI" that of the widgets.
    static Camera* Of(Layer layer);

    bool isOrthographic = false;
    float fieldOfView = 50;  // degrees from top to bottom
    float size = 1;          // orthographic: half of what is seen from top to bottom
    float nearZ = 0.3f;
    float farZ = 1000;

    int depth = 0;  // higher ones draw over lower ones
    LayerMask layers;
    Vector4 area = {0, 0, 1, 1};      // of the target: left, bottom, width, height
    std::shared_ptr<Texture> target;  // none: the screen
    bool clearsColour = true;
    bool clearsDepth = true;
    Colour background = {0, 0, 0, 1};

    Vector3 WorldToViewport(const Vector3& point) const;
    Vector3 ViewportToWorld(const Vector3& point) const;
    Vector3 WorldToScreen(const Vector3& point) const;
    Vector3 ScreenToWorld(const Vector3& point) const;

    // What it sees now, drawn at once, whether it is on or not. Empty without a draw backend.
    Picture TakePicture(int width, int height);

    Vector2 pixelSize() const;   // of its picture
    Vector2 targetSize() const;  // of the whole screen or texture, of which that is a part

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDraw(DrawList& list) override;

private:
    CameraView Look() const;
    Matrix4 view() const;
    Matrix4 projection() const;
};

// Where the main camera sees a point of the world, as a place in `parent`'s space below the widgets' camera, with z 0.
// Name plates, marks and flying numbers all stand there. None while one of the cameras is missing, and for a point
// behind the eye.
std::optional<Vector3> PointToUi(const Vector3& worldPoint, const Transform& parent);

}  // namespace hc
