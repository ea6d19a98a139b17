/*
 * Runs the check of the expansion file against five states of that file, four faulty and one
 * valid. A scripted phone names the test's home folder as the place of the file. A fault must be
 * logged and reported to the player once, and must not start the update, whereas the valid file
 * must add the first update step without a message.
 */
#include "client/resources/update/ObbPathUtility.h"
#include "client/resources/update/VersionUpdateManager.h"
#include "stage/device/ScriptedPhone.h"
#include "stage/objects/SceneObject.h"
#include "tests/resources/ResourcesTest.h"

namespace hc {
namespace {

using namespace std::string_literals;
using ExpansionFile = ResourcesTest;

TEST_F(ExpansionFile, ValidFileStartsUpdateCheckAndInvalidOneShowsMessageOnce) {
    ScriptedPhone phone(Format(R"(<phone><call service="Activity" function="getObbPath" returns="{0}"/></phone>)",
                               home.path().string()));
    PhoneBridge::Instance().phone = &phone;
    VersionUpdateManager& manager = VersionUpdateManager::Instance();
    int tips = 0;
    VersionUpdateManager::Callbacks callbacks;
    callbacks.OnUpdateTips = [&](TipsMessage tip) { tips += tip == TipsMessage::OBB_BREAK_NEED_DOWNLOAD; };
    manager.set_callbacks(callbacks);
    auto& watcher = SceneObject::Create("Watcher").AddComponent<ObbPathUtility>();
    watcher.isGooglePackage = true;

    // A valid file starts with its total length, highest byte first, and then has the bytes 55 AA
    // AA 55. The last case ends in 54, which is 84 in decimal, at position 3 after the length. The
    // `s` suffix keeps the zero bytes, at which a plain literal would end.
    const std::pair<std::string, const char*> faults[] = {
        {"", "Failed to Find"},
        {"\0\0\0\7\xAA\xAA\x55"s, "Too Small"},
        {"\x08\0\0\0\x55\xAA\xAA\x55"s, "TotalLength doesn't Match"},
        {"\0\0\0\x08\x55\xAA\xAA\x54"s, "Pos:3,Value: 84"},
    };
    const auto check = [&](const std::string& content) {
        // Empty content means that no file is written, which is the case of the missing file.
        if (!content.empty()) WriteFile(home.path().string() + watcher.ObbName, content);
        watcher.Check();
        RunFor(0.2);
    };
    for (const auto& [content, words] : faults) {
        check(content);
        EXPECT_MENTIONS(Errors(), words);
        // Resetting the counter makes each fault prove its own single message.
        EXPECT_EQ(std::exchange(tips, 0), 1);
    }
    EXPECT_TRUE(manager.GetUpdateStepList().empty());

    check("\0\0\0\x08\x55\xAA\xAA\x55"s);
    EXPECT_EQ(tips, 0);
    const std::vector<UpdateStep> steps = manager.GetUpdateStepList();
    ASSERT_EQ(steps.size(), 1u);
    EXPECT_EQ(steps[0].Step, UpdateStepType::CheckAppDataInfo);
}

}  // namespace
}  // namespace hc
