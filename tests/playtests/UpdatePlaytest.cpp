// Tests the version check. The client came with version 4, and has installed version 5.
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <algorithm>
#include <csignal>

#include "base/Files.h"
#include "base/Text.h"
#include "base/digest/Md5.h"
#include "base/zip/Zip.h"
#include "client/app/GameSystem.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/common/Texts.h"
#include "client/net/sockets/MemoryNetwork.h"
#include "client/platform/LoginManager.h"
#include "client/resources/update/VersionUpdateManager.h"
#include "client/script/LuaScriptMgr.h"
#include "client/ui/audio/AudioManager.h"
#include "headless/DataFolder.h"
#include "headless/MatchVersion.h"
#include "stage/draw/Picture.h"
#include "stage/objects/World.h"
#include "stage/play/Preferences.h"
#include "stage/render/MeshRenderer.h"
#include "stage/sound/AudioClip.h"
#include "stage/sound/AudioSource.h"
#include "stage/widgets/TextureWidget.h"
#include "standin/UpdateSite.h"
#include "tests/base/TemporaryFolder.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"
#include "tests/rig/TestPhone.h"
#include "tools/dataforge/bundles/UpdateForge.h"

namespace hc {
namespace {

namespace fs = std::filesystem;

constexpr uint16_t kSitePort = 8099;
// Contains the number of kSitePort, so the two have to be changed together.
constexpr const char* kOrigin = "http://127.0.0.1:8099";
constexpr const char* kTip = "PopupUpdateTip";
// These are keys of the game's texts, so their spelling has to be exactly that of the table.
// ExpectTip looks them up.
constexpr const char* kNetworkTip = "VERSION_UPDAGE_FAIL_NETWORK_ERROR";
constexpr const char* kUnpackTip = "VERSION_UPDAGE_FAILD_EXZIP_ERROR";
constexpr const char* kDigestTip = "VERSION_UPDATE_FAILD_CHECK_CRC_ERROR";
constexpr const char* kListTip = "VERSION_UPDAGE_FAIL_CONF_ERROR";
constexpr const char* kHallBundle = "prefab/gui/uihall.ab";

void CopyTablesAndScripts(const fs::path& target) {
    const fs::path game = ProgramFolder() / "../data";
    fs::copy(game, target);  // only the tables, which are in no subfolder
    for (const char* const folder : {"lua", "url"})
        fs::copy(game / folder, target / folder, fs::copy_options::recursive);
}

// Returns the game's own packages, with a row and a script that name their version, and a file that only this version
// has.
Bundles Release(int version) {
    const TemporaryFolder source;
    CopyTablesAndScripts(source.path());
    const fs::path texts = source / "conststring_en.txt";
    // The row is added behind the trimmed text, so no empty line comes between. ExpectToPlay reads
    // it back, as it does the script's result, to see which version is in use.
    WriteFile(texts, Format("{0}\r\nMOTTO\tRow {1}\r\n", Trim(ReadFile(texts).value()), version));
    WriteFile(source / "lua/Motto.lua", Format("return 'Script {0}'", version));
    Bundles release = MakeStartPackages(source.path());
    // An update from version 5 to 6 has to remove "only/5.ab" and bring "only/6.ab". A comparison
    // of the installed files shows if either was forgotten.
    release[Format("only/{0}.ab", version)] = "";
    return release;
}

// Returns all art and sound, after an author has changed one asset of each type.
Bundles ArtOfNextSeason() {
    const fs::path game = ProgramFolder() / "../data";
    const TemporaryFolder source;
    for (const char* const folder : {"art", "Audio", "url"})
        fs::copy(game / folder, source / folder, fs::copy_options::recursive);
    // Changes only the copy in the temporary folder. If `old` doesn't occur, the asset stays as it
    // is, and the test that looks for the change fails.
    const auto replace = [&](const char* file, std::string_view old, std::string_view changed) {
        const std::string content = ReadFile(source / file).value();
        WriteFile(source / file, ReplaceAll(content, old, changed));
    };
    replace(
        "art/Prefab/GUI/UIHall.xml", "<LuaComponent",
        R"(<object name="News" template="Kit/Heading" position="-400 280 0"><Label text="A new season" width="600"/></object><LuaComponent)");
    replace("art/Prefab/GUI/Match/counter.motion", R"(value="3")", R"(value="III")");
    const Picture teal{1, 1, {0, 128, 128, 255}};
    // Pictures of a single pixel can be told from the real ones by their width of 1.
    for (const char* const picture : {"art/Texture/bg/harbour.png", "art/Court/floor.png"})
        WriteFile(source / picture, teal.ToPng());
    AudioClip hum;
    // Seven times the samples of one second make a clip of exactly 7 seconds, by which the test
    // recognizes the new music.
    hum.samples.assign(7 * hum.rate, 1);
    WriteFile(source / "Audio/UIBgm/Loginbgm.wav", hum.ToWav());
    return MakeAssetBundles(source.path());
}

// Returns a bundle in which the names of all files that begin with `before` begin with `after` instead.
std::string WithOtherNames(const std::string& bundle, std::string_view before, std::string_view after) {
    // With "config/" and "tables/", a file "config/a" becomes "tables/a". An empty `before` fits
    // each name, so `after` is then simply put in front. The contents stay unchanged.
    const ZipReader zip = ZipReader::OfBytes(bundle);
    std::vector<ZipEntry> files;
    for (size_t i = 0; i < zip.count(); ++i) {
        std::string name = zip.name(i);
        if (name.starts_with(before)) name.replace(0, before.size(), after);
        files.push_back({name, zip.Read(i)});
    }
    return MakeZip(files, Packing::Stored);
}

// Adds the hall's screen to a release.
Bundles WithHall(Bundles release) {
    for (const auto& [name, bytes] : MakeAssetBundles(ProgramFolder() / "../data")) {
        if (name == kHallBundle || !name.ends_with(".ab")) release[name] = bytes;  // also the manifest and the map
    }
    return release;
}

void ChangeOneByte(std::string& bundle) {
    // Changes the byte in the middle, for example number 5 of 10. The length stays the same, so
    // only a check of the content can notice it. The bundle must not be empty.
    ++bundle[bundle.size() / 2];
}

// Maps each path, relative to the folder, to the digest of its content, so two states of a folder
// can be compared as a whole. What can't be read as a file is left out.
Bundles FilesBelow(const fs::path& folder) {
    Bundles files;
    for (const fs::path& file : fs::recursive_directory_iterator(folder)) {
        if (const auto content = ReadFile(file)) files[file.lexically_relative(folder)] = Md5Text(*content);
    }
    return files;
}

// While this object exists, no file can grow beyond `bytes`.
class SmallDisk {
public:
    // By default, the signal for a file that grows too large ends the process. When it is ignored,
    // the write fails with an error instead, as on a full disk.
    explicit SmallDisk(size_t bytes) : m_handler(std::signal(SIGXFSZ, SIG_IGN)) {
        getrlimit(RLIMIT_FSIZE, &m_usual);
        // Only the soft limit is lowered. An ordinary process couldn't raise the hard limit again,
        // and the destructor has to restore the usual state.
        const rlimit limit{bytes, m_usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~SmallDisk() {
        // The limit is lifted before the handler returns. In the other order, a write in between
        // could still end the process.
        setrlimit(RLIMIT_FSIZE, &m_usual);
        std::signal(SIGXFSZ, m_handler);
    }

private:
    // The handler that was set before, which the destructor puts back.
    void (*m_handler)(int);
    rlimit m_usual{};
};

class update : public testing::Test {
protected:
    // The members are ready before this body runs, so the client has its packaged version 4, and
    // version 5 is now laid over it as an earlier download.
    update() {
        WriteBundles(five, client.home());
        WriteFile(client.home() / "Android/version.txt", "5");
        // Marks the download as made by this application. With another number here, the client
        // would drop version 5 and start with 4.
        Preferences::Instance().SetText(GlobalConst::APP_VERSION_KEY, GlobalConst::AppVersion());
        network.Serve(kSitePort, [this](const WebQuery& query) {
            // Looked up at each request, so a test can change `list` or the site's folder at any
            // time. Only the version list is replaced, and archives still come from the site.
            // Unknown paths get the status 404.
            if (list && query.path == standin::kResourceListPath) return WebPage{.body = *list};
            return standin::ServeUpdates(query, site.path(), kOrigin).value_or(WebPage{.status = 404});
        });
    }

    // Only the first line, the address of the version list, depends on the origin. The lists of
    // game servers stay where they are.
    static std::string ServerConfig(std::string_view origin) {
        return Format("{0}/resourcelist\nhttp://127.0.0.1:8080/serverlist\nhttp://127.0.0.1:8080/serverinfo", origin);
    }

    // Runs while `client` is being initialized, so it may use only members that are declared
    // before it.
    TestSetup OldRelease() const {
        WriteBundles(Release(4), packaged.path());
        WriteFile(packaged / "Android/version.txt", "4");
        TestSetup setup;
        setup.bundles = packaged.path();
        setup.serverConfig = ServerConfig(kOrigin);
        return setup;
    }

    // Publishes version 6, and returns the size of its archive.
    size_t OfferSix() const {
        // Holds only the difference between 5 and 6, so it can be installed only over a whole
        // version 5. Tests use the size to break the transfer at a certain point.
        const std::string archive = MakeUpdateArchive(five, six);
        PublishUpdate(archive, 6, site.path());
        return archive.size();
    }

    // Publishes versions that contain all files, so that each of them repairs any damage.
    void PublishWhole(std::initializer_list<int> versions) const {
        for (const int version : versions) {
            // With nothing as the old version, the archive contains every file of the release.
            PublishUpdate(MakeUpdateArchive({}, Release(version)), version, site.path());
        }
    }

    // Makes the client, which hasn't run yet, notice that a package of its installed version is damaged.
    void StartWithDamage(int version) {
        WriteFile(client.home() / "Android/version.txt", std::to_string(version));
        WriteFile(client.home() / "Android/lua.ab", "torn");
        // The error has to be announced before ExpectTip runs the client, because the client logs
        // it during that run.
        client.log().ExpectError("lua.ab is damaged");
        ExpectTip("GAME_VERSION_ERROR2");
    }

    Bundles Installed() const {
        Bundles files = FilesBelow(client.home() / "Android");
        // The list of obsolete files is an aid of the installation and no part of a release, so it
        // doesn't count in the comparison.
        files.erase("dell_list.txt");
        return files;
    }

    static Bundles AsInstalled(Bundles release, int version) {
        // The version file is added before the loop, so that it is turned into a digest like the
        // others.
        release["version.txt"] = std::to_string(version);
        for (auto& [name, content] : release) content = Md5Text(content);
        return release;
    }

    void ExpectTip(std::string_view key) {
        client.RunUntilShown(kTip);
        const std::string text = client.TextOf("PopupUpdateTip/Window/Message");
        client.Note("tip: " + text);
        // If a text were missing and the lookup returned its key, the next comparison would hold
        // all the same. This one excludes that.
        EXPECT_NE(text, key);
        EXPECT_EQ(text, CommonFunction::GetLanguageTextString(key));
    }

    size_t DownloadsSoFar() const {
        // Attempts are counted, not finished transfers. A resumed download is listed with its
        // starting point behind the address, so it counts as well.
        return static_cast<size_t>(std::ranges::count_if(
            network.webRequests(), [](const std::string& url) { return url.find("Android.zip") != url.npos; }));
    }

    // Logs in, and returns whether the hall's screen is there.
    bool ReachesHall() {
        // Waits a fixed second instead of waiting for the hall, because in tests with a damaged
        // bundle its absence is the expected result.
        LogIn(client);
        client.Run(1);
        return client.IsShown(In("UIHall"));
    }

    void ExpectDamagedHall() {
        client.log().ExpectError("uihall.ab is damaged");
        // The damage itself must be logged. The errors that follow from the missing screen may
        // come, but needn't.
        for (const char* const words : {"uihall.ab", "UIHall"}) client.log().AllowError(words);
    }

    void PressOk() { client.Tap("PopupUpdateTip/Window/ButtonOK"); }

    void ExpectToPlay(int version) {
        // This scene comes after the version check. The number, a table row and a script are then
        // checked one by one, so a mixture of two versions is noticed.
        client.RunUntilScene(GlobalConst::SCENE_STARTUP);
        EXPECT_EQ(GlobalConst::Instance().ResVersion, version);
        EXPECT_EQ(CommonFunction::GetConstString("MOTTO"), Format("Row {0}", version));
        EXPECT_EQ(LuaScriptMgr::Instance()->DoFile("Motto.lua").at(0).As<std::string>(), Format("Script {0}", version));
    }

    // The order of the members matters. The client's setup writes into `packaged`, and the
    // network's handler reads `list` and `site`, so all of these are declared before the client
    // and outlive it.
    const Bundles five = Release(5);
    const Bundles six = Release(6);
    TemporaryFolder packaged;
    TemporaryFolder site;
    std::optional<std::string> list;  // replaces the site's own version list
    MemoryNetwork network;
    TestClient client{OldRelease()};
};

TEST_F(update, InstallsNextVersionWithProgressBar) {
    // The site also has the version that is installed already, and one beyond the next. The client
    // must skip the first, and take just one step per start: 6 now, 7 after the restart.
    PublishUpdate(MakeUpdateArchive({}, five), 5, site.path());
    OfferSix();
    PublishUpdate(MakeUpdateArchive(six, Release(7)), 7, site.path());

    client.RunUntil([&] { return client.log().Count("client resVersion") > 0; }, 5);
    client.Picture("checking");
    std::string shown;
    // The words have to appear in this order, since each wait begins where the last one ended.
    for (const char* const words : {"Downloading", "Unpacking", "Getting"}) {
        const auto isShown = [&] {
            return client.IsShown("Progress/Tips") && client.TextOf("Progress/Tips").starts_with(words);
        };
        client.RunUntil(isShown, 5, words);
        client.Note("bar: " + client.TextOf("Progress/Tips"));
        client.Picture(ToLower(words));
    }
    EXPECT_TRUE(client.TextOf("BottomRight/Version").ends_with("Resource Version: 6"));
    ExpectToPlay(6);
    // The comparison covers all files, so it also shows that "only/5.ab" is gone. Nothing of the
    // download may stay behind either.
    EXPECT_EQ(Installed(), AsInstalled(six, 6));
    EXPECT_FALSE(fs::exists(client.home() / "update"));

    client.Restart();
    ExpectToPlay(7);
}

TEST_F(update, ArtAndSoundUpdateTakesEffectWithoutScriptChanges) {
    // The archive is made from two sets of art and sound, so it contains neither scripts nor
    // tables. The version must still become 6.
    PublishUpdate(MakeUpdateArchive(MakeAssetBundles(ProgramFolder() / "../data"), ArtOfNextSeason()), 6, site.path());
    const auto isHummed = [] {
        const AudioChannel* const music = AudioManager::Instance().m_BgmChannel();
        return music && std::ranges::any_of(music->sources, [](const Ref<AudioSource>& source) {
                   return source && source->isPlaying() && source->clip()->length() == 7;
               });
    };
    client.RunUntil(isHummed, 20, "the new music");
    EXPECT_EQ(GlobalConst::Instance().ResVersion, 6);
    // In the first start the music changes within the running program. After the restart it must
    // come from the installed files at once.
    client.Restart();
    client.RunUntil(isHummed, 10, "the new music");
    LogIn(client);
    client.RunUntilShown(In("UIHall"));
    client.Run(1);
    client.Picture("season-hall");
    EXPECT_EQ(client.TextOf(In("UIHall", "News")), "A new season");
    EXPECT_EQ(World::Instance().Find(In("UIHall", "Ground"))->GetComponent<TextureWidget>()->texture()->width, 1);

    AskForCareerMatch(client);
    const auto counts = [&] { return client.IsShown("Counter/Number") && client.TextOf("Counter/Number") == "III"; };
    client.RunUntil(counts, 30, "the new clip");
    client.Picture("season-court");
    const MeshRenderer* const floor = World::Instance().Find("Floor")->GetComponent<MeshRenderer>();
    EXPECT_EQ(floor->material->texture(Name("_MainTex"))->width, 1);
}

// Other tools pack the tables in another folder, and name assets as the bundle map does.
TEST_F(update, PackagesOfOtherToolsWork) {
    Bundles packed = six;
    // Only the folder inside the package changes, while the package keeps its name. The client
    // must find the tables by something other than their full path.
    packed["config.ab"] = WithOtherNames(six.at("config.ab"), "config/", "tables/");
    for (const auto& [name, bytes] : MakeAssetBundles(ProgramFolder() / "../data")) {
        if (name.starts_with("prefab/gui/")) packed[name] = WithOtherNames(bytes, "", "assets/resources/");
        if (!name.ends_with(".ab")) packed[name] = bytes;  // the manifest and the map
    }
    PublishUpdate(MakeUpdateArchive(five, packed), 6, site.path());
    ExpectToPlay(6);
    LogIn(client);
    client.RunUntilShown(In("UIHall", "Ways"));
    AskForCareerMatch(client);
    RunUntilBegun(client);
}

TEST_F(update, TablesFromAnUpdateGiveTheSameMatchVersionAsBuiltTables) {
    const TemporaryFolder built;
    CopyTablesAndScripts(built.path());
    const fs::path table = built / "ArticleStrength.txt";
    // One changed value is enough to give the tables another match version, so the client can't
    // pass with the numbers of its old tables.
    WriteFile(table, ReplaceAll(ReadFile(table).value(), "-0.15", "-0.1"));
    PublishUpdate(MakeUpdateArchive(five, MakeStartPackages(built.path())), 6, site.path());

    // Has to be set before the version check ends, so that the client computes its number from the
    // tables of the update.
    GameSystem::Instance().matchVersion = MatchVersion;
    client.RunUntilScene(GlobalConst::SCENE_STARTUP);
    EXPECT_EQ(GlobalConst::Instance().ResVersion, 6);
    const int32_t version = ClientStatus::Instance().svnVersion;
    client.Quit();
    DataFolder tables(built.path());
    // The client read the tables from packages, and here they are read from plain files. Both ways
    // must give the same number, or two equal games would take each other for different versions.
    EXPECT_EQ(version, MatchVersion(tables));
}

// The login server may find the client too old, and send it back to the version check.
TEST_F(update, UpdateWithoutRestartLoadsNewScriptsAndTables) {
    ExpectToPlay(5);
    OfferSix();
    SDKManager::LoginManager::Instance().onUpdateWanted();
    client.RunUntilScene(GlobalConst::SCENE_CHECKVERSION);
    client.Run(0.2);
    client.Picture("returned");
    // The tables and scripts of version 5 were loaded by the first call above. All three checks
    // must now show 6, although the program hasn't restarted.
    ExpectToPlay(6);
    LogIn(client);
}

TEST_F(update, LoginWorksAfterReturnFromHallToVersionCheck) {
    LogIn(client);
    SDKManager::LoginManager::Instance().onUpdateWanted();
    client.RunUntilScene(GlobalConst::SCENE_CHECKVERSION);
    ExpectToPlay(5);
    LogIn(client);
}

TEST_F(update, InterruptedDownloadResumesWhereItStopped) {
    const size_t third = OfferSix() / 3;
    // Each transfer breaks after this many bytes. With an archive of 900 bytes, the first try gets
    // 0 to 299, the second 300 to 599, and the rest comes after the restart.
    network.breakWebAfter = third;
    client.log().ExpectError("The transfer ended early");
    ExpectTip(kNetworkTip);
    client.Run(0.5);
    client.Picture("broken");
    PressOk();
    ExpectTip(kNetworkTip);

    network.breakWebAfter = SIZE_MAX;
    client.Restart();
    ExpectToPlay(6);
    std::vector<std::string> asked = network.webRequests();
    std::erase_if(asked, [](const std::string& url) { return url.find("Android.zip") == url.npos; });
    const std::string url = Format("{0}/updates/1/6/Android.zip", kOrigin);
    // The third request starts at two thirds although the client was restarted in between, so the
    // partial file and its origin must survive the end of the program.
    EXPECT_EQ(asked, (std::vector{url, Format("{0} from {1}", url, third), Format("{0} from {1}", url, 2 * third)}));
}

TEST_F(update, PartialDownloadIsNotResumedForAnotherVersion) {
    network.breakWebAfter = OfferSix() / 2;
    client.log().ExpectError("The transfer ended early");
    ExpectTip(kNetworkTip);
    network.breakWebAfter = SIZE_MAX;
    // Without this, version 6 would still be on offer, and the client would rightly go on with it.
    // Now half of archive 6 lies on the disk while 7 is wanted, and joining the two would give a
    // broken file.
    fs::remove(site / "list.json");
    PublishUpdate(MakeUpdateArchive(five, Release(7)), 7, site.path());
    PressOk();
    ExpectToPlay(7);
}

// A killed program leaves its folder as it is at that moment. So the test copies the folder at each line of the log,
// and later starts from each copy.
TEST_F(update, GameKilledDuringUpdateStartsWithCompleteVersion) {
    OfferSix();
    const TemporaryFolder kills;
    std::vector<std::string> moments;
    Bundles before;
    client.log().onLine = [&](std::string_view line) {
        // The exchange stores the new state and returns the old one. If they are equal, the line
        // changed nothing on the disk and no copy is needed. The first line is always recorded,
        // since `before` is still empty.
        if (Bundles now = FilesBelow(client.home()); now == std::exchange(before, now)) return;
        fs::copy(client.home(), kills / std::to_string(moments.size()), fs::copy_options::recursive);
        moments.emplace_back(line);
    };
    client.RunUntil([&] { return client.log().Count("request path :  ") > 2; }, 5, "the packages");
    // The handler must go before the restarts below, or it would go on copying and lengthen the
    // list that the loop walks through.
    client.log().onLine = {};

    client.log().AllowError("No answer from");
    std::string versions;
    // Copy 0 is the folder as it was before the update did anything, so the loop begins with the
    // first change.
    for (size_t i = 1; i < moments.size(); ++i) {
        SCOPED_TRACE("killed at: " + moments[i]);
        client.Quit();
        fs::remove_all(client.home());
        fs::copy(kills / std::to_string(i), client.home(), fs::copy_options::recursive);
        // Without the site, the client can't mend anything by a download. What it starts with has
        // to be whole already, either 5 or 6.
        network.set_reach(kSitePort, MemoryNetwork::Reach::refusing);
        client.Start();
        client.RunUntilShown(kTip);
        const int version = GlobalConst::Instance().ResVersion;
        versions += std::to_string(version);
        EXPECT_EQ(Installed(), AsInstalled(version == 5 ? five : six, version));

        network.set_reach(kSitePort, MemoryNetwork::Reach::open);
        // From each of these states the update must also be able to finish, once the site answers
        // again.
        PressOk();
        client.RunUntil([] { return GlobalConst::Instance().ResVersion == 6; }, 5, "version 6");
        EXPECT_EQ(Installed(), AsInstalled(six, 6));
    }
    client.Note("whole after each kill: " + versions);
    // There must be at least five moments on each side of the change, directly next to each other.
    // This shows that the copies really covered the time before and after the switch, and that it
    // happened at one point.
    EXPECT_NE(versions.find("5555566666"), versions.npos);
}

TEST_F(update, OffersRetryWithoutNetwork) {
    OfferSix();
    network.set_reach(kSitePort, MemoryNetwork::Reach::refusing);
    ExpectTip(kNetworkTip);
    EXPECT_GT(client.log().Count("is error; No answer from"), 0u);  // no error, which would be reported as a crash

    // Replaces the question to the phone. With the answer yes, a failed connection leads to the
    // notice about the phone's settings instead of the usual tip.
    VersionUpdateManager::Instance().IsNetworkRestricted = [] { return true; };
    PressOk();
    client.RunUntilShown("PopupNotice");
    client.Run(0.5);
    client.Picture("restricted");

    network.set_reach(kSitePort, MemoryNetwork::Reach::open);
    client.Tap("PopupNotice/Window/Button");
    ExpectToPlay(6);
}

TEST_F(update, WhereThePhoneForbidsTheNetworkANoticeSaysSo) {
    // Nothing is served at this port, so the first request for the version list fails.
    client.setup.serverConfig = ServerConfig("http://127.0.0.1:8098");
    client.Restart();
    client.RunUntil([&] { return client.log().Count("client resVersion") > 0; }, 5);
    VersionUpdateManager::Instance().IsNetworkRestricted = [] { return true; };
    client.RunUntilShown("PopupNotice");
    client.Run(0.3);
    client.Picture("restricted");
    EXPECT_EQ(client.TextOf("Window/Rule/1/1/Label"), CommonFunction::GetLanguageTextString("POPUP_NOTICE"));

    // Gives the running client the right address, as if the network had been allowed meanwhile.
    // The button of the notice must then try again without a restart.
    GlobalConst::Instance().InitUrl(ServerConfig(kOrigin));
    OfferSix();
    client.Tap("PopupNotice/Window/Button");
    ExpectToPlay(6);
}

TEST_F(update, OffersRetryWhenDiskIsFull) {
    const size_t archive = OfferSix();
    client.log().ExpectError("Can't write the file");
    // With room for half the archive, the download itself breaks off, which counts as a network
    // error. With room for exactly the archive, the download succeeds and the unpacking fails.
    for (const auto& [room, tip] : {std::pair(archive / 2, kNetworkTip), std::pair(archive, kUnpackTip)}) {
        {
            const SmallDisk disk(room);
            // The limit applies only until the tip appears. It is lifted before the checks and
            // before OK, so that the next try has the usual space.
            client.RunUntilShown(kTip);
        }
        ExpectTip(tip);
        EXPECT_EQ(Installed(), AsInstalled(five, 5));
        PressOk();
    }
    ExpectToPlay(6);
    EXPECT_EQ(DownloadsSoFar(), 2u) << "The first download was interrupted, and the second one is enough.";
}

// The first archive has a file below a file, so it can't be unpacked. The client keeps it, as if the disk were full.
TEST_F(update, ReplacedArchiveWithoutDigestIsDownloadedAgain) {
    const auto publish = [this](const std::string& archive) {
        PublishUpdate(archive, 6, site.path());
        // The entry has a size but no digest. The doubled braces stand for single ones in the
        // result.
        list = Format(R"({{"Url": "", "Ret": 1, "Version": [{{"Ver": 6, "Size": {0}, "Url": "{1}/updates"}}]}})",
                      archive.size(), kOrigin);
    };
    publish(MakeZip({{"Android/more.ab", "x"}, {"Android/more.ab/x", "x"}}));
    client.log().ExpectError("error:");
    ExpectTip(kUnpackTip);
    // Version and address are the same as before, so the new size in the list is all that tells
    // the client that its kept archive is out of date.
    publish(MakeUpdateArchive(five, six));
    PressOk();
    ExpectToPlay(6);
}

TEST_F(update, ArchiveWithWrongDigestIsDownloadedAgainAtNextStart) {
    // OfferSix publishes the archive with its digest, and then a file of the same length takes its
    // place. The size is right, so only the digest gives it away.
    WriteFile(site / "6/Android.zip", std::string(OfferSix(), 'x'));
    ExpectTip(kDigestTip);
    client.Run(0.5);
    client.Picture("damaged");
    PressOk();
    // After a wrong digest the button ends the game instead of trying again, so the new download
    // belongs to the next start.
    EXPECT_TRUE(World::Instance().wantsToQuit);

    OfferSix();
    client.Restart();
    ExpectToPlay(6);
}

TEST_F(update, DamagedDownloadFallsBackToPackagedVersion) {
    WriteFile(client.home() / "Android/config.ab", "torn");
    client.log().ExpectError("config.ab is damaged");
    ExpectTip("GAME_VERSION_ERROR2");
    client.Restart();
    // The site offers nothing here, so the damaged version 5 can't be repaired, and the client
    // falls back to what it came with.
    ExpectToPlay(4);
}

// All other starts install only one update.
TEST_F(update, RepairRestoresTheInstalledVersionInOneStart) {
    PublishWhole({5, 6, 7});
    ExpectToPlay(6);
    client.Restart();
    ExpectToPlay(7);
    for (const char* const words : {"is damaged", "assetBundle == null"}) client.log().AllowError(words);
    int version = 7;
    for (const char* const package : {"lua.ab", "config.ab", "conststring_en.ab"}) {
        SCOPED_TRACE(package);
        WriteFile(client.home() / "Android" / package, "torn");
        const size_t before = DownloadsSoFar();
        client.Restart();
        // Texts are read before the version check, so this start already repairs them.
        if (package != std::string_view("conststring_en.ab")) {
            ExpectTip("GAME_VERSION_ERROR2");
            // A newer version is published before the repair. The repair must still stop at the
            // version that was installed, and leave the newer one to the start after it.
            PublishWhole({version + 1});
            client.Restart();
        }
        ExpectToPlay(version);
        // A repair begins at the packaged version 4 and installs each later one. For version 7
        // these are 5, 6 and 7, so three downloads, and for version 8 there are four.
        EXPECT_EQ(DownloadsSoFar() - before, static_cast<size_t>(version - 4));
        PublishWhole({version + 1});
        client.Restart();
        // Only now may the client go on to the newer version, which is then the one to be damaged
        // in the next round.
        ExpectToPlay(++version);
    }
}

TEST_F(update, InterruptedRepairContinuesAtNextStart) {
    PublishWhole({5, 6, 7});
    StartWithDamage(7);
    client.Restart();
    // Cuts the connection in the middle of the repair, when 5 is installed and 6 and 7 are still
    // to come.
    client.RunUntil([] { return GlobalConst::Instance().ResVersion == 5; }, 5, "version 5");
    network.set_reach(kSitePort, MemoryNetwork::Reach::refusing);
    ExpectTip(kNetworkTip);
    network.set_reach(kSitePort, MemoryNetwork::Reach::open);
    client.Restart();
    ExpectToPlay(7);
    // One download before the interruption and two after it. Version 5 isn't fetched again, and
    // the goal of 7 has survived the restart.
    EXPECT_EQ(DownloadsSoFar(), 3u);
}

TEST_F(update, RepairEndsWithTheLatestVersionIfTheFormerOneIsWithdrawn) {
    PublishWhole({5, 6});
    // The client claims to have 7, but the site has only 5 and 6, so the repair can't reach its
    // goal.
    StartWithDamage(7);
    for (const int version : {6, 7, 8}) {
        client.Restart();
        ExpectToPlay(version);
        // Published only after the repair has ended at 6. The next two starts then install one
        // version each, 7 and 8, so no repair goes on in secret.
        PublishWhole({7, 8});
    }
}

TEST_F(update, RepairIsGivenUpIfAnUpdateCantBeInstalled) {
    PublishWhole({5, 6, 7});
    // Builds the state of a repair towards 7 that was stopped while it installed 6. The unpacked
    // file "only" can't take the place of the folder of that name, so the installation must fail.
    Preferences::Instance().SetInt("REPAIRED_VERSION", 7);
    WriteFile(client.home() / "update/journal.txt", "6");
    WriteFile(client.home() / "update/unpacked/Android/only", "This name belongs to a folder.");
    client.log().ExpectError("error:");
    // The versions 6 and 7 are on offer, but the client must stay playable with 5 instead of
    // repeating the failure.
    ExpectToPlay(5);
}

TEST_F(update, UpdateWithDamagedScriptsIsRepairedOnlyOnce) {
    PublishWhole({5});
    Bundles damaged = six;
    ChangeOneByte(damaged.at("lua.ab"));
    PublishUpdate(MakeUpdateArchive({}, damaged), 6, site.path());
    client.log().ExpectError("lua.ab is damaged");
    // The first start installs 6 and finds the damage, and the second repairs it and finds the
    // same again. The third gives up and plays 5. The fourth meets the damaged 6 once more, and
    // the fifth plays 5 again.
    for (const bool isPlayable : {false, false, true, false, true}) {
        if (isPlayable) {
            ExpectToPlay(5);
        } else {
            ExpectTip("GAME_VERSION_ERROR2");
        }
        client.Restart();
    }
}

// A power cut may leave files empty.
TEST_F(update, EachEmptyBundleIsDownloadedAgain) {
    PublishUpdate(MakeUpdateArchive({}, WithHall(six)), 6, site.path());
    // A record that the empty file was already repaired must not count, because every empty bundle
    // has the same digest, whatever its name.
    Preferences::Instance().SetText("REPAIRED_BUNDLES", "|" + Md5Text(""));  // by an older version of the game
    EXPECT_TRUE(ReachesHall());
    client.log().AllowError("conststring_en.ab");
    ExpectDamagedHall();
    for (const char* const bundle : {"conststring_en.ab", kHallBundle}) {
        SCOPED_TRACE(bundle);
        const size_t before = DownloadsSoFar();
        WriteFile(client.home() / "Android" / bundle, "");
        client.Restart();
        // The game reaches the hall without its downloaded start texts, but not without the hall's
        // own bundle. In both cases the next start must have the bundle back.
        EXPECT_EQ(ReachesHall(), bundle != std::string_view(kHallBundle));
        client.Restart();
        EXPECT_TRUE(ReachesHall());
        EXPECT_EQ(DownloadsSoFar() - before, 1u);
    }
}

TEST_F(update, BundleDamagedAfterInstallationIsDownloadedAgainAtNextStart) {
    PublishUpdate(MakeUpdateArchive({}, WithHall(six)), 6, site.path());
    EXPECT_TRUE(ReachesHall());
    const fs::path file = client.home() / "Android" / kHallBundle;
    std::string bundle = ReadFile(file).value();
    ChangeOneByte(bundle);
    WriteFile(file, bundle);

    ExpectDamagedHall();
    client.Restart();
    EXPECT_FALSE(ReachesHall());
    client.Picture("damaged-hall");
    EXPECT_TRUE(client.IsShown("PopupMessage")) << "He must read why he sees no hall.";
    // The damage is noticed when the hall is opened, after the version check. So there is only the
    // first download until now, and the second comes with the restart.
    EXPECT_EQ(DownloadsSoFar(), 1u);
    client.Restart();
    EXPECT_TRUE(ReachesHall());
    EXPECT_EQ(DownloadsSoFar(), 2u);
}

TEST_F(update, BundleDamagedInUpdateIsDownloadedAgainOnlyOnce) {
    Bundles damaged = WithHall(six);
    ChangeOneByte(damaged[kHallBundle]);
    PublishUpdate(MakeUpdateArchive({}, damaged), 6, site.path());
    ExpectDamagedHall();
    // One download for the update and one for the repair. The new copy has the same damage, so
    // further starts must not load it again and again.
    for (const size_t downloads : {1, 2, 2, 2}) {
        EXPECT_FALSE(ReachesHall());
        EXPECT_EQ(DownloadsSoFar(), downloads);
        client.Restart();
    }
    // The next update has other scripts and tables, but the same bundle.
    Bundles next = damaged;
    for (const auto& [name, bytes] : Release(7)) next[name] = bytes;
    // The hall's bundle is equal in both sets, so the archive doesn't contain it. The client must
    // remember that its repair was in vain, and the count grows only by the update itself.
    PublishUpdate(MakeUpdateArchive(damaged, next), 7, site.path());
    for (int start = 0; start < 3; ++start) {
        client.Restart();
        EXPECT_FALSE(ReachesHall());
        EXPECT_EQ(GlobalConst::Instance().ResVersion, 7);
        EXPECT_EQ(DownloadsSoFar(), 3u);
    }
}

// The game can start without them, because it has its own.
TEST_F(update, StartTextsDamagedInUpdateAreDownloadedAgainOnlyOnce) {
    Bundles damaged = six;
    ChangeOneByte(damaged.at("conststring_en.ab"));
    PublishUpdate(MakeUpdateArchive({}, damaged), 6, site.path());
    client.log().ExpectError("conststring_en.ab is damaged");
    client.log().AllowError("assetBundle == null");
    // The same count as for the hall's bundle, but here the game stays playable in each start.
    for (const size_t downloads : {1, 2, 2, 2}) {
        ExpectToPlay(6);
        EXPECT_EQ(DownloadsSoFar(), downloads);
        client.Restart();
    }
    // Older versions of the game have recorded their repairs without the file's name.
    Preferences::Instance().SetText("REPAIRED_BUNDLES", "|" + Md5Text(damaged.at("conststring_en.ab")));
    for (int start = 0; start < 2; ++start) {
        client.Restart();
        ExpectToPlay(6);
        // The record in the old form must still prevent another download. This differs from the
        // record of an empty file, which is ignored.
        EXPECT_EQ(DownloadsSoFar(), 2u);
    }
}

TEST_F(update, ANewApplicationDropsWhatTheOldOneHasDownloaded) {
    // The stored number no longer fits the running application, so version 5 in the folder is
    // dropped, and the packaged version 4 is used.
    Preferences::Instance().SetText(GlobalConst::APP_VERSION_KEY, "0.0.1");
    ExpectToPlay(4);
}

// The packaged version counts as 0 if its file contains no number.
TEST_F(update, WithoutVersionFileAllDownloadsAreDropped) {
    WriteFile(packaged / "Android/version.txt", "0");
    fs::remove(client.home() / "Android/version.txt");
    client.RunUntilScene(GlobalConst::SCENE_STARTUP);
    EXPECT_EQ(GlobalConst::Instance().ResVersion, 0);
    // The files are still those of release 4, although the version counts as 0. So the row shows
    // that the packaged tables are in use, not the downloaded ones of version 5.
    EXPECT_EQ(CommonFunction::GetConstString("MOTTO"), "Row 4");
}

TEST_F(update, ANewerPackageDropsAnOlderDownload) {
    WriteBundles(six, packaged.path());
    // Now the package has 6 and the download only 5. Nothing is published, so 6 can come only from
    // the package.
    WriteFile(packaged / "Android/version.txt", "6");
    ExpectToPlay(6);
}

TEST_F(update, AnArchiveOfUnknownSizeIsInstalled) {
    OfferSix();
    const std::string published = ReadFile(site / "6/Android.zip").value();
    list =
        Format(R"({{"Url": "", "Ret": 1, "Version": [{{"Ver": 6, "Size": -1, "Url": "{0}/updates", "md5": "{1}"}}]}})",
               kOrigin, Md5Text(published));
    ExpectToPlay(6);
}

TEST_F(update, AnOlderListOfObsoleteFilesIsNotAppliedAgain) {
    // Left over from an earlier update. If it were applied again, lua.ab would vanish and the
    // script's check in ExpectToPlay would fail.
    WriteFile(client.home() / "Android/dell_list.txt", "lua.ab");
    Bundles older = five;
    // Without this file in the old version, the update has nothing to delete, and so no list of
    // its own that would replace the old one.
    older.erase("only/5.ab");
    PublishUpdate(MakeUpdateArchive(older, six), 6, site.path());
    ExpectToPlay(6);
}

// They are names below the folder "Android" even then, so a file elsewhere is safe.
TEST_F(update, ObsoleteFilesMayBeListedWithALeadingSlash) {
    const TemporaryFolder outside;
    WriteFile(outside / "victim", "whole");
    Bundles newer = six;
    // Lists one name with a leading slash, one with backslashes, and the full path of a file
    // outside. The first must be deleted here, and the last must not reach the file outside.
    newer["dell_list.txt"] = Format("/only/5.ab\r\n\\only\\4.ab\r\n{0}/victim\r\n", outside.path().string());
    PublishUpdate(MakeUpdateArchive({}, newer), 6, site.path());
    ExpectToPlay(6);
    EXPECT_EQ(Installed(), AsInstalled(six, 6));
    EXPECT_EQ(ReadFile(outside / "victim"), "whole");
}

TEST_F(update, UnreadableVersionListIsReplacedByLastGoodOne) {
    // The first try gets a good list and breaks off during the archive. So the client has a list
    // to fall back on when the next answer is a web page.
    network.breakWebAfter = OfferSix() / 2;
    client.log().ExpectError("The transfer ended early");
    ExpectTip(kNetworkTip);
    network.breakWebAfter = SIZE_MAX;
    list = "<html>Please log in to our Wi-Fi</html>";
    PressOk();
    ExpectToPlay(6);
}

TEST_F(update, CrashServiceHearsOnceOfAnUnreadableListAndAFailedDownload) {
    TestPhone phone;
    // A reference to the phone's own record, so its size grows with each report.
    const TestPhone::Calls& reports = phone.Heard("CrashReports.reportScriptException");
    client.log().ExpectError("CheckUpdateInfo resp=>");
    list = "<html/>\n";
    ExpectTip(kNetworkTip);
    client.Run(0.1);
    // Stops the test if there is no report, since the next line reads the first one.
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_TRUE(reports[0].starts_with("myerror, CheckUpdateInfo resp=>http")) << reports[0];

    client.log().ExpectError("404");
    // The site has no version 8, so the list is readable and the archive's request ends with 404.
    list = R"({"Url": "", "Ret": 1, "Version": [{"Ver": 8, "Size": 1, "Url": "http://127.0.0.1:8099/updates"}]})";
    PressOk();
    // Both failures show the same tip. The pause keeps the second check from being satisfied by
    // the first tip, which is just closing.
    client.Run(0.5);
    ExpectTip(kNetworkTip);
    ASSERT_EQ(reports.size(), 2u);
    EXPECT_NE(reports[1].find("404"), std::string::npos) << reports[1];
}

TEST_F(update, ABadUpdateChangesNothing) {
    const TemporaryFolder outside;
    WriteFile(outside / "victim", "whole");
    // A folder in the client's home that really lies elsewhere, for the case of a name that leads
    // through a link.
    fs::create_directory_symlink(outside.path(), client.home() / "door");
    // Leads from the client's home up to the folder of temporary folders, and down again into the
    // one with the victim.
    const std::string escape = "../" + outside.path().filename().string() + "/victim";

    // Each archive begins with a good file, which must not be installed, either.
    const auto with = [](std::string name, std::string content = "x") {
        return MakeZip({{"Android/lua.ab", "new"}, {std::move(name), std::move(content)}}, Packing::Stored);
    };
    const auto listOf = [](std::string_view entry) {
        return Format(R"({{"Url": "", "Ret": 1, "Version": [{{{0}}}]}})", entry);
    };
    const std::string good = with("Android/more.ab", "a whole file");
    // Without a `list`, the site's own one with the right size and digest is served. So a broken
    // archive passes the check of the digest, and has to be caught during unpacking.
    struct Case {
        const char* what;
        const char* tip;
        std::string archive;
        std::optional<std::string> list{};
        const char* origin = kOrigin;
    };
    // The cases follow the way of an update: the list, its entry, the digest, the archive's
    // format, and the names inside. The first has to stay first, because later cases leave a good
    // list behind, which would replace the unreadable one.
    const Case cases[] = {
        {"a list that is no JSON, and no saved one", kNetworkTip, good, "<html/>"},
        {"an empty list", kNetworkTip, good, "{}"},
        {"a list without versions", kNetworkTip, good, R"({"Url": "", "Ret": 1})"},
        {"a list over plain http", kNetworkTip, good, {}, "http://elsewhere:8099"},
        {"an entry without its version", kListTip, good, listOf(R"("Ver": "")")},
        {"an entry without its size", kListTip, good, listOf(R"("Ver": 6, "Url": "https://files")")},
        {"the call for a new application", "VERSION_UPDAGE_FORCE", good, R"({"Url": "https://shop|x", "Ret": "0"})"},
        {"an archive that isn't there", kNetworkTip, good,
         listOf(R"("Ver": 8, "Size": 1, "Url": "http://127.0.0.1:8099/updates")")},
        {"a wrong digest", kDigestTip, good,
         listOf(R"("Ver": 6, "Size": 9999, "Url": "http://127.0.0.1:8099/updates", "md5": "00")")},
        {"an archive that is longer than its list says", kDigestTip, good,
         listOf(
             Format(R"("Ver": 6, "Size": 100, "Url": "http://127.0.0.1:8099/updates", "md5": "{0}")", Md5Text(good)))},
        {"no digest, over plain http", kDigestTip, good,
         listOf(R"("Ver": 6, "Size": 9999, "Url": "http://elsewhere:8099/updates")")},
        {"no zip", kUnpackTip, "not a zip"},
        {"half a zip", kUnpackTip, good.substr(0, good.size() / 2)},
        {"a damaged entry", kUnpackTip, ReplaceAll(good, "a whole file", "a holed file")},
        {"a name that climbs", kUnpackTip, with(escape)},
        {"one that climbs with backslashes", kUnpackTip, with(ReplaceAll("Android/../" + escape, "/", "\\"))},
        {"an absolute name", kUnpackTip, with(outside / "victim")},
        {"a name through a link", kUnpackTip, with("door/victim")},
        {"a file in place of a folder", kUnpackTip, with("Android/only")},
        {"a file below a file", kUnpackTip, with("Android/config.ab/x")},
        {"a journal of its own", kUnpackTip, with("update/journal.txt", "9")},
        {"a deletion that climbs", kUnpackTip, with("Android/dell_list.txt", "config.ab\r\n..\\preferences.txt")},
    };
    for (const char* const words : {"error:", "is error; ", "resp=>", "404", "is longer than 100 bytes"})
        client.log().AllowError(words);
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        client.Note(one.what);
        // Replaces the archive of the case before under the same version, while the client's
        // folder stays. So each case also starts from what the others have left.
        PublishUpdate(one.archive, 6, site.path());
        list = one.list;
        client.setup.serverConfig = ServerConfig(one.origin);
        client.Restart();
        ExpectTip(one.tip);
        EXPECT_EQ(Installed(), AsInstalled(five, 5));
        if (one.tip == std::string_view("VERSION_UPDAGE_FORCE")) {
            PressOk();  // opens the store
            // The call for a new application must stay on the screen after the store was opened,
            // because the old one can't go on.
            ExpectTip(one.tip);
        }
        EXPECT_EQ(ReadFile(outside / "victim"), "whole");
        // The rejected archive must not be kept, or the next start would try it again instead of
        // loading a new one.
        EXPECT_FALSE(fs::exists(client.home() / "update/Android.zip"));
    }
}

}  // namespace
}  // namespace hc
