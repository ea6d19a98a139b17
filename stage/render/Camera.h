// A camera. It looks along its object's forward direction, and draws the layers chosen in `layers` onto the screen or
// into a texture. Cameras with a texture draw first. Both kinds draw in ascending order of `depth`.
//
// There are three coordinate systems: the world; the viewport, from 0, 0 at the lower left of the camera's image to 1,
// 1; and the screen, in pixels from its lower left corner. In the last two, z is the distance ahead of the camera.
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
    // Returns the camera that is on and whose object has the tag "MainCamera". nullptr if there is none.
    static Camera* Main();
    // Returns the camera that draws this layer onto the screen: for "GUI", the camera of the widgets. If there are
    // several, returns the one with the highest `depth`. nullptr if there is none.
    static Camera* Of(Layer layer);

    bool isOrthographic = false;
    float fieldOfView = 50;  // degrees from top to bottom
    float size = 1;          // orthographic: half the height that is visible, in metres
    float nearZ = 0.3f;
    float farZ = 1000;

    int depth = 0;  // higher ones draw over lower ones
    LayerMask layers;
    Vector4 area = {0, 0, 1, 1};      // part of the target: left, bottom, width, height, from 0 to 1
    std::shared_ptr<Texture> target;  // nullptr: the screen
    bool clearsColour = true;
    bool clearsDepth = true;
    Colour background = {0, 0, 0, 1};

    Vector3 WorldToViewport(const Vector3& point) const;
    Vector3 ViewportToWorld(const Vector3& point) const;
    Vector3 WorldToScreen(const Vector3& point) const;
    Vector3 ScreenToWorld(const Vector3& point) const;

    // Draws what the camera sees now, even if it is off, and returns the image. The image is empty if there is no draw
    // backend.
    Picture TakePicture(int width, int height);

    Vector2 pixelSize() const;   // size of the camera's image
    Vector2 targetSize() const;  // size of the whole screen or texture

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDraw(DrawList& list) override;

private:
    CameraView Look() const;
    Matrix4 view() const;
    Matrix4 projection() const;
};

// Returns where a widget must lie to cover this point of the world in the main camera's image: a position in `parent`'s
// space, with z 0. Name plates, marks and flying numbers use it. Returns nullopt if a camera is missing, or the point
// is behind the main camera.
std::optional<Vector3> PointToUi(const Vector3& worldPoint, const Transform& parent);

}  // namespace hc
