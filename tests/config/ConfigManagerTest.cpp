// Tests ConfigManager: its groups of tables, parsing one file a frame, and the completion step.
#include "matchcore/config/ConfigManager.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "base/Errors.h"
#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

std::vector<std::string> s_parsed;

// A table for tests. It records the text of each file that it parses.
template <int Id>
class Table : public ConfigBase {
public:
    explicit Table(std::initializer_list<const char*> names) {
        for (const char* name : names) RegisterFile(name, [](std::string_view text) { s_parsed.emplace_back(text); });
    }
};
struct PreTable : Table<0> {
    PreTable() : Table({"a", "b"}) {}
};
struct CommonTable : Table<1> {
    CommonTable() : Table({"c", "d"}) {}
};
struct EmptyTable : Table<2> {
    EmptyTable() : Table({}) {}
};
struct SecondCommonTable : Table<3> {
    SecondCommonTable() : Table({"e"}) {}
};
struct MatchTable : Table<4> {
    MatchTable() : Table({"missing", "f"}) {}
};
struct UnknownTable : Table<5> {
    UnknownTable() : Table({}) {}
};

class ConfigManagerTest : public testing::Test {
protected:
    ConfigManagerTest() {
        using enum EnumConfigGroup;
        s_parsed.clear();
        ConfigManager::Destroy();
        for (const char* name : {"a", "b", "c", "d", "e", "f"}) files.files[name] = name;
        files.registerConfigs = [](ConfigManager& tables) {
            tables.RegisterConfig<PreTable>(Pre);
            tables.RegisterConfig<CommonTable>(Common);
            tables.RegisterConfig<EmptyTable>(Common);
            tables.RegisterConfig<SecondCommonTable>(Common);
            tables.RegisterConfig<MatchTable>(Match);
        };
        files.onComplete = [this] { ++completions; };
        manager().Initialize(files);
    }
    ~ConfigManagerTest() override { ConfigManager::Destroy(); }

    static ConfigManager& manager() { return ConfigManager::Instance(); }

    // Runs one frame as the client does. Returns the texts that were parsed in it.
    std::vector<std::string> Frame() {
        files.routines.BeginFrame();
        manager().Update();
        files.routines.Step(FrameMoment::Update, {});
        return std::exchange(s_parsed, {});
    }

    FakeLoader files;
    int completions = 0;
};

using Names = std::vector<std::string>;

TEST_F(ConfigManagerTest, QueuedGroupsParseOneFilePerFrameAndCompleteOnce) {
    using enum EnumConfigGroup;
    manager().LoadGroup(Pre);
    manager().ParseGroupSync(Pre);
    EXPECT_EQ(std::exchange(s_parsed, {}), (Names{"a", "b"}));
    EXPECT_TRUE(manager().IsGroupParsed(Pre));

    for (const auto group : {Common, Hall, Match, Tavik}) manager().QueueParseGroupAsync(group);
    manager().QueueParseGroupAsync(Hall);  // does nothing, because the group is already queued
    manager().ParseGroupSync(Common);      // does nothing, because this group is queued, too
    EXPECT_EQ(manager().pendingFileCount(), 5);

    Names inOrder;
    int frames = 0;
    while (completions == 0 && ++frames < 30) {
        const Names now = Frame();
        EXPECT_LE(now.size(), 1u);
        inOrder.insert(inOrder.end(), now.begin(), now.end());
    }
    EXPECT_EQ(inOrder, (Names{"c", "d", "e", "f"}));
    EXPECT_FALSE(manager().IsParsing());
    EXPECT_TRUE(manager().TryGetConfig<MatchTable>()->isReady());  // although one of its files is missing
    Frame();
    EXPECT_EQ(completions, 1);
    // The digests of tables that were parsed over several frames are kept for the match trace.
    EXPECT_EQ(manager().GetMD5Map().size(), 5u);
    EXPECT_TRUE(files.errors().empty());
}

TEST_F(ConfigManagerTest, AGroupIsQueuedOnceHoweverManyThreadsAsk) {
    using enum EnumConfigGroup;
    std::atomic<int> ready = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([&ready] {
            for (++ready; ready < 4;) std::this_thread::yield();
            for (const auto group : {Common, Hall, Match, Tavik}) manager().QueueParseGroupAsync(group);
        });
    }
    for (std::thread& thread : threads) thread.join();
    EXPECT_EQ(manager().pendingFileCount(), 5);
}

TEST_F(ConfigManagerTest, AFailingCompletionStepIsNotRepeated) {
    files.onComplete = [this] {
        ++completions;
        throw Error("bad setting");
    };
    int failures = 0;
    for (int group = 0; group < static_cast<int>(EnumConfigGroup::Count); ++group) {
        try {
            manager().ParseGroupSync(static_cast<EnumConfigGroup>(group));
        } catch (const Error&) {
            ++failures;
        }
    }
    EXPECT_EQ(failures, 1);
    EXPECT_NO_THROW(Frame());
    EXPECT_EQ(completions, 1);
}

TEST_F(ConfigManagerTest, UnregisteredTableIsNullAndLogged) {
    EXPECT_EQ(ConfigManager::GetConfig<UnknownTable>(), nullptr);
    EXPECT_EQ(files.TakeErrors(), (Names{"No config module:UnknownTable", "Error config type, module:UnknownTable"}));
    EXPECT_NE(ConfigManager::GetConfig<CommonTable>(), nullptr);  // registered, though not parsed yet
}

}  // namespace
}  // namespace hc
