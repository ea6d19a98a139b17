// The base of tests of the stage's widgets. It provides a small atlas, creates a screen from XML, and simulates a
// finger that touches this screen.
#pragma once

#include "StageTest.h"
#include "base/Files.h"
#include "stage/draw/DrawList.h"
#include "stage/draw/Texture.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/Templates.h"
#include "stage/render/Assets.h"
#include "stage/render/DescribeRendering.h"
#include "stage/text/Font.h"
#include "stage/touch/TouchInput.h"
#include "stage/widgets/Atlas.h"
#include "stage/widgets/DescribeWidgets.h"
#include "stage/widgets/UIRoot.h"

namespace hc {

class WidgetsTest : public StageTest {
protected:
    WidgetsTest() {
        DescribeRendering();
        DescribeWidgets();
        Fonts::Instance().AddFolder(TEST_FONTS);
        const auto atlas = std::make_shared<Atlas>("ui", std::make_shared<Texture>("ui", 64, 64));
        atlas->ReadSprites("box\t0 0 32 32 8 8 8 8\nicon\t32 0 20 10\n");
        Assets::Instance().Add("ui", std::shared_ptr<const Atlas>(atlas));
        Templates::Instance().Add("Screen", R"(
            <object name="UI">
                <object name="Camera" position="0 0 -5">
                    <Camera isOrthographic="true" size="1" nearZ="0.1" farZ="20" layers="GUI"/><UICamera/>
                </object>
                <object name="Root" layer="GUI"><UIRoot/></object>
            </object>)");
        world.screenSize = {1920, 1080};
    }
    ~WidgetsTest() override {
        TouchInput::Destroy();
        Templates::Destroy();
        Assets::Destroy();
    }

    // Creates a screen with this content, and returns its root.
    SceneObject& Show(const std::string& content) {
        Templates::Instance().Add(
            "Page", R"(<object name="UI" template="Screen"><object name="Root">)" + content + "</object></object>");
        SceneObject& root = *InstantiateAs("UI", *Templates::Instance().Find("Page")).Find("Root");
        Frame();
        return root;
    }
    void Frame(double seconds = 0.02) {
        world.Frame(seconds);
        input.BeginFrame();
    }

    // Converts a position in the root's units, relative to the middle of the screen, to pixels.
    Vector2 OnScreen(Vector2 units) const { return world.screenSize * 0.5f + units * (world.screenSize.y / 1080); }
    void Press(Vector2 units) {
        input.TouchDown(1, OnScreen(units));
        Frame();
    }
    void MoveTo(Vector2 units) {
        input.TouchMoved(1, OnScreen(units));
        Frame();
    }
    void Release() {
        input.TouchUp(1);
        Frame();
    }
    void Tap(Vector2 units) {
        Press(units);
        Release();
    }

    World& world = World::Instance();
    TouchInput& input = TouchInput::Instance();
};

}  // namespace hc
