/*
 * Changes the account on the servers before it asks for the match, and replaces the account's
 * chapters with one that holds just this section.
 */
#include "tests/rig/Career.h"

#include "standin/accounts/Account.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"
#include "tests/rig/TestServers.h"

namespace hc {

GameMatch& EnterSection(TestClient& client, uint32_t section) {
    constexpr uint32_t kLevelForAll = 9;  // opens all chapters. Level 10 would also open a popup
    const uint32_t chapter = section / 100;
    client.servers().Change([&](standin::Account& account) {
        // Section 302 gives chapter 3, so a level of 5 becomes 9, while 12 stays.
        if (chapter > 1) account.info.level = std::max(account.info.level, kLevelForAll);
        account.extra().chapters = {{.id = chapter, .sections = {{.id = section, .is_activate = 1}}}};
    });
    return AskForCareerMatch(client, section);
}

}  // namespace hc
