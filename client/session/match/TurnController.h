// Plays the turns of a match at an even pace; a jitter buffer. Servers send turns at a fixed interval, but networks
// deliver them late and in bunches, and the length of the display's frames varies. While the match is up to date, one
// turn is played per turn length. The more turns wait, the faster the match plays. A frame plays only whole turns, so
// the speed changes in steps: at 30 frames a second, the match plays three times as fast from 11 waiting turns on. If
// more than kMostToWatch turns wait, they are played without being drawn (MatchReplayer.h).
//
// The client binds each match that it creates, and calls Update() in each frame while the match runs: several times if
// the frame is longer than a turn.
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

// Also called TurnController::PlayMode.
enum class TurnPlayMode {
    Normal,
    Replay,      // one turn per turn length, however many turns wait
    FastReplay,  // many turns in a frame: catches up with a match that went on without us
};
HC_ENUM_NAMES(TurnPlayMode, Normal, Replay, FastReplay)

class TurnController : public Singleton<TurnController> {
public:
    using PlayMode = TurnPlayMode;

    // The number of waiting turns that doubles speed().
    static constexpr int32_t PURSUE_GAME_UPDATE_NUM = 20;
    // With more waiting turns than this, the match would play at more than four times its speed, and nobody could
    // follow it.
    static constexpr int32_t kMostToWatch = 3 * PURSUE_GAME_UPDATE_NUM;

    TurnController();
    ~TurnController();

    GameMatch* match() const { return m_match; }
    // Binds a match, and starts with an empty queue. Match and reports aren't owned, and must exist until Reset().
    void set_match(GameMatch& match, ISyncReports& reports);
    void Reset();

    // Plays the turns that are due. `deltaTime` is the time since the last call in real seconds. It must not be longer
    // than a turn, unless the match is catching up.
    void Update(float deltaTime);

    PlayMode playMode() const { return m_playMode; }
    void set_playMode(PlayMode mode);
    // Returns the speed at which the views move in this frame; 1 is normal. Turns may be played faster.
    float speed() const { return m_speed; }
    int32_t gameUpdateNumPerLoop() const { return m_gameUpdateNumPerLoop; }
    TurnManager* turnManager() const { return m_turnManager.get(); }  // nullptr without a match
    SyncCheck* syncCheck() const { return m_syncCheck.get(); }        // nullptr without a match
    // Returns all turns that have arrived. Returns an empty list in a match with other players, because its turns
    // aren't stored.
    std::vector<msg::FrameInfo> turns() const;

    // If true, the match keeps its normal speed, however many turns wait.
    bool forceNormalSpeed = false;
    // Returns whether at most kFewTurns turns wait. A client that is catching up should then request more.
    bool isRunningLow() const { return m_pendingGameUpdateNum <= kFewTurns; }
    // Raised when isRunningLow() becomes true because a turn was played.
    Event<> onRunningLow;
    // Raised for each turn that arrives while more than kMostToWatch turns wait. That happens when the other players
    // have played on without this client.
    Event<> onFarBehind;

private:
    static constexpr int32_t kFewTurns = 2;

    // The match advances in steps, at most one per call of Update(). Each step plays one or more turns.
    struct Pace {
        float speed = 1;
        int32_t updates = 1;   // number of turns that a step plays
        float stepLength = 0;  // milliseconds from one step to the next
    };

    // A series of turns with the same input. This saves memory, because a drill may stay open for hours, and mostly
    // nothing is pressed.
    struct EqualTurns {
        msg::FrameInfo first;
        uint32_t count = 1;
    };

    void OnNewFrame(const core::FrameInfo& frame);
    void KeepTurn(msg::FrameInfo turn);
    Pace CalcGameUpdateNumPerLoop() const;
    void PlayTurns(int32_t count);
    void ReportEndOfRecord();

    GameMatch* m_match = nullptr;
    std::unique_ptr<TurnManager> m_turnManager;
    std::unique_ptr<SyncCheck> m_syncCheck;
    Subscription m_newFrames;
    std::vector<EqualTurns> m_turns;
    PlayMode m_playMode = PlayMode::Normal;
    bool m_hasRecordEnded = false;  // whether a replay has played all its turns
    int32_t m_gameUpdateNumPerLoop = 0;
    float m_speed = 1;

    // Times in milliseconds.
    int32_t m_gameUpdateLength = 0;             // length of a turn
    float m_minGameUpdateLength = 33;           // length of the current frame, despite the name
    float m_acumulativeTime = 0;                // time that no turn has used yet; also grows while no turn waits
    float m_acumulativeTimeServer = 0;          // time since the last turn arrived, or should have arrived
    int32_t m_gameUpdateIndexInTurnServer = 0;  // 1 if the next turn is overdue
    int32_t m_pendingGameUpdateNum = 0;         // number of waiting turns
};

}  // namespace hc
