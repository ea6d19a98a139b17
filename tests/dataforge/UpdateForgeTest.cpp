// Publishes updates with the slips that people make, and checks what each player has in the end.
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>
#include <random>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/Text.h"
#include "base/zip/Zip.h"
#include "tests/base/Seed.h"
#include "tests/base/TemporaryFolder.h"
#include "tools/dataforge/bundles/UpdateForge.h"

namespace hc {
namespace {

namespace fs = std::filesystem;
using nlohmann::json;

using Files = std::map<std::string, std::string>;  // contents by names

// The folder lua is made even for packages without a file in it, such as those of the random
// histories below.
void WritePackage(const Files& package, const fs::path& folder) {
    fs::create_directories(folder / "lua");
    for (const auto& [name, content] : package) WriteFile(folder / name, content);
}

// Goes through real folders, as the tool does, but returns the bundles in memory, so the temporary
// folder can vanish at the end. If both kinds had a bundle of the same name, merge would keep the
// start package's.
Bundles BundlesOf(const Files& package) {
    const TemporaryFolder folder;
    WritePackage(package, folder.path());
    Bundles bundles = MakeStartPackages(folder.path());
    bundles.merge(MakeAssetBundles(folder.path()));
    return bundles;
}

// A map of contents by name leaves out the order and the compression of the entries, so archives
// that are packed differently compare as equal.
Files Unzipped(const std::string& archive) {
    const ZipReader zip = ZipReader::OfBytes(archive);
    Files files;
    for (size_t i = 0; i < zip.count(); ++i) files[zip.name(i)] = zip.Read(i);
    return files;
}

// Gives a zip bundle with the same contents but possibly other bytes. Bundles that aren't zip
// files, such as the bundle map, are returned unchanged.
std::string Repacked(const std::string& bundle) {
    if (!bundle.starts_with("PK")) return bundle;
    std::vector<ZipEntry> entries;
    for (const auto& [name, content] : Unzipped(bundle)) entries.push_back({name, content});
    return MakeZip(entries, Packing::Deflated);
}

// A device on which the game has just been installed, with version 1 of its data.
class Player {
public:
    explicit Player(const Files& package) : m_packaged(BundlesOf(package)) {}

    // Starts the game until there is no newer update, or at most `starts` times. Each start installs one update.
    void Play(const fs::path& updates, int starts = 1000) {
        // Without a list, there are no updates, and the player keeps what is installed.
        const json list = json::parse(ReadFile(updates / "list.json").value_or(R"({"Version": []})"));
        for (const json& entry : list.at("Version")) {
            // An entry that isn't newer is skipped before starts is counted down, so it costs no
            // start. With version 1, starts = 1 and the updates 2 and 3 in the list, 2 is
            // installed and 3 is left for the next call.
            if (entry.at("Ver") <= m_version || starts-- <= 0) continue;
            m_version = entry.at("Ver");
            Install(Unzipped(ReadFile(updates / std::to_string(m_version) / "Android.zip").value()));
        }
    }

    // Returns the files in all bundles that the game finds. A bundle that only its old package contains doesn't count.
    Files Content(const Bundles& newest) const {
        // Installed bundles go in first, and emplace doesn't replace them, so they hide packaged
        // ones of the same name. They aren't filtered by the newest names: an obsolete bundle that
        // an update failed to delete shows up as a difference.
        Bundles found = m_installed;
        for (const auto& [name, bytes] : m_packaged) {
            if (newest.contains(name)) found.emplace(name, bytes);
        }
        return ContentOf(found);
    }
    static Files ContentOf(const Bundles& bundles) {
        Files files;
        for (const auto& [bundle, bytes] : bundles) {
            const bool isZip = bytes.starts_with("PK");  // the bundle map is a text
            // A bundle that isn't a zip file counts as one file with an empty name, so its key is
            // the bundle's name and a slash.
            for (const auto& [name, content] : isZip ? Unzipped(bytes) : Files{{"", bytes}}) {
                files[bundle + "/" + name] = content;
            }
        }
        return files;
    }

    // Some clients repeat the last deletions after an update without a list of them.
    bool repeatsDeletions = false;

private:
    void Install(Files archive) {
        const std::string list = "Android/dell_list.txt";
        // If the archive has no list, archive[list] adds an empty one, which clears the old
        // deletions. A client that repeats deletions skips this and keeps the names from the
        // earlier update.
        if (archive.contains(list) || !repeatsDeletions) m_obsolete = archive[list];
        // Removes the list, including an empty one added above, so that it isn't installed as a
        // bundle.
        archive.erase(list);
        // Drops the first folder of the name, such as Android/, because the bundles of a package
        // are named without it.
        for (const auto& [name, content] : archive) m_installed[name.substr(name.find('/') + 1)] = content;
        // Deletions come after the new bundles have been stored. A bundle that is in the archive
        // and also in a repeated list is therefore lost, which FileThatComesBackIsNotDeletedAgain
        // depends on.
        for (const std::string_view name : Split(m_obsolete, '\n')) m_installed.erase(std::string(name));
    }

    Bundles m_packaged, m_installed;
    // Names of bundles to delete, one per line. They outlive the update that brought them, for
    // clients that repeat deletions.
    std::string m_obsolete;
    int m_version = 1;
};

// GoogleTest makes a new object for each test, so each begins with its own folder of updates. A
// test makes updates there, may publish or withdraw them by editing list.json, and lets players
// install what the list then names.
class Updates : public testing::Test {
protected:
    // Returns the warnings of the tool, which are empty if there is nothing to report. The two
    // packages are deleted on return; only the folder of updates carries anything over to the next
    // call.
    std::string Make(const Files& before, const Files& after, int version) const {
        const TemporaryFolder packages;
        WritePackage(before, packages / "before");
        WritePackage(after, packages / "after");
        return MakeUpdate(packages / "before", packages / "after", version, updates.path());
    }
    void EditList(const std::function<void(json& versions)>& edit) const {
        json list = json::parse(ReadFile(updates / "list.json").value());
        edit(list.at("Version"));
        WriteFile(updates / "list.json", list.dump());
    }
    // Giving an entry its Url is what makes it count as published: from then on, the tool refuses
    // to make that update again.
    void Publish() const {
        EditList([](json& versions) {
            for (json& entry : versions) entry["Url"] = "https://example.org/halfcourt";
        });
    }
    std::string Archive(int version) const {
        return ReadFile(updates / std::to_string(version) / "Android.zip").value();
    }

    TemporaryFolder updates;
};

TEST_F(Updates, NextUpdateReplacesWhateverAWithdrawnOneHasChanged) {
    const Files first = {{"lua/Hall.lua", "a hall"}, {"art/court.txt", "an old court"}, {"art/news.txt", "old"}};
    const Files good = {{"lua/Hall.lua", "a hall"}, {"art/court.txt", "a court"}, {"art/news.txt", "old"}};
    // The bad package differs from the good one in three ways: it changes a script, lacks the
    // court and has other news. The next update must bring back the first two, even when it is
    // made from the good package, where they look unchanged.
    const Files bad = {{"lua/Hall.lua", "broken"}, {"art/news.txt", "new"}};
    const Files corrected = {{"lua/Hall.lua", "a hall"}, {"art/court.txt", "a court"}, {"art/news.txt", "new"}};
    std::vector<std::string> archives;
    for (const Files& old : {bad, good}) {
        SCOPED_TRACE(old == bad ? "made from the bad package" : "made from the one before it");
        // The second round starts without any list or archive, so the first can't influence it.
        fs::remove_all(updates.path());
        std::map<std::string, Player> players;
        for (const char* const who : {"has the bad update", "has the one before it", "has none"}) {
            players.emplace(who, first).first->second.repeatsDeletions = true;
        }
        Make(first, good, 2);
        Publish();
        // Only update 2 is in the list at this moment, so this player stops there. The one with
        // the bad update starts after update 3 and installs both.
        players.at("has the one before it").Play(updates.path());
        Make(good, bad, 3);
        Publish();
        players.at("has the bad update").Play(updates.path());
        // Index 1 is update 3. The corrected update must have the new number 4, because a player
        // who has installed 3 ignores everything up to 3.
        EditList([](json& versions) { versions.erase(1); });
        Make(old, corrected, 4);
        Publish();
        for (auto& [who, player] : players) {
            player.Play(updates.path());
            EXPECT_EQ(player.Content(BundlesOf(corrected)), Player::ContentOf(BundlesOf(corrected))) << who;
        }
        archives.push_back(Archive(4));
    }
    // The author's choice of the old package makes no difference to the archive. A plain
    // EXPECT_TRUE keeps the binary contents out of the failure message.
    EXPECT_TRUE(archives[0] == archives[1]);
}

TEST_F(Updates, OnlyTheLastUpdateCanBeMadeAgainAndOnlyUntilItIsPublished) {
    const Files one = {{"art/news.txt", "one"}}, two = {{"art/news.txt", "two"}}, three = {{"art/news.txt", "three"}};
    // A refusal must come before anything is written, so the list and the archive of update 2 are
    // compared with their state before the attempt.
    const auto expectRefusal = [&](int version, const std::string& reason) {
        const std::string list = ReadFile(updates / "list.json").value();
        const std::string archive = Archive(2);
        try {
            Make(two, three, version);
            ADD_FAILURE() << "Update " << version << " was made.";
        } catch (const Error& error) {
            EXPECT_TRUE(std::string(error.what()).starts_with(reason)) << error.what();
        }
        EXPECT_EQ(ReadFile(updates / "list.json"), list);
        EXPECT_TRUE(Archive(2) == archive);
    };
    Make(one, three, 2);
    // Update 2 isn't published yet, so it can be made again, and its archive must hold the second
    // attempt without traces of the first.
    Make(one, two, 2);
    EXPECT_TRUE(Archive(2) == MakeUpdateArchive(BundlesOf(one), BundlesOf(two)));
    // The old package passed here is two, which is just what update 2 leads to. Making update 2
    // from it would leave out the changes since one.
    expectRefusal(2, "OLD already contains update 2");
    Publish();
    expectRefusal(2, "There is already update 2");
    // Numbers may have gaps, but they can't go back: after 33, both 2 and 4 are refused.
    Make(two, three, 33);
    expectRefusal(2, "There is already update 33");
    expectRefusal(4, "There is already update 33");
    // Taking 33 off the list doesn't free its number, because its archive is still in the folder.
    // Only after the archive is gone can a lower number, 3, be used.
    EditList([](json& versions) { versions.erase(1); });
    expectRefusal(33, "There is already update 33");
    fs::remove(updates / "33/Android.zip");  // as after a failure: there is a folder, but no archive
    Make(two, three, 3);
}

TEST_F(Updates, WithoutSlipsAnUpdateContainsOnlyWhatHasChanged) {
    const Files packages[] = {{{"lua/Hall.lua", "a hall"}, {"art/court.txt", "a court"}},
                              {{"lua/Hall.lua", "a hall"}, {"art/court.txt", "a new court"}, {"art/news.txt", "one"}},
                              {{"lua/Hall.lua", "a new hall"}, {"art/court.txt", "a court"}},
                              {{"lua/Hall.lua", "a new hall"}, {"art/court.txt", "a court"}, {"art/crowd.txt", "1"}}};
    for (int i = 1; i < 4; ++i) {
        EXPECT_EQ(Make(packages[i - 1], packages[i], i), "");
        EXPECT_TRUE(Archive(i) == MakeUpdateArchive(BundlesOf(packages[i - 1]), BundlesOf(packages[i]))) << i;
        Publish();
        // Other versions of the tool may pack the same files differently, and other tools write numbers as texts.
        std::vector<ZipEntry> repacked;
        // The next round must recognise the contents in spite of the other bytes. Otherwise it
        // would take unchanged bundles for changed ones, and the archive would be larger than
        // expected.
        for (const auto& [name, content] : Unzipped(Archive(i))) repacked.push_back({name, Repacked(content)});
        WriteFile(updates / std::to_string(i) / "Android.zip", MakeZip(repacked));
        // Turns the number into a text, such as 2 into "2". Only the last entry is changed, as
        // earlier rounds have done the others.
        EditList([](json& versions) { versions.back()["Ver"] = versions.back()["Ver"].dump(); });
    }
    EXPECT_NE(Make(packages[3], packages[3], 4).find("both packages are the same"), std::string::npos);
}

// Each build's number is in its package. Build 4 wasn't published as an update.
TEST_F(Updates, WarningNamesABuildThatIsMissingAmongTheUpdates) {
    const auto build = [](int number, const char* news) {
        return Files{{"streaming/Android/version.txt", std::to_string(number) + "\n"}, {"art/news.txt", news}};
    };
    // The build number of the old package decides about the warning, while the news make each new
    // package different from the old one.
    const auto isMissing = [&](const Files& before, int version) {
        const std::string warnings = Make(before, build(1, std::to_string(version).c_str()), version);
        return warnings.find("Warning: build 4 hasn't been published as an update") != std::string::npos;
    };
    EXPECT_FALSE(isMissing(build(1, "one"), 2)) << "the first update";
    EXPECT_FALSE(isMissing(build(1, "2"), 3)) << "build 3, published as an update";
    EXPECT_FALSE(isMissing(build(3, "3"), 5)) << "an update of build 3";
    fs::remove_all(updates / "5");
    // Index 2 is update 5, after 2 and 3. Its folder has been removed as well, so that 5 can be
    // made once more, this time from build 4.
    EditList([](json& versions) { versions.erase(2); });
    // The second attempt replaces the unpublished update 5 and must give the warning again.
    for (int attempt = 0; attempt < 2; ++attempt) EXPECT_TRUE(isMissing(build(4, "four"), 5));
    fs::remove_all(updates.path());
    EXPECT_FALSE(isMissing(build(4, "four"), 5)) << "the first update in a new folder";
    EXPECT_FALSE(isMissing(build(4, "5"), 6)) << "the second one there";
}

TEST_F(Updates, FileThatComesBackIsNotDeletedAgain) {
    const Files without = {{"art/court.txt", "a court"}};
    const Files with = {{"art/court.txt", "a court"}, {"art/winter.txt", "snow"}};
    Player player(without);
    player.repeatsDeletions = true;
    Make(without, with, 2);
    Make(with, without, 3);
    // Update 3 has deleted the winter bundle, and this player repeats that deletion unless update
    // 4 brings a list of its own, even one without names.
    Make(without, with, 4);
    player.Play(updates.path());
    EXPECT_EQ(player.Content(BundlesOf(with)), Player::ContentOf(BundlesOf(with)));
}

TEST_F(Updates, SourcesAreNoPackage) {
    const TemporaryFolder package;
    WritePackage({{"art/court.txt", "a court"}}, package.path());
    // The old package is valid, so the error must come from the new one, which is the folder of
    // sources.
    EXPECT_THROW(MakeUpdate(package.path(), DATA_SOURCE, 2, updates.path()), MissingError);
}

// In each history, the author publishes random changes. He often begins from an old copy of the package, and deletes
// entries of the list.
TEST_F(Updates, EverybodyGetsTheNewestContentInTheEnd) {
    for (const uint32_t seed : Seeds(20)) {
        std::mt19937 random(seed);
        // Returns 0 to count - 1, so count mustn't be 0. The standard fixes the numbers of mt19937
        // but not those of the distributions, so the remainder gives the same history for a seed
        // with each library.
        const auto pick = [&](size_t count) { return random() % count; };
        fs::remove_all(updates.path());
        std::vector<Files> packages = {{{"art/0.txt", "0"}, {"art/1.txt", "0"}}};
        std::vector<Player> players(4, Player(packages[0]));
        players[2].repeatsDeletions = players[3].repeatsDeletions = true;
        std::string story;
        for (int version = 2; version < 7; ++version) {
            const size_t old = pick(packages.size());
            // In about half of the cases, the change is based on the same package that the update
            // is made from, otherwise on one picked at random, which may undo later changes.
            Files next = packages[pick(2) == 0 ? old : pick(packages.size())];
            next[Format("art/{0}.txt", pick(3))] = std::to_string(pick(3));
            // Only the names 0 to 2 are in use, so 3 to 5 delete nothing. This may also remove the
            // file that has just been written.
            next.erase(Format("art/{0}.txt", pick(6)));
            Make(packages[old], next, version);
            packages.push_back(next);
            // packages[0] is version 1, so the index plus 1 is the version that the update was
            // made from.
            story += Format("{0} from {1}, ", version, old + 1);
            // Players 1 to 3 start the game 0 to 2 times between updates. Player 0 never does, and
            // so gets the whole remaining list at once in the end.
            for (size_t i = 1; i < players.size(); ++i) players[i].Play(updates.path(), static_cast<int>(pick(3)));
            // Update 6 always stays in the list, as otherwise nobody could reach the newest
            // content. Each earlier round withdraws an entry in about half of the cases.
            if (version == 6 || pick(2) == 0) continue;
            EditList([&](json& versions) {
                const size_t index = versions.size() - 1 - pick(versions.size());
                story += Format("without {0}, ", versions[index].at("Ver").get<int>());
                versions.erase(index);
            });
        }
        const Bundles newest = BundlesOf(packages.back());
        for (Player& player : players) {
            player.Play(updates.path());
            // The first difference ends the test, and the message has the seed and the history
            // that led to it.
            ASSERT_EQ(player.Content(newest), Player::ContentOf(newest)) << "seed " << seed << ": " << story;
        }
    }
}

}  // namespace
}  // namespace hc
