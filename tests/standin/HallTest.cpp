// Tests the platform's responses to the hall's screens, with the game's own tables.
#include <set>

#include "base/Files.h"
#include "base/Find.h"
#include "headless/DataFolder.h"
#include "schema/msg/Awards.h"
#include "schema/msg/Career.h"
#include "schema/msg/Equipment.h"
#include "schema/msg/Goods.h"
#include "schema/msg/Leagues.h"
#include "schema/msg/Newcomer.h"
#include "schema/msg/Notices.h"
#include "schema/msg/PlayerShow.h"
#include "schema/msg/Stores.h"
#include "standin/Tables.h"
#include "standin/platform/Platform.h"
#include "tests/base/TemporaryFolder.h"
#include "tests/halltables/Sheet.h"
#include "tests/standin/StandInTest.h"

namespace hc {
namespace {

using standin::Account;

// Plays through the hall as a bare client: each test sends requests for Ann or a new player,
// checks the responses, and then compares them with the account the servers hold or with what a
// fresh Enter returns. Expected prices, awards and roles are mostly looked up in the fixture's own
// copy of the tables. The member start holds the match begun last, which Report needs, so
// PlaySection or the test must set it first. Tests that change options or tables restart the
// servers, and players from before must log in again.
class HallTest : public StandInTest {
protected:
    // Sets the gold on the server. The short wait lets messages caused by the change arrive, and
    // Forget drops them, so a later look at the waiting messages finds just what the test itself
    // has caused.
    void SetGold(uint32_t gold) {
        servers.Change([&](Account& account) { account.info.gold = gold; });
        Wait(0.01);
        ann.platform->Forget();
    }
    // Reads the servers' account, not the copy in ann.entry, which is as old as her last entry.
    uint32_t gold() { return servers.account().info.gold; }

    // Returns just the result. After a success the NotifyGameStart is still waiting, and the
    // caller must take it before the next match.
    uint32_t StartSection(uint32_t chapter, uint32_t section) {
        const msg::CreateRoomReq request{.league_type = msg::LeagueType::LT_CAREER,
                                         .career = msg::CareerMatchReq{chapter, section}};
        return ann.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, request, CreateRoomRespID).result;
    }
    // Plays a section from start to report. The chapter is the section's number without its last
    // two digits: 303 / 100 is 3. It leaves the match in start, so a test can look at it or report
    // it again.
    msg::ExitGameResp PlaySection(uint32_t section, uint32_t home, uint32_t away) {
        EXPECT_EQ(StartSection(section / 100, section), 0u) << section;
        start = ann.platform->Await<msg::NotifyGameStart>(NotifyGameStartID);
        return Report(ann, start, home, away, {.career = msg::EndCareerReq{.score_home = home, .score_away = away}});
    }

    // The choice is an index into the offer's list of prices, such as _costNum, and not a number
    // of days.
    uint32_t Buy(uint32_t clothing, uint32_t choice) {
        const msg::BuyStoreGoods request{.store_id = msg::StoreType::ST_FASHION,
                                         .info = {{.pos = clothing, .type = choice}}};
        return ann.platform->Ask<msg::BuyStoreGoodsResp>(BuyStoreGoodsID, request, BuyStoreGoodsRespID).result;
    }
    // The clothing is named by its goods number written as text. An answer without any entry makes
    // at(0) throw.
    uint32_t Wear(uint32_t clothing, uint32_t role) {
        const msg::FashionOperation request{.info = {{.type = 1, .uuid = std::to_string(clothing)}}, .role_id = role};
        return ann.platform->Ask<msg::FashionOperationResp>(FashionOperationID, request, FashionOperationRespID)
            .resp_info.at(0)
            .result;
    }

    const standin::Tables tables{DataFolder::DefaultFolder()};
    // Members are initialised in the order of their declaration, so ann must stay above captain,
    // which reads her entry.
    BarePlayer& ann = Player("ann");
    const uint32_t captain = ann.entry.info->captain;
    msg::NotifyGameStart start;
};

TEST_F(HallTest, ANewcomerGetsARoleANameAndACaptainWithHisSquad) {
    servers.options.skipsIntroduction = false;
    servers.Restart();
    BarePlayer& bob = Player("bob");
    const auto name = [](BarePlayer& who, const std::string& text) {
        return who.platform->Ask<msg::CreateTeamResp>(CreateTeamID, msg::CreateTeam{text}, CreateTeamRespID).result;
    };
    const auto takeCaptain = [&](msg::PositionType position) {
        return bob.platform->Ask<msg::CreateStepInResp>(
            CreateCaptainID, msg::CreateCaptain{.position = position, .name = "Bob"}, CreateStepInRespID);
    };
    EXPECT_EQ(bob.entry.create_step, 1u);
    EXPECT_EQ(CreateRoom(bob).result, Code(NOT_ENOUGH_ROLES));
    // Asking again must give the same step and the same first role, so a client that lost the
    // answer can repeat the request.
    for (int twice = 0; twice < 2; ++twice) {
        const auto step =
            bob.platform->Ask<msg::CreateStepInResp>(CreateStepInID, msg::CreateStepIn{}, CreateStepInRespID);
        EXPECT_EQ(step.step, 2u);
        EXPECT_EQ(step.role->id, tables.common.GetUInt("gInitalFirstRoleID"));
        EXPECT_GT(step.role->ability, 0u) << "The attributes of the new role haven't been computed.";
    }
    // Bob's team has no name yet, so he can't take a captain, although this request carries a name
    // of its own.
    EXPECT_EQ(takeCaptain(msg::PositionType::PT_C).result, Code(INVALID_NAME));
    // Besides empty, badly spaced, marked-up and overlong names, these have invisible characters,
    // a broken UTF-8 sequence, a combining accent, and Cyrillic or Greek letters that look like a
    // Latin o.
    for (const char* bad : {"", " Bob", "[ff0000]Bob", "Bob\n", "seventeen letters", "Bo\u200Bb", "Bo\u00ADb", "\xC2ob",
                            "B\u043Eb", "B\u03BFb", "Bo\u0301b", "Big  Bob"})
        EXPECT_EQ(name(bob, bad), Code(INVALID_NAME)) << bad;
    // The first name has 10 characters but 30 bytes in UTF-8. As 17 Latin letters and spaces are
    // too long above, the limit can't be counted in bytes.
    for (const char* good : {"港口的球场上最快的人", "小明 Tom 7", "Боб-2", "Πέτρος 23", "Zoé Müller", "Nguyễn Văn Đức",
                             "İpek Çağ", "Ђорђе", "राहुल कुमार", "محمد علي", "สมชาย", "김민준", "ケンジKen", "דוד"})
        EXPECT_EQ(name(bob, good), 0u) << good;
    // Some of these are single characters, others sequences with joiners, skin tones or keycaps.
    // The sun is in the same Unicode block as the star ★ that is allowed below, so the block alone
    // can't decide.
    for (const char* emoji : {"Bo🏀", "⚽Bob", "Bob⚡", "✨", "Bob⭐", "Bob☀", "Bob❤", "1️⃣", "👍🏽",
                              "👨‍👩‍👧", "🇫🇷", "㊙", "Bob🫡"})
        EXPECT_EQ(name(bob, emoji), Code(INVALID_NAME)) << emoji;
    // The character 𠮷 lies beyond U+FFFF, as many emoji do, but it is a letter and must pass.
    for (const char* symbols :
         {"★ Bob ♪", "♥Bob♥", "Bob™ & Co.", "①号→港口", "「球王」·小明", "Bob’s №1", "𠮷野", "〻子", "பாபு"})
        EXPECT_EQ(name(bob, symbols), 0u) << symbols;
    // Each accepted name replaces the one before. Bob must end with this one, because Carl's
    // attempt below differs from it in case alone and must count as a repetition.
    EXPECT_EQ(name(bob, "Bob"), 0u);
    EXPECT_EQ(name(Player("carl"), "BOB"), Code(REPEATED_NAME));

    const auto chosen = takeCaptain(msg::PositionType::PT_C);
    EXPECT_EQ(tables.roles.GetPosition(chosen.role->id), int32_t(msg::PositionType::PT_C));
    EXPECT_EQ(bob.platform->Await<msg::UpdateFightRole>(UpdateFightRoleID).info.size(), 3u);
    // One captain is all a player gets; a second choice is refused, even for another position.
    EXPECT_EQ(takeCaptain(msg::PositionType::PT_PG).result, Code(ALREADY_OWNED_CAPTAIN));
    EXPECT_EQ(bob.Enter().create_step, 3u);
    EXPECT_EQ(bob.entry.info->main_role_id, chosen.role->id);
}

TEST_F(HallTest, CaptainsAfterSkippedIntroductionVaryInPositionAndGender) {
    // With Ann there are five players. Five different positions mean that no two of them have the
    // same one, and two or three of the five captains must be women.
    std::set<uint32_t> captains = {captain};
    for (const char* friendOfHers : {"bob", "carl", "dave", "eve"})
        captains.insert(Player(friendOfHers).entry.info->captain);
    std::set<int32_t> positions;
    for (const uint32_t id : captains) positions.insert(tables.roles.GetPosition(id));
    EXPECT_EQ(positions.size(), 5u);
    constexpr int32_t kWoman = 2;
    const auto women = std::ranges::count_if(
        captains, [&](uint32_t id) { return tables.roles.roleBaseDatas.Find(id)->gender == kWoman; });
    EXPECT_TRUE(women == 2 || women == 3) << women;
}

TEST_F(HallTest, SkippingIntroductionKeepsNameAndChoosesOnlyFreeOnes) {
    const TemporaryFolder home;
    servers.options.home = home.path();
    servers.options.skipsIntroduction = false;
    servers.Restart();
    BarePlayer& bob = Player("bob");
    // Bob takes a name of the kind that the servers give to players who skip the introduction, so
    // they must pass over it later.
    bob.platform->Ask<msg::CreateTeamResp>(CreateTeamID, msg::CreateTeam{"Player 2"}, CreateTeamRespID);
    servers.options.skipsIntroduction = true;
    servers.Restart();
    // The restart has ended his session. This login must add the captain he lacks but leave his
    // name alone.
    bob.LogIn();
    EXPECT_EQ(bob.entry.info->name, "Player 2");
    EXPECT_NE(bob.entry.info->main_role_id, 0u);
    // Player 2 is Bob's, so Carl gets the next number, and Dora the one after his.
    EXPECT_EQ(Player("carl").entry.info->name, "Player 3");
    EXPECT_EQ(Player("dora").entry.info->name, "Player 4");
    servers.Stop();
}

TEST_F(HallTest, SkippingTutorialLetsEverybodyWithoutCaptainChoose) {
    const TemporaryFolder home;
    servers.options.home = home.path();
    servers.options.skipsIntroduction = false;
    servers.Restart();
    // These four stop at different points: Bob has asked for nothing, Carl has his first role,
    // Dora also has a name but no first role requested, and Eve has a captain.
    BarePlayer &hasBegun = Player("bob"), &hasPlayed = Player("carl"), &hasName = Player("dora"),
               &hasClub = Player("eve");
    hasPlayed.platform->Ask<msg::CreateStepInResp>(CreateStepInID, msg::CreateStepIn{}, CreateStepInRespID);
    for (BarePlayer* const player : {&hasName, &hasClub}) {
        player->platform->Ask<msg::CreateTeamResp>(CreateTeamID, msg::CreateTeam{player->openId}, CreateTeamRespID);
    }
    hasClub.platform->Ask<msg::CreateStepInResp>(
        CreateCaptainID, msg::CreateCaptain{.position = msg::PositionType::PT_C, .name = "eve"}, CreateStepInRespID);

    servers.options.skipsTutorial = true;
    servers.Restart();
    for (BarePlayer* const player : {&hasBegun, &hasPlayed, &hasName}) {
        SCOPED_TRACE(player->openId);
        player->LogIn();
        // Wherever they stopped, all three continue at the choice of a captain, and their guides
        // are already filled in. Only Dora has a name to keep.
        EXPECT_EQ(player->entry.create_step, 2u);
        EXPECT_EQ(player->entry.info->main_role_id, 0u);
        EXPECT_EQ(player->entry.info->name, player == &hasName ? "dora" : "");
        EXPECT_FALSE(player->entry.info->guide_info->info.empty());
    }
    hasClub.LogIn();
    EXPECT_EQ(hasClub.entry.create_step, 3u);
    EXPECT_TRUE(hasClub.entry.info->guide_info->info.empty()) << "She still needs the guides.";
    servers.Stop();
}

TEST_F(HallTest, TutorialGuideProgressIsSaved) {
    // Both modules are begun but only 6 is ended, so the saved values must tell them apart: 0 for
    // begun, 1 for ended.
    for (const uint32_t module : {5, 6}) {
        ann.platform->Ask<msg::BeginGuideModuleResp>(BeginGuideReqID, msg::BeginGuideModuleReq{module},
                                                     BeginGuideRespID);
    }
    // This message is sent without waiting for an answer. The requests after it on the same
    // connection are answered, so by the end its step must be in the store.
    ann.platform->Send(FirstFightGuideModuleReqID, msg::FirstFightGuideModuleReq{17});
    EXPECT_EQ(
        ann.platform->Ask<msg::EndGuideModuleResp>(EndGuideReqID, msg::EndGuideModuleReq{6}, EndGuideRespID).module_id,
        6u);
    const auto guides = ann.Enter().info->guide_info->info;
    EXPECT_EQ(FindBy(guides, &msg::KeyValueData::id, 5u)->value, 0u);
    EXPECT_EQ(FindBy(guides, &msg::KeyValueData::id, 6u)->value, 1u);
    servers.standIns().WithPlatform([&](auto& platform) { EXPECT_EQ(platform.store.LastGuideStep(ann.id()), 17u); });
}

TEST_F(HallTest, RolesAreRecalculatedFromTablesAtLogin) {
    // The encoded role is compared as a whole, so the 5 points added below must vanish and no
    // other attribute may differ.
    const std::string before = Encode(ann.Enter().info->extra_info->roles.at(0));
    // The account is changed as if it had been saved with older tables.
    servers.Change([](Account& account) { account.extra().roles.at(0).ext_attrs.at(0).value += 5; });
    EXPECT_EQ(Encode(ann.Enter().info->extra_info->roles.at(0)), before);
}

TEST_F(HallTest, WonCareerSectionUnlocksNextAndReportCountsOnce) {
    // Section 102 is in an open chapter and 201 in a closed one, which gives two different
    // refusals.
    EXPECT_EQ(StartSection(1, 102), Code(CAREER_SECTION_LOCK));
    EXPECT_EQ(StartSection(2, 201), Code(CAREER_CHAPTER_LOCK));
    const uint32_t before = gold(), stamina = ann.entry.info->hp;
    const msg::ExitGameResp drawn = PlaySection(101, 4, 4);
    // A draw counts as a defeat, but it still pays some gold.
    EXPECT_EQ(drawn.result, Code(MATCH_LOSE));
    const uint32_t consolation = FindBy(drawn.awards, &msg::KeyValueData::id, kGold)->value;
    EXPECT_EQ(gold(), before + consolation);

    // The section has three goals: a win, six points, and a lead of four.
    const msg::ExitGameResp won = PlaySection(101, 6, 3);
    // With 6 to 3 the win and the six points are reached, but the lead is 3 and not 4, so there
    // are two stars.
    EXPECT_EQ(won.career->star_value, 2u);
    EXPECT_EQ(won.career->chapters.at(0).sections.at(1).id, 102u);
    EXPECT_GT(FindBy(won.awards, &msg::KeyValueData::id, kGold)->value, consolation);
    const uint32_t after = before + consolation + FindBy(won.awards, &msg::KeyValueData::id, kGold)->value;
    EXPECT_EQ(gold(), after);
    EXPECT_TRUE(ann.platform->Has(UpdatePlayerDataID));
    // A level gained on the way may add stamina, so the bound allows 20 for each level above the
    // first. At level 1, the stamina must simply be lower than before.
    EXPECT_LT(servers.account().info.hp, stamina + 20 * (servers.account().info.level - 1));

    // A client may reconnect and send its report again. It gets the first answer back byte for
    // byte: the new score of 50 to 0 is ignored and nothing is paid twice.
    ann.Enter();
    EXPECT_EQ(Encode(Report(ann, start, 50, 0)), Encode(won));
    start.session_id = "guessed";
    EXPECT_EQ(Report(ann, start, 50, 0).result, Code(INVALID_SESSION));
    EXPECT_EQ(gold(), after);
    EXPECT_EQ(PlaySection(101, 2, 0).career->chapters.at(0).star_num, 2u);  // the best result is kept
}

// The second star of section 303 needs two three-pointers. If the platform counted points instead of baskets, a single
// three-pointer would be enough.
TEST_F(HallTest, StarForThreePointersCountsBasketsNotPoints) {
    // The sections before 303 must be won to unlock it. This relies on the table being in
    // ascending order, as each win opens the next section.
    for (const auto& [id, section] : tables.career.sectionConfig) {
        if (id < 303) PlaySection(id, 99, 0);
    }
    const auto starsFor = [&](uint32_t threes) {
        StartSection(3, 303);
        start = ann.platform->Await<msg::NotifyGameStart>(NotifyGameStartID);
        // The account id comes from the start message, so the platform can tell her own baskets
        // from those of others.
        const msg::PlayerMatchData mine{.acc_id = start.match_data->role_players.at(0).acc_id,
                                        .role_data = msg::MatchRoleData{.far_score = threes}};
        // The opponent's five three-pointers mustn't count for her. If they did, even her single
        // one would earn the second star.
        const msg::PlayerMatchData theirs{.acc_id = "1", .role_data = msg::MatchRoleData{.far_score = 5}};
        return Report(ann, start, 3 * threes, 2,
                      {.team_data = msg::TeamMatchData{.player_data = {mine, theirs}},
                       .career = msg::EndCareerReq{.score_home = 3 * threes, .score_away = 2}})
            .career->star_value;
    };
    // One three-pointer makes it 3 to 2, which is a win and one star. Two make it 6 to 2 and reach
    // the second star.
    EXPECT_EQ(starsFor(1), 1u);
    EXPECT_EQ(starsFor(2), 2u);
}

TEST_F(HallTest, TheWholeCareerCanBeWon) {
    // A section that its predecessor failed to unlock would show up here with its number.
    for (const auto& [id, section] : tables.career.sectionConfig) EXPECT_EQ(PlaySection(id, 99, 0).result, 0u) << id;
    const Account account = servers.account();
    EXPECT_EQ(account.extra().chapters.size(), tables.career.chapterConfig.size());
    EXPECT_TRUE(account.extra().chapters.back().is_complete);
}

TEST_F(HallTest, EveryWinOfTheFinalPaysACupAndAllStarsPayDiamonds) {
    constexpr uint32_t kFinal = 304, kCup = 4501, kAllStars = 3;
    const auto cups = [&] { return servers.account().CountOf(kCup); };
    for (const auto& [id, section] : tables.career.sectionConfig) {
        if (id < kFinal) PlaySection(id, 99, 0);
    }
    EXPECT_EQ(cups(), 0u);
    // Unlike awards that are paid once, the cup comes with each win, so the second win of the same
    // section must add another.
    for (const uint32_t wins : {1u, 2u}) {
        PlaySection(kFinal, 99, 0);
        EXPECT_EQ(cups(), wins);
    }

    // The stars are set directly, as the wins above needn't have earned them all.
    servers.Change([](Account& account) { account.extra().chapters.back().star_num = 12; });
    const uint32_t diamonds = servers.account().info.diamond_free;
    const msg::GetChapterStarAward request{kFinal / 100, kAllStars};
    EXPECT_EQ(ann.platform->Ask<msg::GetChapterStarAwardResp>(GetChapterStarAwardID, request, GetChapterStarAwardRespID)
                  .result,
              0u);
    EXPECT_EQ(servers.account().info.diamond_free, diamonds + 200);
    // The award for the stars pays diamonds and no cup.
    EXPECT_EQ(cups(), 2u);
    PlaySection(kFinal, 99, 0);
    EXPECT_EQ(cups(), 3u);
    // Three cups are held by now, so the table must allow a stack of at least three.
    EXPECT_GE(tables.goods.goodsAttrConfig.Find(kCup)->stack_num, 3u) << "The client would lose a cup.";
}

// Each award is paid once, on request, and only when it is reached.
TEST_F(HallTest, StarsLevelsAndRanksArePaidOnce) {
    const auto stars = [&](uint32_t kind) {
        return ann.platform
            ->Ask<msg::GetChapterStarAwardResp>(GetChapterStarAwardID, msg::GetChapterStarAward{1, kind},
                                                GetChapterStarAwardRespID)
            .result;
    };
    const auto level = [&](uint32_t number) {
        return ann.platform
            ->Ask<msg::GetLevelAwardResp>(GetLevelAwardReqID, msg::GetLevelAwardReq{number}, GetLevelAwardRespID)
            .result;
    };
    const auto ranks = [&] {
        return ann.platform->Ask<msg::GetQualifyingNewerGradesAwardsResp>(GetQualifyingNewerGradesAwardsReqID,
                                                                          msg::GetQualifyingNewerGradesAwardsReq{},
                                                                          GetQualifyingNewerGradesAwardsRespID);
    };
    // Nothing has been reached yet, so all three kinds of award must be refused before the account
    // is changed.
    EXPECT_EQ(stars(1), Code(INVALID_OPERATION));
    EXPECT_EQ(level(2), Code(INVALID_OPERATION));
    EXPECT_EQ(ranks().result, Code(INVALID_OPERATION));

    servers.Change([](Account& account) {
        account.extra().chapters.at(0).star_num = 8;
        account.extra().level_award_state.clear();
        account.info.level = 2;
        account.info.qualifying_newer->max_history_score = 70;
    });
    servers.Change([](Account& account) { account.extra().level_award_state.clear(); });
    SetGold(0);
    // The first round pays each award and the second refuses them all.
    for (const uint32_t expected : {0u, Code(INVALID_OPERATION)}) {
        EXPECT_EQ(stars(1), expected);
        EXPECT_EQ(stars(2), expected);
        EXPECT_EQ(level(2), expected);
        const auto paid = ranks();
        EXPECT_EQ(paid.result, expected);
        EXPECT_EQ(paid.awards.size(), expected == 0 ? 2u : 0u);  // for Bronze II and Bronze I
        // Gold started at 0, so this sum of 1900 is everything paid. It must be the same after the
        // second round.
        EXPECT_EQ(gold(), 300u + 500 + 100 + 1000);
    }
    // Eight stars are enough for the first two awards but not for the third, and there is no award
    // 0 or 4.
    for (const uint32_t kind : {0u, 3u, 4u}) EXPECT_EQ(stars(kind), Code(INVALID_OPERATION)) << kind;
    EXPECT_EQ(level(3), Code(INVALID_OPERATION));
}

TEST_F(HallTest, CareerSectionCanSpecifyItsOpponents) {
    const TemporaryFolder data;
    std::filesystem::copy(DataFolder::DefaultFolder(), data.path());  // the tables
    // This table has a single section, which names two opponents. They must appear in the match in
    // the order of their columns.
    WriteFile(data / "Section.txt", Sheet({"id;game_mode_id;npc_id1;npc_id2", "101;101;1002;1006"}));
    setenv("HC_DATA", data.path().c_str(), 1);
    servers.Restart();
    unsetenv("HC_DATA");
    // The restart has ended Ann's session, and she needs a new one to start a match.
    ann.LogIn();
    EXPECT_EQ(StartSection(1, 101), 0u);
    const auto match = ann.platform->Await<msg::NotifyGameStart>(NotifyGameStartID).match_data;
    ASSERT_EQ(match->npc_players.size(), 1u);
    std::vector<std::pair<uint32_t, uint32_t>> places;
    for (const auto& role : match->npc_players[0].npc_roles) places.emplace_back(role.index, role.npc_role_id);
    EXPECT_EQ(places, (std::vector<std::pair<uint32_t, uint32_t>>{{0, 1002}, {1, 1006}}));
}

TEST_F(HallTest, CareerBeginsWithTheLowestChapterWhereverItsRowIs) {
    const TemporaryFolder data;
    std::filesystem::copy(DataFolder::DefaultFolder(), data.path());  // the tables
    // Chapter 2 is in the first row here and chapter 1 leads to it, so a server that began with
    // the first row would open the wrong one.
    WriteFile(data / "Chapter.txt", Sheet({"id;first_section_id;next_chapter_id", "2;201;0", "1;101;2"}));
    setenv("HC_DATA", data.path().c_str(), 1);
    servers.Restart();
    unsetenv("HC_DATA");
    const auto chapters = Player("bob").entry.info->extra_info->chapters;
    ASSERT_EQ(chapters.size(), 1u);
    EXPECT_EQ(chapters[0].id, 1u);
}

TEST_F(HallTest, PassedDrillIsSavedAndRewardedOnlyOnce) {
    const auto& [id, drill] = *tables.drills.configs.begin();
    const auto ask = [&](uint32_t wanted) {
        const msg::CreateRoomReq request{.league_type = msg::LeagueType::LT_PRACTISE,
                                         .practise = msg::PractiseMatchReq{wanted}};
        return ann.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, request, CreateRoomRespID).result;
    };
    // The table has no drill 7, so no room is made for it.
    EXPECT_EQ(ask(7), Code(INVALID_OPERATION));
    // The first pass brings all the awards of the table, the second none, although both are
    // reported as passed.
    for (const size_t awards : {drill.awards.size(), size_t{0}}) {
        EXPECT_EQ(ask(id), 0u);
        start = ann.platform->Await<msg::NotifyGameStart>(NotifyGameStartID);
        EXPECT_EQ(start.diff_data->practise->practise_id, id);
        const msg::ExitGameResp passed = Report(ann, start, 0, 0, {.practice = msg::EndPractice{drill.num_complete}});
        EXPECT_EQ(passed.practice->id, id);
        EXPECT_EQ(passed.awards.size(), awards);
    }
    EXPECT_EQ(ann.Enter().info->extra_info->practice.at(0).complete, 1u);
}

TEST_F(HallTest, StaminaIsNeededAndComesBack) {
    servers.Change([](Account& account) { account.info.hp = 0; });
    EXPECT_EQ(StartSection(1, 101), Code(NOT_ENOUGH_HP));
    // One point returns in each interval of gHpRestoreTime seconds, so ten intervals make ten
    // points from zero.
    clock.Skip(std::chrono::seconds(10 * tables.common.GetUInt("gHpRestoreTime")));
    EXPECT_EQ(ann.Enter().info->hp, 10u);
}

TEST_F(HallTest, RoleUpgradeTakesFullPriceOrNothing) {
    const auto raise = [&](uint32_t role) {
        return ann.platform->Ask<msg::EnhanceLevelResp>(EnhanceLevelReqID, msg::EnhanceLevelReq{role},
                                                        EnhanceLevelRespID);
    };
    const msg::RoleInfo before = *servers.account().FindRole(captain);
    SetGold(10'000);
    EXPECT_EQ(raise(1012).result, Code(NOT_OWNED_ROLE));
    EXPECT_EQ(raise(captain).role->level, 2u);
    EXPECT_GT(raise(captain).ability, before.ability);
    // The first upgrade leaves some training notes and updates their number; the second uses the
    // last one, so the item is deleted.
    EXPECT_EQ(ann.platform->Await<msg::UpdateGoods>(UpdateGoodsID).goods_list.at(0).type,
              msg::GoodsUpdateType::GUT_UPDATE);
    EXPECT_EQ(ann.platform->Await<msg::UpdateGoods>(UpdateGoodsID).goods_list.at(0).type,
              msg::GoodsUpdateType::GUT_DELETE);

    // There is gold left, but no training note.
    const uint32_t left = gold();
    EXPECT_EQ(raise(captain).result, Code(NOT_ENOUGH_STUFF));
    // The refusal for the missing note mustn't have taken the gold for the upgrade.
    EXPECT_EQ(gold(), left);
    EXPECT_EQ(
        ann.platform
            ->Ask<msg::ImproveQualityResp>(ImproveQualityReqID, msg::ImproveQualityReq{captain}, ImproveQualityRespID)
            .new_quality,
        1u);
    EXPECT_LT(gold(), left);

    // Compares the first main attribute of the captain's role, wherever it is in the list.
    const auto strength = [&](const auto& role) {
        const uint32_t attribute = tables.roles.GetConfigData(captain)->attrs_main.at(0);
        return FindBy(role.ext_attrs, &msg::KeyValueData::id, attribute)->value;
    };
    // Nobody has asked for this message: after the quality rises, the platform also sends the role
    // with its new attributes, which must agree with the account.
    const auto news = ann.platform->Await<msg::EnhanceLevelResp>(EnhanceLevelRespID);
    EXPECT_EQ(news.role->quality, 1u);
    EXPECT_EQ(strength(*news.role), strength(*servers.account().FindRole(captain)));
    // The score doesn't matter here. The match is played to see that the stronger captain, and not
    // his old attributes, goes into it.
    PlaySection(101, 0, 0);
    EXPECT_GT(strength(start.match_data->role_players.at(0).roles.at(0)), strength(before));
}

TEST_F(HallTest, SquadMustBeThreeDifferentOwnedRoles) {
    const auto squad = ann.entry.info->extra_info->squad;
    const uint32_t second = squad[1].role_id, third = squad[2].role_id;
    const auto change = [&](const std::vector<uint32_t>& roles) {
        msg::ChangeFightRole request;
        // The places are numbered from 1 in the order of the list, so the first role given takes
        // the first place.
        for (const uint32_t role : roles) request.info.push_back({role, msg::FightStatus(request.info.size() + 1)});
        return ann.platform->Ask<msg::ChangeFightRoleResp>(ChangeFightRoleID, request, ChangeFightRoleRespID).result;
    };
    // An unowned role, a role given twice and a squad of one are all refused, the last two for
    // having too few different roles.
    EXPECT_EQ(change({second, third, 1012}), Code(NOT_OWNED_ROLE));
    EXPECT_EQ(change({second, second, third}), Code(NOT_ENOUGH_ROLES));
    EXPECT_EQ(change({second}), Code(NOT_ENOUGH_ROLES));
    EXPECT_EQ(change({third, captain, second}), 0u);
    EXPECT_FALSE(ann.platform->Has(UpdateFightRoleID)) << "The response has the squad.";
    // The role in the first place becomes the account's captain, though another role was chosen at
    // the start.
    EXPECT_EQ(ann.Enter().info->captain, third);
}

TEST_F(HallTest, ClothesAreBoughtWornInAMatchAndRunOut) {
    constexpr uint32_t kHeadband = 5001, kWeek = 0, kForEver = 2;
    const FashionShopConfigItem& offer = *tables.fashionShop.GetConfig(kHeadband);
    // One gold less than the price must be refused. Later exactly the price must do, and leave
    // nothing.
    SetGold(offer._costNum[kWeek] - 1);
    EXPECT_EQ(Buy(kHeadband, kWeek), Code(NOT_ENOUGH_MONEY));
    EXPECT_EQ(Buy(kHeadband, 7), Code(INVALID_OPERATION));
    EXPECT_EQ(Wear(kHeadband, captain), Code(NOT_OWN_THIS_FASHION));
    // The failed purchases and the failed change of clothes mustn't have sent any update. SetGold
    // has emptied the list before them.
    EXPECT_EQ(ann.platform->Waiting().size(), 0u);

    SetGold(offer._costNum[kWeek]);
    EXPECT_EQ(Buy(kHeadband, kWeek), 0u);
    EXPECT_EQ(gold(), 0u);
    const uint32_t mate = ann.entry.info->extra_info->squad[1].role_id;
    // The headband goes to a teammate first and then to the captain. There is one of it, so it
    // must leave the teammate, as the match below shows.
    EXPECT_EQ(Wear(kHeadband, mate), 0u);
    EXPECT_EQ(Wear(kHeadband, captain), 0u);
    PlaySection(101, 0, 0);
    const auto& roles = start.match_data->role_players.at(0).roles;
    EXPECT_EQ(roles.at(0).fashion_slot_info.at(0).goods_id, kHeadband);
    EXPECT_TRUE(roles.at(1).fashion_slot_info.empty());

    clock.Skip(std::chrono::days(6));
    ann.LogIn();
    // Six of the seven days have passed, so one day is left, within five seconds.
    EXPECT_NEAR(Account(tables, *ann.entry.info).FindItem(kHeadband)->time_left, 24 * 3600, 5);
    // The week is now over. The headband must be gone from the account and also from the captain
    // who wore it.
    clock.Skip(std::chrono::days(1));
    ann.LogIn();
    EXPECT_FALSE(servers.account().FindItem(kHeadband));
    EXPECT_TRUE(servers.account().FindRole(captain)->fashion_slot_info.empty());

    SetGold(100'000);
    EXPECT_EQ(Buy(kHeadband, kForEver), 0u);
    // What is owned for ever can't be extended, so a further week is refused and not sold.
    EXPECT_EQ(Buy(kHeadband, kWeek), Code(GOODS_REACH_MAX));
}

TEST_F(HallTest, LuckyDrawTakesPriceAndGivesOnePrize) {
    const auto draw = [&] {
        return ann.platform->Ask<msg::BuyLotteryResp>(BuyLotteryReqID, msg::BuyLotteryReq{1, 1}, BuyLotteryRespID);
    };
    const uint32_t price = tables.lottery.GetLottery(1, 1)->consume_num_single;
    SetGold(price - 1);
    EXPECT_EQ(draw().result, Code(NOT_ENOUGH_MONEY));
    std::set<uint32_t> prizes;
    for (int i = 0; i < 100; ++i) {
        // Each draw starts with exactly its price, so any gold left afterwards must come from the
        // prize.
        SetGold(price);
        const msg::BuyLotteryResp answer = draw();
        ASSERT_EQ(answer.prizes.size(), 1u) << answer.result;
        const msg::KeyValueData& prize = answer.prizes[0];
        Account account = servers.account();
        EXPECT_EQ(gold(), prize.id == kGold ? prize.value : 0);
        // A prize is either counted as an item or added as a role, so one of the two must be
        // found.
        EXPECT_TRUE(account.CountOf(prize.id) > 0 || account.FindRole(prize.id)) << prize.id;
        const bool isNew = prizes.insert(prize.id).second;
        const GoodsAttrConfig* const row = tables.goods.goodsAttrConfig.Find(prize.id);
        // Roles needn't have a row among the goods, so a missing row means that the prize isn't
        // clothing. Other prizes may come again, but clothing may not.
        const bool isClothing = row && row->category == static_cast<uint32_t>(msg::GoodsCategory::GC_FASHION);
        EXPECT_TRUE(isNew || !isClothing) << prize.id << " is his for good already";
    }
    EXPECT_GT(prizes.size(), 2u);
}

TEST_F(HallTest, PurchaseReceiptCountsOnceAndLongOneIsRejected) {
    const auto redeem = [&](const std::string& number) {
        const msg::CheckRechargeInfoReq request{.openid = "",
                                                .openkey = "",
                                                .pay_token = "scripted:halfcourt.diamonds60:" + number,
                                                .appid = "",
                                                .pf = "",
                                                .zoneid = "",
                                                .pfkey = ""};
        return ann.platform->Ask<msg::CheckRechargeInfoRsp>(CheckRechargeInfoReqID, request, CheckRechargeInfoRspID);
    };
    // The same receipt is sent twice: the first brings 60 diamonds, the second changes nothing.
    EXPECT_EQ(redeem("0123456789abcdef").rechargeChange, 60u);
    EXPECT_EQ(redeem("0123456789abcdef").rechargeChange, 0u);
    // A receipt this long must still get an answer with an error, and mustn't just end the
    // connection.
    EXPECT_EQ(redeem(std::string(250'000, '1')).result, Code(RECHARGE_TOKEN_ERROR));
}

}  // namespace
}  // namespace hc
