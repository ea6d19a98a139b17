#include <gtest/gtest.h>

#include "client/common/ClientStatus.h"
#include "client/common/Texts.h"
#include "stage/objects/World.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

TEST(frame, SpeaksTheLanguageOfTheDevice) {
    TestClient client;
    client.RunUntilScene("Startup");
    EXPECT_EQ(CommonFunction::GetConstString("MATCH_MSG_PASS"), "Pass");
    client.setup.language = "cn";
    client.Restart();
    client.RunUntilScene("Startup");
    EXPECT_EQ(CommonFunction::GetConstString("MATCH_MSG_PASS"), "传球");
}

}  // namespace
}  // namespace hc
