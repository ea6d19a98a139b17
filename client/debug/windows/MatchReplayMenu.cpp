/*
 * Follows the client's current match and passes the clicks on three buttons to the MatchReplayer.
 * OnUpdate() initializes or closes the replayer when the match pointer changes, and OnWindow()
 * calls it directly.
 */
#include "client/debug/windows/MatchReplayMenu.h"

#include "client/debug/log/Controls.h"
#include "client/session/Client.h"
#include "client/session/match/MatchReplayer.h"

namespace hc {

void MatchReplayMenu::OnUpdate(const StageTime&) {
    const GameMatch* const match = Client::Current()->mCurMatch();
    // Without this check, Initialize() would run again in each frame of a match, and Close() in
    // each frame without one.
    if (match == _match) return;
    _match = match;
    if (match) {
        MatchReplayer::Instance().Initialize(*match, true);
    } else {
        MatchReplayer::Instance().Close();
    }
}

void MatchReplayMenu::OnWindow() {
    const float inch = controls::Inch();
    const ImVec2 button = {inch * 0.7f, inch * 0.3f};
    MatchReplayer& replayer = MatchReplayer::Instance();
    ImGui::SetNextWindowPos({inch * 0.6f, 0});
    ImGui::Begin("Replays", nullptr, controls::kBare | ImGuiWindowFlags_AlwaysAutoResize);
    if (ImGui::Button("Save", button)) replayer.Save();
    if (ImGui::Button("Load", button)) replayer.Load();
    if (ImGui::Button("Replay", button)) replayer.Replay();
    ImGui::End();
}

}  // namespace hc
