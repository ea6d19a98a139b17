/*
 * Loads the tables of the qualifying ladder into three vectors and finds entries in them by rank,
 * level or purchase number. The constructor registers a reader for each table. Each reader empties
 * its vector and then appends the rows in table order, so reading a table again replaces its
 * content. The getters search from the front, so the first match wins where ranges overlap. The
 * pointers they return lead into the vectors and become invalid when the table is read again.
 */
#include "matchcore/config/QualifyingConfig.h"

#include <algorithm>

#include "base/Debug.h"
#include "matchcore/config/TableReader.h"
#include "matchcore/config/XmlUtils.h"

namespace hc {

namespace {

struct AwardColumns {
    const char *id, *value;
};
constexpr AwardColumns kAwards[] = {{"id1", "value1"}, {"id2", "value2"}, {"id3", "value3"}};
constexpr const char* kStars[] = {"star1", "star2", "star3"};

uint32_t ReadUInt(pugi::xml_node row, const char* column) {
    return ReadStrict<uint32_t>(RequireText(row, column));
}

// Reads a range of ranks: "7" or "1,10".
template <class Band>
void ReadRanking(pugi::xml_node row, Band& band) {
    // "7" yields one part, so front and back are the same and both limits become 7. "1,10" yields
    // the limits 1 and 10.
    const auto ranks = Split(RequireText(row, "ranking"), ',');
    band.rank_min = ReadStrict<uint32_t>(ranks.front());
    band.rank_max = ReadStrict<uint32_t>(ranks.back());
}

// Returns the first matching entry, or nullptr.
template <class Rows, class F>
auto First(const Rows& rows, F fits) {
    const auto at = std::find_if(rows.begin(), rows.end(), fits);
    return at == rows.end() ? nullptr : &*at;
}

auto IsInBand(uint32_t rank) {
    // Both limits belong to the range: 1 to 10 matches 1 and 10, but not 11. The lambda is
    // generic, so it serves award ranges and robot teams alike.
    return [rank](const auto& band) { return band.rank_min <= rank && rank <= band.rank_max; };
}

}  // namespace

QualifyingConfig::QualifyingConfig() {
    RegisterFile("QualifyingDayAwards", [this](std::string_view text) { ReadQualifyingAwards(text); });
    RegisterFile("QualifyingRobot", [this](std::string_view text) { ReadQualifyingRobot(text); });
    RegisterFile("QualifyingBuyTimes", [this](std::string_view text) { ReadConsume(text); });
}

void QualifyingConfig::ReadQualifyingAwards(std::string_view text) {
    DayAwardsData.clear();
    const pugi::xml_document document = LoadXmlConfig(text);
    ForEachRow(text, RequireChild(document, "Data"), [this](pugi::xml_node row) {
        DataById band;
        ReadRanking(row, band);
        for (const AwardColumns& award : kAwards) {
            // The first empty id ends the list, so a row with id1 and id3 but no id2 gets one
            // award. Once an id is filled, its value is read strictly too.
            if (row.child(award.id).text().empty()) break;
            band.databyid.push_back({ReadUInt(row, award.id), ReadUInt(row, award.value)});
        }
        DayAwardsData.push_back(std::move(band));
    });
}

void QualifyingConfig::ReadQualifyingRobot(std::string_view text) {
    RobotPlayerData.clear();
    const pugi::xml_document document = LoadXmlConfig(text);
    ForEachRow(text, RequireChild(document, "Data"), [this](pugi::xml_node row) {
        RobotTeam team;
        ReadRanking(row, team);
        team.AI_id = ReadUInt(row, "AI");
        team.level = ReadUInt(row, "level");
        // The factor has to be 1 if "modify" isn't a pair, because the record's default of 0 would
        // cancel the attributes it multiplies. "5&0.8" sets `basic` to 5 and `hedging` to 0.8.
        team.hedging = 1;
        std::string_view basic, hedging;
        if (SplitPair(RequireText(row, "modify"), '&', basic, hedging)) {
            team.basic = ReadStrict<uint32_t>(basic);
            team.hedging = ReadStrict<float>(hedging);
        }
        for (const char* star : kStars) team.robotTeam.push_back({ReadUInt(row, star)});
        RobotPlayerData.push_back(std::move(team));
    });
}

void QualifyingConfig::ReadConsume(std::string_view text) {
    static const TableReader<QualifyingConsume> kColumns = {
        {"buy_times", &QualifyingConsume::buy_times},
        {"consume_type", &QualifyingConsume::consume_type},
        {"consume_value", &QualifyingConsume::consume_value},
    };
    qualifyingConsumes.clear();
    kColumns.ReadXml(text, [this](const QualifyingConsume& consume) { qualifyingConsumes.push_back(consume); });
}

const DataById* QualifyingConfig::GetAwardsData(uint32_t rank) const {
    const DataById* band = First(DayAwardsData, IsInBand(rank));
    if (band) Debug::LogFormat("--------------qualifydata:{0}", band->rank_min);
    return band;
}

// Compares the team's level, whereas RobotTeamAI searches the same vector by rank.
const RobotTeam* QualifyingConfig::GetRobotPlayerAttr(uint32_t level) const {
    return First(RobotPlayerData, [level](const RobotTeam& team) { return team.level == level; });
}

const QualifyingConsume* QualifyingConfig::GetQualifyingConsume(uint32_t times) const {
    return First(qualifyingConsumes, [times](const QualifyingConsume& consume) { return consume.buy_times == times; });
}

const std::vector<RobotPlayer>& QualifyingConfig::GetRobotPlayer(uint32_t level) const {
    // Static, because the function returns a reference, which must outlive the call.
    static const std::vector<RobotPlayer> kNone;
    const RobotTeam* team = GetRobotPlayerAttr(level);
    return team ? team->robotTeam : kNone;
}

uint32_t QualifyingConfig::RobotTeamAI(uint32_t rank) const {
    const RobotTeam* team = First(RobotPlayerData, IsInBand(rank));
    return team ? team->AI_id : 0;
}

}  // namespace hc
