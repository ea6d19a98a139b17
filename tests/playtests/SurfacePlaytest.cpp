// Calls everything that scripts can reach, with whatever objects they can get. A call must end in a result or a script
// error, the next frame must come, and the game must still quit in order.
#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <iostream>
#include <random>

#include "base/ClassInfo.h"
#include "client/script/LuaScriptMgr.h"
#include "stage/objects/World.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// Keeps the results of calls as arguments for later ones, even when the objects are gone by then.
constexpr const char* kHands = R"(
    local held, count = {}, 0
    function Hold(value, depth)
        if type(value) == "userdata" then
            local name = tostring(value):match("^%S+")
            held[name] = held[name] or {}
            count = count + 1
            held[name][count % 16 + 1] = value
        elseif type(value) == "table" and depth < 3 then
            for i = 1, math.min(#value, 3) do Hold(value[i], depth + 1) end
            for _, name in ipairs({"Key", "Value"}) do Hold(rawget(value, name), depth + 1) end
        end
        return value
    end
    local function Make(name)
        local class = _G
        for part in name:gmatch("[^.]+") do class = class[part] end
        local ways = {
            function() return class.Instance end,
            function() return class() end,
            function() return SceneObject.Create("made"):AddComponent(name) end,
        }
        for _, way in ipairs(ways) do
            local isMade, made = pcall(way)
            if isMade and made then return Hold(made, 0) end
        end
    end
    function Some(number, name, ...)
        local found = {}
        for _, each in ipairs({name, ...}) do
            for i = 1, 16 do found[#found + 1] = (held[each] or {})[i] end
        end
        return found[number % #found + 1] or Make(name)
    end)";

// Composes random Lua calls from the descriptions in ClassInfo and runs them against the live
// client. Arguments are again Lua text, some of it calls of Some, so objects returned by earlier
// calls come back as arguments. Nothing is checked about the results; the test fails if an
// exception other than ScriptError escapes, or if the process hangs or dies.
class ScriptFuzzer {
public:
    // Each of the three tests passes its own place from 0 to 2. Seed 5 thus gives the generators
    // 15, 16 and 17, and seed 6 goes on with 18, so no two runs share a series.
    ScriptFuzzer(TestClient& client, uint32_t place) : m_client(client), m_random(playtestSettings().seed * 3 + place) {
        client.log().AllowError("");
        // The entries keep the addresses of the descriptions, so the lists in ClassInfo must stay
        // where they are while the fuzzer lives.
        for (const ClassInfo* info : ClassInfo::All()) {
            for (const FunctionInfo& function : info->functions()) m_calls.push_back({info, &function, nullptr});
            for (const MemberInfo& member : info->members()) m_calls.push_back({info, nullptr, &member});
        }
    }

    // The objects come first because the composed calls use Hold and Some, which CollectObjects
    // defines. A frame follows one call in four on average, so several calls often act on the same
    // state before the game can react.
    void Run(int calls) {
        CollectObjects();
        for (; calls > 0; --calls) {
            Try(RandomCall());
            if (Below(4) == 0) RunFrames(1);
        }
        // Effects that show only some frames later still belong to the test, so the game runs on
        // after the last call.
        RunFrames(60);
    }

private:
    // Either function or member is set, and the other is null. RandomCall relies on this when it
    // reads the name and isStatic.
    struct ScriptCall {
        const ClassInfo* info;
        const FunctionInfo* function;
        const MemberInfo* member;
    };

    // Seconds after which a call or a frame counts as hanging.
    static constexpr unsigned kLongest = 60;

    // The count must not be 0, as it is the divisor. Callers with a list that may be empty check
    // it first.
    size_t Below(size_t count) { return m_random() % count; }
    template <size_t count>
    const char* Any(const char* const (&choice)[count]) {
        return choice[Below(count)];
    }

    // Runs again after each restart. That makes a new, empty table of held objects, and then fills
    // it with up to 100 random picks, repeats included. Hold has 16 slots for each class name, and
    // one counter for all names chooses the slot: the 17th object goes to slot 2, whatever its
    // class.
    void CollectObjects() {
        RunScript(kHands);
        const std::vector<Component*> components = World::Instance().FindComponents<Component>();
        const LuaFunction hold = LuaValue::Global("Hold").function();
        for (int i = 0; i < 100 && !components.empty(); ++i) hold.Call(components[Below(components.size())], 0);
    }

    void Try(const std::string& script) {
        // Printed and flushed before the call, so that after a crash or a hang the last line shown
        // is the call that caused it.
        if (playtestSettings().printsTold) std::cout << script << std::endl;
        // Each alarm replaces the one before, so the limit holds for a single call and not for the
        // whole run. When it expires, the signal ends the process unless something handles it.
        alarm(kLongest);
        try {
            RunScript(script);
        } catch (const ScriptError& error) {
            if (playtestSettings().printsLog) std::cout << "    " << Split(error.what(), '\n').front() << '\n';
        }
        // Without the script manager no further call can run. Asking to quit makes RunFrames
        // restart the client.
        if (!LuaScriptMgr::Instance()) World::Instance().wantsToQuit = true;
    }

    // If the game wants to quit or has lost its scripts, the client is started anew and the calls
    // go on at login, even in the tests that began in the hall or in a match. The alarm set before
    // the frame still runs during the restart.
    void RunFrames(int frames) {
        for (; frames > 0; --frames) {
            alarm(kLongest);
            m_client.Frame();
            m_client.Tell();
            if (!World::Instance().wantsToQuit && LuaScriptMgr::Instance()) continue;
            m_client.Restart();
            m_client.RunUntilScene("Startup", 30);
            CollectObjects();
        }
    }

    // The method is looked up with brackets and called with a dot's meaning, so an object's method
    // needs self as its first argument. A method Find with one text becomes "self['Find'](self,
    // 'x')". The braces around the call gather several results into one table, of which Hold keeps
    // the first three.
    std::string RandomCall() {
        const ScriptCall& call = m_calls[Below(m_calls.size())];
        const bool isStatic = call.function ? call.function->isStatic : call.member->isStatic;
        const std::string self = isStatic ? call.info->name() : SomeOf(*call.info);
        const std::string_view name = call.function ? call.function->name : call.member->name;
        if (call.function) {
            std::string arguments = isStatic ? "" : "self";
            for (const FunctionInfo::Parameter& parameter : call.function->parameters) {
                if (!parameter.isOut) arguments += (arguments.empty() ? "" : ", ") + AnyFor(*parameter.type);
            }
            return Format("local self = {0}; Hold({{self['{1}']({2})}}, 0)", self, name, arguments);
        }
        if (call.member->canBeSet && Below(3) == 0)
            return Format("local self = {0}; self['{1}'] = {2}", self, name, AnyFor(*call.member->type));
        return Format("local self = {0}; Hold(self['{1}'], 0)", self, name);
    }

    // An object of a derived class fits as well, so those names are listed too. The class itself
    // must be first, since Some hands its first name to Make when it finds no held object.
    std::string SomeOf(const ClassInfo& info) {
        std::string names = Format("'{0}'", info.name());
        for (const ClassInfo* other : ClassInfo::All()) {
            if (other != &info && other->Is(info)) names += Format(", '{0}'", other->name());
        }
        return Format("Some({0}, {1})", Below(1000), names);
    }

    std::string Anything() {
        constexpr const char* kThings[] = {"nil", "true", "0/0",       "1e300", "-1",        "{}",
                                           "'x'", "{{}}", "{x = 'y'}", "print", "io.stdout", "Some(7, 'SceneObject')"};
        return Any(kThings);
    }

    std::string AnyFor(const TypeInfo& type, int depth = 0) {
        // One value in eight has a random type, also inside lists and maps. The limit on the depth
        // ends types that contain themselves: at depth 4 there is no further descent.
        if (Below(8) == 0 || depth > 3) return Anything();
        switch (type.kind) {
            case TypeKind::Bool:
                return Any({"true", "false"});
            case TypeKind::Integer:
            case TypeKind::Enumeration:
                // The two large numbers are the greatest signed and unsigned values of 32 bits.
                // The last choice is a text that Lua can convert to a number.
                return Any({"0", "1", "2", "3", "5", "101", "1001", "4001", "-1", "2147483647", "4294967295", "'77'"});
            case TypeKind::Float:
                return Any({"0", "0.1", "0.5", "1", "-1", "30", "1e9", "1e30", "1e-30", "0/0", "1/0"});
            case TypeKind::Text:
            case TypeKind::StringView:
            case TypeKind::CString:
                // Lua reads the last choice as the byte 255 and a zero byte, which is no valid
                // UTF-8 and has a terminator inside the text.
                return Any({"''", "'x'", "'1'", "'1001'", "'UIHall'", "'Prefab/GUI/UIHall'", "'Window'", "'Label'",
                            "'Hall'", "'Startup'", "'{0}{1:x}'", "'a&b:c|1,2'", "('long '):rep(99)", "'\\255\\0'"});
            case TypeKind::Object:
                return AnyObject(type);
            case TypeKind::Record:
                return "{}";
            case TypeKind::Pointer:
            case TypeKind::Optional:
                return Below(6) == 0 ? "nil" : AnyFor(*type.element, depth + 1);
            case TypeKind::List:
                return Below(3) == 0
                           ? "{}"
                           : Format("{{{0}, {1}}", AnyFor(*type.element, depth + 1), AnyFor(*type.element, depth + 1));
            case TypeKind::Map:
                // A key may turn out as nil or NaN. Lua refuses both in a table, and Try accepts
                // that script error.
                return Format("{{[{0}] = {1}}", AnyFor(*type.key, depth + 1), AnyFor(*type.element, depth + 1));
            case TypeKind::Pair:
                return Format("{{Key = {0}, Value = {1}}", AnyFor(*type.key, depth + 1),
                              AnyFor(*type.element, depth + 1));
            case TypeKind::Callback:
            case TypeKind::Event:
                // The function keeps whatever the game passes to it, so later calls can use those
                // objects. Passing error makes the callback itself fail, at the time the game
                // calls it.
                return Any({"function(...) Hold({...}, 0) end", "error", "nil"});
        }
        return "nil";
    }

    // Vectors and functions are written as Lua values, for Some only looks for held objects. The
    // inner pointer is null for a class without a description, and then anything goes.
    std::string AnyObject(const TypeInfo& type) {
        if (type.described == TypeOf<Vector3>().described) return Any({"Vector3(1, 2, 3)", "Vector3(0/0, 1e30, 0)"});
        if (type.described == TypeOf<LuaFunction>().described)
            return Any({"function(...) Hold({...}, 0) end", "error", "nil"});
        return *type.described ? SomeOf(**type.described) : Anything();
    }

    TestClient& m_client;
    // A seed repeats a run only as long as the draws stay the same. One more draw anywhere changes
    // all calls after it.
    std::mt19937 m_random;
    std::vector<ScriptCall> m_calls;
};

constexpr int kCalls = 300;

TEST(surface, GameSurvivesRandomScriptCallsAtLogin) {
    TestClient client;
    client.RunUntilScene("Startup", 30);
    client.Run(1);
    ScriptFuzzer(client, 0).Run(kCalls);
}

TEST(surface, GameSurvivesRandomScriptCallsInHall) {
    TestClient client;
    LogIn(client);
    ScriptFuzzer(client, 1).Run(kCalls);
}

TEST(surface, GameSurvivesRandomScriptCallsInMatch) {
    TestClient client;
    StartOfflineMatch(client);
    RunUntilPlaying(client);
    ScriptFuzzer(client, 2).Run(kCalls);
}

}  // namespace
}  // namespace hc
