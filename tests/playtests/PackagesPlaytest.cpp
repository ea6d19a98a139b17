// Tests the first scene of a build without a version check. This scene decrypts and loads the packages.
#include <gtest/gtest.h>

#include <cstdlib>

#include "base/Files.h"
#include "client/app/start/NewStartScript.h"
#include "client/common/GlobalConst.h"
#include "client/common/Texts.h"
#include "client/resources/bundles/StartupBundles.h"
#include "client/resources/format/CryptographyHelper.h"
#include "stage/play/Scenes.h"
#include "tests/base/TemporaryFolder.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"
#include "tools/dataforge/bundles/BundleForge.h"

namespace hc {
namespace {

using CryptographyHelper::DES;

class packages : public testing::Test {
protected:
    packages() {
        SetKey("0123456789abcdef");
        WriteBundles(MakeEncryptedPackages(ProgramFolder() / "../data"), folder.path());
        setup.firstScene = NewStartScript::kScene;
        setup.bundles = folder.path();
    }
    ~packages() override { unsetenv(DES::kSetting); }

    static void SetKey(std::string_view key) {
        setenv(DES::kSetting, Format("{0}:1234567890abcdef1234567890abcdef", key).c_str(), 1);
        DES::Destroy();
    }

    static void ExpectToStop(TestClient& client, std::string_view package) {
        client.log().ExpectError(Format("can't start without its package \"{0}\"", package));
        client.Run(3);
        EXPECT_EQ(Scenes::Instance().active(), NewStartScript::kScene);
        EXPECT_FALSE(StartupBundles::Instance().configBundle);
    }

    TemporaryFolder folder;
    TestSetup setup;
};

TEST_F(packages, ClientStartsFromThreeEncryptedPackages) {
    EXPECT_EQ(ReadFile(folder / "Android/config.ab").value().find("BUTTON_OK"), std::string::npos);
    TestClient client(setup);
    const StartupBundles& loaded = StartupBundles::Instance();
    client.RunUntil([&] { return loaded.luaBundle && loaded.protoBundle && loaded.configBundle; }, 5, "the packages");
    EXPECT_NE(client.TextOf("Progress/Num"), "0%");
    client.Picture("packages");
    client.RunUntilScene(GlobalConst::SCENE_STARTUP);
    EXPECT_EQ(CommonFunction::GetConstString("BUTTON_OK"), "OK");

    // A script can read the schema from its bundle, and then release the bundle.
    EXPECT_EQ(RunScript("return LuaHelper.GetProtoText('Chat.proto'):find('message ChatReq') ~= nil"), "true");
    RunScript("LuaHelper.ReleaseBundle()");
    EXPECT_FALSE(loaded.protoBundle);
}

TEST_F(packages, WrongKeyStopsStartWithError) {
    SetKey("fedcba9876543210");
    TestClient client(setup);
    // Bytes that were decrypted with a wrong key may happen to end like valid padding. Then only the bundle's reader
    // fails.
    client.log().AllowError("damaged");
    ExpectToStop(client, "lua");
}

TEST_F(packages, MissingPackageStopsStart) {
    std::filesystem::remove(folder / "Android/proto.ab");
    TestClient client(setup);
    client.log().ExpectError("WWW download:");
    ExpectToStop(client, "proto");
}

}  // namespace
}  // namespace hc
