/*
 * Runs the downloader, the picture cache and a few helpers against a web server in memory, so that
 * broken transfers, missing lengths and ignored ranges can be brought about at will. The fixture
 * answers requests from `pages`, which a test may change between two of them. Each call of the
 * fixture's Download() makes a new Downloader, so a resumed download builds only on what the last
 * one left in `home`. To show when files are synced, fsync() is replaced for the whole program.
 */
#include <unistd.h>

#include "client/common/ClientStatus.h"
#include "client/net/HttpHelper.h"
#include "client/net/sockets/MemoryNetwork.h"
#include "client/resources/CDNFileManager.h"
#include "client/resources/ResourceFunctions.h"
#include "client/resources/update/Downloader.h"
#include "client/resources/update/UIDownloadProgress.h"
#include "client/resources/update/UpdateList.h"
#include "stage/draw/Texture.h"
#include "stage/widgets/Label.h"
#include "tests/resources/ResourcesTest.h"

// The files that the current test has synced, with the names that they had then.
static thread_local std::vector<std::string> s_synced;

// Replaces the function of the C library. A test needs no file after a power cut.
extern "C" int fsync(int file) {
    // The link of an open file shows its name at this moment, so a sync before the renaming is
    // recorded under the temporary name.
    s_synced.push_back(std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(file)).filename());
    return 0;
}

namespace hc {
namespace {

namespace fs = std::filesystem;

// A web server whose responses can lack the content's length.
class WebWithoutLengths : public MemoryNetwork {
public:
    // Passes the request on with a changed onHead: the caller sees -1 as the length, while the
    // status and the range flag stay as they were.
    void Get(const WebRequest& request, std::stop_token stop) override {
        WebRequest silent = request;
        if (hidesLengths)
            silent.onHead = [&](const WebHead& head) { request.onHead({head.status, -1, head.hasContentRange}); };
        MemoryNetwork::Get(silent, stop);
    }
    bool hidesLengths = false;
};

class Web : public ResourcesTest {
protected:
    Web() {
        // Only the path is looked at, so the hosts `a` and `b` serve the same pages. contains()
        // comes first because [] would add an empty page for an unknown path.
        network.Serve(80, [this](const WebQuery& query) {
            return pages.contains(query.path) ? WebPage{.body = pages[query.path]} : WebPage{.status = 404};
        });
    }
    // Members are destroyed before the base class's destructor runs, so objects that may still use
    // `network` have to go here.
    ~Web() override { World::Destroy(); }

    bool Download() {
        Downloader downloader("http://files/big.zip", home.path());
        downloader.onDownFinished = [this](const std::string&) { ++finishes; };
        return downloader.Download();
    }

    WebWithoutLengths network;
    std::map<std::string, std::string> pages = {{"/big.zip", "0123456789"}};
    int finishes = 0;
};

TEST_F(Web, DownloadCompletesDespiteLeftoverPartialFile) {
    struct Case {
        const char* left;
        bool ignoresRanges;
        bool hidesLengths;
    };
    // In the second case the server sends all ten bytes despite the range, so appending them to
    // "0123" would give 14. The last two leftovers are as long as the file or longer, so there is
    // no byte left to ask for.
    for (const Case one : {Case{"0123", false, false},
                           {"0123", true, false},
                           {"0123", false, true},
                           {"", false, true},
                           {"0123456789", false, false},
                           {"longer than the file", false, false}}) {
        SCOPED_TRACE(Format("{0} {1} {2}", one.left, one.ignoresRanges, one.hidesLengths));
        WriteFile(home / "big.zip.tmp", one.left);
        network.ignoresRanges = one.ignoresRanges;
        network.hidesLengths = one.hidesLengths;
        EXPECT_TRUE(Download());
        EXPECT_EQ(ReadFile(home / "big.zip"), "0123456789");
        EXPECT_FALSE(fs::exists(home / "big.zip.tmp"));
        // Otherwise the next case would find the file and download nothing.
        fs::remove(home / "big.zip");
    }
}

// Otherwise, a power cut could leave an empty file with the final name, and the update would seem damaged.
TEST_F(Web, ADownloadIsOnTheDiskBeforeItGetsItsFinalName) {
    s_synced.clear();
    EXPECT_TRUE(Download());
    // The content is synced under its temporary name, so before the renaming. The folder comes
    // second, as it holds the new name.
    EXPECT_EQ(s_synced, (std::vector<std::string>{"big.zip.tmp", home.path().filename()}));
}

TEST_F(Web, InterruptedDownloadFailsAndNextOneResumes) {
    network.breakWebAfter = 6;
    EXPECT_FALSE(Download());
    EXPECT_EQ(finishes, 0);
    EXPECT_FALSE(fs::exists(home / "big.zip"));
    EXPECT_TRUE(Download());
    EXPECT_TRUE(Download());  // the file is in the folder, so nothing is requested
    EXPECT_EQ(finishes, 1);
    EXPECT_EQ(network.webRequests(), (std::vector<std::string>{"http://files/big.zip", "http://files/big.zip from 6"}));
}

TEST_F(Web, OversizedResponseAndDownloadAreAborted) {
    pages["/endless"] = std::string(HttpHelper::kLongestAnswer + 1, 'x');
    HttpHelper http;
    const auto answer = http.GetResponseAsync("http://files/endless");
    RunFor(0.1);
    EXPECT_EQ(answer->Error, "The answer is too long.");

    Downloader downloader("http://files/big.zip", home.path());
    // The file has ten bytes: a limit of 9 stops it, while 10 still lets it through.
    downloader.mostBytes = 9;
    EXPECT_FALSE(downloader.Download());
    EXPECT_TRUE(downloader.isTooLong);
    downloader.mostBytes = 10;
    EXPECT_TRUE(downloader.Download());
}

TEST_F(Web, ADownloadResumesBeyondFourGigabytes) {
    WriteFile(home / "big.zip.tmp", "");
    fs::resize_file(home / "big.zip.tmp", 5'000'000'000);  // a sparse file, which takes no disk space
    Download();
    // Cut to 32 bits, the offset would become 705032704. The download's result doesn't matter
    // here, as the served file has just ten bytes.
    EXPECT_EQ(network.webRequests().at(0), "http://files/big.zip from 5000000000");
}

TEST_F(Web, OnlyHttpsAndLocalhostAreTrusted) {
    for (const char* url :
         {"https://files/x", "HTTPS://files", "http://127.0.0.1:81/x", "http://localhost", "http://[::1]/"}) {
        EXPECT_TRUE(IsTrustedAddress(url)) << url;
    }
    for (const char* url : {"http://files/x", "http://127.0.0.1@files/", "http://127.0.0.1.files/", "ftp://127.0.0.1/",
                            "http://files#@127.0.0.1", "file:///x", "127.0.0.1", ""}) {
        EXPECT_FALSE(IsTrustedAddress(url)) << url;
    }
}

TEST_F(Web, AnApplicationsVersionHasThreeParts) {
    const AppVersionFormat version("1.14.2");
    EXPECT_TRUE(version.IsValide);
    EXPECT_EQ(version.BigVer, "1.14");
    EXPECT_EQ(version.LastVer, 2);
    for (const char* text : {"", "1.14", "1.14.2.9"}) EXPECT_FALSE(AppVersionFormat(text).IsValide) << text;
}

TEST_F(Web, TheProgressOfADownloadIsShownUntilItsEnd) {
    Ref<SceneObject> box = SceneObject::Create("Box");
    auto& progress = box->AddComponent<UIDownloadProgress>();
    const auto& shown = SceneObject::Create("Info", box.get()).AddComponent<Label>();
    progress.upgradeInfo = shown;
    progress.upgradeTips = SceneObject::Create("Tips", box.get()).AddComponent<Label>();
    progress.SetTips("Keep the phone awake.");
    EXPECT_EQ(progress.upgradeTips->text(), "Keep the phone awake.");
    progress.SetDownloadTip("Pictures: ");
    // A total of 0 has to give 0% and not a division by zero.
    progress.DownloadProgress(1, 0);
    EXPECT_EQ(shown.text(), "Pictures: 0%");
    progress.DownloadProgress(5'000'000'000, 7'000'000'000);
    EXPECT_EQ(shown.text(), "Pictures: 71%");
    progress.DownloadState(false, true, "");
    Frame();
    ASSERT_TRUE(box);
    progress.DownloadState(true, false, "");
    Frame();
    EXPECT_FALSE(box);
}

TEST_F(Web, APictureIsDownloadedOnceAndKeptWhileItIsAskedFor) {
    CDNActiveFileManager& cache = CDNActiveFileManager::Instance();
    pages["/banners/a.png"] = Png(5);
    pages["/torn.png"] = "no picture";
    const auto widthOf = [&](const std::string& url) {
        // -1 means that the callback didn't run, 0 that it got no picture.
        int width = -1;
        cache.LoadTexture(url, [&](Loaded<Texture> texture) { width = texture ? texture->width : 0; });
        RunFor(0.1);
        return width;
    };
    for (const char* url : {"http://a/banners/a.png?size=1/2", "http://a/none.png", "http://a/torn.png"})
        cache.DownLoadFile(url);
    RunFor(0.1);
    EXPECT_MENTIONS(Errors(), "CDNActiveFileManager : http://a/none.png => ");
    // Another host but the same file name, so the cached a.png is used and the number of requests
    // stays at three.
    cache.DownLoadFile("http://b/a.png");
    cache.ClearCache();
    EXPECT_EQ(widthOf("http://b/a.png"), 5);
    EXPECT_EQ(widthOf("http://a/none.png"), 0);
    EXPECT_EQ(widthOf("http://a/torn.png"), 0);
    EXPECT_EQ(network.webRequests().size(), 3u);
    // No DownLoadFile() has asked for the picture since the last clearing, so it is removed.
    // Loading its texture in between didn't count.
    cache.ClearCache();
    EXPECT_EQ(widthOf("http://b/a.png"), 0);

    for (const char* url : {"", "http://a/", "http://a/.", "http://a/x\\..?y", "file:///etc/passwd", "a.png"}) {
        EXPECT_EQ(cache.CDNFile(url), "") << url;
    }
}

TEST_F(Web, ACachedFileThatIsNoPictureIsReportedAndDownloadedAgain) {
    CDNActiveFileManager& cache = CDNActiveFileManager::Instance();
    std::vector<int> widths;
    for (const std::string& content : {std::string("<html>Accept the terms of this Wi-Fi."), Png(5)}) {
        // The first content is stored under the picture's name like any other. The failed load has
        // to make room for a new download, or the second round would give 0 again.
        pages["/a.png"] = content;
        cache.DownLoadFile("http://a/a.png");
        RunFor(0.1);
        cache.LoadTexture("http://a/a.png", [&](Loaded<Texture> a) { widths.push_back(a ? a->width : 0); });
        RunFor(0.1);
    }
    EXPECT_EQ(widths, (std::vector<int>{0, 5}));
    EXPECT_MENTIONS(Errors(), "/a.png: This isn't a picture, or its format is unknown.");
}

TEST_F(Web, PortraitsAreFetchedOnlyForLoginsThatHaveThem) {
    using namespace std::string_literals;
    // The suffix s keeps the whole length, as the content has zero bytes, which would end a plain
    // literal.
    pages["/face"] = "GIF89a\1\0\1\0\x80\0\0\xFF\0\0\0\0\0,\0\0\0\0\1\0\1\0\0\2\2D\1\0;"s;
    EXPECT_EQ(CommonFunction::GetImageType(pages["/face"]), ImageFormat::Gif);
    EXPECT_EQ(CommonFunction::GetImageType("\xFF\xD8"), ImageFormat::Unknown);
    std::string answers;
    const auto fetch = [&](const char* url) {
        const auto note = [&](const auto& got) {
            FormatTo(answers, "{0} ", got.texture ? got.texture->pixels()[0] : -1);
        };
        CommonFunction::StartWWWCoroutine(nullptr, url, note, 0);
        RunFor(0.1);
    };
    fetch("http://a/face");
    ClientStatus::Instance().channel_id = 2;
    for (const char* url : {"http://a/face", "", "http://a/none", "http://a/big.zip"}) fetch(url);
    // Five calls leave three entries: `note` isn't called for each, and only one of the two
    // requests for /face yields a picture.
    EXPECT_EQ(answers, "255 -1 -1 ");
}

}  // namespace
}  // namespace hc
