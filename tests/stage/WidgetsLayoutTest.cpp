// Tests the layout of widgets on screens of any shape, and how much is rebuilt after a change.
#include "WidgetsTest.h"
#include "stage/play/Tweens.h"
#include "stage/widgets/Anchor.h"
#include "stage/widgets/Depths.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/LayoutDump.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Sprite.h"

namespace hc {
namespace {

// Builds small screens from XML, runs frames, and compares the resulting layout, draw calls and
// depths with expected values. Each test calls Show, which already runs one frame, so the first
// checks see a finished layout. A test then changes components or the screen and runs Frame where
// the effect belongs to the next layout; some values are read without a frame on purpose. Small
// lambdas turn the state into text or counts, so a single comparison also notices a wrong order or
// an object too many.
TEST_F(WidgetsTest, AnchorsFollowTheShapeOfTheScreen) {
    SceneObject& root = Show(R"(
        <object name="HUD" layer="GUI"><Panel depth="3"/>
            <object name="Clock"><Sprite atlas="ui" spriteName="box" width="200" height="80" depth="1"/><Anchor left="../.. 0.5 -100" top="../.. 1 -10"/></object>
            <object name="Bar"><Widget height="40"/><Anchor left="../.. 0 20" right="../Shoot 0 -20" bottom="../.. 0 20"/></object>
            <object name="Shoot"><Widget width="160" height="160" depth="2"/><Anchor right="../.. 1 -20" bottom="../.. 0 20"/>
                <object name="Text"><Label text="投篮" fontSize="40" overflow="ResizeFreely" depth="3"/></object>
            </object>
        </object>)");
    // Runs a frame because the new size reaches the anchors only there. The same objects serve for
    // all sizes, so nothing may stick from the size before. The root stays 1080 units high: 2048
    // by 1536 pixels give 2048 / 1536 * 1080 = 1440 units of width.
    const auto dumpAt = [&](Vector2 screen) {
        world.screenSize = screen;
        Frame();
        return DumpLayout(*root.GetComponent<UIRoot>());
    };
    // An anchor is a fraction of its target plus an offset. Clock has its left at 0.5 * 1920 - 100
    // = 860, and its top at 1070, so its bottom is at 990. Bar ends 20 before Shoot's left edge at
    // 1740 and is 1720 - 20 = 1700 wide. So Shoot must be placed before Bar, although it comes
    // later in the XML.
    EXPECT_EQ(dumpAt({1920, 1080}),
              "Root: 0 0 1920 1080\n"
              "    HUD: 0 0 1920 1080, panel 3\n"
              "        Clock: 860 990 200 80, depth 1\n"
              "        Bar: 20 20 1700 40, depth 0\n"
              "        Shoot: 1740 20 160 160, depth 2\n"
              "            Text: 1780 77 80 47, depth 3, \"投篮\"\n");
    // Shoot is anchored on one side across, so it moves and keeps its width. Bar is held on both
    // sides, so it stretches to 2160 - 20 - 20 = 2120.
    EXPECT_EQ(dumpAt({2340, 1080}),
              "Root: 0 0 2340 1080\n"
              "    HUD: 0 0 2340 1080, panel 3\n"
              "        Clock: 1070 990 200 80, depth 1\n"
              "        Bar: 20 20 2120 40, depth 0\n"
              "        Shoot: 2160 20 160 160, depth 2\n"
              "            Text: 2200 77 80 47, depth 3, \"投篮\"\n");
    // A tablet has more pixels, but the same units from top to bottom.
    EXPECT_EQ(dumpAt({2048, 1536}),
              "Root: 0 0 1440 1080\n"
              "    HUD: 0 0 1440 1080, panel 3\n"
              "        Clock: 620 990 200 80, depth 1\n"
              "        Bar: 20 20 1220 40, depth 0\n"
              "        Shoot: 1260 20 160 160, depth 2\n"
              "            Text: 1300 77 80 47, depth 3, \"投篮\"\n");
}

// The steps share one scene and depend on their order, because each starts from the text, sprite
// type and parent that the earlier ones left.
TEST_F(WidgetsTest, OnlyChangedPanelsAreRebuilt) {
    SceneObject& root = Show(R"(
        <object name="A" layer="GUI"><Panel/>
            <object name="Box"><Sprite atlas="ui" spriteName="box"/></object>
            <object name="Text"><Label text="1:42"/></object>
        </object>
        <object name="B" layer="GUI"><Panel depth="1"/><object name="Text"><Label text="14"/></object></object>)");
    SceneObject& a = *root.Find("A");
    const Panel& panelA = *a.GetComponent<Panel>();
    const Panel& panelB = *root.Find("B")->GetComponent<Panel>();
    // Returns how often A and B were built due to the change. Two frames run, so a panel that
    // builds again in the second frame would count 2 and fail.
    const auto builtBy = [&](const std::function<void()>& change) {
        const std::pair before(panelA.buildCount(), panelB.buildCount());
        change();
        Frame();
        Frame();
        return std::pair(panelA.buildCount() - before.first, panelB.buildCount() - before.second);
    };
    SceneObject& box = *a.Find("Box");
    Sprite& sprite = *box.GetComponent<Sprite>();
    Label& text = *a.Find("Text")->GetComponent<Label>();
    const std::pair none(0, 0), onlyA(1, 0);
    // A panel with one atlas and its texts needs a single draw call.
    EXPECT_EQ(world.drawList().ToText(),
              "UI/Camera\n"
              "    UI/Root/A: order 0, queue 3000, depth 0/0, UI/Widget ui Glyphs 1, 10 triangles\n"
              "    UI/Root/B: order 0, queue 3000, depth 1/0, UI/Widget Glyphs 1, 4 triangles\n");
    EXPECT_EQ(builtBy([] {}), none);
    EXPECT_EQ(builtBy([&] { text.set_text("1:41"); }), onlyA);
    // Setting the text that is already there must not count as a change.
    EXPECT_EQ(builtBy([&] { text.set_text("1:41"); }), none);
    EXPECT_EQ(builtBy([&] { box.transform.set_localPosition({5, 0, 0}); }), onlyA);
    EXPECT_EQ(builtBy([&] { sprite.set_width(70); }), onlyA);
    EXPECT_EQ(builtBy([&] { sprite.set_pivot(Pivot::Left); }), onlyA);
    EXPECT_EQ(builtBy([&] { sprite.set_drawRegion({0, 0, 0.5f, 1}); }), onlyA);
    EXPECT_EQ(builtBy([&] { sprite.set_type(SpriteType::Filled); }), onlyA);
    EXPECT_EQ(builtBy([&] { sprite.set_fillAmount(0.5f); }), onlyA);
    // The widgets keep their places relative to the panel, so the built geometry can stay, even
    // when the panel moves by a fraction of a unit.
    EXPECT_EQ(builtBy([&] { a.transform.set_localPosition({33.3f, 7, 0}); }), none);
    // The old panel loses a quad and the new one gains it, so both must be built.
    EXPECT_EQ(builtBy([&] { box.SetParent(root.Find("B")); }), std::pair(1, 1));
    // The box is below B since the step before, so A has nothing to rebuild.
    EXPECT_EQ(builtBy([&] { box.Destroy(); }), std::pair(0, 1));
}

TEST_F(WidgetsTest, GridsAndTablesPlaceTheirChildren) {
    SceneObject& root = Show(R"(
        <object name="Grid"><Grid cellWidth="100" cellHeight="50" cellsPerLine="2"/>
            <object name="a"/><object name="b"/><object name="hidden" active="false"/><object name="c"/>
        </object>
        <object name="Columns"><Grid arrangement="Vertical" pivot="Centre" cellWidth="100" cellHeight="50" cellsPerLine="2"/>
            <object name="a"/><object name="b"/><object name="c"/>
        </object>
        <object name="Table"><Table columns="2" padding="5 5"/>
            <object name="a"><Widget width="40" height="20"/></object><object name="b"><Widget width="100" height="60" pivot="TopLeft"/></object>
            <object name="c"><Widget width="80" height="20"/></object>
        </object>)");
    const auto places = [&root](std::string_view name) {
        std::string text;
        for (const SceneObject* child : root.Find(name)->GetComponent<ChildLayout>()->Children()) {
            const Vector3& at = child->transform.localPosition();
            text += Format("{0} {1} {2}; ", child->name, at.x, at.y);
        }
        return text;
    };
    // Two cells make a line, so c starts the second one. The inactive child takes no cell;
    // otherwise c would be at 100 -50.
    EXPECT_EQ(places("Grid"), "a 0 0; b 100 0; c 0 -50; ");
    // Filling columns first gives a 0 0, b 0 -50 and c 100 0. The central pivot then shifts all of
    // them by half of this extent, -50 and +25.
    EXPECT_EQ(places("Columns"), "a -50 25; b -50 -25; c 50 25; ");
    // The first column is as wide as c, 80, and the first row as high as b, 60. With 5 of padding
    // on each side, b starts at 5 + 80 + 5 + 5 = 95. Positions are those of pivots: a is centred
    // in its row at -5 - 30 = -35, while b has its upper left corner at -5.
    EXPECT_EQ(places("Table"), "a 25 -35; b 95 -5; c 45 -85; ");
}

TEST_F(WidgetsTest, ScreenIsBroughtForwardAndPanelDepthsAreRenumbered) {
    SceneObject& root = Show(R"(
        <object name="A" layer="GUI"><Panel depth="5"/></object><object name="B" layer="GUI"><Panel depth="5"/></object>
        <object name="C" layer="GUI"><Panel depth="9"/><object name="Inner"><Panel depth="12"/></object></object>
        <object name="Hidden" active="false"><Panel depth="10"/></object><object name="Hud"><Panel depth="-20"/></object>
        <object name="Overlay"><Panel depth="100000"/></object>
        <object name="D" layer="GUI"><Panel depth="5005"/><object name="Low"><Widget depth="-3"/></object>
            <object name="Mid"><Widget depth="4"/></object><object name="High"><Widget depth="4"/></object></object>)");
    // Lists the depths in the order of the XML, inactive panels included: A, B, C, Inner, Hidden,
    // Hud, Overlay, D.
    const auto depths = [&root] {
        std::string text;
        for (const Panel* panel : root.GetComponentsBelow<Panel>(Inactive::Include))
            FormatTo(text, "{0} ", panel->depth);
        return text;
    };
    // Depths become ranks without gaps: 5, 9, 10, 12 and 5005 turn into 0 to 4. Equal depths stay
    // equal, and the negative depth and 100000 keep their values.
    NormalizePanelDepths();
    EXPECT_EQ(depths(), "0 0 1 3 2 -20 100000 4 ");
    // C and Inner rise above D together and keep their own order. Renumbering closes the gaps, so
    // Hidden falls to 1 and D to 2, while C and Inner get 3 and 4. Overlay stays above them all.
    BringForward(*root.Find("C"));
    EXPECT_EQ(depths(), "0 0 3 4 1 -20 100000 2 ");

    SceneObject& d = *root.Find("D");
    // Low has no panel itself, so its widget is raised within D instead. Mid and High share depth
    // 4 and so share rank 0, and Low gets 1.
    BringForward(*d.Find("Low"));
    EXPECT_EQ(d.Find("Low")->GetComponent<Widget>()->depth(), 1);
    EXPECT_EQ(d.Find("High")->GetComponent<Widget>()->depth(), 0);

    // A list inside a screen must not rise above other screens.
    SceneObject& inner = SceneObject::Create("List", d.Find("High"));
    inner.AddComponent<Panel>().depth = 2;
    AdjustDepth(*d.Find("High"), 10);
    EXPECT_EQ(d.Find("High")->GetComponent<Widget>()->depth(), 10);
    EXPECT_EQ(inner.GetComponent<Panel>()->depth, 2);
}

// A pool creates its copies at the top of the scene, and moves them below a panel later.
TEST_F(WidgetsTest, PanelThatAWidgetHasAddedEndsBelowAnotherPanel) {
    SceneObject& root = Show(R"(<object name="Screen"><Panel/></object>)");
    SceneObject& board = SceneObject::Create("Board");
    board.AddComponent<Widget>();
    SceneObject& copy = Instantiate(board);
    for (SceneObject* const each : {&board, &copy}) {
        // Without a panel of its own at this point, the check after the move would prove nothing.
        ASSERT_TRUE(each->GetComponent<Panel>());
        // The move happens while the object is inactive, so the widget must find its new panel
        // when it becomes active again.
        each->SetActive(false);
        each->SetParent(root.Find("Screen"));
        each->SetActive(true);
        Frame();
        EXPECT_FALSE(each->GetComponent<Panel>());
        EXPECT_EQ(each->GetComponent<Widget>()->panel(), root.Find("Screen")->GetComponent<Panel>());
    }
}

TEST_F(WidgetsTest, FadingWidgetAlsoFadesItsChildren) {
    SceneObject& root = Show(R"(
        <object name="Window"><Widget/>
            <object name="Box"><Sprite atlas="ui" spriteName="box" colour="#FF0000"/></object>
            <object name="Inner" layer="GUI"><Panel depth="1"/><object name="Icon"><Sprite atlas="ui" spriteName="icon"/></object></object>
        </object>)");
    // The first vertex is enough, because each draw call here holds one sprite of a single colour.
    const auto colours = [this] {
        std::string text;
        for (const DrawCall& call : world.drawList().calls()) {
            const Colour32 colour = call.mesh->vertices[0].colour;
            text += Format("{0} {1} {2} {3} {4}; ", call.object->name, colour.r, colour.g, colour.b, colour.a);
        }
        return text;
    };
    EXPECT_EQ(colours(), "Inner 255 255 255 255; Root 255 0 0 255; ");
    // The alpha also passes through the nested panel: 255 * 0.4 = 102 for both sprites.
    root.Find("Window")->GetComponent<Widget>()->set_alpha(0.4f);
    Frame();
    EXPECT_EQ(colours(), "Inner 255 255 255 102; Root 255 0 0 102; ");
    root.Find("Window")->GetComponent<Widget>()->set_alpha(0);
    Frame();
    // Fully transparent widgets must leave no draw call at all, rather than an invisible one.
    EXPECT_EQ(colours(), "");
}

TEST_F(WidgetsTest, SlicedBordersKeepTheirSize) {
    SceneObject& root = Show(
        R"(<object name="Box"><Sprite atlas="ui" spriteName="box" type="Sliced" width="100" height="12"/></object>)");
    const Sprite& box = *root.Find("Box")->GetComponent<Sprite>();
    // The left border is 8 wide, as in the image. The upper and lower borders would be 8 high each, but the box is only
    // 12 high. So each of them gets half of the box.
    const WidgetQuad& corner = box.quads.front();
    // The box is centred on its pivot, so it reaches from -50 to 50 and from -6 to 6. Corners 0
    // and 2 are opposite ones.
    EXPECT_EQ(corner.corners[0].position, (Vector2{-50, -6}));
    EXPECT_EQ(corner.corners[2].position, (Vector2{-42, 0}));
    // The image ends at 32 and its border is 8 high, so the border's inner edge is at 24. The
    // whole border is shown, squeezed into 6 units, not cut off.
    EXPECT_EQ(corner.corners[2].uv, (Vector2{8 / 64.0f, 24 / 64.0f}));
}

TEST_F(WidgetsTest, ALabelShrinksUntilItFits) {
    SceneObject& root =
        Show(R"(<object name="Text"><Label text="Incomprehensible" fontSize="60" width="200" height="70"/></object>)");
    Label& label = *root.Find("Text")->GetComponent<Label>();
    // The size found depends on the font's measures, so the test only limits it to a range.
    EXPECT_LT(label.shownFontSize(), 40);
    EXPECT_GT(label.shownFontSize(), 20);
    // A shorter text must bring back the full size, not keep the reduced one.
    label.set_text("No");
    EXPECT_EQ(label.shownFontSize(), 60);
    label.set_overflow(Overflow::ResizeFreely);
    EXPECT_EQ(label.height(), 71);  // read before the next layout
}

TEST_F(WidgetsTest, LabelWidthTweenStartsFromTextWidth) {
    SceneObject& root =
        Show(R"(<object name="Text"><Label text="No" fontSize="60" width="400" height="70"/></object>)");
    Label& label = *root.Find("Text")->GetComponent<Label>();
    // Shrinks the label from 400 to the width of its text. The limits below make sure that this
    // has happened before the tween starts.
    label.MakePixelPerfect();
    const int word = label.width();
    EXPECT_GT(word, 40);
    EXPECT_LT(word, 100);
    TweenWidth::Begin(label.object(), 0.2f, static_cast<float>(word + 200));
    // Half of the tween's time has passed, so half of the 200 units are added. With a text 70
    // wide, this gives 170; a start from the old 400 would give 335.
    Frame(0.1);
    EXPECT_NEAR(label.width(), word + 100, 1);
}

}  // namespace
}  // namespace hc
