// Plays the turns of a match at an even pace; a jitter buffer. Servers send a turn at a fixed interval, networks
// deliver turns late and in bunches, and frames have a length of their own. While the match is up to date, one turn is
// played per turn length. The more turns wait, the faster it plays: twenty double the speed, so that a gap closes
// without a jump. A gap that is too long for that is skipped without drawing (MatchReplayer.h).
//
// The client binds each match that it creates, and calls Update() once a frame while the match runs.
#pragma once

#include <memory>
#include <vector>

#include "base/EnumNames.h"
#include "base/Event.h"
#include "base/Singleton.h"
#include "schema/Namespaces.h"
#include "schema/core/Frames.h"
#include "schema/msg/MatchTurns.h"

namespace hc {

class GameMatch;
class ISyncReports;
class SyncCheck;
class TurnManager;

// TurnController::PlayMode
enum class TurnPlayMode {
    Normal,
    Replay,      // one turn per turn length, whatever waits
    FastReplay,  // many turns in a frame: catches up with a match that went on without us
};
HC_ENUM_NAMES(TurnPlayMode, Normal, Replay, FastReplay)

class TurnController : public Singleton<TurnController> {
public:
    using PlayMode = TurnPlayMode;

    // So many waiting turns double the speed.
    static constexpr int32_t PURSUE_GAME_UPDATE_NUM = 20;
    // With more than these nobody could follow the match: it would play at more than four times its speed.
    static constexpr int32_t kMostToWatch = 3 * PURSUE_GAME_UPDATE_NUM;

    TurnController();
    ~TurnController();

    // Binding a match begins with an empty queue. Nothing given is owned; both must stay until the reset.
    GameMatch* match() const { return m_match; }
    void set_match(GameMatch& match, ISyncReports& reports);
    void Reset();

    // Real seconds since the last frame.
    void Update(float deltaTime);

    PlayMode playMode() const { return m_playMode; }
    void set_playMode(PlayMode mode);
    // How much faster than usual this frame plays.
    float speed() const { return m_speed; }
    int32_t gameUpdateNumPerLoop() const { return m_gameUpdateNumPerLoop; }
    TurnManager* turnManager() const { return m_turnManager.get(); }  // none without a match
    SyncCheck* syncCheck() const { return m_syncCheck.get(); }        // likewise
    // Every turn that arrived for a match without other players.
    std::vector<msg::FrameInfo> turns() const;

    // Keeps the usual speed, however many turns wait.
    bool forceNormalSpeed = false;
    // So few turns wait that it is time to ask for more, when nobody sends them by himself. The event comes with the
    // turn that makes it so.
    bool isRunningLow() const { return m_pendingGameUpdateNum <= kFewTurns; }
    Event<> onRunningLow;
    // Others have played on, and too many turns wait. The event comes with each turn that adds to them.
    Event<> onFarBehind;

private:
    static constexpr int32_t kFewTurns = 2;

    struct Pace {
        float speed = 1;
        int32_t updates = 1;   // in a step
        float stepLength = 0;  // milliseconds from one step to the next
    };

    // A turn, and how many there are from it on that bring the same. A drill may stay open for hours, and mostly nothing
    // is pressed.
    struct EqualTurns {
        msg::FrameInfo first;
        uint32_t count = 1;
    };

    void OnNewFrame(const core::FrameInfo& frame);
    void KeepTurn(msg::FrameInfo turn);
    Pace CalcGameUpdateNumPerLoop() const;
    void PlayTurns(int32_t count);

    GameMatch* m_match = nullptr;
    std::unique_ptr<TurnManager> m_turnManager;
    std::unique_ptr<SyncCheck> m_syncCheck;
    Subscription m_newFrames;
    std::vector<EqualTurns> m_turns;
    PlayMode m_playMode = PlayMode::Normal;
    int32_t m_gameUpdateNumPerLoop = 0;
    float m_speed = 1;

    // Times in milliseconds.
    int32_t m_gameUpdateLength = 0;             // of a turn
    float m_minGameUpdateLength = 33;           // of the current frame
    float m_acumulativeTime = 0;                // not yet played
    float m_acumulativeTimeServer = 0;          // since the last turn arrived, less whole turns
    int32_t m_gameUpdateIndexInTurnServer = 0;  // 1 when the next turn is overdue
    int32_t m_pendingGameUpdateNum = 0;         // turns that wait
};

}  // namespace hc
