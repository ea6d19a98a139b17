// The match's debugger: switches that change a match for a developer, and functions with which the match draws markers
// and writes messages. By default, the match is unchanged. Until a program installs its own debugger, Instance()
// returns one that shows nothing.
#pragma once

#include <string_view>

#include "base/Format.h"
#include "matchcore/fixmath/Vector3.h"

namespace hc {

class Debugger {
public:
    // Shows a few lines of text beside the match.
    class ISteamer {
    public:
        virtual ~ISteamer() = default;
        virtual void AppendMessage(std::string_view message) = 0;
        virtual void SetMessage(std::string_view message) = 0;
    };

    static Debugger& Instance();
    // Sets the debugger (not owned). nullptr restores the one that shows nothing.
    static void Install(Debugger* debugger);

    virtual ~Debugger() = default;
    virtual ISteamer& Steamer() = 0;
    virtual void Reset() = 0;
    virtual void DrawSphere(std::string_view type, const IM::Vector3& position, int color, float range) = 0;
    virtual void DrawVector(std::string_view type, const IM::Vector3& origin, const IM::Vector3& vector, int color,
                            float range) = 0;

    // Sets whether defenders act. Only a client's debugger implements this.
    virtual void SetEnableDefenderAction(bool enable) {}

    // Appends to the text beside the match. Does nothing unless EnableDebugMsg.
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
    bool EnableTimming = true;  // whether the match's clocks run
    IM::Number MatchTime;       // replaces the match's length, unless 0
    bool EnableScore = false;   // HomeScore and AwayScore replace the real scores
    int32_t HomeScore = 0;
    int32_t AwayScore = 0;
    bool EnableShootRate = false;  // HomeRate and AwayRate replace the success probability of shots
    IM::Number HomeRate;
    IM::Number AwayRate;
};

}  // namespace hc
