// Plays the whole career, from the first match to the cup, as a person of average skill who trains his squad. After a
// change of opponents, shots or awards, run this with several seeds, and look at how many attempts each match takes:
//
//     for seed in $(seq 40); do build/bin/playtest career --seed $seed | grep "Section"; done
#include <gtest/gtest.h>

#include "client/net/Links.h"
#include "client/session/match/MatchMsgCenter.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/msg/MatchResults.h"
#include "schema/msg/Roles.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Matches.h"
#include "tests/rig/ScriptedPerson.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

uint32_t SumOfLevels(TestClient& client) {
    const standin::Account account = client.servers().account();
    uint32_t sum = 0;
    for (const msg::RoleInfo& role : account.extra().roles) sum += role.level;
    return sum;
}

// Raises the level of the weakest role in the squad, until the player can't afford the next level.
void Train(TestClient& client) {
    for (uint32_t before = 0; std::exchange(before, SumOfLevels(client)) != SumOfLevels(client);) {
        standin::Account account = client.servers().account();
        const auto levelOf = [&](const msg::FightRole& member) { return account.FindRole(member.role_id)->level; };
        const uint32_t weakest = std::ranges::min_element(account.extra().squad, {}, levelOf)->role_id;
        Links::Instance().SendToPlatform(msg::MsgID::EnhanceLevelReqID, msg::EnhanceLevelReq{.role_id = weakest});
        client.RunUntilDelivered();
    }
}

// Returns the first section that the player hasn't won yet; 0 after the last one.
uint32_t NextSection(TestClient& client) {
    const standin::Account account = client.servers().account();
    for (const msg::ChapterProto& chapter : account.extra().chapters) {
        for (const msg::SectionProto& section : chapter.sections) {
            if (!section.is_complete) return section.id;
        }
    }
    return 0;
}

TEST(career, APersonOfAverageSkillWinsTheCup) {
    constexpr int kMostAttempts = 8;
    TestClient client;
    EnterHall(client);
    std::map<uint32_t, int> attempts;
    while (const uint32_t section = NextSection(client)) {
        ASSERT_LT(attempts[section]++, kMostAttempts) << "Section " << section << " is too hard.";
        Train(client);
        const GameMatch& match = AskForCareerMatch(client, section);
        ScriptedPerson person(client);
        person.releaseError = 0.05;
        person.PlayToEnd();
        client.Note(Format("Section {0}: {1}-{2}", section, match.m_homeScore(), match.m_awayScore()));
        client.RunUntil([] { return MatchMsgCenter::Instance().exitGameResp(); }, 30, "the platform's answer");
        client.Restart();
        EnterHall(client);
        client.RunUntilDelivered();
    }
    EXPECT_EQ(attempts.size(), 12u);
}

}  // namespace
}  // namespace hc
