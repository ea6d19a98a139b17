// The types of entries in the trace of a match.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

// Numbers the kinds of trace entries from 0 in the order of declaration, since no enumerator has
// an explicit value. RandomSeed is 0, MatchStateTrans is 5 and Hedging is 43, which makes Count
// 44, the number of kinds and not a kind itself. Inserting or removing an entry shifts the numbers
// of those after it, so a new one disturbs the fewest directly before Count.
enum class TraceType : int32_t {
    RandomSeed,
    RandomSeq,
    OpeningShowIndex,
    AccIDSeq,
    TeamPlayerSeq,
    MatchStateTrans,
    PlayerStateTrans,
    PlayerStateTransP,
    PlayerStateSkillEnter,
    EnableTalent,
    DisableTalent,
    ApplyTalent,
    ApplyTalentPrec,
    HedgingCalc,
    ShootRate1,
    ShootRate2,
    LayupRate1,
    DunkRate1,
    PlayerStateExit,
    Play,
    CrossFade,
    Move,
    MoveTowards,
    MoveRotation,
    FaceTo,
    RootMotionApply,
    PlayerPosOnBeginConstrain,
    PlayerPosRotOnMatchStateTrans,
    AIStateCandidate,
    AIStateTrans,
    PlayerCastSkill,
    OutSync,
    ExitGameResp,
    AccountOffline,
    AccountReconnect,
    LogError,
    LogException,
    TurnInput,
    OperMode,
    AIMoveTo,
    AIMoveDir,
    BuildPlayInfo,
    AnimSetSpeed,
    Hedging,
    Count,
};
// The names are listed apart from the enumerators, so an added or renamed one must be changed here
// too.
HC_ENUM_NAMES(TraceType, RandomSeed, RandomSeq, OpeningShowIndex, AccIDSeq, TeamPlayerSeq, MatchStateTrans,
              PlayerStateTrans, PlayerStateTransP, PlayerStateSkillEnter, EnableTalent, DisableTalent, ApplyTalent,
              ApplyTalentPrec, HedgingCalc, ShootRate1, ShootRate2, LayupRate1, DunkRate1, PlayerStateExit, Play,
              CrossFade, Move, MoveTowards, MoveRotation, FaceTo, RootMotionApply, PlayerPosOnBeginConstrain,
              PlayerPosRotOnMatchStateTrans, AIStateCandidate, AIStateTrans, PlayerCastSkill, OutSync, ExitGameResp,
              AccountOffline, AccountReconnect, LogError, LogException, TurnInput, OperMode, AIMoveTo, AIMoveDir,
              BuildPlayInfo, AnimSetSpeed, Hedging, Count)

}  // namespace hc
