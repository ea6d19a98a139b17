// Shaders: ways to colour a surface. A material refers to one by name:
//
//     Unlit/Texture                 the texture as it is, tinted by "_Color"
//     Unlit/Color                   "_Color", through which the texture shows a little
//     Unlit/Add                     brightens the background by the texture: sparks, glow
//     Lit/Texture                   the texture in the scene's light
//     Lit/Gloss                     the same, and polished, like the floor of a court
//     Lit/CutOut                    like Lit/Texture, with holes where the texture is transparent: nets, leaves
//     Toon/Basic, Toon/Skin         for figures: two tones in the light's colour, and a bright rim
//     UI/Widget                     for panels, which join widgets with different textures into one mesh
//
// Each shader has a grey variant, whose name ends with "-Grey". The grey variants of the Toon shaders are darker. That
// of Toon/Basic keeps some colour, and that of Toon/Skin keeps all of it.
//
// With any shader, a material can also set four more values. "_Outline" draws an outline around a closed mesh, which is
// one without holes: x, y and z are the outline's colour, and w is its width in metres. "_Faded" is how far an opaque
// mesh and its shadow have faded away, from 0 to 1. "_Smooth" is 1 if a closed mesh without an outline needs smooth
// edges even without multisampling. Meshes with an outline always have them. "_Closed" is 1 if a closed mesh
// without an outline should be drawn without its back faces. Meshes with an outline always are.
//
// A program may define more shaders. `surface` is the body of a GLSL ES function that returns the colour and alpha of
// one point. It may use:
//
//     vec4 MainTexture()            the material's texture at this point, tinted by the mesh and by "_Color"
//     u_page                        the sampler of that texture, for reading it at other points
//     vec3 Lit(vec3 colour)         the colour in the scene's light
//     v_uv, v_colour, v_normal, v_position (in the world), u_eye
//     v_uv2                         only inside #ifdef HAS_LIGHTMAP: the position in the lightmap
//
// It may also use what `declarations` declares: "uniform vec4 _Glow;" and "uniform sampler2D _Mask;" get the values of
// the material's slots with these names.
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
    bool isAdditive = false;   // additive blending: the colour is added to the background, instead of covering it
    bool isFigure = false;     // gets the light of figures: see v_tones in GlProgram.cpp
    bool isWidget = false;     // uses Vertex::page, and keeps a sprite sharp if it is scaled down along only one axis
    float greySaturation = 0;  // how much colour the "-Grey" variant keeps, from 0 to 1

    struct Default {
        Name slot;
        Vector4 value;
    };
    std::vector<Default> defaults = {};  // values of slots that the material doesn't set; all others are 0
};

class Shaders : public Singleton<Shaders> {
public:
    Shaders();

    // Returns nullptr for an unknown name. Ignores "-Grey" at the end of a name.
    const Shader* Find(std::string_view name) const;
    void Define(std::string_view name, Shader shader);

    static bool IsGrey(std::string_view name) { return name.ends_with("-Grey"); }

private:
    OrderedMap<std::string, Shader> m_shaders;
};

}  // namespace hc
