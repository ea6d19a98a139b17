/*
 * Turns the rows of an XML table into one entry per event. The constructor registers Read() for
 * the file's text; Read() parses each row through the column table and appends its clips to the
 * event's entry, and GetSounds() looks that entry up.
 */
#include "client/ui/audio/MatchSoundConfig.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "client/common/GlobalConst.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

// Reads a cell such as "step_01:0&step_02:0.1": clips, each with its delay.
CellReader<MatchSound> Clips(std::vector<MatchSound::Item> MatchSound::*list) {
    // The example gives {0, "step_01"} and {0.1, "step_02"}. An empty cell leaves the list empty,
    // a piece without a colon throws FormatError, and anything after a second colon is ignored.
    return [list](MatchSound& row, std::string_view cell) {
        if (cell.empty()) return;
        for (const std::string_view piece : Split(cell, '&')) {
            const std::vector<std::string_view> parts = Split(piece, ':');
            if (parts.size() < 2) throw FormatError(Format("\"{0}\" is no clip with its delay.", piece));
            (row.*list).push_back({IM::Number::Parse(parts[1]), std::string(parts[0])});
        }
    };
}

}  // namespace

MatchSoundConfig::MatchSoundConfig() {
    RegisterFile(std::string(GlobalConst::DIR_XML_MATCH_SOUND), [this](std::string_view text) { Read(text); });
}

// If several rows have the same event, their clips are combined.
void MatchSoundConfig::Read(std::string_view text) {
    static const TableReader<MatchSound> kColumns = {
        {"event", &MatchSound::soundEvent},
        {"sounds", Clips(&MatchSound::sounds)},
        {"narrator_sounds", Clips(&MatchSound::narrator_sounds)},
    };
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const MatchSound& row) {
        // Rows with two clips and one clip for the same event leave a list of three, from which
        // one is drawn.
        MatchSound& all = m_matchSounds.GetOrAdd(row.soundEvent);
        all.soundEvent = row.soundEvent;
        all.sounds.insert(all.sounds.end(), row.sounds.begin(), row.sounds.end());
        all.narrator_sounds.insert(all.narrator_sounds.end(), row.narrator_sounds.begin(), row.narrator_sounds.end());
    });
}

}  // namespace hc
