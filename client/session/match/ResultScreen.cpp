/*
 * Closes leftover popups, creates the result screen and passes its script the values to show.
 * Score, draw and side are read from the match, while the packet, the assist numbers and the score
 * change come from the platform's answer. The most valuable player needs both: the answer yields
 * an index, and the match's player manager finds the player for it.
 */
#include "client/session/match/ResultScreen.h"

#include <optional>

#include "client/account/MainPlayer.h"
#include "client/common/TagDef.h"
#include "client/net/Pack.h"
#include "client/resources/ResourceTag.h"
#include "client/script/LuaComponent.h"
#include "client/script/LuaTool.h"
#include "client/ui/UIManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "schema/Converter.h"
#include "schema/ids/ErrorID.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

// Returns the index of the match's most valuable player. The home team's players have the first indices.
std::optional<int> FindMostValuable(const msg::ExitGameResp& resp) {
    // The index runs on from the home list into the away list. With three home players, the second
    // away player gets 3 + 1 = 4. GetPlayerByIndex() must count in the same order.
    int index = 0;
    for (const auto* side : {&resp.home_data, &resp.away_data}) {
        for (const msg::GameData& player : *side) {
            if (player.mvp == 1) return index;
            ++index;
        }
    }
    return std::nullopt;
}

}  // namespace

bool ShowResultScreen(GameMatch& match, const MatchAnswer& answer, bool hasWon) {
    UIManager& screens = *UIManager::Current();
    for (SceneObject* const open : screens.BasePanel().children()) {
        // A message box with this tag explains why the match or a connection has ended, so it stays open.
        const bool isKept = open->tag.name() == TagDef::CrossScene;
        if (open->name == "PopupMessage" && !isKept) open->Destroy();
    }

    const SceneObject* const screen =
        screens.CreateUI("Prefab/GUI/UIChallengeResult", nullptr, ResourceTag::etUIChallengeResult);
    const LuaComponent* const script = screen ? screen->GetComponent<LuaComponent>() : nullptr;
    // When this fails, the popups have already been closed.
    if (!script || !script->table()) return false;
    const LuaTable assist = LuaTool::CreateLuaTable();
    assist.Set("assist_awards", answer.resp.assist_awards);
    assist.Set("assist_first_win_times", answer.resp.assist_first_win_times);
    assist.Set("assist_num", answer.resp.assist_num);
    script->Set("pack", answer.pack->BodyBuffer.GetByteBuffer());
    script->Set("hasBoxScore", match.KeepsBoxScore());
    const Player* const me = match.GetMainRole(MainPlayer::Instance().AccountID());
    script->Set("isAway", me && me->m_team == match.m_awayTeam.get());
    // A win needs both the match's verdict and a SUCCESS from the platform, so the script gets
    // false if the platform reports an error.
    script->Set("hasWon", hasWon && static_cast<msg::ErrorID>(answer.resp.result) == msg::ErrorID::SUCCESS);
    // A match that ended with EMT_FEW_END isn't passed on as a draw, even if IsDraw() is true.
    script->Set("isDraw", match.IsDraw() && answer.resp.exit_type != msg::ExitMatchType::EMT_FEW_END);
    script->Set("homeScore", match.m_homeScore());
    script->Set("awayScore", match.m_awayScore());
    script->Set("scoreDelta", answer.scoreDelta);
    script->Set("assistInfo", assist);
    const std::optional<int> index = FindMostValuable(answer.resp);
    // Without a flagged player, mvpRoleInfo isn't set at all.
    if (const Player* const player = index ? match.playerMgr->GetPlayerByIndex(*index) : nullptr) {
        script->Set("mvpRoleInfo", core::conv::Converter::ToOrigin(player->m_roleInfo));
    }
    return true;
}

}  // namespace hc
