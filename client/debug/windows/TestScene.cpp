/*
 * Toggles parts of the match's scene from a small window. OnUpdate() opens and closes the window,
 * and OnWindow() draws a button for each part. A click flips the part's flag, which is then
 * applied to the view or to the lights; without a click, nothing is applied.
 */
#include "client/debug/windows/TestScene.h"

#include "client/debug/log/Controls.h"
#include "client/views/MatchView.h"
#include "client/views/court/SceneView.h"
#include "stage/objects/World.h"
#include "stage/render/Light.h"
#include "stage/touch/TouchInput.h"

namespace hc::ClientGame {

namespace {

// Draws a button that toggles `isOn`. Returns whether `isOn` has changed.
bool ShowHideButton(std::string_view label, bool& isOn, bool isPossible = true) {
    // ImGui takes the ID from "###" onwards, so the button remains the same widget while its
    // visible text switches.
    const std::string text = Format(label, isOn ? "隐藏" : "显示") + "###" + std::string(label);
    if (!ImGui::Button(text.c_str(), {-1, 0}) || !isPossible) return false;
    isOn = !isOn;
    return true;
}

}  // namespace

void TestScene::OnUpdate(const StageTime& time) {
    const TouchInput& input = TouchInput::Instance();
    // If both buttons stay down, the window toggles again after more than a second: at 10.0 s, for
    // example, and then just after 11.0 s.
    if (!input.IsHeld(Key::MouseLeft) || !input.IsHeld(Key::MouseRight) || time.realNow - CoolDown_ <= 1) return;
    m_IsShowUI = !m_IsShowUI;
    CoolDown_ = time.realNow;
}

void TestScene::OnWindow() {
    if (!m_IsShowUI) return;
    constexpr float kWidth = 200;
    MatchView* const match = MatchView::Current();
    SceneView* const scene = match ? match->sceneView() : nullptr;
    ImGui::SetNextWindowPos({(ImGui::GetIO().DisplaySize.x - kWidth) / 2, 0});
    ImGui::SetNextWindowSize({kWidth, 0});
    ImGui::Begin("TestScene", nullptr, ImGuiWindowFlags_NoResize);
    // The pointer doubles as `isPossible`: without a scene, a click changes nothing and the null
    // pointer isn't used.
    if (ShowHideButton("{0}观众", m_IsShowNpc, scene)) scene->ShowAudiences(m_IsShowNpc);
    if (ShowHideButton("{0}玩家", m_IsShowPlayer, match)) match->ShowPlayers(m_IsShowPlayer);
    if (ShowHideButton("{0}观众影子", m_IsShowNpcShadow, scene)) scene->ShowAudiencesShadows(m_IsShowNpcShadow);
    if (ShowHideButton("{0}实际影子", m_IsShowRuntimeShadow)) {
        for (Light* const light : World::Instance().FindComponents<Light>()) {
            light->shadows = m_IsShowRuntimeShadow ? LightShadows::Hard : LightShadows::None;
        }
    }
    if (ShowHideButton("{0}灯光", m_IsShowLight)) {
        for (Light* const light : World::Instance().FindComponents<Light>()) light->set_enabled(m_IsShowLight);
    }
    ImGui::End();
}

}  // namespace hc::ClientGame
