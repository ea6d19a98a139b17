// Tests the hall's widgets in a complete client, on an otherwise empty screen.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "client/account/FashionShopConfig.h"
#include "client/account/FashionShopConfigItem.h"
#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "client/hallui/fashion/FDItemMgr.h"
#include "client/hallui/fashion/FashionBuy.h"
#include "client/hallui/fashion/Fashion_OBB_item.h"
#include "client/hallui/lists/LoopScrollView_Wq.h"
#include "client/hallui/lists/ScrollViewAsyncLoadItem.h"
#include "client/hallui/lists/ScrollViewIncLoad.h"
#include "client/hallui/ranked/UIQualifyingResultPanel.h"
#include "client/hallui/ranked/UIScreamScorePanel.h"
#include "client/hallui/ranked/UIScreamScoreResultPanel.h"
#include "client/hallui/widgets/DraggedItems.h"
#include "client/hallui/widgets/GoodsLotteryPopupEffect.h"
#include "client/hallui/widgets/RadarItem.h"
#include "client/hallui/widgets/SlotMachine.h"
#include "client/hallui/widgets/SmallWidgets.h"
#include "client/ui/Screens.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/MatchResults.h"
#include "stage/objects/World.h"
#include "stage/render/MeshRenderer.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/ProgressBar.h"
#include "stage/widgets/ScrollView.h"
#include "stage/widgets/Sprite.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// Far more rows than the cells a list may keep, so a list passes only if it reuses or drops cells.
constexpr int kRows = 5000;

class WidgetsTest : public testing::Test {
protected:
    // `client` is declared last but is complete before this body runs. The template has to exist
    // before AddCell asks for it by name, and its size is one step of the grid.
    WidgetsTest() {
        SkipToHall(client);
        AddTemplate("Prefab/GUI/Cell", R"(<object name="Cell"><Widget width="100" height="100"/></object>)");
    }

    // Opens a list of 600 by 600 units, with cells of 100 by 100.
    SceneObject& OpenList(bool isHorizontal, std::string_view onView, std::string_view onGrid = "") {
        // {0} is the direction of both the view and the grid, {1} a component that belongs on the
        // list, and {2} one that belongs on the grid. The clipped area shows six cells, and the
        // much larger collider lets a drag begin anywhere on the screen. Opening a list for the
        // other direction replaces the template of the same name.
        AddTemplate("Prefab/GUI/List", Format(R"(
            <object name="List" layer="GUI">
                <Panel isClipping="true" clipRegion="0 0 600 600"/><BoxCollider size="99999 9999999 0"/>
                <ScrollView movement="{0}"/>{1}
                <object name="Grid"><Grid arrangement="{0}" cellWidth="100" cellHeight="100"/>{2}</object>
            </object>)",
                                              isHorizontal ? "Horizontal" : "Vertical", onView, onGrid));
        return OpenScreen("List");
    }
    static SceneObject* AddCell(SceneObject& grid) {
        return CommonFunction::InstantiateObject("Prefab/GUI/Cell", &grid);
    }
    // Drags the list by 450 units: towards its end if `direction` is 1, back if it is -1.
    void Pull(bool isHorizontal, float direction) {
        // The drag is 300 pixels long, and a pixel is 1.5 units. With direction 1, a horizontal
        // list is pulled from x = 790 to 490, so that later rows come in from the right.
        const Vector2 middle = {640, 360}, half = (isHorizontal ? Vector2{-150, 0} : Vector2{0, 150}) * direction;
        client.Drag(middle - half, middle + half, 0.3);
    }
    // Returns the numbers of the visible rows, which are the names of their cells. Checks that they are in order
    // without gaps.
    static std::vector<int> SeenRows(const SceneObject& grid) {
        std::vector<std::pair<float, int>> seen;
        for (const Widget* cell : grid.GetComponentsBelow<Widget>()) {
            const Vector3 place = cell->transform().localPosition();
            // Along a horizontal list x grows, and along a vertical one y falls, so x - y rises
            // with the row in both. std::stoi throws on a name that is no number, so cells must
            // have been named after their rows before this is called.
            if (cell->isVisible()) seen.emplace_back(place.x - place.y, std::stoi(cell->object().name));
        }
        std::ranges::sort(seen);
        std::vector<int> rows;
        for (const auto& [place, row] : seen) {
            EXPECT_TRUE(rows.empty() || row == rows.back() + 1) << row;
            rows.push_back(row);
        }
        // Six cells of 100 units fill the 600 units of the panel. If there is none, the result is
        // -1 alone, so that callers can still use front().
        EXPECT_GE(rows.size(), 6u);
        return rows.empty() ? std::vector{-1} : rows;
    }
    void ExpectScrollsThereAndBack(bool isHorizontal, const SceneObject& grid, size_t mostCells) {
        for (const float direction : {1.0f, -1.0f}) {
            // There are more pulls back than forth, which gives the list ample way to arrive at
            // row 0 again.
            for (int pull = 0; pull < (direction > 0 ? 40 : 70); ++pull) {
                Pull(isHorizontal, direction);
                // Checked after every pull, since cells could pile up on the way and be gone at
                // the end. A failed ASSERT leaves this helper, not the test that called it.
                ASSERT_LE(grid.childCount(), mostCells);
            }
            // Lets the list come to rest before the places of its cells are read.
            client.Run(3);
            const int first = SeenRows(grid).front();
            EXPECT_TRUE(direction > 0 ? first > 80 : first == 0) << first;
        }
    }

    TestClient client;
};

TEST_F(WidgetsTest, ALoopingListShowsThousandsOfRowsInTenCells) {
    for (const bool isHorizontal : {false, true}) {
        SceneObject& view = OpenList(isHorizontal, "", "<LoopScrollView_Wq/>");
        auto& list = PartOf<LoopScrollView_Wq>(view, "Grid");
        // The test supplies the cells, and they have to be there before Init. Six fill the panel,
        // which leaves four to be moved ahead of the drag.
        for (int cell = 0; cell < 10; ++cell) AddCell(list.object());
        list.Init(false);
        list.UpdateListItem(kRows);
        client.Run(0.5);
        ExpectScrollsThereAndBack(isHorizontal, list.object(), 10);
        view.DestroyNow();
    }
}

TEST_F(WidgetsTest, LoopingListReportsClickedRow) {
    auto& list = PartOf<LoopScrollView_Wq>(OpenList(false, "", "<LoopScrollView_Wq/>"), "Grid");
    for (int cell = 0; cell < 10; ++cell) AddCell(list.object());
    int32_t clicked = -1;
    list.SetDelegate({}, [&](SceneObject*, int32_t row) { clicked = row; });
    // A second call without handlers must not take away the first one: the tap below still has to
    // reach it.
    list.SetDelegate({}, {});
    list.Init(true);
    // With three rows for ten cells, the other cells stay hidden. Rows count from 0, so "Grid/2"
    // is the last.
    list.UpdateListItem(3);
    client.Run(0.2);
    client.Tap("Grid/2");
    EXPECT_EQ(clicked, 2);
    EXPECT_FALSE(client.IsShown("Grid/3"));
}

TEST_F(WidgetsTest, IncrementalListKeepsLimitedNumberOfLines) {
    for (const bool isHorizontal : {false, true}) {
        SceneObject& view = OpenList(isHorizontal, "<ScrollViewIncLoad/>");
        auto& list = PartOf<ScrollViewIncLoad>(view, ".");
        // The list asks for one row at a time, and null tells it that there are no more. The name
        // is what SeenRows reads later.
        list.onAcquireItem = [](int32_t row, Transform* grid) {
            SceneObject* const cell = row < kRows ? AddCell(grid->object()) : nullptr;
            if (cell) cell->name = std::to_string(row);
            return cell;
        };
        list.Refresh();
        // Right after Refresh, before any frame, there are the six lines that fit and three in
        // reserve.
        EXPECT_EQ(list.curItemNum(), 6 + 3);
        client.Run(0.5);
        ExpectScrollsThereAndBack(isHorizontal, PartOf(view, "Grid"), 30);
        view.DestroyNow();
    }
}

TEST_F(WidgetsTest, HeldCellIsKeptUntilReleasedOrListIsDestroyed) {
    for (const bool listEnds : {false, true}) {
        auto& list = PartOf<ScrollViewIncLoad>(OpenList(false, R"(<ScrollViewIncLoad maxLineNum="12"/>)"), ".");
        list.onAcquireItem = [](int32_t, Transform* grid) { return AddCell(grid->object()); };
        list.Refresh();
        const auto& cells = PartOf(list.object(), "Grid").children();
        // A Ref turns false when its object is destroyed. Both are taken out now because `cells`
        // refers to the grid's own list, which changes with scrolling.
        const Ref<SceneObject> held = cells[0], other = cells[1];
        list.set_holdItem(held.get());
        client.Run(0.5);
        // 6 * 450 = 2700 units are 27 rows, more than the 12 lines that the list may keep, so the
        // first cells drop out.
        for (int pull = 0; pull < 6; ++pull) Pull(false, 1);
        // The neighbour shows that a dropped cell is normally destroyed. The held one is only
        // switched off, and it must go as soon as it is released or its list ends.
        EXPECT_FALSE(other);
        ASSERT_TRUE(held && !held->activeSelf());
        if (listEnds) {
            list.object().DestroyNow();
        } else {
            list.set_holdItem(nullptr);
        }
        client.Frame();
        EXPECT_FALSE(held);
    }
}

TEST_F(WidgetsTest, ListIsLaidOutAgainHalfwayThroughOpeningAnimation) {
    // Counts how often the list is switched on. The first time is when this component is added to
    // the open screen.
    struct Counter : Component {
        void OnEnabled() override { ++times; }
        int times = 0;
    };
    // The clip of this animator takes 2.5 seconds.
    AddScreen("Opening", "return {}", R"(
        <object name="Frame" template="Prefab/GUI/SlotMachine">
            <Animator enabled="true"/><ScrollViewUIOrder/>
            <object name="List" layer="GUI"><Panel/><ScrollView/></object>
        </object>)");
    const auto& counter = PartOf(OpenScreen("Opening"), "Frame/List").AddComponent<Counter>();
    // Half of 2.5 seconds is 1.25. So the second OnEnabled is still missing at 1.1 seconds and has
    // come at 1.5.
    client.Run(1.1);
    EXPECT_EQ(counter.times, 1);
    client.Run(0.4);
    EXPECT_EQ(counter.times, 2);
}

TEST_F(WidgetsTest, AListThatLoadsOverFramesHidesFarCellsAndUsesThemAgain) {
    SceneObject& view =
        OpenList(false, R"(<ScrollViewAsyncLoadItem PrefabName="Prefab/GUI/Cell" LoadCountOnce="10"/>)");
    auto& list = PartOf<ScrollViewAsyncLoadItem>(view, ".");
    const SceneObject& grid = PartOf(view, "Grid");
    // Set before Refresh, which starts the loading. The callback also has to rename a cell that is
    // used again for another row.
    list.OnFillItemData = [](int32_t row, SceneObject* cell) { cell->name = std::to_string(row); };
    list.Refresh(200);
    client.Run(0.2);
    // Some of the 200 cells are still missing, which shows that they are made over several frames.
    EXPECT_LT(grid.childCount(), 200u);
    client.Run(2);
    // GetComponentsBelow passes over cells that are switched off, while childCount includes them.
    // Comparing the two tells hidden cells from destroyed ones.
    EXPECT_LE(grid.GetComponentsBelow<Widget>().size(), 18u);
    for (int pull = 0; pull < 8; ++pull) Pull(false, 1);
    client.Run(3);
    EXPECT_GT(SeenRows(grid).front(), 20);

    list.Refresh(10);
    client.Run(5);
    // The shorter list destroys nothing: 190 of the 200 cells are merely hidden.
    EXPECT_EQ(grid.childCount(), 200u);
    EXPECT_EQ(grid.GetComponentsBelow<Widget>().size(), 10u);
}

TEST_F(WidgetsTest, ScoreChangeDeterminesStarAndGradeAnimations) {
    // Each case has the old score, the new one and the expected stages. A star stands for ten
    // points: up to 109 nothing happens, and up to 120 two stars are added. At the border of a
    // grade, the change of grade comes between two stars, as on the way to 130.
    const std::tuple<uint32_t, uint32_t, const char*> cases[] = {
        {100, 130, "ADD_STAR ADD_STAR UPGRADE ADD_STAR "},
        {100, 120, "ADD_STAR ADD_STAR "},
        {100, 109, ""},
        {110, 80, "REMOVE_STAR REMOVE_STAR REDUCE REMOVE_STAR "},
        {0, 0, ""},
        {460, 450, "REMOVE_STAR REDUCE "},
        {470, 460, ""}};
    for (const auto& [before, now, expected] : cases) {
        std::string stages;
        const auto& grades = *ConfigManager::GetConfig<QualifyingNewerConfig>();
        // The queue follows from the table and the two scores alone, so no panel has to be open.
        // From 470 to 460 it is empty, as both scores lie in the highest grade.
        for (const auto stage : UIQualifyingResultPanel::BuildAnimationQueue(grades, before, now)) {
            stages += Format("{0} ", stage);
        }
        EXPECT_EQ(stages, expected) << before << " to " << now;
    }
}

// The highest grade begins at 460 points.
TEST_F(WidgetsTest, HighestGradeShowsNumberOfStars) {
    MainPlayer& account = MainPlayer::Instance();
    // Both scores are set before the screen opens. Reaching 460 gives one star and every ten
    // points more give another, so 470 stands for 2 stars and 480 for 3.
    account.QualifyingNewerPreScore = 470;
    account.QualifyingNewerScore = 480;
    SceneObject& result = OpenScreen("UIQualifyingNewerResultPanel");
    // Shortly after opening, the old number is still shown. The new one has replaced it 0.8
    // seconds after opening.
    client.Run(0.2);
    EXPECT_EQ(client.TextOf("Middle/Middle/xN"), "×2");
    client.Run(0.6);
    EXPECT_EQ(client.TextOf("Middle/Middle/xN"), "×3");
    EXPECT_EQ(PartOf(result, "Middle/Middle/StarGrid").childCount(), 1u);
    EXPECT_FALSE(client.IsShown("Middle/Middle/danLevel")) << "The grade has no steps.";
    // The next screen has labels at the same paths, so this one must be gone before they are
    // looked up again.
    result.DestroyNow();

    const SceneObject& season = OpenScreen("UINewSeason");
    client.RunUntilShown("Middle/Middle/ButtonOK", 120);
    EXPECT_EQ(client.TextOf("Middle/Middle/xN"), "×3");
    EXPECT_LT(PartOf(season, "Middle/Middle/StarGrid").transform.localPosition().x, 0);
    EXPECT_FALSE(client.IsShown("Middle/Middle/danLevel"));
}

// The scream score grows with good play in ranked matches. In the second grade, 70 points protect the player from a
// demotion, and 140 points earn him a star.
TEST_F(WidgetsTest, DialAndBarShowTheScreamScore) {
    AddScreen("Scream", "return {}", R"(
        <object name="Dial" template="Prefab/GUI/Hall/Dial"/>
        <object name="Bar" template="Kit/Bar"><UIScreamScoreProgessBar/></object>)");
    OpenScreen("Scream");
    EXPECT_FALSE(client.IsShown("Dial/Text2")) << "Nobody falls below the lowest grade.";
    // Puts the player into the second grade, to which the limits of 70 and 140 belong.
    MainPlayer::Instance().QualifyingNewerScore = 40;
    // Each case has the score, the filled share of the bar, that of the ring and the text. For 56,
    // the bar is 56 / 140 = 0.4, and 70 - 56 = 14 points are missing. The ring runs from 0.102 to
    // 0.898 only, so it is 0.102 + 0.4 * 0.796 = 0.4204.
    const std::tuple<uint32_t, float, float, const char*> cases[] = {
        {0, 0, 0.102f, "70 more and your rank is safe"},
        {56, 0.4f, 0.4204f, "14 more and your rank is safe"},
        {150, 1, 0.898f, nullptr}};
    for (const auto& [score, share, ring, missing] : cases) {
        MainPlayer::Instance().QualifyingNewerScreamScore = score;
        SceneObject& screen = OpenScreen("Scream");
        EXPECT_NEAR(PartOf<Sprite>(screen, "Dial/Circle1").fillAmount(), ring, 1e-4) << score;
        // A score of 150 is printed as it is, although the bar and the ring stop at their full
        // value.
        EXPECT_EQ(PartOf<Label>(screen, "Dial/Num").text(), Format("{0}/[b4ff11]140[-]", score));
        EXPECT_EQ(PartOf<Label>(screen, "Dial/Text2").text(),
                  missing ? missing : CommonFunction::GetConstString("STR_Qualifying_scream_4"));
        EXPECT_FLOAT_EQ(PartOf<ProgressBar>(screen, "Bar").value(), share);
        // Without points, the bar is fully transparent, not just empty.
        EXPECT_EQ(PartOf<Widget>(screen, "Bar").alpha(), score == 0 ? 0 : 1);
    }
    client.Tap(PartOf(OpenScreen("Scream"), "Dial/Rule"));
    client.RunUntilShown("Window/Message");
}

TEST_F(WidgetsTest, SkippedScoreAnimationShowsEachLineOnceAndNewScore) {
    MainPlayer& account = MainPlayer::Instance();
    account.QualifyingNewerScreamScore = 10;
    account.QualifyingNewerScreamInfo = Hold(msg::ScreamScoreInfo{});
    account.QualifyingNewerScreamInfo->kill_goal = 2;
    account.QualifyingNewerScreamInfo->mvp = 5;
    account.QualifyingNewerScreamInfo->two_win = 3;
    auto& panel = *OpenScreen("UIQualifyingNewerResultPanel").GetComponentBelow<UIScreamScoreResultPanel>();
    // The animation must have begun, as it is when skipped halfway that a line could appear twice
    // or stay half faded.
    client.RunUntilShown("ScreamScoreAchiveItem(Clone)");
    panel.SkipAnimationShow();
    std::string lines;
    for (const SceneObject* line : PartOf(panel.object(), "Grid").children()) {
        EXPECT_EQ(PartOf<Label>(*line, ".").alpha(), 1);
        lines += PartOf<Label>(*line, "Num").text();
    }
    // The lines come in the order mvp, two_win, kill_goal, not in the order in which the values
    // were set above.
    EXPECT_EQ(lines, "+5+3+2");
    EXPECT_TRUE(PartOf<Label>(panel.object(), "Dial/Num").text().starts_with("10/"));
}

TEST_F(WidgetsTest, RadarChartCornersLieOnSpokes) {
    SceneObject& chart = SceneObject::Create("Chart");
    const auto& renderer = chart.AddComponent<MeshRenderer>();
    // Follows the index list, three corners to a triangle, and reads the current mesh on each
    // call. Rounding makes the text independent of small errors: 86.6 becomes 87.
    const auto corners = [&] {
        std::string text;
        for (const uint32_t index : renderer.mesh->indices) {
            const Vector3 place = renderer.mesh->vertices[index].position;
            text += Format("{0},{1} ", std::lround(place.x), std::lround(place.y));
        }
        return text;
    };
    chart.AddComponent<RadarItem>().drawRadar({100, 50, -100});
    // The corner 87,50 is 100 units from the centre and 0,50 is 50 units, so a value is the
    // distance along its spoke. A negative value isn't cut off at 0 but goes through the centre to
    // the other side.
    EXPECT_EQ(corners(), "0,0 87,50 0,50 0,0 0,50 87,-50 0,0 87,-50 87,50 ");
    chart.AddComponent<CaptainInfoDisplay>().setScale(0.5f, 1, 0, 0, 0);
    // The centre is now 0,-10, and a full spoke is about 105.3 units long. A share of 0.5 ends at
    // 105.3 / 2 - 10, rounded to 43. The three zeros fall on the centre, so some of the five
    // triangles are flat, but none is left out.
    EXPECT_EQ(corners(), "0,-10 0,43 100,23 0,-10 100,23 0,-10 0,-10 0,-10 0,-10 0,-10 0,-10 0,-10 0,-10 0,-10 0,43 ");
}

TEST_F(WidgetsTest, CheckingRowAgainResetsItsDuration) {
    AddScreen("Basket", "return {}", R"(<object name="Row" template="Prefab/GUI/Fashion_OBB_item"/>)");
    auto& row = PartOf<Fashion_OBB_item>(OpenScreen("Basket"), "Row");
    row.set_ConfigItem(ConfigManager::GetConfig<FashionShopConfig>()->configsSort.front());
    const auto shown = [&] { return client.TextOf("timeDisplayLabel") + " for " + client.TextOf("cost/costNum"); };
    const std::string first = shown();
    client.Tap("Fashion_OBB_item_selectTime(Clone)");
    client.Run(0.1);
    client.Tap(*client.RunUntilShown("selectTimeGrid").children()[1]);
    EXPECT_EQ(row._selectIndex, 1);
    EXPECT_NE(shown(), first);
    // Unchecking sets the choice to -1. Checking again takes the first duration, not the second
    // one chosen before, so the duration and price must be those of the start.
    client.Tap("checkBox");
    EXPECT_EQ(row._selectIndex, -1);
    client.Tap("checkBox");
    EXPECT_EQ(row._selectIndex, 0);
    EXPECT_EQ(shown(), first);
}

TEST_F(WidgetsTest, TheShopKeepsARecordOfEachOffer) {
    FDItemMgr records;
    records.init();
    // The second call must not add the offers again.
    records.init();
    EXPECT_EQ(records._FDItems.size(), ConfigManager::GetConfig<FashionShopConfig>()->configsSort.size());
    records.getFDItemByFashionID(5022)->_isTry = true;
    records.setAllNotTry();
    EXPECT_FALSE(records.getFDItemByFashionID(5022)->_isTry);
    // Has to come before the call that logs the error, and must match the log letter for letter.
    client.log().ExpectError("cannnot find in FDItemMgr for fashionId=7");
    EXPECT_FALSE(records.getFDItemByFashionID(7));
}

TEST_F(WidgetsTest, PressedDurationIsBoughtIfPricesAreEqual) {
    const FashionOffer offer = ConfigManager::GetConfig<FashionShopConfig>()->configsSort.front();
    // The first two durations cost the same. A popup that looked for the pressed one by its price
    // would find index 0, while the second button has to give 1.
    offer->_costNum = offer->_discountCost = {50, 50, 90};
    auto& popup = PartOf<FashionBuy>(OpenScreen("FashionBuy"), ".");
    popup.set_ConfigItem(offer);
    client.Run(0.2);
    client.Tap(PartOf(*PartOf(popup.object(), "gridSelectTimes").children()[1], "buyBtn"));
    EXPECT_EQ(popup._select, 1);
}

TEST_F(WidgetsTest, DotsFollowTheCountOfPages) {
    AddScreen("Pages", "return {}", R"(
        <object name="Dot"><Sprite atlas="Atlas/hall"/></object>
        <object name="Row"><Grid/><UIDragPageNum goDuplicate="../Dot"/></object>)");
    auto& dots = PartOf<UIDragPageNum>(OpenScreen("Pages"), "Row");
    dots.SetPage(2, 5);
    // Goes from five pages to two, so the surplus dots must disappear. Pages count from 0, which
    // makes page 1 the second dot.
    dots.SetPage(1, 2);
    ASSERT_EQ(dots.object().childCount(), 2u);
    EXPECT_EQ(dots.object().GetComponentsBelow<Sprite>()[1]->spriteName(), "Dot_White");
}

TEST_F(WidgetsTest, RoleCanOnlyBeDroppedOnSquadPosition) {
    // Both places are made from the same template, so it is the name that makes "2AI" a squad
    // position. The label in "ID" supplies the role that onRelease reports.
    AddScreen("Squad", "return {}", R"(
        <object name="Icon" template="Kit/Tile">
            <ItemAssistRoleDrag cloneOnDrag="true"/>
            <object name="ID"><Label text="1005"/></object>
        </object>
        <object name="2AI" template="Kit/Tile" position="500 0 0"/>
        <object name="Bench" template="Kit/Tile" position="-500 0 0"/>)");
    SceneObject& screen = OpenScreen("Squad");
    std::string dropped;
    PartOf<ItemAssistRoleDrag>(screen, "Icon").onRelease = [&](SceneObject* place, uint32_t role) {
        dropped += Format("{0} on {1}", role, place->name);
    };
    client.Run(0.2);
    for (const char* place : {"Bench", "2AI"}) {
        client.Drag(client.PlaceOf(PartOf(screen, "Icon")), client.PlaceOf(PartOf(screen, place)));
    }
    EXPECT_EQ(dropped, "1005 on 2AI");
}

TEST_F(WidgetsTest, ShortSwipeIsIgnored) {
    auto& swipe = SceneObject::Create("Swipe").AddComponent<SliderDectector>();
    int left = 0, right = 0;
    swipe.leftDlg = [&] { ++left; };
    swipe.rightDlg = [&] { ++right; };
    client.Frame();
    // 200 pixels either way are too short to count. The 390 to the right count once.
    for (const float way : {200.0f, -200.0f, 390.0f}) client.Drag({640, 300}, {640 + way, 300});
    EXPECT_EQ(left, 0);
    EXPECT_EQ(right, 1);
    client.Drag({640, 300}, {240, 300});
    // A single long drag may report more than once, so a handler must be ready for repeated calls.
    EXPECT_GT(left, 1);
}

TEST_F(WidgetsTest, SwipeAcrossAButtonDoesntClickIt) {
    // The button is so wide that both drags begin and end on it. Leaving the button can't be the
    // reason why the long one gives no click.
    AddScreen("Pages", "return {}", "<object name='Page' template='Kit/Button'><Sprite width='1200'/></object>");
    SceneObject& screen = OpenScreen("Pages");
    auto& swipe = screen.AddComponent<SliderDectector>();
    int swipes = 0, clicks = 0;
    swipe.rightDlg = [&] { ++swipes; };
    const Subscription clicked = PartOf<Button>(screen, "Page").onClick.Add([&](SceneObject&) { ++clicks; });
    client.Run(0.5);
    for (const float way : {100.0f, 300.0f}) client.Drag({500, 360}, {500 + way, 360});
    EXPECT_EQ(swipes, 1);
    EXPECT_EQ(clicks, 1) << "Only the short one is a tap.";
}

TEST_F(WidgetsTest, ALotterysLightGoesFromPrizeToPrizeUntilItIsSkipped) {
    // The place b has a child "s" and gets the yellow light, while d has only "plain" and gets the
    // blue one.
    AddTemplate("Prefab/GUI/Prizes", R"(
        <object name="Prizes" layer="GUI">
            <GoodsLotteryPopupEffect nodes="a; b; c; d" blueEffect="Blue" yellowEffect="Yellow" playTime="1"/>
            <object name="Blue" template="Prefab/GUI/Hall/Light"/><object name="Yellow" template="Prefab/GUI/Hall/Light"/>
            <object name="a"/>
            <object name="b"><object name="s"/></object>
            <object name="c"><object name="plain"/></object>
            <object name="d"><object name="plain"/></object>
        </object>)");
    for (const bool skips : {false, true}) {
        auto& show = PartOf<GoodsLotteryPopupEffect>(OpenScreen("Prizes"), ".");
        std::vector<int32_t> reports;
        show.OnFlyOver = [&](int32_t count) { reports.push_back(count); };
        if (skips) show.OnClickCallBack();
        client.Run(3);
        // Four places make three flights, and each reports its number. Skipping before the first
        // frame reports the last number alone.
        EXPECT_EQ(reports, skips ? std::vector{3} : (std::vector{1, 2, 3}));
        EXPECT_EQ(show.object().Find("b/Yellow(Clone)") && show.object().Find("d/Blue(Clone)"), !skips);
    }
}

TEST_F(WidgetsTest, SlotMachineStopsWithWinnerOnCentreLine) {
    // With -1 the winner is left open, so only its place is checked. With 0 or 3, the log must
    // name that item.
    for (const int32_t preselected : {-1, 0, 3}) {
        auto& machine = PartOf<SlotMachine>(OpenScreen("SlotMachine"), ".");
        machine.preselectedItemIndex = preselected;
        machine.onCreateItem = SlotMachine::OnCreateItem;
        SceneObject* winner = nullptr;
        // The assignment inside the call keeps the item for the test and passes it on to OnEnd.
        machine.onEnd = [&](SceneObject* item) { SlotMachine::OnEnd(winner = item); };
        machine.onHandleClick = [&](SceneObject*) { machine.Begin(); };
        // The second spin begins where the first one stopped, and must reach the preselected item
        // again.
        for (int spin = 0; spin < 2; ++spin) {
            winner = nullptr;
            client.Tap(PartOf(machine.object(), "Handle"));
            client.RunUntil([&] { return winner != nullptr; }, 12, "the winner");
            EXPECT_EQ(winner->transform.localPosition().y, 0);
            const std::string told = client.log().LinesWith("Selected item: ").back();
            EXPECT_TRUE(preselected < 0 || told.ends_with(Format("Item{0}", preselected))) << told;
        }
        machine.object().DestroyNow();
    }
}

TEST_F(WidgetsTest, ClosingLotteryPopupStopsLightsButNotSounds) {
    // Closed after 0.5 or 1.8 seconds, the popup has reported nothing yet and must stay silent.
    // After 3.0 seconds one report has come, and no other may follow.
    for (const double closedAfter : {0.5, 1.8, 3.0}) {
        // Outlives the popup, whose callback refers to it.
        std::vector<int32_t> reports;
        SceneObject& popup = OpenScreen("GoodsLotteryPopup");
        PartOf<GoodsLotteryPopupEffect>(popup, ".").OnFlyOver = [&](int32_t count) { reports.push_back(count); };
        // Discards what was told so far, so that the check below sees only what came after the
        // popup opened.
        client.Tell();
        client.Run(closedAfter);
        popup.DestroyNow();
        client.Run(3);
        EXPECT_EQ(reports, closedAfter < 2 ? std::vector<int32_t>() : std::vector{1});
        EXPECT_NE(client.Tell().find("net_01"), std::string::npos);
    }
}

}  // namespace
}  // namespace hc
