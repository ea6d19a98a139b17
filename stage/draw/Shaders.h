// The ways to colour a surface, by name. A material names one:
//
//     Unlit/Texture                 as it is, tinted by "_Color"
//     Unlit/Color                   that colour alone; a picture shines through it
//     Unlit/Add                     brightens what stands behind it: sparks, glow
//     Lit/Texture                   in the scene's light
//     Lit/Gloss                     and polished, as a court's floor is
//     Lit/CutOut                    with holes where the texture is clear: nets, leaves
//     Toon/Basic, Toon/Skin         figures: soft steps of light and a bright rim
//     UI/Widget                     several textures in one mesh, and clipped by its panel
//
// Each has a twin without colours, named with "-Grey" after it; that of a figure is darker and keeps some. A material
// of a closed body gets a line around it by "_Outline": red, green, blue, and its width in metres. "_Faded" says how
// much of a solid thing, and of its shadow, has faded away: from 0 to 1.
//
// A program may define more. `surface` is the body of a function of the OpenGL ES shading language that returns the
// colour and alpha of one point. It may use:
//
//     vec4 MainTexture()            the material's picture at this point, tinted by the mesh and by "_Color"
//     u_page                        that picture itself, for who looks at several places in it
//     vec3 Lit(vec3 colour)         that colour in the scene's light
//     v_uv, v_uv2, v_colour, v_normal, v_position (in the world), u_eye
//
// and what `declarations` names: "uniform vec4 _Glow;" and "uniform sampler2D _Mask;" are filled from the material's
// slots of these names.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Name.h"
#include "base/OrderedMap.h"
#include "base/Singleton.h"
#include "stage/maths/Vector.h"

namespace hc {

struct Shader {
    std::string surface = {};
    std::string declarations = {};
    bool isAdded = false;   // blended by adding
    bool isWidget = false;  // a vertex chooses its texture, and a squeezed sprite keeps its lines
    float greyKeeps = 0;    // how much of its colour its grey twin still has

    struct Default {
        Name slot;
        Vector4 value;
    };
    std::vector<Default> defaults = {};  // for slots that the material doesn't set; others are 0
};

class Shaders : public Singleton<Shaders> {
public:
    Shaders();

    // None for an unknown name. "-Grey" after it makes no difference here.
    const Shader* Find(std::string_view name) const;
    void Define(std::string_view name, Shader shader);

    static bool IsGrey(std::string_view name) { return name.ends_with("-Grey"); }

private:
    OrderedMap<std::string, Shader> m_shaders;
};

}  // namespace hc
