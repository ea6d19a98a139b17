// The base of most tests of the stage. Each test has a new world, and a text log that it compares as a whole. The
// component Witness logs its life cycle and its updates.
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <string>

#include "base/Debug.h"
#include "stage/objects/World.h"

namespace hc {

class StageTest : public testing::Test, public ILogger {
protected:
    StageTest() {
        s_log.clear();
        Debug::set_logger(this);
    }
    ~StageTest() override {
        World::Destroy();
        Debug::set_logger(nullptr);
    }

    bool enabled() const override { return true; }
    void Log(std::string_view message) override { Write(message); }
    void LogWarning(std::string_view message) override { Write(message); }
    void LogError(std::string_view message) override { Write(message); }

public:
    static void Write(std::string_view line) { s_log += std::string(line) + "\n"; }
    // Returns what was written since the last call.
    static std::string TakeLog() { return std::exchange(s_log, {}); }

private:
    static inline std::string s_log;
};

// Writes "Name: callback", then does what the test has set for that moment.
class Witness : public Component {
public:
    std::map<std::string, std::function<void()>> then;

    void Note(const std::string& moment) {
        StageTest::Write(object().name + ": " + moment);
        const auto found = then.find(moment);
        if (found == then.end()) return;
        const std::function<void()> action = found->second;  // a copy, because the action may change `then`
        action();
    }

protected:
    void OnCreated() override { Note("created"); }
    void OnEnabled() override { Note("enabled"); }
    void OnStarted() override { Note("started"); }
    void OnUpdate(const StageTime& time) override { Note("update"); }
    void OnDisabled() override { Note("disabled"); }
    void OnDestroyed() override { Note("destroyed"); }
};

}  // namespace hc
