#include "client/app/GameMatchFactoryEx.h"

#include "client/common/Texts.h"
#include "client/views/modes/MatchView_BullFight.h"
#include "client/views/modes/MatchView_GrabPoint.h"
#include "client/views/modes/MatchView_GrabZone.h"
#include "client/views/modes/MatchView_MassBall.h"
#include "client/views/modes/MatchView_Storm.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/modes/GameMatch_BlockStorm.h"
#include "matchcore/engine/modes/GameMatch_BullFight.h"
#include "matchcore/engine/modes/GameMatch_GrabZone.h"
#include "matchcore/engine/modes/GameMatch_ReboundStorm.h"
#include "matchcore/players/Player.h"

namespace hc {

namespace {

template <class View, class Mode = GameMatch>
std::unique_ptr<MatchView> ViewOf(GameMatch& match) {
    return std::make_unique<View>(dynamic_cast<Mode&>(match));
}

}  // namespace

GameMatchFactoryEx* GameMatchFactoryEx::Instance() {
    return dynamic_cast<GameMatchFactoryEx*>(&GameMatchFactory::Instance());
}

std::unique_ptr<MatchView> GameMatchFactoryEx::CreateMatchView(GameMatch& match) const {
    using enum core::MatchType;
    switch (match.matchType()) {
        case MT_NORMAL:
        case MT_1V1PLUS:
            return ViewOf<MatchView>(match);
        case MT_REBOUND_STORM:
            return ViewOf<MatchView_ReboundStorm, GameMatch_ReboundStorm>(match);
        case MT_BLOCK_STORM:
            return ViewOf<MatchView_BlockStorm, GameMatch_BlockStorm>(match);
        case MT_MASSBALL:
            return ViewOf<MatchView_MassBall>(match);
        case MT_GRABZONE:
            return ViewOf<MatchView_GrabZone, GameMatch_GrabZone>(match);
        case MT_GRABPOINT:
            return ViewOf<MatchView_GrabPoint, GameMatch_GrabPoint>(match);
        case MT_BULLFIGHT:
            return ViewOf<MatchView_BullFight, GameMatch_BullFight>(match);
        default:
            Debug::LogErrorFormat("没有对应MatchType:{0}的MatchView类", match.matchType());
            return nullptr;
    }
}

void GameMatchFactoryEx::OnPlayersCreated(GameMatch& match) {
    if (match.leagueType() != core::LeagueType::LT_ROOM) return;
    for (Player* player : *match.playerMgr) {
        if (!player->isNPC() || !player->isNPCDataSource()) continue;
        const cfg::core::NPCConfig* row = match.tables->npcs.GetConfigData(player->m_id());
        if (!row) continue;
        const std::string position = EnumText(static_cast<core::PositionType>(row->position));  // "PT_PF"
        player->m_name = CommonFunction::GetConstString(position.substr(position.find('_') + 1)) +
                         CommonFunction::GetConstString("STR_NPC");
    }
}

}  // namespace hc
