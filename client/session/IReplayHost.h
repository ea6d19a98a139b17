// What replaying a match, and catching up with one, ask of the client. Main thread only.
#pragma once

#include "base/Routine.h"
#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct MatchDetailData;
}

namespace hc {

class GameMatch;

class IReplayHost {
public:
    virtual ~IReplayHost() = default;

    // ---- the match of the client
    virtual GameMatch* currentMatch() const = 0;
    // Does nothing while there is one.
    virtual void CreateMatch(const msg::MatchDetailData& data) = 0;
    virtual bool isLoadingMatch() const = 0;
    // The server has told the result, so the match is only waiting to be left.
    virtual bool hasExitAnswer() const = 0;

    // ---- its view
    virtual void HideMatch() = 0;
    virtual void ShowMatch() = 0;  // with fresh statistics

    // The account is back in its match, or has given it up.
    virtual void EndRejoin() = 0;
    virtual void StartRoutine(Routine routine) = 0;
};

}  // namespace hc
