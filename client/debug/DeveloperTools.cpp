#include "client/debug/DeveloperTools.h"

#include "client/common/Util.h"
#include "client/debug/CheatHandler.h"
#include "client/debug/ConfigTest.h"
#include "client/debug/DebuggerEx.h"
#include "client/debug/log/Controls.h"
#include "client/debug/log/ErrorDisplay.h"
#include "client/debug/log/GuiConsole.h"
#include "client/debug/windows/HUDFPS.h"
#include "client/debug/windows/MatchReplayMenu.h"
#include "client/debug/windows/SolutionSet.h"
#include "client/debug/windows/TestScene.h"
#include "client/debug/windows/Watchers.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXChunkDefine.h"
#include "client/session/Client.h"
#include "stage/effects/Gizmos.h"
#include "stage/objects/SceneObject.h"

namespace hc {

void DeveloperTools::OnCreated() {
    object().staysAcrossScenes = true;
    MakeConsole();
    m_file.Init();
    m_port.emplace().StartNetService();
}

void DeveloperTools::OnDestroyed() {
    m_subscriptions.clear();
    m_port.reset();
    m_file.CloseStreamWriter();
}

void DeveloperTools::MakeConsole() {
    ErrorDisplay& console = object().AddComponent<ErrorDisplay>();
    object().AddComponent<ClientGame::TestScene>();
    m_subscriptions.push_back(
        console.onScript.Add([](const std::string& line) { QXChunkDefine::scripts().DoString(line); }));
    m_subscriptions.push_back(console.onPause.Add([](bool pause) { Client::Current()->set_pause(pause); }));
    m_subscriptions.push_back(Util::Settings::Instance().onStackTrace.Add([&console](std::string_view trace) {
        // Skips the stack trace of a script error, since it was already logged together with the error's message.
        if (trace.empty() || trace.find(LoggerCoreAdapter::kTraceback) != trace.npos) return;
        if (console.enabled()) console.SupplementLastLogStackTrace(Format("\n{0}", trace));
    }));
}

template <class Tool>
Tool* DeveloperTools::Offer(const char* label) {
    SceneObject* const living = object().Find(label);
    bool isOn = living != nullptr;
    if (!ImGui::Checkbox(label, &isOn)) return nullptr;
    if (isOn) return &SceneObject::Create(label, &object()).AddComponent<Tool>();
    living->Destroy();
    return nullptr;
}

void DeveloperTools::OnWindow() {
    ImGui::SetNextWindowPos({ImGui::GetIO().DisplaySize.x * 0.32f, 0}, ImGuiCond_Once);
    ImGui::SetNextWindowCollapsed(true, ImGuiCond_Once);
    if (ImGui::Begin("Tools", nullptr, ImGuiWindowFlags_AlwaysAutoResize)) {
        if (ImGui::Button("GM panel")) CheatHandler::Open();
        Offer<HUDFPS>("Frame rate");
        Offer<Watchers>("Watchers");
        if (DebuggerEx* const debugger = DebuggerEx::Instance()) {
            bool isOn = debugger->EnableDebugMsg;
            if (ImGui::Checkbox("Shapes and messages", &isOn)) debugger->Switch(isOn);
        }
        ImGui::Checkbox("Sectors of the AI", &Gizmos::Instance().isWanted);
        Offer<SolutionSet>("Shot flights");
        Offer<solutionSectorDisplay>("Shot sector");
        Offer<MatchReplayMenu>("Replays");
        if (GuiConsole* const console = Offer<GuiConsole>("Simple console")) console->Visible = true;
        ImGui::Checkbox("Scene", &object().GetComponent<ClientGame::TestScene>()->m_IsShowUI);
        Offer<ConfigTest>("Table keys P C H M G O");
    }
    ImGui::End();
}

}  // namespace hc
