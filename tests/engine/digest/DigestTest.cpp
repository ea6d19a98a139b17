#include <gtest/gtest.h>

#include <map>

#include "base/zip/Zip.h"
#include "headless/DataFolder.h"
#include "headless/HeadlessMatch.h"

namespace hc {

namespace {

// Tables that nobody changes, so that whoever edits the game's own needs no new digest. When the engine asks for more
// than they hold, today's take their place: in build/data, `zip -9D tables.zip * -x 'conststring*'`.
class KeptTables : public DataFolder {
public:
    KeptTables() : DataFolder(std::filesystem::path()), m_zip(ZipReader::OfFile(KEPT_TABLES)) {
        for (size_t i = 0; i < m_zip.count(); ++i) m_places.emplace(std::filesystem::path(m_zip.name(i)).stem(), i);
        LoadAll();
    }
    ConfigContent LoadText(const std::string& table) override {
        const auto place = m_places.find(table);
        if (place == m_places.end()) return {};
        return {m_zip.Read(place->second), ""};
    }

private:
    ZipReader m_zip;
    std::map<std::string, size_t> m_places;
};

}  // namespace

// The digest stands for every place, state, score and draw of the match. All compilers and levels of optimisation must
// come to the same one, and the second match of a process to that of the first.
TEST(WholeMatch, IsTheSameOnEveryMachine) {
    constexpr uint64_t kExpected = 0x1a210ccd8105ea51;
    const KeptTables tables;
    MatchSetup setup;
    setup.seconds = 60;
    setup.home.roles = {1009, 1001, 1005};
    setup.away.roles = {1010, 1003, 1007};
    for (const char* match : {"first", "second"}) {
        HeadlessMatch game(setup);
        EXPECT_TRUE(game.PlayToEnd());
        EXPECT_EQ(game.exceptions(), 0);
        EXPECT_EQ(game.digest(), kExpected) << Format(
            "The {0} match came to 0x{1:x16}. If you have changed the rules of play, and both builds of ./check come "
            "to this, it is the new kExpected. If not, machines no longer play the same match.",
            match, game.digest());
    }
}

}  // namespace hc
