// The moment of a player's own action in which it can be blocked. His state opens the window with its clip and tells it
// the clip's time; leaving the state closes it.
#pragma once

#include "matchcore/fixmath/Number.h"

namespace hc {

struct AnimAttr;

class Blockable {
public:
    // From the clip's "blockable" key frame; without one the window stays closed. The offset shifts its frames.
    void Init(const AnimAttr* animAttr, IM::Number framerate, int beginFrameOffset = 0);
    void Update(IM::Number fCurTime) { m_fCurTime = fCurTime; }
    void Clear() { *this = Blockable(); }

    bool blockable() const { return m_fBlockableBeginTime < m_fCurTime && m_fCurTime < m_fBlockableEndTime; }
    bool tooEarly() const { return m_fCurTime <= m_fBlockableBeginTime; }
    bool tooLate() const { return m_fCurTime >= m_fBlockableEndTime; }

    IM::Number m_fBlockableBeginTime;
    IM::Number m_fBlockableEndTime;
    IM::Number m_fCurTime;
};

}  // namespace hc
