/*
 * Turns the steps that an effect lists in OnPostProcess into work for the draw list. OnDraw starts
 * with an empty list, lets the effect fill it through Draw and Copy, and hands it over. Temporary
 * textures come from one pool that all effects share, and the reference counts tell which of them
 * are free.
 */
#include "stage/effects/ImageEffect.h"

#include <algorithm>

#include "base/Errors.h"
#include "stage/draw/DrawList.h"
#include "stage/objects/SceneObject.h"
#include "stage/render/Camera.h"

namespace hc {

namespace {

Vector2 PictureSize(const SceneObject& object) {
    const Camera* const camera = object.GetComponent<Camera>();
    if (!camera) throw MissingError("An image effect needs a camera on the same object.");
    return camera->targetSize();
}

}  // namespace

// Defined here because the header only declares PostProcessStep, and a vector of it needs the
// whole type to be destroyed.
ImageEffect::ImageEffect() = default;
ImageEffect::~ImageEffect() = default;

int ImageEffect::width() const {
    return static_cast<int>(PictureSize(object()).x);
}

int ImageEffect::height() const {
    return static_cast<int>(PictureSize(object()).y);
}

std::shared_ptr<Texture> ImageEffect::Temporary(int width, int height) {
    static std::vector<std::shared_ptr<Texture>> pool;
    // A count of 1 means that only the pool holds the texture. Steps hold their textures too, so
    // one that is still in a waiting step isn't handed out again.
    const auto isFree = [](const auto& texture) { return texture.use_count() == 1; };
    const auto known = std::find_if(pool.begin(), pool.end(), [&](const auto& texture) {
        // At least 1 pixel: half of a picture that is 1 pixel wide would be 0.
        return isFree(texture) && texture->width == std::max(width, 1) && texture->height == std::max(height, 1);
    });
    if (known != pool.end()) return *known;
    // A new size usually means that the camera's image has been resized. The unused textures still have the old size,
    // so they are deleted.
    std::erase_if(pool, isFree);
    const std::string name = Format("temporary {0}x{1}", std::max(width, 1), std::max(height, 1));
    return pool.emplace_back(std::make_shared<Texture>(name, std::max(width, 1), std::max(height, 1)));
}

void ImageEffect::Draw(std::shared_ptr<const Texture> from, std::shared_ptr<const Texture> to,
                       const Material& material) {
    m_steps.push_back({std::move(from), std::move(to), std::make_shared<Material>(material)});
}

void ImageEffect::Copy(std::shared_ptr<const Texture> from, std::shared_ptr<const Texture> to) {
    // All copies can share this material, since nobody can change it.
    static const auto plain = std::make_shared<const Material>();
    m_steps.push_back({std::move(from), std::move(to), plain});
}

void ImageEffect::OnDraw(DrawList& list) {
    // The last frame's list was moved away, which leaves the vector in an unspecified state.
    m_steps.clear();
    OnPostProcess();
    list.AddPostProcessSteps(object(), std::move(m_steps));
}

}  // namespace hc
