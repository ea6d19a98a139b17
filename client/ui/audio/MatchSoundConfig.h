// The table of clips for the sound events of a match, with their delays. An event has two lists of clips, and one
// clip of each is played. The second list, `narrator_sounds`, is for a further sound, such as the crowd's.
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
        IM::Number fLag;  // delay; it is counted down at double speed, so 0.4 means 0.2 s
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

    // Both return nullptr for an event without a row.
    const MatchSound* GetSounds(int32_t evt) const { return m_matchSounds.Find(evt); }
    const MatchSound* GetSounds(MatchSoundEvent evt) const { return GetSounds(static_cast<int32_t>(evt)); }

    OrderedMap<int32_t, MatchSound> m_matchSounds;

private:
    void Read(std::string_view text);
};

}  // namespace hc
