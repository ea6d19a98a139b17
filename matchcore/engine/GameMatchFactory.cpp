/*
 * Turns match data into a playable match, or into nullptr with a logged reason. CreateMatch checks
 * the data, builds the tracer, the generator and the configuration, lets the match type select the
 * class, and then fills the match with players. People and computer players are first brought into
 * one form, PlayerToBuild, so sorting, slot assignment and creation treat them alike. The order of
 * the steps is part of the result: random draws share one generator, and the sorted list decides
 * input slots and the order in which players are created. Errors found on the way are thrown and
 * end in the single catch block of CreateMatch.
 */
#include "matchcore/engine/GameMatchFactory.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/ParseNumber.h"
#include "matchcore/config/AttrHelper.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/config/HedgingConfig.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/modes/GameMatch_BlockStorm.h"
#include "matchcore/engine/modes/GameMatch_BullFight.h"
#include "matchcore/engine/modes/GameMatch_GrabPoint.h"
#include "matchcore/engine/modes/GameMatch_GrabZone.h"
#include "matchcore/engine/modes/GameMatch_MassBall.h"
#include "matchcore/engine/modes/GameMatch_Normal.h"
#include "matchcore/engine/modes/GameMatch_ReboundStorm.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"

namespace hc {

namespace {

// The lowest id in the table of computer players. Roles, the players that a user can own, have ids up to 9999.
constexpr uint32_t FIRST_NPC_ID = 10001;

// Returns a reference to the pointer itself, so that Instance() and Install() can both replace the
// factory. The local static is constructed at the first call, so it is ready even if another
// file's static initializer asks for it.
std::unique_ptr<GameMatchFactory>& Installed() {
    static std::unique_ptr<GameMatchFactory> factory;
    return factory;
}

// Ids of the attributes that are logged for each person's player, with their names in the log.
constexpr std::pair<uint32_t, std::string_view> ATTRS_TO_LOG[] = {
    {1, "shoot_near"}, {2, "shoot_middle"}, {3, "shoot_far"}, {9, "pass"},     {25, "layup"}, {26, "dunk"},
    {11, "block"},     {13, "steal"},       {15, "rebound"},  {19, "stength"}, {17, "speed"}, {20, "ph"}};

// Six players pass, seven throw. The limit protects the arrays that are sized by MAX_PLAYERS.
void CheckPlayerCount(size_t players) {
    if (players <= static_cast<size_t>(GameMatch::MAX_PLAYERS)) return;
    throw ArgumentError(Format("{0} players are more than {1}.", players, GameMatch::MAX_PLAYERS));
}

// Returns the name of a role or of a computer player.
std::string RoleName(const MatchTables& tables, uint32_t id) {
    // The id alone selects the table: 10001 is looked up among the computer players, 9999 among
    // the roles. An unknown role id gives an empty name.
    if (id >= FIRST_NPC_ID) return tables.npcs.GetName(id);
    const RoleBaseData* role = tables.roles.GetConfigData(id);
    return role ? role->name() : std::string();
}

// Picks the opponents if the match data has none: first the computer player whom the mode assigns to the person's
// position, then a random one from each group. Nobody is picked twice. A group without anybody left is skipped.
std::vector<uint32_t> DrawOpponents(const GameMode& mode, core::PositionType position, IM::Random& random) {
    std::vector<uint32_t> chosen;
    const auto isChosen = [&](uint32_t id) { return std::find(chosen.begin(), chosen.end(), id) != chosen.end(); };
    // The mapped opponent costs no random number, but it counts as chosen, so the groups below
    // can't pick it again.
    if (const uint32_t* mapped = mode.mappedNPC.Find(position)) chosen.push_back(*mapped);
    for (const auto& group : mode.unmappedNPC) {
        // An empty group must be skipped here, because std::all_of is true for an empty range and
        // would report the group as used up.
        if (!group || group->empty()) continue;
        // Guarantees that the loop below ends: after this check, at least one member of the group
        // is still free.
        if (std::all_of(group->begin(), group->end(), isChosen)) {
            Debug::LogErrorFormat("Game mode {0}: a group of opponents has nobody left.", mode.ID);
            continue;
        }
        uint32_t id = 0;
        // Draws again after a duplicate. In a group of two with one already chosen, this may take
        // several draws, and each advances the match's generator, so another way of picking would
        // change later random results for the same seed.
        do {
            id = (*group)[static_cast<size_t>(random.Range(0, static_cast<int64_t>(group->size())))];
        } while (isChosen(id));
        chosen.push_back(id);
    }
    return chosen;
}

// The two ids differ: roleId selects the name and the attributes, while npcId only numbers the
// opponent and later becomes his account id.
core::NpcPlayerData MakeOpponent(const MatchTables& tables, uint32_t roleId, uint32_t npcId) {
    core::NpcPlayerData opponent;
    opponent.npc_id = npcId;
    opponent.npc_name = RoleName(tables, roleId);
    opponent.npc_roles.push_back({.npc_role_id = roleId});
    return opponent;
}

// Returns the attributes of a player. For a person's player, they are computed from the match data. For a computer
// player, they are read from the tables. Returns nullopt for an unknown id.
std::optional<AttrData> FindAttributes(const MatchTables& tables, const TeamMember& member, uint32_t id) {
    // A person's player whose id is 10000 or more doesn't enter this branch and gets his
    // attributes from the tables.
    if (!member.isNPC && member.roleInfo.id < 10000) {
        AttrData data = AttrHelper::GetRoleAttrs(member.roleInfo, &member.badgeBook);
        for (const auto& [attribute, name] : ATTRS_TO_LOG) {
            const uint32_t* value = data.attrs.Find(attribute);
            if (value) Debug::LogFormat("<==============>player attr:{0} = {1}", name, *value);
        }
        return data;
    }
    // A computer player can also use an ordinary role. He then gets the role's base values at
    // level 1 and quality 1, without anything a person could have added.
    if (id < FIRST_NPC_ID) {
        const RoleBaseData* role = tables.roles.GetConfigData(id);
        if (!role) return std::nullopt;
        AttrData data;
        data.level = data.quality = 1;
        data.bias = role->bias;
        data.talent = role->talent;
        data.attrs = role->attrs_symbol;
        data.fightingCapacity = AttrHelper::CalcBaseFighting(id);
        return data;
    }
    const AttrData* row = tables.npcs.GetNPCAttrData(id);
    if (!row) {
        Debug::LogErrorFormat("ID:{0}为的NPC不存在，请确定配置是否正确或者NPC ID是否正确", id);
        return std::nullopt;
    }
    // Works on a copy, because the row belongs to the shared table and the steps below add
    // entries.
    AttrData data = *row;
    if (Debug::logEnabled) {
        std::string lines;
        for (const auto& [attribute, value] : data.attrs) lines += Format("{0}:{1} \n", attribute, value);
        Debug::LogFormat("NPC Attr:\n{0}", lines);
    }
    // Adds the missing skill attributes with the value 0. BoxDataAttr visits only attributes that
    // are present, so without these entries it would never call GetSkillAddAttr for them.
    for (const AttrNameData& attribute : tables.attrNames.AttrNameDatas) {
        if (attribute.type == AttributeType::SKILLSPECADD && !data.attrs.Find(attribute.id))
            data.attrs.GetOrAdd(attribute.id) = 0;
    }
    AttrHelper::CalcFightingCapacity(id, data);
    return data;
}

// Stores attributes in the player, by their symbols. Attributes that add to special parameters of skills are stored in
// m_skillSpecAdd.
void BoxDataAttr(const MatchTables& tables, const AttrValues& attrs, Player& player) {
    // Ids without an entry in the attribute names are skipped, and so are skill attributes whose
    // symbol isn't a SkillSpecParam.
    for (const auto& [id, value] : attrs) {
        const AttrNameData* attribute = tables.attrNames.GetAttrNameDataById(id);
        if (!attribute) continue;
        if (attribute->type != AttributeType::SKILLSPECADD) {
            player.m_dataAttrs.GetOrAdd(attribute->symbol) = value;
        } else if (const auto param = EnumValue<SkillSpecParam>(attribute->symbol.text())) {
            // The parameter's enum value is the index into m_skillSpecAdd. The stored number is
            // computed from the value together with the player's whole attribute set.
            player.m_skillSpecAdd[static_cast<size_t>(*param)] =
                tables.hedging.GetSkillAddAttr(attribute->symbol.text(), value, attrs);
        }
    }
}

}  // namespace

// Creates the default factory on demand, so the first call after Install(nullptr) makes a new one.
GameMatchFactory& GameMatchFactory::Instance() {
    if (!Installed()) Installed() = std::make_unique<GameMatchFactory>();
    return *Installed();
}

// Destroys the previous factory, so a reference obtained earlier from Instance() must not be used
// afterwards.
void GameMatchFactory::Install(std::unique_ptr<GameMatchFactory> factory) {
    Installed() = std::move(factory);
}

std::unique_ptr<GameMatch> GameMatchFactory::CreateMatch(const core::MatchDetailData& matchData) {
    try {
        CheckMatchData(matchData);
        auto tracer = std::make_unique<MatchTracer>();
        tracer->enabled = matchData.enable_trace == 1;
        auto random = std::make_unique<IM::Random>(static_cast<int32_t>(matchData.random_seed));
        // The generator keeps a plain pointer to the tracer. It stays valid when both move into
        // the configuration, because moving a unique_ptr doesn't move the object.
        random->tracer = tracer.get();
        tracer->Log(TraceType::RandomSeed, random->seed);
        auto config = std::make_unique<MatchConfig>();
        config->SetConfig(matchData, std::move(random), std::move(tracer));
        // Read before the configuration is moved away, because the error message below still needs
        // the type.
        const core::MatchType type = config->matchType();
        std::unique_ptr<GameMatch> match = CreateMatch(std::move(config));
        if (!match) {
            Debug::LogErrorFormat("没有对应MatchType:{0}的GameMatch类", type);
            return nullptr;
        }
        // Init() picks the opening show at random, so it must stay ahead of the opponents' draw.
        // Swapping the two would give other opponents for the same seed.
        match->Init();
        CreateAllPlayers(AssemblePlayerData(*match), *match);
        match->CheckLineUp();
        OnPlayersCreated(*match);
        return match;
    } catch (const std::exception& error) {
        Debug::LogErrorFormat("No match can be made from this match data: {0}", error.what());
        return nullptr;
    }
}

// Throws for match data that would otherwise fail in the middle of play.
void GameMatchFactory::CheckMatchData(const core::MatchDetailData& matchData) const {
    // Counts roles, not accounts, because each role becomes one player: two accounts with three
    // roles each already reach the limit.
    size_t players = 0;
    for (const core::PlayerData& account : matchData.role_players) players += account.roles.size();
    for (const core::NpcPlayerData& npc : matchData.npc_players) players += npc.npc_roles.size();
    CheckPlayerCount(players);
    // Uses the same conversion to int32_t as CreateMatch, so the seed tested is the one the
    // generator gets.
    if (IM::Random::IsFrozenSeed(static_cast<int32_t>(matchData.random_seed))) {
        throw ArgumentError(Format("The random seed {0} gives one number for ever.", matchData.random_seed));
    }
}

// The configuration is moved only in a matching case. An override can handle its own types and
// pass the others on to this function.
std::unique_ptr<GameMatch> GameMatchFactory::CreateMatch(std::unique_ptr<MatchConfig> config) {
    switch (config->matchType()) {
        case core::MatchType::MT_NORMAL:
        case core::MatchType::MT_1V1PLUS:
            return std::make_unique<GameMatch_Normal>(std::move(config));
        case core::MatchType::MT_REBOUND_STORM:
            return std::make_unique<GameMatch_ReboundStorm>(std::move(config));
        case core::MatchType::MT_BLOCK_STORM:
            return std::make_unique<GameMatch_BlockStorm>(std::move(config));
        case core::MatchType::MT_MASSBALL:
            return std::make_unique<GameMatch_MassBall>(std::move(config));
        case core::MatchType::MT_GRABZONE:
            return std::make_unique<GameMatch_GrabZone>(std::move(config));
        case core::MatchType::MT_GRABPOINT:
            return std::make_unique<GameMatch_GrabPoint>(std::move(config));
        case core::MatchType::MT_BULLFIGHT:
            return std::make_unique<GameMatch_BullFight>(std::move(config));
        default:
            return nullptr;
    }
}

// ------------------------------------------------------------------------------------------------ creating the players

std::vector<GameMatchFactory::PlayerToBuild> GameMatchFactory::AssemblePlayerData(GameMatch& match) const {
    const core::MatchDetailData& data = match.config().matchData;
    std::vector<PlayerToBuild> players;
    for (const core::PlayerData& account : data.role_players) players.push_back({account, true});

    // A copy, so that drawn opponents don't become part of the stored match data.
    std::vector<core::NpcPlayerData> npcs = data.npc_players;
    // Opponents are drawn only if the data names none and the match has a game mode. The first
    // role of the first account supplies the position, and a role missing from the table counts as
    // PT_NONE.
    if (npcs.empty() && match.gameMode && !players.empty() && !players[0].data.roles.empty()) {
        const RoleBaseData* role = match.tables->roles.GetConfigData(players[0].data.roles[0].id);
        const auto position = role ? static_cast<core::PositionType>(role->position) : core::PositionType::PT_NONE;
        for (const uint32_t id : DrawOpponents(*match.gameMode, position, *match.m_random)) {
            // The size is read before the element is added, so drawn opponents are numbered 1, 2,
            // 3 and so on.
            npcs.push_back(MakeOpponent(*match.tables, id, static_cast<uint32_t>(npcs.size()) + 1));
        }
    }
    for (const core::NpcPlayerData& npc : npcs) {
        core::PlayerData account;
        account.acc_id = std::to_string(npc.npc_id);
        account.is_home_field = npc.is_home_field;
        account.name = npc.npc_name;
        // Continues the seat numbers after the accounts already in the list: with two people, the
        // first computer player gets seat 2.
        account.pos = static_cast<uint32_t>(players.size());
        for (const core::NpcRoleInfo& role : npc.npc_roles) {
            core::RoleInfoCore info;
            // Must equal the id of the account, which CreateAccountPlayers asserts for each role.
            info.acc_id = account.acc_id;
            info.id = role.npc_role_id;
            info.index = role.index;
            account.roles.push_back(std::move(info));
        }
        players.push_back({std::move(account), false});
    }
    return players;
}

void GameMatchFactory::CreateAllPlayers(std::vector<PlayerToBuild> rolePlayers, GameMatch& match) {
    // Checks the number of players again, because the game mode may have added opponents.
    size_t count = 0;
    for (const PlayerToBuild& player : rolePlayers) count += player.data.roles.size();
    CheckPlayerCount(count);

    // Sorts the home side before the away side, and the players of each side by seat number (pos).
    std::stable_sort(rolePlayers.begin(), rolePlayers.end(), [](const PlayerToBuild& a, const PlayerToBuild& b) {
        if (a.data.is_home_field != b.data.is_home_field) return a.data.is_home_field > b.data.is_home_field;
        return a.data.pos < b.data.pos;
    });
    // Slots follow the sorted order, so this must come after the sort. Only people take a slot,
    // and an account takes just one, however many roles it has.
    size_t slot = 0;
    for (const PlayerToBuild& player : rolePlayers) {
        if (player.isPlayer && slot < match._accIDList.size()) match._accIDList[slot++] = player.data.acc_id;
    }
    // Slot i fills entries 2i and 2i + 1, so the trace has 12 values however many accounts there
    // are.
    std::array<int32_t, 2 * GameMatch::MAX_PLAYERS> ids{};
    for (size_t i = 0; i < match._accIDList.size(); ++i) {
        const int64_t id = ParseOr<int64_t>(match._accIDList[i]);
        ids[2 * i] = static_cast<int32_t>(id >> 32 & 0xFFFF);
        ids[2 * i + 1] = static_cast<int32_t>(id & 0xFFFF);
    }
    match.tracer->Log(TraceType::AccIDSeq, std::span<const int32_t>(ids));

    for (const PlayerToBuild& player : rolePlayers) CreateAccountPlayers(player, match);
    match.tracer->LogPlayerSeq(*match.playerMgr);
    match.m_homeTeam->SortMember();
    match.m_awayTeam->SortMember();
    // A separate pass, because during creation the later players don't exist yet. Here both teams
    // are complete and sorted.
    for (Player* player : *match.playerMgr) player->Init();
}

void GameMatchFactory::CreateAccountPlayers(const PlayerToBuild& account, GameMatch& match) {
    for (const core::RoleInfoCore& role : account.data.roles) {
        Debug::Assert(role.acc_id == account.data.acc_id, "roleInfo.acc_id != playerData.acc_id");
        Debug::Log(account.isPlayer ? "创建RolePlayer" : "创建NPC");
        TeamMember member;
        // Only the value 1 means the home side; any other value puts the player in the away team.
        member.team = account.data.is_home_field == 1 ? TeamSide::eHome : TeamSide::eAway;
        member.id = std::to_string(role.id);
        member.roleInfo = role;
        member.team_name = account.data.name;
        member.isNPC = !account.isPlayer;
        member.vip = account.data.vip;
        // Must run before CreatePlayer, which hands the member to the player manager.
        PrepareMember(member);
        Player* player = CreatePlayer(member, match);
        player->accountInfo = account.data;
        player->Build();
        for (const auto& state : match.m_stateMachine->states()) {
            if (!state) continue;
            // Every existing match state listens to the player's actions. The playing state gets
            // its own priority, so its place among the listeners doesn't depend on its position in
            // the list of states.
            const bool isPlaying = state->m_eState == MatchStateType::ePlaying;
            player->eventHandler->AddListener(state.get(), isPlaying ? -1 : 0);
        }
    }
}

Player* GameMatchFactory::CreatePlayer(const TeamMember& member, GameMatch& match) {
    const MatchTables& tables = *match.tables;
    const uint32_t id = member.roleInfo.id;
    std::optional<AttrData> attributes = FindAttributes(tables, member, id);
    // An unknown id is logged but doesn't stop the creation: the player is still made, without
    // attributes being stored here.
    if (!attributes) Debug::LogErrorFormat("无法获取ID:{0}的属性值", id);
    Team* team = member.team == TeamSide::eAway ? match.m_awayTeam.get() : match.m_homeTeam.get();
    Player* player = match.playerMgr->CreatePlayer(member, team, &match);
    if (!match.config().needShowAccountName()) player->m_name = RoleName(tables, id);
    if (attributes) {
        player->m_attrData = std::make_unique<AttrData>(std::move(*attributes));
        // Reads the attributes from the player, because the local copy has just been moved from.
        BoxDataAttr(tables, player->m_attrData->attrs, *player);
    }
    return player;
}

}  // namespace hc
