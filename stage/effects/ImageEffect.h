// Changes a camera's whole picture once it is drawn: glow, blur, a tint. It stands on the camera's object; several
// work one after the other. Each frame OnImage says in steps how the picture is made anew:
//
//     void Blur::OnImage() {
//         const auto small = Temporary(width() / 2, height() / 2);
//         Draw(picture, small, *blur);
//         Draw(small, picture, *blur);
//     }
//
// A step draws one texture into another, all of it, in the look of a material. Where that wants to look at a second
// one, it names it in a slot.
#pragma once

#include <memory>
#include <vector>

#include "stage/draw/Material.h"
#include "stage/draw/Texture.h"
#include "stage/objects/Component.h"

namespace hc {

struct ImageStep;

class ImageEffect : public Component {
public:
    ImageEffect();
    ~ImageEffect() override;

protected:
    virtual void OnImage() = 0;

    static constexpr std::nullptr_t picture = nullptr;  // the camera's own

    int width() const;  // of the picture
    int height() const;
    // Yours for this frame; others use it again in the next.
    static std::shared_ptr<Texture> Temporary(int width, int height);
    // The material is taken as it is now: it may change before the next step.
    void Draw(std::shared_ptr<const Texture> from, std::shared_ptr<const Texture> to, const Material& material);
    void Copy(std::shared_ptr<const Texture> from, std::shared_ptr<const Texture> to);

    void OnDraw(DrawList& list) final;

private:
    std::vector<ImageStep> m_steps;
};

}  // namespace hc
