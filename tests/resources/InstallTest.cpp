#include "base/zip/Zip.h"
#include "client/resources/update/UpdateInstaller.h"
#include "tests/resources/ResourcesTest.h"

namespace hc {
namespace {

class Installing : public ResourcesTest {
protected:
    void Unpack(const std::vector<ZipEntry>& entries) {
        WriteFile(home / "Android.zip", MakeZip(entries));
        installer.Unpack(home / "Android.zip", 6, [](float) {});
    }
    UpdateInstaller installer{home.path()};
};

// If an archive contained a folder with the name of the version file, the version could never be saved again, and every
// start would fail. Names that end in ".new" are refused, too, because files have such names while they are written.
TEST_F(Installing, UpdateWithFolderNamedLikeVersionFileIsRejected) {
    for (const char* name : {"Android/version.txt/x", "Android/version.txt/", "Android/tip.ab.new"}) {
        EXPECT_THROW(Unpack({{"Android/tip.ab", "new"}, {name, ""}}), FormatError) << name;
        EXPECT_EQ(installer.Complete(), std::nullopt);
    }
    Unpack({{"Android/tip.ab", "new"}, {"Android/gui/", ""}, {"Android/gui/hall.ab", "hall"}});
    EXPECT_EQ(installer.Complete(), 6);
    EXPECT_EQ(ReadFile(home / "Android/gui/hall.ab"), "hall");
    EXPECT_EQ(ReadFile(home / "Android/version.txt"), "6");
}

}  // namespace
}  // namespace hc
