// Takes what a camera sees, as a texture or as a PNG file in the folder "Picture". Without a screen there is no picture,
// and each function gives nothing.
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

// In pixels, from the lower left corner.
struct Area {
    int x = 0, y = 0, w = 0, h = 0;
};

// --- the folder
Path GetPictureCachePath(bool create);
std::string GetPictureName();  // from the time of day
std::string GetPicturePath();
void ClearPictureCachePath();

// --- textures, which their taker gives back to the RenderCache
// That part of the camera's picture, drawn at that size.
std::shared_ptr<Texture> Screenshot(Camera& camera, const Area& area, int screenWidth, int screenHeight);
// All of it, 1280 pixels wide.
std::shared_ptr<Texture> Screenshot(Camera& camera);
std::string EncodeToPng(const Texture& texture);

// --- files
std::string SaveTexture(const Texture& texture);
Path ScreenshotAndSave(Camera& camera, const Area& area, int screenWidth, int screenHeight);
// What the widgets' camera shows at the end of this frame.
void Screenshot(std::function<void(const Path&)> callBack);

}  // namespace ScreenShotUtil

}  // namespace hc
