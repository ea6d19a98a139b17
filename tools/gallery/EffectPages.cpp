// Code for the pages with particles, paths and windows for developers. Everything else is in their templates.
#include <imgui.h>

#include "base/Format.h"
#include "stage/draw/DrawList.h"
#include "stage/draw/Shaders.h"
#include "stage/effects/ImageEffect.h"
#include "stage/effects/ParticleSystem.h"
#include "stage/effects/Path.h"
#include "stage/objects/World.h"
#include "stage/render/Camera.h"
#include "stage/tools/DeveloperWindow.h"

namespace hc {

// Defined in CourtPage.cpp. The pages below call it on the "Court" object inside their own
// template.
void FillCourt(SceneObject& page);

namespace {

// A bloom effect: what is bright glows beyond its edges.
class Glow : public ImageEffect {
public:
    // Read anew for each picture, so the slider in TryOutWindow takes effect at once. At 0 the
    // last pass adds nothing.
    float strength = 0.4f;

protected:
    // Defines the three shaders that OnPostProcess later picks by name; the names there must match
    // these.
    void OnCreated() override {
        // Keeps only what exceeds 0.8 in a channel: 0.9 becomes 0.4, 1 becomes 0.8, and 0.8 or
        // less becomes black.
        Shaders::Instance().Define("Gallery/Bright", {.surface = R"(
            vec3 colour = MainTexture().rgb;
            return vec4(max(colour - 0.8, 0.0) * 4.0, 1.0);)",
                                                      .defaults = kWhite});
        // Blurs along one direction, given by _Step. The weights are 0.2 in the middle and 0.148,
        // 0.116, 0.084 and 0.052 on each side, which add up to 1, so the blur doesn't change the
        // overall brightness. If you change one, adjust the others.
        Shaders::Instance().Define("Gallery/Blur", {.surface = R"(
            vec3 sum = texture(u_page, v_uv).rgb * 0.2;
            for (int i = 1; i <= 4; ++i) {
                vec2 aside = _Step.xy * (float(i) * 1.6);
                sum += (texture(u_page, v_uv + aside).rgb + texture(u_page, v_uv - aside).rgb) * (0.18 - 0.032 * float(i));
            }
            return vec4(sum, 1.0);)",
                                                    .declarations = "uniform vec4 _Step;"});
        Shaders::Instance().Define("Gallery/Sum", {.surface = R"(
            vec4 colour = MainTexture();
            return vec4(colour.rgb + texture(_Glow, v_uv).rgb * _Strength.x, colour.a);)",
                                                   .declarations = "uniform sampler2D _Glow; uniform vec4 _Strength;",
                                                   .defaults = kWhite});
    }

    // The bright parts go from `picture` to `one`, are blurred sideways into `other` and upright
    // back into `one`, and are then added to the picture. Two directions with 9 samples each
    // replace a square of 81.
    void OnPostProcess() override {
        // At a quarter of the size the passes touch a sixteenth of the pixels, and the blur's
        // reach of 6.4 texels covers about 26 pixels of the full picture.
        const int smallWidth = width() / 4;
        const int smallHeight = height() / 4;
        const auto one = Temporary(smallWidth, smallHeight);
        const auto other = Temporary(smallWidth, smallHeight);
        Material material;
        material.shader = "Gallery/Bright";
        Draw(picture, one, material);
        material.shader = "Gallery/Blur";
        material.SetValue(Name("_Step"), {1.0f / static_cast<float>(smallWidth), 0, 0, 0});
        Draw(one, other, material);
        material.SetValue(Name("_Step"), {0, 1.0f / static_cast<float>(smallHeight), 0, 0});
        Draw(other, one, material);
        material.shader = "Gallery/Sum";
        material.SetTexture(Name("_Glow"), one);
        material.SetValue(Name("_Strength"), {strength, 0, 0, 0});
        Draw(picture, picture, material);
    }

private:
    // OnPostProcess sets no _Color, so the shaders that list this default get white. Blur reads
    // u_page itself and doesn't list it.
    static inline const std::vector<Shader::Default> kWhite = {{Name("_Color"), {1, 1, 1, 1}}};
};

class TryOutWindow : public DeveloperWindow {
public:
    // Set by FillTools. Without it, the window leaves out the glow slider.
    Ref<Glow> glow;

protected:
    void OnWindow() override {
        World& world = World::Instance();
        const Vector2 screen = world.screenSize;
        // FirstUseEver applies these values only while ImGui has no stored place for the window,
        // so it stays where a developer drags it.
        ImGui::SetNextWindowPos({screen.x * 0.03f, screen.y * 0.05f}, ImGuiCond_FirstUseEver);
        ImGui::SetNextWindowSize({screen.x * 0.36f, screen.y * 0.82f}, ImGuiCond_FirstUseEver);
        ImGui::Begin("Try out  试一试");
        float timeScale = static_cast<float>(world.timeScale);
        // The slider works on a float copy, which is written back only when it was moved.
        // Otherwise the world's own value stays untouched.
        if (ImGui::SliderFloat("pace", &timeScale, 0, 3)) world.timeScale = timeScale;
        if (glow) ImGui::SliderFloat("glow", &glow->strength, 0, 2);
        ImGui::Separator();
        ShowParticles();
        ImGui::End();
    }

private:
    void ShowParticles() {
        size_t living = 0;
        for (ParticleSystem* system : World::Instance().FindComponents<ParticleSystem>()) {
            living += system->livingCount();
            // Each system shows the same labels, such as "gravity", and ImGui tells widgets apart
            // by label. The pushed ID keeps one system's slider from acting for another's.
            ImGui::PushID(system);
            if (ImGui::CollapsingHeader(system->object().name.c_str(), ImGuiTreeNodeFlags_DefaultOpen)) {
                ImGui::Text("%zu alive", system->livingCount());
                ImGui::SameLine();
                if (ImGui::Button(system->isPlaying() ? "Stop" : "Play"))
                    system->isPlaying() ? system->Stop() : system->Play();
                ImGui::SliderFloat("gravity", &system->gravity, -1, 2);
            }
            ImGui::PopID();
        }
        m_counts.push_back(static_cast<float>(living));
        // Drops the oldest count, so the plot shows the last 200 calls, oldest on the left.
        if (m_counts.size() > 200) m_counts.erase(m_counts.begin());
        ImGui::PlotLines("alive", m_counts.data(), static_cast<int>(m_counts.size()), 0, nullptr, 0, 500, {0, 60});
    }

    std::vector<float> m_counts;
};

}  // namespace

// The template must contain the objects named here, since the results of the searches are used
// unchecked. The ball takes 1.6 seconds for the path "Shot" and then starts again.
void FillEffects(SceneObject& page) {
    FillCourt(*page.FindDeep("Court"));
    page.FindDeep("Camera")->AddComponent<Glow>();
    const Path& shot = *page.FindDeep("Shot")->GetComponent<Path>();
    TweenPath& flight = TweenPath::Begin(*page.FindDeep("Flying ball"), 1.6f, shot.worldNodes());
    flight.nodes = shot.worldNodes();
    flight.looksAhead = false;
    flight.style = TweenStyle::Loop;
}

// Moves the camera along the path "Flight" in 9 seconds and then back again, while it keeps
// looking at the object "Look".
void FillFlight(SceneObject& page) {
    FillCourt(*page.FindDeep("Court"));
    SceneObject& camera = *page.FindDeep("Camera");
    const std::vector<Vector3> nodes = page.FindDeep("Flight")->GetComponent<Path>()->worldNodes();
    TweenPath& flight = TweenPath::Begin(camera, 9, nodes);
    flight.lookAt = page.FindDeep("Look");
    flight.ease = Ease::InOut;
    flight.style = TweenStyle::PingPong;
}

void FillTools(SceneObject& page) {
    // Must come first, as it adds the Glow that is looked up below.
    FillEffects(page);
    TryOutWindow& window = page.AddComponent<TryOutWindow>();
    window.glow = page.FindDeep("Camera")->GetComponent<Glow>();
}

}  // namespace hc
