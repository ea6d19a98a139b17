// The base of tests that need a client in the hall, with all tables read and a screen on which to show things.
#pragma once

#include <gtest/gtest.h>

#include "client/hud/HudParts.h"
#include "client/ui/Screens.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/Templates.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {

class HudTest : public testing::Test {
protected:
    HudTest() { SkipToHall(client); }

    static SceneObject& ShowTemplate(std::string_view path) { return *Instantiate(path, &BasePanel()); }
    // Shows an object with this content.
    static SceneObject& Show(const std::string& content) {
        Templates::Instance().Add("Test", "<object name='Test'>" + content + "</object>");
        return ShowTemplate("Test");
    }

    TestClient client{{.firstScene = "Startup"}};
};

}  // namespace hc
