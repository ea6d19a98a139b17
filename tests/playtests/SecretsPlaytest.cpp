// No password, token or session may be in the log or in a file.
#include <gtest/gtest.h>

#include "base/Files.h"
#include "client/common/GlobalConst.h"
#include "client/common/LogManager.h"
#include "client/common/Util.h"
#include "client/platform/LoginManager.h"
#include "client/platform/PlatformCallbackMessage.h"
#include "client/session/NetworkManager.h"
#include "client/session/login/PlatNetwork.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/SyncCheck.h"
#include "client/session/match/TurnController.h"
#include "schema/msg/Login.h"
#include "schema/msg/MatchEntry.h"
#include "stage/device/Device.h"
#include "stage/objects/World.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using enum msg::MsgID;

void SwitchEveryLogOn() {
    IMLog::LogManager::Instance().logLevel = IMLog::LogManager::kAll;
    Util::Settings::Instance().logLevel = 2;
    GlobalConst::Instance().IS_OPENORRELEASE = GlobalConst::Instance().IS_DEBUG = true;
}

// Returns an encoded message whose last field announces more bytes than follow.
template <class T>
std::string Broken(const T& message) {
    return Encode(message) + "\x22\x7F";
}

TEST(secrets, PasswordsAndTokensAreNeitherInLogNorInFiles) {
    TestSetup setup{.isDeveloper = true, .firstScene = "Startup"};
    setup.servers.matchSeconds = 20;
    TestClient client(setup);
    client.RunUntilShown("FBLogin");
    SwitchEveryLogOn();
    std::vector<std::string> secrets = {"MARKED-password", Util::md5("MARKED-password")};
    const auto noteKey = [&](uint32_t key) {
        for (const char* form : {"{0}", "{0:x8}", "{0:X8}"}) secrets.push_back(Format(form, key));
    };

    // Logs in, and plays a match over the relay until its result arrives. During the match the connection to the
    // platform is cut. After the match, its trace is saved to a file.
    SignIn(client, "mia@example.org", secrets[0]);
    client.RunUntilScene("Hall", 30);
    ASSERT_EQ(Decode<msg::VerifyCDKey>(client.servers().Heard(VerifyCDKeyID).at(0)).access_token, secrets[1]);
    secrets.push_back(Decode<msg::EnterPlat>(client.servers().Heard(EnterPlatID).at(0)).session);
    noteKey(PlatNetwork::Instance().getSecretKey());
    UseHeadlessPresenter();
    ShortenWayToHall(client);
    AskForRankedMatch(client);
    const msg::NotifyGameStart start = *MatchMsgCenter::Instance().notifyGameStart();
    secrets.push_back(start.session_id);
    noteKey(start.secret_key);
    RunUntilPlaying(client);
    client.servers().network().Cut(standin::kPlatformPort);
    client.RunUntil([] { return MatchMsgCenter::Instance().exitGameResp(); }, 300, "the result");
    TurnController::Instance().syncCheck()->SaveTraceData();

    // The log must report messages that can't be parsed, but not quote them.
    client.log().ExpectError("");
    client.servers().PushBody(NotifyGameStartID, Broken(start));
    client.Run(0.5);
    secrets.insert(secrets.end(), {"MARKED-token", "MARKED-receipt"});
    const SceneObject* const phonesEar = World::Instance().Find("PlatformCallbackMessage");
    ASSERT_TRUE(phonesEar);
    for (const char* envelope : {R"({"pat": 2, "action": 1, "params": "{\"code\": 0, \"accessToken\": \"MARKED-token)",
                                 R"({"pat": 2, "action": 1, "params": "{\"accessToken\": \"MARKED-token\" oops"})",
                                 R"({"pat": 2, "action": 3, "params": "{\"code\": 0, \"receipt\": \"MARKED-receipt)"}) {
        phonesEar->GetComponent<PlatformCallbackMessage>()->PlatformCallback(envelope);
    }

    NetworkManager::Current()->ReturnToLogin();
    client.RunUntilShown("FBLogin");
    secrets.push_back("MARKED-session");
    client.servers().Replace(VerifyCDKeyID, [](standin::Line& line, const Pack&) {
        line.SendBytes(line.PacketBytes(VerifyCDKeyRespID, Broken(msg::VerifyCDKeyResp{.session = "MARKED-session"})));
    });
    SignIn(client, "mia@example.org", secrets[0]);
    client.Run(6);
    EXPECT_EQ(client.servers().Heard(VerifyCDKeyID).size(), 2u);
    client.Quit();

    ASSERT_GT(client.log().Count("EnterPlatReq"), 1u) << "The log is not on.";
    for (const std::string& secret : secrets) {
        ASSERT_GT(secret.size(), 5u);
        EXPECT_EQ(client.log().LinesWith(secret), std::vector<std::string>());
        for (const auto& file : std::filesystem::recursive_directory_iterator(client.home())) {
            if (!file.is_regular_file()) continue;
            EXPECT_EQ(ReadFile(file.path())->find(secret), std::string::npos) << secret << " in " << file.path();
        }
    }
}

// The device's id is the name of the guest's account, and enough to log in to it.
TEST(secrets, AGuestsIdIsNotLogged) {
    TestClient client({.isDeveloper = true});
    SwitchEveryLogOn();
    LogIn(client);
    ASSERT_GT(client.log().Count("EnterPlatReq"), 0u) << "The log is not on.";
    EXPECT_EQ(client.log().LinesWith(Device::Instance().id()), std::vector<std::string>());
}

}  // namespace
}  // namespace hc
