/*
 * Loads templates, pictures, sounds and other assets through the resource managers, from single
 * files and from bundles, and checks what is cached, freed, logged or downloaded again. Many tests
 * share a few files that refer to each other, so the width of one picture shows whether a whole
 * chain of references was loaded, and from which copy. Queued loads and timed unloading need time
 * to pass. Such tests therefore run frames before they look at answers and reference counts.
 */
#include "base/zip/Zip.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/resources/bundles/AssetBundle.h"
#include "client/resources/bundles/CDynamicLoader.h"
#include "client/resources/loader/CAsyncLoader.h"
#include "client/resources/loader/CLoaderHelper.h"
#include "client/resources/loader/CResource.h"
#include "client/resources/loader/CloaderManager.h"
#include "stage/draw/Material.h"
#include "stage/draw/Texture.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/Templates.h"
#include "stage/play/Preferences.h"
#include "stage/render/Assets.h"
#include "stage/widgets/TextureWidget.h"
#include "tests/resources/ResourcesTest.h"

namespace hc {
namespace {

using namespace Loader;
using enum ResourceTag;

class Loading : public ResourcesTest {
protected:
    // The hall contains the poster, and the poster and the banner both show the picture "Wall",
    // which is 3 pixels wide. This gives the tests a chain of dependencies and a dependency with
    // two users.
    static std::map<std::string, std::string> Files() {
        const auto showing = [](const char* picture) {
            return Format(R"(<object name="Poster"><TextureWidget texture="{0}"/></object>)", picture);
        };
        return {{"art/GUI/Poster.xml", showing("Pictures/Wall")},
                {"art/GUI/Banner.xml", showing("Pictures/Wall")},
                {"art/GUI/Hall.xml", R"(<object name="Hall"><object template="GUI/Poster"/></object>)"},
                {"art/Pictures/Wall.png", Png(3)},
                {"art/Pictures/Wall.material", R"(<material _MainTex="Pictures/Wall"/>)"},
                {"art/Atlas/Icons.png", Png(8)},
                {"art/Atlas/Icons.atlas", "star\t0 0 5 1"},
                {"Scene.xml", "<Data/>"},
                {"lua/Hall/Shop.lua", "return 1"}};
    }

    // Searches everything below the object, inactive parts included, so it works for the hall as
    // well as for the poster. The width tells the copies of the picture apart: 3 is the packaged
    // one, and tests install others with 7 or 9.
    static int WidthIn(const SceneObject* poster) {
        return poster->GetComponentBelow<TextureWidget>(Inactive::Include)->texture()->width;
    }
    // Returns the asset's reference count, or nullopt if it isn't cached. The look-up doesn't count as a use.
    static std::optional<int> Holders(std::string_view path) {
        const auto* const entry = CResource::Instance().CacheList().Find(path);
        return entry ? std::optional((*entry)->ReferencedCount) : std::nullopt;
    }

    ResourceLoadManager& resources = ResourceLoadManager::Instance();
    CLoaderHelper& loader = CLoaderHelper::Instance();
};

// Runs each of its tests twice, with the same files packed into bundles and as single files. Both
// ways must give the same results and the same messages.
class LoadingEitherWay : public Loading, public testing::WithParamInterface<bool> {
protected:
    void Provide(const std::map<std::string, std::string>& files) {
        GetParam() ? PackageAsBundles(files) : Package(files);
    }
};
INSTANTIATE_TEST_SUITE_P(, LoadingEitherWay, testing::Bool(), [](auto one) { return one.param ? "Bundles" : "Files"; });

TEST_P(LoadingEitherWay, LoadsAssetsOfEveryKindByCaseInsensitivePath) {
    Provide(Files());
    // The width can be read only if the hall, the poster inside it and the poster's picture were
    // all loaded.
    EXPECT_EQ(WidthIn(resources.LoadPrefab("gui/HALL")), 3);
    EXPECT_EQ(resources.LoadTextureDefault("Pictures/Wall")->width, 3);
    EXPECT_EQ(loader.LoadAsset<Material>("Pictures/Wall", etDefault, true)->textures().size(), 1u);
    EXPECT_EQ(resources.GetResources("Atlas/Icons").kind(), AssetKind::Atlas);
    // A configuration file is found although its folder and case differ from the stored
    // "Scene.xml". The Lua file below is found by its file name, without the folder "Hall".
    EXPECT_EQ(resources.GetConfigResource("Config/scene")->text, "<Data/>");
    EXPECT_EQ(resources.GetLuaResource("Shop.lua")->text, "return 1");

    auto& sprite = SceneObject::Create("Icon").AddComponent<Sprite>();
    resources.SetSpriteName(&sprite, "Atlas/Icons", "star");
    EXPECT_EQ(sprite.width(), 5);
    const auto atlas = sprite.atlas();
    // There is no such path. The sprite keeps its atlas because the last part of the path,
    // compared without case, is the name of the atlas it already has. Nothing is loaded, so
    // nothing is logged.
    resources.SetSpriteName(&sprite, "Elsewhere/ICONS", "star");
    EXPECT_EQ(sprite.atlas(), atlas);
    EXPECT_EQ(Errors(), "");
}

TEST_P(LoadingEitherWay, DamagedFilesAreLoggedAndOthersStillLoad) {
    auto files = Files();
    files["art/GUI/Torn.xml"] = "<object name=";
    // The first 40 bytes include the PNG signature and the size, 8 and 25 bytes, but not the whole
    // picture. The file looks valid until its pixels are read.
    files["art/Pictures/Torn.png"] = Png(4).substr(0, 40);
    files["Audio/Torn.wav"] = "RIFF....";
    Provide(files);

    EXPECT_EQ(resources.LoadPrefab("GUI/Torn"), nullptr);
    EXPECT_MENTIONS(Errors(), "gui/torn");
    EXPECT_EQ(resources.LoadTextureDefault("Pictures/Torn"), nullptr);
    EXPECT_MENTIONS(Errors(), "Pictures/Torn.png");
    std::string complaint;
    // The last callback gets the failure as text, in addition to the message in the log.
    resources.LoadSound(
        "Audio/Torn", {}, [&](const std::string& text) { complaint = text; }, true, etDefault);
    EXPECT_EQ(complaint, "load error sound res is null  desc:Audio/Torn");
    EXPECT_MENTIONS(Errors(), "Audio/Torn.wav");
    EXPECT_NE(resources.LoadPrefab("GUI/Poster"), nullptr);
}

TEST_P(LoadingEitherWay, LoadsAllClipsOfFolderOrOnlyNamedOnes) {
    // "Moves2" begins with the name of the requested folder. Comparing paths without the separator
    // would find three clips instead of two.
    Provide({{"art/Moves/run.motion", "<clip/>"},
             {"art/Moves/jump.motion", "<clip/>"},
             {"art/Moves2/x.motion", "<clip/>"}});
    EXPECT_EQ(loader.LoadAllAssets(AssetKind::Clip, "Moves", etPlayerAnim, true).size(), 2u);
    EXPECT_EQ(Errors(), "");
    // A name that isn't in the folder is logged, and the clips that do exist are still returned.
    const auto some = loader.LoadAssets(AssetKind::Clip, "Moves", {"fly", "run"}, etPlayerAnim, true);
    ASSERT_EQ(some.size(), 1u);
    EXPECT_EQ(some[0].name(), "run");
    EXPECT_MENTIONS(Errors(), "fly");
}

TEST_F(Loading, MissingAssetsAreNullAndOnlySomeFunctionsLogThem) {
    Package(Files());
    EXPECT_EQ(resources.LoadPrefab("GUI/None"), nullptr);
    EXPECT_EQ(resources.GetAtlas(""), nullptr);
    resources.LoadSound("Audio/None", {}, {}, true, etDefault);
    EXPECT_EQ(resources.GetAtlas("GUI/Poster"), nullptr);
    EXPECT_FALSE(resources.GetResources("None"));
    EXPECT_EQ(resources.GetConfigResource("Config/None"), nullptr);
    // The whole log is compared, which also proves that the template, the empty atlas name and the
    // sound were passed over silently. "GUI/Poster" exists but isn't an atlas, so it counts as
    // missing here.
    EXPECT_EQ(log.Take(), (std::vector<std::string>{
                              "warning: GetAtlas is null =>GUI/Poster", "error: GetResources: None can't load",
                              "error: CloaderHelper::GetConfigByName Config name 【none】is not find"}));
}

TEST_F(Loading, UnusedAssetsAreFreedInBackgroundBeforeCallback) {
    Package(Files());
    // A weak pointer doesn't keep the picture in memory, so it shows when the picture is really
    // freed.
    const std::weak_ptr<const Texture> picture = resources.LoadTextureDefault("Pictures/Wall");
    int calls = 0;
    // Adds 1 if the picture is already gone when the callback runs, and 100 if the callback comes
    // too early.
    resources.UnloadUnusedAssetsTagList({etSoundEffect}, true, [&] { calls += picture.expired() ? 1 : 100; });
    resources.UnLoadResource(etDefault, false, true);  // does nothing, because no bundle is loaded
    EXPECT_FALSE(picture.expired());
    RunFor(0.2);
    // With no tags and `false`, the callback isn't called. Otherwise the count would become 2.
    resources.UnloadUnusedAssetsTagList({}, false, [&] { ++calls; });
    RunFor(0.2);
    EXPECT_EQ(calls, 1);
}

TEST_F(Loading, LocalImageFilesLoadAndInvalidOnesAreLogged) {
    Package({});
    WriteFile(home / "shot.png", Png(6));
    WriteFile(home / "torn.png", Png(6).substr(0, 40));
    std::string widths;
    auto& asker = SceneObject::Create("Asker").AddComponent<Sprite>();
    for (const char* name : {"shot.png", "torn.png", "none.png"}) {
        // The callback uses the texture without checking it, so it must not be called for the
        // damaged file or the missing one.
        resources.LoadTextureByUrl((home / name).string(), asker,
                                   [&](const auto& texture) { FormatTo(widths, "{0} ", texture->width); });
    }
    RunFor(0.2);
    EXPECT_EQ(widths, "6 ");
    const std::string errors = Errors();
    EXPECT_MENTIONS(errors, "torn.png");
    EXPECT_MENTIONS(errors, "none.png");
}

// --- bundles

TEST_F(Loading, DownloadedBundleOverridesPackagedOne) {
    PackageAsBundles(Files());
    WriteFile(home / "Android/pictures/wall.ab", MakeZip({{"Pictures/Wall.png", Png(7)}}));
    EXPECT_EQ(WidthIn(resources.LoadPrefab("GUI/Poster")), 7);
}

// A template refers to other templates and textures by their paths, and the stage loads these files itself. It must
// find the files that an update has installed, even if nobody has loaded their bundles.
TEST_F(Loading, ReferencedAssetsAreLoadedFromInstalledUpdates) {
    Package(Files());
    WriteFile(home / "Android/pictures/wall.ab", MakeZip({{"Pictures/Wall.png", Png(7)}}));
    WriteFile(home / "Android/gui/news.ab",
              MakeZip({{"GUI/News.xml", R"(<object name="News"><object template="GUI/Hall"/></object>)"}}));
    // In development mode the packaged files are used, and the installed bundle with the picture
    // of width 7 is ignored.
    EXPECT_EQ(WidthIn(resources.LoadPrefab("GUI/Hall")), 3);
    CCommonPath::Instance().set_IS_DEV(false);
    EXPECT_EQ(WidthIn(Templates::Instance().Find("GUI/Hall")), 7);
    EXPECT_EQ(Assets::Instance().material("Pictures/Wall")->texture(Name("_MainTex"))->width, 7);
    // "News" exists only as an installed bundle, but the hall inside it comes from the package,
    // and the picture from another installed bundle. One template can mix all of these sources.
    EXPECT_EQ(WidthIn(resources.LoadPrefab("GUI/News")), 7);
    // True for installed bundles only: the hall could be loaded above, but it isn't one of them.
    EXPECT_TRUE(loader.IsHaveFile("GUI/News"));
    EXPECT_FALSE(loader.IsHaveFile("GUI/Hall"));
    EXPECT_TRUE(CCommonPath::Exists(loader.GetFilePath("gui\\news.ab")));

    WriteFile(home / "Android/pictures/wall.ab", MakeZip({{"Pictures/Wall.png", Png(9)}}));
    // The file was replaced while its old content was in use. After this call, the next load reads
    // the new file and gives width 9, not 7.
    CloaderManager::ForgetOldBundles();
    EXPECT_EQ(WidthIn(resources.LoadPrefab("GUI/News")), 9);
    CCommonPath::Instance().set_IS_DEV(true);
    EXPECT_EQ(WidthIn(resources.LoadPrefab("GUI/Hall")), 3);
    EXPECT_EQ(Errors(), "");
}

TEST_F(Loading, DamagedBundleIsLoggedAndItsDependenciesAreReleased) {
    PackageAsBundles(Files());
    std::string bytes = ReadFile(package / "streaming/Android/gui/poster.ab").value();
    // One byte changes while the size stays the same, so the archive still opens, but this entry
    // no longer matches its checksum. The search finds the word because the bundle stores its text
    // uncompressed.
    bytes[bytes.find("TextureWidget")] = 'X';
    WriteFile(home / "Android/gui/poster.ab", bytes);
    EXPECT_EQ(resources.LoadPrefab("GUI/Poster"), nullptr);
    EXPECT_MENTIONS(Errors(), "加载资源失败: " + (home / "Android/gui/poster.ab").string());
    // The picture was loaded for the poster before the poster failed. It stays in the cache, but
    // nobody holds it, so it can be freed later.
    EXPECT_EQ(Holders("pictures/wall"), 0);
}

// If an installed bundle is damaged, the version file is deleted, so that the next start downloads the updates again.
class Repairing : public Loading {
protected:
    // Installed bundles are used only outside development mode. The preferences need a file,
    // because they remember across starts which damage has already led to a repair.
    Repairing() {
        Package(Files());
        CCommonPath::Instance().set_IS_DEV(false);
        Preferences::Instance().Open(home / "preferences.txt");
    }

    // Returns whether the next start repairs the file, after `read` has read it.
    bool IsRepaired(const std::filesystem::path& file, std::string_view content,
                    const std::function<void(const std::filesystem::path& file)>& read = AssetBundle::LoadFromFile) {
        const std::filesystem::path versionFile = home / "Android/version.txt";
        // An earlier call may have deleted the version file, so it is written anew. That way, a
        // missing file afterwards is the result of this read alone.
        WriteFile(versionFile, "5");
        WriteFile(file, content);
        read(file);
        return !std::filesystem::exists(versionFile);
    }

    const std::filesystem::path poster = home / "Android/gui/poster.ab";
};

TEST_F(Repairing, OnlyDamagedDownloadsAreRepairedAndOnlyOnce) {
    // Downloading can't replace a file of the package, so damage there starts no repair.
    EXPECT_FALSE(IsRepaired(package / "streaming/Android/gui/poster.ab", "torn"));
    EXPECT_FALSE(IsRepaired(poster, MakeZip({{"GUI/Poster.xml", "<object/>"}})));
    // The file is removed before it is read. A missing bundle isn't a damaged one.
    EXPECT_FALSE(IsRepaired(poster, "torn", [](const auto& file) {
        std::filesystem::remove(file);
        AssetBundle::LoadFromFile(file);
    }));
    EXPECT_TRUE(IsRepaired(poster, "torn"));
    // The same file with the same bytes has had its repair, so downloading it again wouldn't help.
    // Another file with these bytes, as at the end of this test, still gets one.
    EXPECT_FALSE(IsRepaired(poster, "torn"));
    Preferences::Instance().Open(home / "preferences.txt");  // as the next start does
    EXPECT_FALSE(IsRepaired(poster, "torn"));
    EXPECT_TRUE(IsRepaired(home / "Android/config.ab", "torn"));
}

TEST_F(Repairing, DamageIsNoticedHoweverBundleIsRead) {
    // The template is still found although its installed bundle is damaged, because the package
    // has a copy.
    const auto readByStage = [](const auto&) { EXPECT_TRUE(Templates::Instance().Find("GUI/Poster")); };
    EXPECT_TRUE(IsRepaired(poster, "torn", readByStage));
    const auto readInBackground = [this](const auto&) {
        loader.LoadAsset(AssetKind::Template, "GUI/Poster", etGameMatch, [&](const Asset&) {});
        RunFor(1);
    };
    // The content differs from the first case, because "torn" has already been repaired for this
    // file and wouldn't count again.
    EXPECT_TRUE(IsRepaired(poster, "ragged", readInBackground));
}

TEST_F(Repairing, BundleIsRepairedLaterIfPreferencesCantBeSaved) {
    // A file now stands where a folder is needed, so the preferences can't be saved. A repair that
    // can't be remembered would start again at every launch, so it waits until saving works.
    WriteFile(home / "full", "");
    Preferences::Instance().Open(home / "full/preferences.txt");
    EXPECT_FALSE(IsRepaired(poster, "torn"));
    std::filesystem::remove(home / "full");
    EXPECT_TRUE(IsRepaired(poster, "torn"));
}

// All of them may be damaged in the update itself. So the repair must not begin again for each.
TEST_F(Repairing, OneRepairServesAllDamagedBundles) {
    const std::filesystem::path banner = home / "Android/gui/banner.ab";
    // The poster starts the repair, and twenty damaged versions of the banner are then noticed
    // during the same run. They are remembered without using up repairs: twenty is more than the
    // limit of 10 in the next test, yet the poster with new damage is still repaired at the end.
    EXPECT_TRUE(IsRepaired(poster, "torn", [&](const auto& file) {
        AssetBundle::LoadFromFile(file);
        for (int i = 0; i < 20; ++i) {
            WriteFile(banner, Format("torn in way {0}", i));
            AssetBundle::LoadFromFile(banner);
        }
    }));
    EXPECT_FALSE(IsRepaired(banner, "torn in way 19"));
    EXPECT_TRUE(IsRepaired(poster, "torn later"));
}

TEST_F(Repairing, StorageThatDamagesEveryDownloadDoesntCauseEndlessDownloads) {
    int repairs = 0;
    // The content is different at each start, so remembering damaged files can't end the loop. A
    // limit on the number of repairs does: of 30 starts, 10 download again.
    for (int start = 0; start < 30; ++start) repairs += IsRepaired(poster, Format("torn in way {0}", start));
    EXPECT_EQ(repairs, 10);
}

TEST_F(Loading, TemporaryBundleIsUnloadedSoonAfterLastUse) {
    PackageAsBundles(Files());
    Frame();
    const Ref<SceneObject> original = resources.LoadPrefab("GUI/Poster", false);
    // Four frames are shorter than the time for which a temporary bundle is kept, and six are
    // longer. At the next check eight frames have passed since the first load, so only the second
    // load explains why the bundle is still there.
    RunFor(4 * kFrame);
    EXPECT_EQ(resources.LoadPrefab("gui/poster", false), original.get());  // keeps the bundle for 0.15 s more
    RunFor(4 * kFrame);
    // A temporary bundle shows -1 instead of a number of references.
    EXPECT_EQ(Holders("gui/poster"), -1);
    RunFor(2 * kFrame);
    EXPECT_EQ(Holders("gui/poster"), std::nullopt);
    // The reference becomes empty when the template is destroyed, so the objects are gone along
    // with the cache entry.
    EXPECT_FALSE(original);
    EXPECT_EQ(Holders("pictures/wall"), 0);
}

TEST_F(Loading, BundleFirstLoadedTemporarilyCanBeKeptLater) {
    PackageAsBundles(Files());
    resources.LoadPrefab("GUI/Poster", false);
    // Loading it with `true` makes the temporary bundle a permanent one. The later load with
    // `false` doesn't turn it back, and the template survives a minute of waiting and both ways of
    // unloading.
    const Ref<SceneObject> original = resources.LoadPrefab("GUI/Poster", true);
    RunFor(60);
    resources.LoadPrefab("GUI/Poster", false);
    resources.UnloadRefZeroResource();
    resources.UnLoadResource(etDefault, false, false);
    EXPECT_TRUE(original);
}

TEST_F(Loading, TemplatesOfBundlesDontPileUp) {
    PackageAsBundles(Files());
    const SceneObject& shelf = World::Instance().templateRoot();
    size_t afterFirst = 0;
    for (int screen = 0; screen < 5; ++screen) {
        Instantiate(*resources.LoadPrefab("GUI/Hall", false)).DestroyNow();
        RunFor(60);
        EXPECT_EQ(CResource::Instance().CacheList().size(), 0u);
        // The first round may leave something behind that is shared, so its result is the measure.
        // If later rounds left templates on the shelf, the number would grow with each screen.
        if (screen == 0) afterFirst = shelf.childCount();
        EXPECT_EQ(shelf.childCount(), afterFirst);
    }
}

TEST_F(Loading, ReleasedBundleIsUnloadedAfter30SecondsUnlessReused) {
    PackageAsBundles(Files());
    for (const char* path : {"GUI/Poster", "GUI/Banner"}) resources.LoadPrefab(path);
    RunFor(60);
    // Both counts fall to 0, and the 30 seconds begin.
    for (const char* path : {"GUI/Poster", "GUI/Banner"}) CResource::Instance().Relase(path);
    RunFor(29.9);
    EXPECT_EQ(Holders("gui/poster"), 0);
    // Using the banner 0.1 seconds before the end cancels its unloading. The poster isn't used
    // again and disappears shortly after, and gives back its reference to the picture, whose count
    // falls from 2 to 1.
    resources.LoadPrefab("GUI/Banner");
    RunFor(0.2);
    EXPECT_EQ(Holders("gui/poster"), std::nullopt);
    RunFor(60);
    EXPECT_EQ(Holders("gui/banner"), 1);
    EXPECT_EQ(Holders("pictures/wall"), 1);
}

TEST_F(Loading, UnloadingReleasesDependenciesOnceAndKeepsSharedOnes) {
    PackageAsBundles(Files());
    resources.LoadPrefab("GUI/Banner", true, etUIPrefab);
    resources.LoadPrefab("GUI/Hall", false, etUIPrefab);
    EXPECT_EQ(Holders("pictures/wall"), 2);
    // The first call unloads the hall and releases its reference to the picture. The repeated
    // calls find nothing more to release. If they did, the count would fall below the banner's 1.
    for (int i = 0; i < 3; ++i) resources.UnLoadResource(etUIPrefab, false, false);
    EXPECT_EQ(Holders("gui/hall"), std::nullopt);
    // Only the hall used the poster, so the poster is freed now. The picture "wall" must keep its last reference, which
    // is the banner's. The poster has no reference to "wall" to release, because it was only loaded for the hall.
    resources.UnloadRefZeroResource();
    EXPECT_EQ(Holders("gui/poster"), std::nullopt);
    EXPECT_EQ(Holders("pictures/wall"), 1);
    EXPECT_EQ(Errors(), "");
}

// --- the queue

TEST_F(Loading, OnlyOneQueuedLoadStartsPerFrame) {
    std::map<std::string, std::string> files;
    // Each picture is as wide as its number, so the widths in the answers show which requests were
    // answered, and in which order.
    for (int i = 1; i <= 6; ++i) files[Format("art/p{0}.png", i)] = Png(i);
    PackageAsBundles(files);
    std::string arrivals;
    for (int i = 1; i <= 6; ++i) {
        resources.LoadCharacter(
            Format("p{0}", i), [&](const Asset& asset) { FormatTo(arrivals, "{0}", asset.As<Texture>()->width); },
            etDefault);
    }
    for (int frame = 0; frame < 9; ++frame) {
        Frame();
        arrivals += '.';
    }
    // A dot ends each frame. The first picture arrives in the third frame and the sixth in the
    // eighth, one per frame and in the order of the requests.
    EXPECT_EQ(arrivals, "..1.2.3.4.5.6..");
    EXPECT_TRUE(loader.AsyncLoader().IsIdle());
}

TEST_F(Loading, NoMoreLoadsRunThanAreAllowed) {
    PackageAsBundles(Files());
    loader.AsyncLoader().SetConcurrent(1);
    int answers = 0;
    for (const char* path : {"GUI/Poster", "GUI/Banner"}) {
        resources.LoadCharacter(
            path, [&](const Asset&) { ++answers; }, etDefault);
    }
    for (int frame = 0; frame < 8; ++frame) {
        Frame();
        // The limit must hold after every frame, not just at the end. The count of answers below
        // shows that the second request was delayed and not lost.
        EXPECT_LE(loader.AsyncLoader().working(), 1);
    }
    EXPECT_EQ(answers, 2);
}

TEST_F(Loading, EveryRequestIsAnsweredWhateverGoesWrong) {
    PackageAsBundles(Files());
    WriteFile(home / "Android/gui/torn.ab", "no zip");
    std::string answers;
    const auto note = [&](const Asset& asset) { answers += asset ? asset.name() + " " : "none "; };
    // This callback throws. The next two requests for the same asset must still be answered, and
    // the error must reach the log.
    resources.LoadCharacter(
        "GUI/Poster", [](const Asset&) { throw Error("A clumsy caller."); }, etDefault);
    resources.LoadCharacter("GUI/Poster", note, etDefault);
    loader.LoadAllAssets(AssetKind::Any, "GUI/Poster", etDefault, [&](const auto& all) { note(all.at(0)); });
    resources.LoadCharacter("GUI/None", note, etDefault);
    resources.LoadCharacter("GUI/Torn", note, etDefault);
    // The file doesn't exist yet when it is requested. It is found because it is read when the
    // queued load starts. As plain bytes it needs no valid archive, unlike "GUI/Torn".
    resources.LoadCharacter("GUI/Torn2", note, etBytesFile);
    WriteFile(home / "Android/gui/torn2.ab", "any bytes");
    RunFor(0.2);
    EXPECT_EQ(answers, "Poster Poster none none Torn2 ");
    // A failed request must leave the list as well, or the path would count as being loaded for
    // good.
    EXPECT_FALSE(loader.CheckLoadRequestListIsExists("GUI/None"));
    EXPECT_MENTIONS(Errors(), "A clumsy caller.");
    RunFor(0.2);
    EXPECT_EQ(Holders("gui/poster"), std::nullopt);
}

// --- loading by the bundle map

TEST_F(Loading, BundleMapFindsAssetsAndIdleBundlesAreClosed) {
    PackageAsBundles(Files());
    // This loader looks for the bundles in the home folder, so they are moved there before `Init`.
    std::filesystem::rename(package / "streaming/Android", home / "Android");
    CDynamicLoader& dynamic = CDynamicLoader::Instance();
    dynamic.Init();
    EXPECT_FALSE(dynamic.IsDynamicRes("GUI/None"));
    ASSERT_TRUE(dynamic.IsDynamicRes("GUI/Hall"));
    EXPECT_EQ(WidthIn(dynamic.SyncGetAsset<SceneObject>("GUI/Hall")), 3);
    // The asset exists but has another type. The result is null, not an object of the wrong type.
    EXPECT_EQ(dynamic.SyncGetAsset<Texture>("GUI/Hall"), nullptr);

    const auto isOpenAfter = [&](double seconds) {
        // Only the clock moves. No frames run, so a single `OnUpdate` decides which bundles have
        // been idle for too long.
        clock.Advance(seconds);
        dynamic.OnUpdate();
        return dynamic.IsOpen("gui/hall.ab");
    };
    EXPECT_TRUE(isOpenAfter(10));
    dynamic.ClearCache();
    // This use starts the idle time again. The bundle is still open 14.9 seconds later and closed
    // after 15.1, so the limit lies at about 15 seconds. The picture's bundle isn't closed along
    // with the hall's.
    dynamic.SyncGetAsset("GUI/Hall");
    EXPECT_TRUE(isOpenAfter(14.9));
    EXPECT_FALSE(isOpenAfter(0.2));
    EXPECT_TRUE(dynamic.IsOpen("pictures/wall.ab"));
    EXPECT_EQ(Errors(), "");

    // The second entry announces nine assets, but the text ends there. The error is logged and the
    // complete first entry stays usable: its asset is found as "A", without the folder, the ending
    // or the case. The new map replaces the old one, so the hall is no longer known.
    dynamic.ParseBundleMap("BundleCount:2\ngui/hall.ab\nAsset:1\n assets/resources/a.xml\nDep:0\nb.ab\nAsset:9\n");
    EXPECT_MENTIONS(Errors(), "bundlemap.map.txt");
    EXPECT_TRUE(dynamic.IsDynamicRes("A"));
    EXPECT_FALSE(dynamic.IsDynamicRes("GUI/Hall"));
}

}  // namespace
}  // namespace hc
