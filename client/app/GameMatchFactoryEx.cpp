/*
 * Chooses the rules and the view of a match by its type. CreateMatch() builds the GameMatch and
 * leaves types without a case here to the base factory. CreateMatchView() later reads the type
 * from the finished match and wraps that match in a view. The two switches must agree, because
 * most views need one particular subclass of GameMatch.
 */
#include "client/app/GameMatchFactoryEx.h"

#include "client/common/Texts.h"
#include "client/practice/match/GameMatch_Practise.h"
#include "client/practice/match/MatchView_Practise.h"
#include "client/practice/oneonone/GameMatch_Guide1ON1.h"
#include "client/practice/oneonone/MatchView_Guide1On1.h"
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

// Builds a View on the match, cast to the class that the view's constructor takes. The cast is to
// a reference, so a match of another class throws std::bad_cast instead of giving nullptr. With
// the default Mode the cast is to GameMatch itself and can't fail.
template <class View, class Mode = GameMatch>
std::unique_ptr<MatchView> ViewOf(GameMatch& match) {
    return std::make_unique<View>(dynamic_cast<Mode&>(match));
}

}  // namespace

GameMatchFactoryEx* GameMatchFactoryEx::Instance() {
    // Casts a pointer, so another installed factory gives nullptr rather than an exception.
    // MatchPresenter::Begin() relies on this and then starts no view.
    return dynamic_cast<GameMatchFactoryEx*>(&GameMatchFactory::Instance());
}

std::unique_ptr<GameMatch> GameMatchFactoryEx::CreateMatch(std::unique_ptr<MatchConfig> config) {
    using enum core::MatchType;
    switch (config->matchType()) {
        // These three types share one class here, and must also share a case in CreateMatchView(),
        // which casts their match to GameMatch_Practise.
        case MT_NEWPLAYER:
        case MT_SPECALTRIN:
        case MT_SKILLGUIDE:
            return std::make_unique<GameMatch_Practise>(std::move(config));
        case MT_FREEPRACTICE:
            return std::make_unique<GameMatch_FreePractice>(std::move(config));
        case MT_GAMEGUIDE1ON1:
            return std::make_unique<GameMatch_Guide1ON1>(std::move(config));
        default:
            return GameMatchFactory::CreateMatch(std::move(config));
    }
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
        case MT_NEWPLAYER:
        case MT_SPECALTRIN:
        case MT_SKILLGUIDE:
            return ViewOf<MatchView_Practise, GameMatch_Practise>(match);
        case MT_FREEPRACTICE:
            return ViewOf<MatchView_FreePractise>(match);
        case MT_GAMEGUIDE1ON1:
            return ViewOf<MatchView_Guide1On1, GameMatch_Guide1ON1>(match);
        // No match has these types, so they have no view. They are listed instead of a `default`, so that the compiler
        // warns if a new type is missing here.
        case MT_NONE:
        case MT_ULTIMATE21:
        case MT_MAX:
            break;
    }
    // Reached by the three types above and by a number outside the enum. MatchPresenter::Begin()
    // returns false on the nullptr.
    Debug::LogErrorFormat("没有对应MatchType:{0}的MatchView类", match.matchType());
    return nullptr;
}

void GameMatchFactoryEx::OnPlayersCreated(GameMatch& match) {
    if (match.leagueType() != core::LeagueType::LT_ROOM) return;
    for (Player* player : *match.playerMgr) {
        // The id is looked up among the NPCs below, so a player must pass both tests first. One
        // without a row keeps his name.
        if (!player->isNPC() || !player->isNPCDataSource()) continue;
        const cfg::core::NPCConfig* row = match.tables->npcs.GetConfigData(player->m_id());
        if (!row) continue;
        const std::string position = EnumText(static_cast<core::PositionType>(row->position));  // "PT_PF"
        // For "PT_PF", find() gives 2, so substr(3) leaves "PF", whose text is followed by that of
        // "STR_NPC". Without an underscore, npos + 1 wraps around to 0 and the whole text becomes
        // the key.
        player->m_name = CommonFunction::GetConstString(position.substr(position.find('_') + 1)) +
                         CommonFunction::GetConstString("STR_NPC");
    }
}

}  // namespace hc
