// Switches with which a developer bends a match, and where the match draws and writes what he wants to see. All
// are off by default. There is always one: a silent one stands in until the program installs its own.
#pragma once

#include <string_view>

#include "base/Format.h"
#include "matchcore/fixmath/Vector3.h"

namespace hc {

class Debugger {
public:
    // A few lines of text beside the match.
    class ISteamer {
    public:
        virtual ~ISteamer() = default;
        virtual void AppendMessage(std::string_view message) = 0;
        virtual void SetMessage(std::string_view message) = 0;
    };

    static Debugger& Instance();
    // Not owned; none brings the silent one back.
    static void Install(Debugger* debugger);

    virtual ~Debugger() = default;
    virtual ISteamer& Steamer() = 0;
    virtual void Reset() = 0;
    virtual void DrawSphere(std::string_view type, const IM::Vector3& position, int color, float range) = 0;
    virtual void DrawVector(std::string_view type, const IM::Vector3& origin, const IM::Vector3& vector, int color,
                            float range) = 0;

    // Whether defenders act. Only a client's debugger can hold them back.
    virtual void SetEnableDefenderAction(bool enable) {}

    // Formats nothing while messages are off.
    template <class... Args>
    void AppendMessage(std::string_view pattern, const Args&... args) {
        if (EnableDebugMsg) Steamer().AppendMessage(Format(pattern, args...));
    }
    template <class... Args>
    void SetMessage(std::string_view pattern, const Args&... args) {
        if (EnableDebugMsg) Steamer().SetMessage(Format(pattern, args...));
    }

    bool EnableAI = true;
    bool EnableDebugMsg = false;
    bool EnableTimming = true;  // the clocks run
    IM::Number MatchTime;       // replaces the match's time when not 0
    bool EnableScore = false;   // show these scores instead of the real ones
    int32_t HomeScore = 0;
    int32_t AwayScore = 0;
    bool EnableShootRate = false;  // every shot has these chances
    IM::Number HomeRate;
    IM::Number AwayRate;
};

}  // namespace hc
