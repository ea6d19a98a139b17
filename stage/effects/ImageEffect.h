// Post-processing: changes a camera's whole image after it is drawn (glow, blur, a tint). Add it to the camera's
// object; several effects run one after the other. In each frame OnPostProcess lists the steps that create the new
// image:
//
//     void Blur::OnPostProcess() {
//         const auto small = Temporary(width() / 2, height() / 2);
//         Draw(picture, small, *blur);
//         Draw(small, picture, *blur);
//     }
//
// A step draws one whole texture into another with a material. If the material needs a second texture, set it in one of
// the material's slots.
#pragma once

#include <memory>
#include <vector>

#include "stage/draw/Material.h"
#include "stage/draw/Texture.h"
#include "stage/objects/Component.h"

namespace hc {

struct PostProcessStep;

class ImageEffect : public Component {
public:
    ImageEffect();
    ~ImageEffect() override;

protected:
    virtual void OnPostProcess() = 0;

    static constexpr std::nullptr_t picture = nullptr;  // stands for the camera's image in Draw and Copy

    int width() const;  // of the whole screen or texture into which the camera draws, in pixels
    int height() const;
    // Returns a texture that you can use during this frame. In the next frame it is reused for something else.
    static std::shared_ptr<Texture> Temporary(int width, int height);
    // Adds a step with a copy of `material`. So you can change `material` for the next step without affecting this one.
    void Draw(std::shared_ptr<const Texture> from, std::shared_ptr<const Texture> to, const Material& material);
    void Copy(std::shared_ptr<const Texture> from, std::shared_ptr<const Texture> to);

    void OnDraw(DrawList& list) final;

private:
    std::vector<PostProcessStep> m_steps;
};

}  // namespace hc
