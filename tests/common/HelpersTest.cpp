/*
 * Tests the client's small helpers: addresses, versions, digests, dates, searches, scene objects,
 * timers, device checks, thread-safe containers and logging. The fixture gives each test an empty
 * home folder and a fixed device language, and records the log. Take empties that record, so a
 * later check sees only newer entries. The singletons that the tests change are destroyed after
 * each test.
 */
#include <gtest/gtest.h>

#include <numbers>

#include "base/Errors.h"
#include "base/Files.h"
#include "client/common/ClientStatus.h"
#include "client/common/CommonFunction.h"
#include "client/common/Geometry.h"
#include "client/common/GlobalConst.h"
#include "client/common/Hierarchy.h"
#include "client/common/LogManager.h"
#include "client/common/QualityManager.h"
#include "client/common/SafeThreadDictionary.h"
#include "client/common/ThreadSafeQueue.h"
#include "client/common/Timer4View.h"
#include "client/common/Util.h"
#include "stage/device/Device.h"
#include "tests/base/LogRecorder.h"
#include "tests/base/TemporaryZone.h"

namespace hc {
namespace {

class HelpersTest : public testing::Test {
protected:
    HelpersTest() {
        // Files left by an earlier test, such as a saved version, would otherwise be read by the
        // next one.
        std::filesystem::remove_all(home);
        Device::Instance().set_folder(home);
        Device::Instance().set_language("ja");
    }
    ~HelpersTest() override { DestroySingletons(); }

    const std::filesystem::path home = ProgramFolder() / "home";
    LogRecorder log;
};

TEST_F(HelpersTest, UrlsKeepTimestampAndContainVersionAndChannel) {
    ManualClock clock;
    // Taken before InitUrl and the five seconds that pass below. The addresses must still end with
    // this stamp, so it isn't renewed when an address is requested.
    const std::string stamp = Format("&random={0}", Clock::Ticks());
    GlobalConst& global = GlobalConst::Instance();
    global.InitUrl("only one line");
    EXPECT_FALSE(global.hasUrls());
    EXPECT_EQ(log.Take(), std::vector<std::string>{"error: Not find serverConfig!!!"});

    global.showPat = SDKDefine::ShowPat::GOOGLE;
    // The spaces and carriage returns around a line must not get into the address. Version and
    // channel are set only after this call, so they are read when an address is built.
    global.InitUrl(" http://a/res \r\nhttp://a/list\r\nhttp://a/info");
    clock.Advance(5.0);
    global.ResVersion = 45;
    ClientStatus::Instance().channel_id = 7;
    EXPECT_EQ(global.Url_Resourcelist(), "http://a/res?plat=1&ver=1.0.0.45" + stamp);
    EXPECT_EQ(global.Url_ServerList(), "http://a/list?plat=1&channel=7&ver=1.0.0.45&country=en" + stamp);
}

TEST_F(HelpersTest, ResourceVersionIsRestoredUnlessFileIsDamaged) {
    GlobalConst& global = GlobalConst::Instance();
    global.ResVersion = 6;
    CommonFunction::SaveResVersion();
    // Cleared so that the 6 can only come from the saved file.
    global.ResVersion = 0;
    global.SetGameResVersion();
    EXPECT_EQ(global.ResVersion, 6);
    // An empty file counts as damaged: the version stays 6 and one entry is logged.
    WriteFile(home / "Android/version.txt", "");
    global.SetGameResVersion();
    EXPECT_EQ(global.ResVersion, 6);
    EXPECT_EQ(log.Take().size(), 1u);
}

TEST_F(HelpersTest, Md5IsFormattedInThreeWays) {
    WriteFile(home / "abc", "abc");
    std::string digest;
    EXPECT_TRUE(CommonFunction::GetFileMD5(home / "abc", digest));
    EXPECT_EQ(digest, "90-01-50-98-3C-D2-4F-B0-D6-96-3F-7D-28-E1-7F-72");
    EXPECT_EQ(CommonFunction::StringToMD5("abc"), "900150983CD24FB0D6963F7D28E17F72");
    EXPECT_EQ(Util::md5file(home / "abc"), "900150983cd24fb0d6963f7d28e17f72");
    // For a missing file, GetFileMD5 returns false while md5file throws.
    EXPECT_FALSE(CommonFunction::GetFileMD5(home / "none", digest));
    EXPECT_THROW(Util::md5file(home / "none"), Error);
}

TEST_F(HelpersTest, DatesAreReadInTheZoneOfTheDevice) {
    // In this notation the sign is reversed: the zone is eight hours ahead of UTC. So 08:00 on
    // January 2nd is midnight in UTC, 86400 seconds after the epoch.
    const TemporaryZone zone("CST-8");
    EXPECT_EQ(CommonFunction::ConvertStrTimeInt("1970-01-02 08:00:00"), 86400);
    // "12" is read as seconds and ToUnixTime counts milliseconds. 12000.5 is rounded up to 12001.
    EXPECT_EQ(Extension::ToUnixTime(CommonFunction::GetTime("12") + std::chrono::microseconds(500)), 12001);
    EXPECT_THROW(CommonFunction::GetTime("noon"), FormatError);
}

TEST_F(HelpersTest, BinarySearchFindsIntervalInListOfAnySize) {
    const struct {
        int count;  // how many of 0, 10, 20, 30 the list contains
        int item;
        int index;
    } cases[] = {{4, 25, 2}, {4, 30, 2}, {4, 10, 1}, {4, -5, 0}, {4, 99, 2},
                 {2, -5, 0}, {2, 15, 0}, {1, 5, 0},  {0, 5, 0}};
    // The result is the index at which the interval starts, so with four elements it is at most 2,
    // even for 30 and 99. An item equal to an inner element belongs to the interval starting
    // there: 10 gives 1. Items below the list, and lists with fewer than two elements, give 0.
    for (const auto& c : cases) {
        std::vector<IM::Number> list;
        for (int i = 0; i < c.count; ++i) list.push_back(IM::Number::FromInt(10 * i));
        EXPECT_EQ(GameUtils::BinarySearchLess(list, IM::Number::FromInt(c.item)), c.index) << c.count << ' ' << c.item;
    }
}

TEST_F(HelpersTest, DirectionsAndAngles) {
    Transform& base = SceneObject::Create("Base").transform;
    // The height doesn't count: a target 5 up and 1 ahead is still forward. So is a target at the
    // same place.
    const std::pair<Vector3, EDirection> cases[] = {{{0, 5, 1}, EDirection::eForward},
                                                    {{1, 0, 0}, EDirection::eRight},
                                                    {{-1, 0, 0}, EDirection::eLeft},
                                                    {{0, 0, -1}, EDirection::eBack},
                                                    {{}, EDirection::eForward}};
    for (const auto& [target, direction] : cases) EXPECT_EQ(GameUtils::GetDirection(base, target), direction);

    constexpr double kEighth = std::numbers::pi / 4;
    for (int eighths = 0; eighths < 8; ++eighths) {
        // Rounding turns the points of a circle into the eight neighbours of the origin, such as
        // (1, 1) for one eighth. The angles run on past half a turn: (0, -1) gives six eighths,
        // not minus two.
        const Vector3 point = {std::round(std::cos(eighths * 0.7854f)), std::round(std::sin(eighths * 0.7854f)), 0};
        EXPECT_NEAR(CommonFunction::PointToAngle({}, point, 1), eighths * kEighth, 1e-9);
    }
}

TEST_F(HelpersTest, FindChildDeepAndFindChildRecursiveSearchInDifferentOrder) {
    SceneObject& root = SceneObject::Create("Root");
    // This "Ok" lies deeper, but its parent is the root's first child. FindChildRecursive goes
    // down into Window before it reaches the root's second child, while FindChildDeep prefers the
    // direct child.
    SceneObject& deep = SceneObject::Create("Ok", &SceneObject::Create("Window", &root));
    SceneObject& near = SceneObject::Create("Ok", &root);
    EXPECT_EQ(CommonFunction::FindChildDeep(&root, "Ok"), &near);
    EXPECT_EQ(GameUtils::FindChildRecursive(&root, "Ok"), &deep);
    CommonFunction::ClearChild(&root);
    EXPECT_EQ(root.childCount(), 0u);
}

TEST_F(HelpersTest, ViewTimerDoesntCarryOverExcessTime) {
    std::string told;
    GameUtils::Timer4View timer(
        1, [&] { told += '!'; }, 2);
    // The sum is exactly 1 after two updates, but the timer fires only once it is exceeded, in the
    // third. It then restarts from 0 and fires in the sixth; carrying over the excess 0.5 would
    // make that the fifth.
    for (int i = 0; i < 8; ++i, told += '.') timer.Update(0.5f);
    EXPECT_EQ(told, "..!...!...");
}

TEST_F(HelpersTest, WhichDevicesCountAsLowEnd) {
    const std::pair<QualityManager::Hardware, bool> cases[] = {
        {{"Android", "", "Adreno (TM) 306", 2000}, true}, {{"Android", "", "Adreno (TM) 506", 2000, 50}, false},
        {{"Android", "", "Adreno (TM) 506", 1000}, true}, {{"Android", "", "Mali-400 MP", 2000}, false},
        {{"Android", "", "Other", 2000, 100}, true},      {{"iOS", "iPhone4,1", "", 2000}, true},
        {{"Linux", "", "Mali-200", 100}, false},
    };
    for (const auto& [hardware, isLow] : cases)
        EXPECT_EQ(QualityManager::IsLowEnd(hardware), isLow) << hardware.graphics;
    // The index counts the groups of digits from 0, so 1 selects 22. A group that doesn't exist
    // gives -1.
    EXPECT_EQ(QualityManager::GetIntFromString("a1b22", 1), 22);
    EXPECT_EQ(QualityManager::GetIntFromString("a1b22", 2), -1);
}

TEST_F(HelpersTest, ThreadSafeContainersLoseNoElements) {
    ThreadSafeQueue<int> queue;
    SafeThreadDictionary<int, int> firsts;
    {
        // The threads are joined at the end of this block, so the counts below are read after all
        // of them have finished.
        std::vector<std::jthread> threads;
        for (int t = 0; t < 4; ++t) {
            threads.emplace_back([&, t] {
                for (int i = 0; i < 1000; ++i) {
                    // All four threads try the same 1000 keys, but TryAdd succeeds just once for
                    // each key. So 4000 attempts must leave 1000 elements in the queue.
                    if (firsts.TryAdd(i, t)) queue.Enqueue(i);
                }
            });
        }
    }
    EXPECT_EQ(queue.Count(), 1000u);
    for (int key = 0, thread = 0; queue.Dequeue(key);) EXPECT_TRUE(firsts.TryRemove(key, thread));
    EXPECT_EQ(firsts.Count(), 0u);
}

TEST_F(HelpersTest, LogManagerRespectsLogLevelAndForwardsStackTraces) {
    using IMLog::LogManager;
    std::string traces;
    LogManager::Instance().actionLogStackTrace = [&](const std::string& trace) { traces += trace; };
    for (const int level : {LogManager::kNothing, LogManager::kErrors, LogManager::kAll}) {
        LogManager::Instance().logLevel = level;
        LogManager::LogError("broken");
        LogManager::LogWarning("odd", "there");
        LogManager::LogFormat("{0}", level);
        LogManager::Log("plain");
    }
    EXPECT_EQ(log.Take(), (std::vector<std::string>{"error: broken", "error: broken", "warning: odd\nthere", "log: 3",
                                                    "log: plain"}));
    // The messages themselves aren't forwarded, only the warning's second argument and line feeds.
    EXPECT_EQ(traces, "\n\n\nthere\n");
}

}  // namespace
}  // namespace hc
