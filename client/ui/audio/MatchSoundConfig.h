// Which clips may answer a sound event of the match, and how long after it. An event has two lists, the court's and the
// narrator's; one clip of each is played.
#pragma once

#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "client/ui/audio/MatchSoundEvent.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/fixmath/Number.h"

namespace hc {

struct MatchSound {
    struct Item {
        IM::Number fLag;  // passes twice in each frame of play: 0.4 is heard after 0.2 s
        std::string soundId;

        std::string path() const { return "Misc/" + soundId; }
    };

    int32_t soundEvent = 0;
    std::vector<Item> sounds;
    std::vector<Item> narrator_sounds;
};

class MatchSoundConfig : public ConfigBase {
public:
    MatchSoundConfig();

    // None for an event without a row.
    const MatchSound* GetSounds(int32_t evt) const { return m_matchSounds.Find(evt); }
    const MatchSound* GetSounds(MatchSoundEvent evt) const { return GetSounds(static_cast<int32_t>(evt)); }

    OrderedMap<int32_t, MatchSound> m_matchSounds;

private:
    void Read(std::string_view text);
};

}  // namespace hc
