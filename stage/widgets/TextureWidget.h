// A widget that shows a texture of its own: an image from the internet, or what a camera draws. Without a texture it is
// a plain surface in its colour.
#pragma once

#include <memory>

#include "stage/widgets/Sprite.h"

namespace hc {

class TextureWidget : public Widget {
public:
    const std::shared_ptr<const Texture>& texture() const { return m_texture; }
    void set_texture(const std::shared_ptr<const Texture>& texture);
    // The part of the texture that is shown: left, top, width and height, each from 0 to 1.
    const Vector4& uvRect() const { return m_uvRect; }
    void set_uvRect(const Vector4& rect);
    Flip flip() const { return m_flip; }
    void set_flip(Flip flip);

    void MakePixelPerfect() override;
    void BuildQuads(std::vector<WidgetQuad>& filled) const override;

private:
    std::shared_ptr<const Texture> m_texture;
    Vector4 m_uvRect = {0, 0, 1, 1};
    Flip m_flip = Flip::None;
};

}  // namespace hc
