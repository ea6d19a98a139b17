// Tests whether players have something to aim for, with the game's tables and what the platform really pays. After a
// change of awards, prices or levels, look at the month that the last test prints:
//
//     build/tests/standin_tests --gtest_filter='EconomyTest.*'
#include <iostream>
#include <random>
#include <set>

#include "headless/DataFolder.h"
#include "schema/msg/Awards.h"
#include "schema/msg/Career.h"
#include "schema/msg/Goods.h"
#include "schema/msg/Leagues.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/Notices.h"
#include "schema/msg/Roles.h"
#include "schema/msg/Stores.h"
#include "standin/Tables.h"
#include "tests/base/Seed.h"
#include "tests/standin/StandInTest.h"

namespace hc {
namespace {

using standin::Account;

// Numbers of goods, as they stand in awards and prices.
constexpr uint32_t kDiamonds = 11, kStamina = 4, kExperience = 5;

// How a person of average skill fares in a match. The career was measured with 40 runs of `playtest career`, and ranked
// matches with 72 for each kind of rivals.
struct Difficulty {
    uint32_t winPercent = 0, seconds = 0;
    uint32_t allStarsPercent = 0;  // how many of the wins earn all three stars
};
// The key is the chapter times 100 plus the section. {62, 79, 5} for 201 means that 62 of 100
// matches are won in 79 seconds each, and 5 of 100 wins bring all stars, which is about 3 of 100
// matches. PlayCareer() throws if a section has no entry here, so new sections need one.
const std::map<uint32_t, Difficulty> kSections = {{101, {98, 205, 82}}, {102, {89, 78, 85}},  {103, {93, 79, 35}},
                                                  {104, {89, 303, 77}}, {201, {62, 79, 5}},   {202, {74, 79, 52}},
                                                  {203, {91, 78, 15}},  {204, {75, 300, 40}}, {301, {98, 78, 95}},
                                                  {302, {75, 66, 92}},  {303, {56, 314, 3}},  {304, {56, 398, 15}}};
// Ranked matches have no stars, so the third number stays 0.
const std::map<uint32_t, Difficulty> kRanked = {{1, {81, 296}}, {2, {69, 299}}, {3, {36, 297}}};  // by `enemy_ai`

class EconomyTest : public StandInTest {
protected:
    // Drops older messages first, so that the answer to an earlier request of the same kind can't
    // be taken for this one. Notices that haven't been read yet are lost as well.
    template <class Response, class Request>
    Response Ask(msg::MsgID id, const Request& request, msg::MsgID answerId) {
        ann.platform->Forget();
        return ann.platform->Ask<Response>(id, request, answerId);
    }
    // Returns a copy of the current state. It doesn't change with later requests, so the tests can
    // compare two of them, but must call this again to see an effect.
    Account account() { return servers.account(); }
    // The remainder lies between 0 and 99, so 0 never happens, 100 always does, and 98 happens for
    // the 98 values from 0 to 97.
    bool Happens(uint32_t percent) { return m_random() % 100 < percent; }

    // --- matches. PlayCareer() and PlayRanked() return the seconds that the match takes.

    // Returns the first section that isn't won yet, or else the first that lacks a star. If there is none, returns any
    // section of the last chapter.
    uint32_t NextSection() {
        const Account now = account();
        uint32_t lacksStars = 0;
        std::vector<uint32_t> last;
        for (const msg::ChapterProto& chapter : now.extra().chapters) {
            // A chapter that the club's level doesn't open yet is skipped before `last` is
            // cleared, so `last` keeps the sections of the last open chapter.
            if (now.info.level < tables.career.chapterConfig.Find(chapter.id)->unlock_level) continue;
            last.clear();
            for (const msg::SectionProto& section : chapter.sections) {
                // A section that isn't won goes before missing stars, even those of earlier
                // sections. If 101 has two stars and 102 isn't won, the result is 102.
                if (!section.is_complete) return section.id;
                if (section.medal_rank < 3 && lacksStars == 0) lacksStars = section.id;
                last.push_back(section.id);
            }
        }
        return lacksStars != 0 ? lacksStars : last.at(m_random() % last.size());
    }
    uint32_t PlayCareer() {
        const uint32_t section = NextSection();
        const Difficulty& difficulty = kSections.at(section);
        // The request names chapter and section, for example 2 and 203. Creating this room already
        // starts the match, so no Start() is needed.
        const msg::CreateRoomReq request{.league_type = msg::LeagueType::LT_CAREER,
                                         .career = msg::CareerMatchReq{section / 100, section}};
        EXPECT_EQ(Ask<msg::CreateRoomResp>(CreateRoomReqID, request, CreateRoomRespID).result, 0u) << section;
        const auto start = ann.platform->Await<msg::NotifyGameStart>(NotifyGameStartID);
        if (!Happens(difficulty.winPercent)) {
            Report(ann, start, 0, 1, {.career = msg::EndCareerReq{.score_home = 0, .score_away = 1}});
        } else if (!Happens(difficulty.allStarsPercent)) {
            // A narrow win without any figures for the player, so it can't satisfy conditions that
            // ask for more than winning.
            Report(ann, start, 30, 29, {.career = msg::EndCareerReq{.score_home = 30, .score_away = 29}});
        } else {
            // The figures are so high that they should meet every condition for a star. The check
            // of `star_value` below fails if a section has a condition that they don't meet.
            const msg::MatchRoleData baskets{.near_score = 50, .mid_score = 50, .far_score = 50};
            msg::ExitGameReq report{.career = msg::EndCareerReq{.score_home = 300, .score_away = 0}};
            report.career->role_data = {{.rebound = 50, .block = 50, .assist = 50, .steal = 50}};
            report.team_data.emplace().player_data = {{.acc_id = std::to_string(ann.id()), .role_data = baskets}};
            EXPECT_EQ(Report(ann, start, 300, 0, report).career->star_value, 3u) << section;
        }
        return difficulty.seconds;
    }
    uint32_t PlayRanked() {
        // The current score decides the grade, and the grade the kind of rivals, so matches get
        // harder as Ann climbs. A kind that kRanked lacks makes at() throw.
        const uint32_t rivals = tables.ranks.GetGrade(account().info.qualifying_newer_score)->enemy_ai;
        const Difficulty& difficulty = kRanked.at(rivals);
        CreateRoom(ann, msg::LeagueType::LT_QUALIFYING);
        Start(ann);
        const msg::NotifyGameStart start = ChooseRoles({&ann}).at(0);
        ann.platform->Send(GameBeginReqID, msg::GameBeginReq{.client_vsersion = "7"});
        const bool isHome = start.match_data->role_players.at(0).is_home_field == 1;
        // Turns Ann's result into that of the home team. The two are equal if she plays at home
        // and opposite if not: if she loses away, both sides are false, and the home team wins.
        const bool winsHome = Happens(difficulty.winPercent) == isHome;
        Report(ann, start, winsHome ? 2 : 0, winsHome ? 0 : 2);
        return difficulty.seconds;
    }

    // --- the hall. Each function returns whether there was anything to get.

    bool ClaimAwards() {
        int paid = 0;
        for (const auto& [id, chapter] : tables.career.chapterConfig) {
            for (const uint32_t kind : {1, 2, 3}) {
                const msg::GetChapterStarAward request{id, kind};
                paid += Ask<msg::GetChapterStarAwardResp>(GetChapterStarAwardID, request, GetChapterStarAwardRespID)
                            .result == 0;
            }
        }
        // The level is read anew for each step, so if an award raises it, the new level's award is
        // claimed in the same call.
        for (uint32_t level = 1; level <= account().info.level; ++level) {
            const msg::GetLevelAwardReq request{level};
            paid += Ask<msg::GetLevelAwardResp>(GetLevelAwardReqID, request, GetLevelAwardRespID).result == 0;
        }
        paid += Ask<msg::GetQualifyingNewerGradesAwardsResp>(GetQualifyingNewerGradesAwardsReqID,
                                                             msg::GetQualifyingNewerGradesAwardsReq{},
                                                             GetQualifyingNewerGradesAwardsRespID)
                    .result == 0;
        return paid > 0;
    }
    std::vector<msg::RoleInfo> Squad() {
        Account now = account();
        std::vector<msg::RoleInfo> squad;
        // Copies each role, since FindRole() points into the local account, which ends with this
        // function.
        for (const msg::FightRole& member : now.extra().squad) squad.push_back(*now.FindRole(member.role_id));
        return squad;
    }
    // Raises the lowest level and the lowest quality in the squad, or among all his roles, as long as he can pay.
    bool Train(bool isSquadOnly = true) {
        // The argument selects the field to compare, level or quality. The account is read again
        // at each call, so after a raise the next request goes to whichever role is lowest then.
        // Among equals the first is taken.
        const auto lowest = [&](uint32_t msg::RoleInfo::*rank) {
            return std::ranges::min(isSquadOnly ? Squad() : account().extra().roles, {}, rank).id;
        };
        // Each loop also counts the refused request that ends it, and -2 makes up for both. Three
        // raises of level and none of quality give -2 + 4 + 1 = 3, and no raise at all gives 0.
        int steps = -2;
        uint32_t result = 0;
        for (; result == 0; ++steps) {
            const msg::EnhanceLevelReq request{.role_id = lowest(&msg::RoleInfo::level)};
            result = Ask<msg::EnhanceLevelResp>(EnhanceLevelReqID, request, EnhanceLevelRespID).result;
        }
        // The result must be reset, because the loop above ends only with a refusal. Levels come
        // first, so quality gets what they leave. A refusal for the lowest role ends the loop even
        // if another could be improved.
        for (result = 0; result == 0; ++steps) {
            const msg::ImproveQualityReq request{.role_id = lowest(&msg::RoleInfo::quality)};
            result = Ask<msg::ImproveQualityResp>(ImproveQualityReqID, request, ImproveQualityRespID).result;
        }
        return steps > 0;
    }
    // Buys a garment for ever, if he can afford one that costs at least `minPrice`.
    bool Buy(uint32_t currency, uint32_t minPrice) {
        for (const auto& [clothing, offer] : tables.fashionShop.configs) {
            // The last duration is the one for ever. Durations, prices and currencies share this
            // index, and the request sends it as `type`.
            const size_t forever = offer->_timeDur.size() - 1;
            const uint32_t price = offer->_costNum[forever];
            // Garments that he owns are skipped, so each success brings a new one. The first
            // suitable offer in the table is bought, not the cheapest, and only one per call.
            if (offer->_costType[forever] != currency || price < minPrice || account().FindItem(clothing)) continue;
            if (price > account().CountOf(currency)) continue;
            const msg::BuyStoreGoods request{.store_id = msg::StoreType::ST_FASHION,
                                             .info = {{.pos = clothing, .type = static_cast<uint32_t>(forever)}}};
            return Ask<msg::BuyStoreGoodsResp>(BuyStoreGoodsID, request, BuyStoreGoodsRespID).result == 0;
        }
        return false;
    }

    const standin::Tables tables{DataFolder::DefaultFolder()};
    BarePlayer& ann = Player("ann");

private:
    // One generator makes all random choices of a test, so the seed decides the course of the
    // whole month.
    std::mt19937 m_random{FirstSeed()};
};

TEST_F(EconomyTest, EveryCaptainCanGetAllRoles) {
    std::set<uint32_t> gifts = {tables.common.GetUInt("gInitalFirstRoleID")};
    for (const auto& [id, section] : tables.career.sectionConfig) gifts.insert(section.role_gift);
    for (const auto& [captain, offer] : tables.roleShop.configs) {
        if (offer.isCreateRole != 1) continue;
        // Starts from the gifts again for each captain, so that a role offered only with one
        // captain doesn't count for another.
        std::set<uint32_t> roles = gifts;
        roles.insert(captain);
        for (const auto& [position, mate] : offer.mapCanChoose) roles.insert(mate);
        for (const auto& [role, row] : tables.roleShop.configs) EXPECT_TRUE(roles.contains(role)) << captain;
    }
}

TEST_F(EconomyTest, EveryAwardCanBeUsed) {
    // These can be used in any case. The prices of levels and qualities below add the goods that
    // training consumes.
    std::set<uint32_t> useful = {kGold, kDiamonds, kStamina, kExperience};
    for (const auto& [level, row] : tables.roleLevels.configs) {
        for (const RoleLevelItem& price : row.listItem) useful.insert(price.goodId);
    }
    // There is no list of qualities to go through, so this counts up until a quality has no price.
    for (uint32_t quality = 0; const auto prices = tables.QualityUpgradePrice(quality); ++quality) {
        for (const auto& [goods, count] : *prices) useful.insert(goods);
    }
    // Collects the packs from chapters, sections, club levels, grades and the lottery. Many rows
    // can name the same pack, which is then checked once. A new source of awards must be added
    // here, or its packs go unchecked.
    std::set<uint32_t> packs;
    for (const auto& [id, row] : tables.career.chapterConfig)
        packs.insert({row.bronze_award, row.silver_award, row.gold_award});
    for (const auto& [id, row] : tables.career.careerAwardLibConfig)
        packs.insert(row.award_pack.begin(), row.award_pack.end());
    for (const auto& [level, row] : tables.teamLevels.TeamLevelDatas) packs.insert(row.award_id);
    for (const QualifyingNewerConfig::Grade& grade : tables.ranks.grades) packs.insert(grade.awardpack_id);
    for (const auto& [type, rows] : tables.lottery.configs) {
        for (const cfg::LotteryConfig& row : rows) packs.insert(row.normal_award_pack);
    }
    // Rows without a pack leave a 0 here, which must not be looked up below.
    packs.erase(0);
    for (const uint32_t pack : packs) {
        for (const cfg::AwardConfig& award : tables.packs.awardPackConfig.Find(pack)->awards) {
            using enum msg::GoodsCategory;
            const auto category =
                static_cast<msg::GoodsCategory>(tables.goods.goodsAttrConfig.Find(award.award_id)->category);
            const bool isToKeep = category == GC_FASHION || category == GC_FAVORITE;  // clothes and cups
            EXPECT_TRUE(isToKeep || useful.contains(award.award_id)) << award.award_id << " in pack " << pack;
        }
    }
}

// Plays an hour a day, half of it in the career and half in ranked matches.
TEST_F(EconomyTest, EveryDayOfTheFirstThreeWeeksBringsSomethingNew) {
    constexpr uint32_t kHalfHour = 30 * 60, kSecondsBetweenMatches = 45;
    // Gold up to kGoldForTraining is kept for training, and only above it does Ann spend gold on
    // the lottery and clothes. An outfit is a garment that costs at least kPriceOfOutfit diamonds.
    constexpr uint32_t kRankedLevel = 3, kGoldForTraining = 3000, kPriceOfOutfit = 480;
    // The table covers 30 days, but only the first 21 must bring news. The limit for breaks in
    // training applies on all of them.
    constexpr int kDays = 30, kDaysWithNews = 21, kLongestBreakOfTraining = 2;
    uint32_t diamonds = 0, clothes = 0, outfits = 0;
    int trainedOn = 0;
    std::cout << "day  matches  level of squad  diamonds received  clothes  outfits  ranked score  new\n";
    for (int day = 1; day <= kDays; ++day) {
        std::set<std::string> news;
        // Returns its first argument, so that a call can also serve as a condition or be added to
        // a count as 0 or 1.
        const auto note = [&](bool isNew, const char* what) {
            if (isNew) news.insert(what);
            return isNew;
        };
        int matches = 0;
        // The career comes first, so a level gained there can open the ranked matches on the same
        // day.
        for (const bool isRanked : {false, true}) {
            // A match that begins within the half hour is played to its end. Section 303 takes 314
            // + 45 = 359 seconds, so five matches take 1795 and a sixth still begins. The count
            // goes up even after `continue`, but not after the `break` for a level that is too
            // low.
            for (uint32_t seconds = 0; seconds < kHalfHour; ++matches) {
                const Account before = account();
                if (isRanked && before.info.level < kRankedLevel) break;
                const uint32_t length = (isRanked ? PlayRanked() : PlayCareer()) + kSecondsBetweenMatches;
                seconds += length;
                // Moves the date as well, so whatever the platform grants by time comes in while
                // she plays.
                clock.SetDateForward(std::chrono::seconds(length));
                note(ClaimAwards(), "award");
                // Taken after the awards are claimed and before anything is spent. The differences
                // to `before` thus include the awards, and purchases don't lower the diamonds
                // received.
                const Account after = account();
                note(after.extra().roles.size() > before.extra().roles.size(), "role");
                note(after.info.level > before.info.level, "club level");
                diamonds += after.info.diamond_free - before.info.diamond_free;
                // Training comes before the purchases, so they get only what it leaves.
                if (note(Train(), "training")) trainedOn = day;
                outfits += note(Buy(kDiamonds, kPriceOfOutfit), "outfit");
                if (account().info.gold < kGoldForTraining) continue;
                Ask<msg::BuyLotteryResp>(BuyLotteryReqID, msg::BuyLotteryReq{.type = 1, .count = 1}, BuyLotteryRespID);
                clothes += note(Buy(kGold, 0), "clothes");
            }
        }

        // Training roles outside the squad counts only on a day that brought nothing else. It
        // doesn't change `trainedOn`, which is about the squad.
        if (news.empty()) note(Train(false), "training of others");

        double level = 0;
        // Dividing by 3 gives the average, as a squad has three roles.
        for (const msg::RoleInfo& role : Squad()) level += role.level / 3.0;
        std::cout << Format("{0,3} {1,8} {2,15:f1} {3,18} {4,8} {5,8} {6,13} ", day, matches, level, diamonds, clothes,
                            outfits, account().info.qualifying_newer_score);
        for (const std::string& what : news) std::cout << ' ' << what << (what == *news.rbegin() ? "\n" : ",");
        if (news.empty()) std::cout << '\n';
        EXPECT_TRUE(!news.empty() || day > kDaysWithNews) << "on day " << day;
        // The squad has finished training when the table has no level above its average, rounded
        // down. With an average of 9.7 this looks for level 10.
        const bool isTrained = !tables.roleLevels.configs.Contains(static_cast<uint32_t>(level) + 1);
        // `trainedOn` starts at 0, so the first training must come on day 2 at the latest. Later,
        // two days without training are allowed and a third is not.
        EXPECT_TRUE(isTrained || day - trainedOn <= kLongestBreakOfTraining) << "on day " << day;
        // Together with the hour of play this makes about a day. The new login then begins the
        // next one.
        clock.SetDateForward(std::chrono::hours(23));
        ann.LogIn();
    }
}

}  // namespace
}  // namespace hc
