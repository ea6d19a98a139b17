// What a person holds, as a server puts it into turns. Clients send only changes; a press that is let go before any turn
// has carried it still gets its turn.
#pragma once

#include "matchcore/terms/TurnInfo.h"

namespace hc {

class HeldInput {
public:
    // A half that is Null stays as it is.
    void Change(TurnInput input) {
        Merge(input.dir, InputDirection::Null, InputDirection::None, m_last.dir, m_now.dir, m_later.dir);
        Merge(input.cmd, Command::Null, Command::None, m_last.cmd, m_now.cmd, m_later.cmd);
    }

    TurnInput TakeTurn() {
        m_last = m_now;
        if (m_later.dir != InputDirection{}) m_now.dir = m_later.dir;
        if (m_later.cmd != Command::Null) m_now.cmd = m_later.cmd;
        m_later = {};
        return m_last;
    }

private:
    template <class T>
    static void Merge(T value, T null, T none, T last, T& now, T& later) {
        if (value == null) return;
        const bool isNew = now != none && now != last;  // no turn has carried it yet
        if (value == none && isNew) {
            later = none;
        } else {
            // What is pressed now is no longer let go.
            now = value;
            later = {};
        }
    }

    TurnInput m_last;   // of the last turn
    TurnInput m_now;    // for the next turn
    TurnInput m_later;  // let go too soon: for the one after it
};

}  // namespace hc
