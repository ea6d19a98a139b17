// The base of tests that run their own scripts. The client is in the scene "Welcome", and nobody has logged in.
#pragma once

#include <gtest/gtest.h>

#include <initializer_list>
#include <string_view>

#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXChunkDefine.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/play/Scenes.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {

class ScriptTest : public testing::Test {
protected:
    struct Case {
        std::string_view script;
        std::string_view expected;
    };

    ScriptTest() {
        client.RunUntilScene("Startup");
        Scenes::Instance().Load("Welcome");
        client.RunUntilScene("Welcome");
    }

    static LuaScriptMgr& host() { return QXChunkDefine::scripts(); }

    static void ReadAllTables() {
        for (const EnumConfigGroup group : {EnumConfigGroup::Common, EnumConfigGroup::Hall, EnumConfigGroup::Match}) {
            ConfigManager::Instance().LoadGroup(group);
            ConfigManager::Instance().ParseGroupSync(group);
        }
    }

    // Returns the script's result, or "error: " and the first line of its error.
    static std::string Outcome(std::string_view script) {
        try {
            return RunScript(script);
        } catch (const ScriptError& error) {
            return Format("error: {0}", Split(error.what(), '\n').front());
        }
    }
    static void ExpectResults(std::initializer_list<Case> cases) {
        for (const Case& one : cases) EXPECT_EQ(Outcome(one.script), one.expected) << one.script;
    }
    // Expects each script to fail in its first line with the given error.
    static void ExpectErrors(std::initializer_list<Case> cases) {
        for (const Case& one : cases) {
            EXPECT_EQ(Outcome(one.script), Format("error: LuaScriptMgr:1: {0}", one.expected)) << one.script;
        }
    }

    TestClient client{{.firstScene = "Startup"}};
};

}  // namespace hc
