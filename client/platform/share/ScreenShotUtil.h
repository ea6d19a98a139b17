// Saves what a camera sees, as a texture or as a PNG file in the folder "Picture". Without a draw backend there is no
// image, and the functions return nullptr or nullopt.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace hc {

class Camera;
class Texture;

namespace ScreenShotUtil {

using Path = std::optional<std::string>;

// A part of an image in pixels, with the origin in the lower left corner.
struct Area {
    int x = 0, y = 0, w = 0, h = 0;
};

// --- the folder "Picture"
Path GetPictureCachePath(bool create);
std::string GetPictureName();  // the current date and time, with ".png"
std::string GetPicturePath();
void ClearPictureCachePath();

// --- textures. The caller gives them back to the RenderCache.
// Renders what the camera sees, at the given size, and returns the part in `area`.
std::shared_ptr<Texture> Screenshot(Camera& camera, const Area& area, int screenWidth, int screenHeight);
// Returns everything that the camera sees, as an image 1280 pixels wide.
std::shared_ptr<Texture> Screenshot(Camera& camera);
std::string EncodeToPng(const Texture& texture);

// --- files
std::string SaveTexture(const Texture& texture);
Path ScreenshotAndSave(Camera& camera, const Area& area, int screenWidth, int screenHeight);
// Saves what the UI camera shows at the end of this frame.
void Screenshot(std::function<void(const Path&)> callBack);

}  // namespace ScreenShotUtil

}  // namespace hc
