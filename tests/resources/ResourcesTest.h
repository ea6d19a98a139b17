// The base of tests with a small package of their own and an empty device folder. The clock advances with each frame.
#pragma once

#include <gtest/gtest.h>

#include <cmath>
#include <mutex>

#include "base/Clock.h"
#include "base/Files.h"
#include "client/common/TagDef.h"
#include "client/resources/PackagedResources.h"
#include "client/resources/loader/CCommonPath.h"
#include "stage/device/Device.h"
#include "stage/draw/Picture.h"
#include "stage/objects/World.h"
#include "stage/render/DescribeRendering.h"
#include "stage/widgets/DescribeWidgets.h"
#include "tests/base/LogRecorder.h"
#include "tests/base/TemporaryFolder.h"
#include "tools/dataforge/bundles/BundleForge.h"

namespace hc {

class ResourcesTest : public testing::Test {
protected:
    static constexpr double kFrame = 1.0 / 30;

    ResourcesTest() {
        static std::once_flag once;
        std::call_once(once, [] {
            TagDef::Define();
            DescribeRendering();
            DescribeWidgets();
        });
        Device::Instance().set_folder(home.path());
    }
    ~ResourcesTest() override {
        World::Destroy();
        DestroySingletons();
    }

    // Returns a PNG image of this width. Tests recognise images by their width.
    static std::string Png(int width) { return Picture{width, 1, std::vector<uint8_t>(4 * width, 255)}.ToPng(); }

    void Package(const std::map<std::string, std::string>& files) {
        for (const auto& [name, content] : files) WriteFile(package / name, content);
        PackagedResources::Instance().Open(package.path());
    }
    // Packages the files only as bundles, so that whatever is loaded comes from a bundle.
    void PackageAsBundles(const std::map<std::string, std::string>& files) {
        const TemporaryFolder source;
        for (const auto& [name, content] : files) WriteFile(source / name, content);
        WriteBundles(MakeAssetBundles(source.path()), package / "streaming");
        WriteBundles(MakeStartPackages(source.path()), package / "streaming");
        Package({});
        Loader::CCommonPath::Instance().set_IS_DEV(false);
    }

    void Frame() {
        clock.Advance(kFrame);
        World::Instance().Frame(kFrame);
    }
    void RunFor(double seconds) {
        for (long frames = std::lround(seconds / kFrame); frames > 0; --frames) Frame();
    }

    // Returns the errors since the last call, one a line.
    std::string Errors() {
        std::string errors;
        for (const std::string& line : log.Take()) {
            if (line.starts_with("error: ")) errors += line + '\n';
        }
        return errors;
    }

    LogRecorder log;
    ManualClock clock;
    TemporaryFolder home;
    TemporaryFolder package;
};

#define EXPECT_MENTIONS(text, words) EXPECT_PRED_FORMAT2(testing::IsSubstring, std::string(words), std::string(text))

}  // namespace hc
