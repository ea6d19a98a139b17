/*
 * Renders a camera into a picture, cuts out an area, moves the pixels into a texture from the
 * RenderCache, and can write that as a PNG file named after the current time. ScreenshotAndSave()
 * does all this at once, while the Screenshot() that takes a callback starts a routine for the UI
 * camera. Both end in SaveAndFree(), which gives the texture back.
 */
#include "client/platform/share/ScreenShotUtil.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Files.h"
#include "client/common/GlobalConst.h"
#include "client/common/Scheduler.h"
#include "client/platform/WallTime.h"
#include "client/resources/pools/RenderCache.h"
#include "client/ui/CatchAndLog.h"
#include "client/ui/UIManager.h"
#include "stage/draw/Picture.h"
#include "stage/draw/Texture.h"
#include "stage/objects/World.h"
#include "stage/render/Camera.h"
#include "stage/touch/UICamera.h"

namespace hc::ScreenShotUtil {

namespace {

namespace fs = std::filesystem;

Path SaveAndFree(std::shared_ptr<Texture> texture) {
    if (!texture) return std::nullopt;
    // Only the saving is wrapped, so that a failure there doesn't skip FreeTexture() below.
    const Path path = CatchAndLog([&]() -> Path { return SaveTexture(*texture); });  // nullopt if the disk is full
    RenderCache::Instance().FreeTexture(std::move(texture));
    return path;
}

Path CaptureWidgets() {
    // There may be no UIManager, no UI camera or no Camera component on its object. Each case ends
    // in nullopt.
    const UIManager* const screens = UIManager::Current();
    Camera* const camera =
        screens && screens->m_uiCamera ? screens->m_uiCamera->object().GetComponent<Camera>() : nullptr;
    try {
        return camera ? SaveAndFree(Screenshot(*camera)) : std::nullopt;
    } catch (const std::exception& exception) {
        Debug::LogException(exception);  // caught here, so that the callback is still called
        return std::nullopt;
    }
}

// Takes the callback by value, because the routine goes on after Screenshot() has returned, and a
// reference would dangle.
Routine Capture(std::function<void(const Path&)> callBack) {
    co_await EndOfFrame();
    const Path path = CaptureWidgets();
    if (path) {
        Debug::LogFormat("File : {0}", *path);
    } else {
        Debug::LogFormat("{0} Not Exists", GetPictureName());
    }
    if (callBack) callBack(path);
}

}  // namespace

// --- the folder "Picture"

Path GetPictureCachePath(bool create) {
    const fs::path folder = GlobalConst::PersistentDataPath() / "Picture";
    // Does nothing if the folder exists, and throws if it can't be made. Without `create`, a
    // folder that doesn't exist gives nullopt.
    if (create) fs::create_directories(folder);
    return fs::is_directory(folder) ? Path(folder.string()) : std::nullopt;
}

std::string GetPictureName() {
    // The largest unit comes first, so sorting the names also sorts the pictures by time.
    return WallTime::Text(WallTime::Now(), "%Y_%m_%d_%H_%M_%S.png");
}

std::string GetPicturePath() {
    return GetPictureCachePath(true).value() + "/" + GetPictureName();
}

void ClearPictureCachePath() {
    const Path folder = GetPictureCachePath(false);
    if (!folder) return;
    for (const fs::directory_entry& entry : fs::directory_iterator(*folder)) {
        if (!entry.is_directory()) fs::remove(entry);
    }
}

// --- textures

std::shared_ptr<Texture> Screenshot(Camera& camera, const Area& area, int screenWidth, int screenHeight) {
    const Picture whole = camera.TakePicture(screenWidth, screenHeight);
    // `area` counts from the bottom, but Part() from the top. In an image 720 high, an area with y
    // = 100 and h = 200 starts at row 720 - 100 - 200 = 420.
    Picture part = whole.Part(area.x, screenHeight - area.y - area.h, area.w, area.h);
    // Checked before GetTexture(), so that no texture is taken from the cache that nobody would
    // give back.
    if (part.pixels.empty()) return nullptr;
    const std::shared_ptr<Texture> texture = RenderCache::Instance().GetTexture(part.width, part.height);
    texture->EditPixels() = std::move(part.pixels);
    texture->MarkChanged();
    return texture;
}

std::shared_ptr<Texture> Screenshot(Camera& camera) {
    constexpr int kWidth = 1280;
    const Vector2 screen = World::Instance().screenSize;
    // Keeps the screen's proportions: 2400 x 1080 gives 1280 * 1080 / 2400 = 576. The lower limit
    // of 1 prevents a division by zero if the screen has no width yet.
    const auto height = static_cast<int>(kWidth * screen.y / std::max(screen.x, 1.0f));
    return Screenshot(camera, {0, 0, kWidth, height}, kWidth, height);
}

std::string EncodeToPng(const Texture& texture) {
    if (texture.format != Texture::Format::Colour || !texture.hasPixels()) {
        throw ArgumentError(Format("The texture {0} has no pixels to save.", texture.name));
    }
    // The picture must take the pixels before FreePixels() drops them from the texture. The
    // encoding then needs only the picture.
    const Picture picture = {texture.width, texture.height, texture.pixels()};
    texture.FreePixels();
    return picture.ToPng();
}

// --- files

std::string SaveTexture(const Texture& texture) {
    // Errors leave this function as exceptions, from the folder, the encoding or the writing.
    // SaveAndFree() turns them into nullopt.
    const std::string path = GetPicturePath();
    ReplaceFile(path, EncodeToPng(texture));
    Debug::LogFormat("SaveTexture : {0}", path);
    return path;
}

Path ScreenshotAndSave(Camera& camera, const Area& area, int screenWidth, int screenHeight) {
    return SaveAndFree(Screenshot(camera, area, screenWidth, screenHeight));
}

void Screenshot(std::function<void(const Path&)> callBack) {
    Scheduler::Instance().StartRoutine(Capture(std::move(callBack)));
}

}  // namespace hc::ScreenShotUtil
