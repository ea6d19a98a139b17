// Tests the hall's lists, reels, previews and animated results under uneven conditions. Frames of 0.3 s are mixed with
// frames of 16 ms. While a widget is used, it goes through several states. The test hides and shows the widget once in
// each of them, and destroys it once in each.
//
// To test a new widget, add a line to kWidgets, and write a function that uses the widget. This function does what the
// widget's screen and a player do in the game.
#include <gtest/gtest.h>

#include <algorithm>

#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "client/hallui/lists/LoopScrollView_Wq.h"
#include "client/hallui/lists/ScrollViewAsyncLoadItem.h"
#include "client/hallui/lists/ScrollViewIncLoad.h"
#include "client/hallui/widgets/SlotMachine.h"
#include "client/ui/Screens.h"
#include "client/ui/audio/AudioManager.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/preview/ModelShowItem.h"
#include "client/views/preview/ModelsShow.h"
#include "stage/play/ClipPlayer.h"
#include "stage/sound/AudioSource.h"
#include "stage/widgets/ScrollView.h"
#include "stage/widgets/WrapContent.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

enum class Blow { None, Hidden, Destroyed };
HC_ENUM_NAMES(Blow, None, Hidden, Destroyed)

struct IsOver {};

// One use of a widget, which goes through several states. The test may choose one of these states. When the widget
// reaches it, the widget is hidden and shown again, or destroyed.
class Scenario {
public:
    Scenario(TestClient& testClient, SceneObject& widgetsScreen, Blow blow, int when)
        : client(testClient), screen(widgetsScreen), m_blow(blow), m_when(when) {}

    void Run(double seconds) {
        while (seconds > 0) {
            const double frame = ++m_frames % 5 == 0 ? 0.3 : 0.016;
            client.setup.framesPerSecond = 1 / frame;
            client.Frame();
            seconds -= frame;
        }
    }
    void RunUntil(const std::function<bool()>& condition, const char* what) {
        for (int i = 0; i < 600 && !condition(); ++i) Run(0.1);
        EXPECT_TRUE(condition()) << what;
    }
    // Call this when the widget has reached another state. If that is the chosen state, hides and shows the widget, or
    // destroys it.
    void Reach(const char* state) {
        if (m_states++ != m_when) return;
        client.Note(Format("{0} when {1}", m_blow, state));
        if (m_blow == Blow::Destroyed) {
            screen.DestroyNow();
            throw IsOver();
        }
        screen.SetActive(false);
        Run(0.5);
        screen.SetActive(true);
    }
    int states() const { return m_states; }

    // Flings the content in the middle of the screen by `way`, in pixels. If `state` is given, calls Reach(state) just
    // before the finger is lifted.
    void Fling(Vector2 way, const char* state = nullptr) {
        const Vector2 from = Vector2{640, 360} - way / 2;
        client.FingerDown(0, from);
        Run(0.01);
        for (const float part : {0.3f, 0.6f, 1.0f}) {
            client.FingerMove(0, from + way * part);
            Run(0.01);
        }
        if (state) Reach(state);
        LetGo();
    }
    void LetGo() {
        client.FingerUp(0);
        Run(0.01);
    }

    TestClient& client;
    SceneObject& screen;

private:
    Blow m_blow;
    int m_when;
    int m_states = 0;
    int m_frames = 0;
};

// ---- lists. Their cells are 100 units large, and each is named after its row

constexpr int kRows = 300;

SceneObject* AddCell(SceneObject& grid, int row) {
    SceneObject* const cell = CommonFunction::InstantiateObject("Prefab/GUI/Cell", &grid);
    cell->name = std::to_string(row);
    return cell;
}

// Returns the first row that is seen. Expects that rows fill the view, and follow each other without a gap.
int FirstRow(const SceneObject& list) {
    std::vector<std::pair<float, int>> seen;
    for (const Widget* cell : list.GetComponentsBelow<Widget>()) {
        const Vector3 place = cell->transform().localPosition();
        if (cell->isVisible()) seen.emplace_back(place.x - place.y, std::stoi(cell->object().name));
    }
    std::ranges::sort(seen);
    for (size_t i = 1; i < seen.size(); ++i) {
        EXPECT_EQ(seen[i].second, seen[i - 1].second + 1);
        EXPECT_FLOAT_EQ(seen[i].first, seen[i - 1].first + 100);
    }
    EXPECT_GE(seen.size(), 6u);
    return seen.empty() ? -1 : seen.front().second;
}

void ScrollThrough(Scenario& scenario, const SceneObject& list) {
    const bool isHorizontal = PartOf<ScrollView>(scenario.screen, ".").canMoveHorizontally();
    const Vector2 onwards = isHorizontal ? Vector2{-200, 0} : Vector2{0, 200};
    scenario.Reach("filled");
    scenario.Run(1);
    EXPECT_EQ(FirstRow(list), 0);
    scenario.Fling(onwards, "held");
    for (int fling = 0; fling < 3; ++fling) scenario.Fling(onwards);
    scenario.Reach("flung");
    scenario.Run(4);
    const int far = FirstRow(list);
    EXPECT_GT(far, 5);
    scenario.Reach("far down");
    scenario.Run(0.5);
    EXPECT_EQ(FirstRow(list), far);
    for (int fling = 0; fling < 150 && FirstRow(list) > 0; ++fling) {
        scenario.Fling(onwards * -1);
        scenario.Run(2);
    }
    EXPECT_EQ(FirstRow(list), 0);
}

void UseLoopingList(Scenario& scenario) {
    auto& list = PartOf<LoopScrollView_Wq>(scenario.screen, "Grid");
    for (int cell = 0; cell < 10; ++cell) AddCell(list.object(), cell);
    list.Init(false);
    scenario.Reach("empty");
    list.UpdateListItem(kRows);
    ScrollThrough(scenario, list.object());
}

void UseGrowingList(Scenario& scenario) {
    auto& list = PartOf<ScrollViewIncLoad>(scenario.screen, ".");
    list.onAcquireItem = [](int32_t row, Transform* grid) {
        return row < kRows ? AddCell(grid->object(), row) : nullptr;
    };
    scenario.Reach("empty");
    list.Refresh();
    ScrollThrough(scenario, PartOf(scenario.screen, "Grid"));
}

void FillOverFrames(Scenario& scenario, ScrollViewAsyncLoadItem& list) {
    bool isComplete = false;
    list.OnFillItemData = [](int32_t row, SceneObject* cell) { cell->name = std::to_string(row); };
    list.OnLoadComplete = [&] { isComplete = true; };
    list.Refresh(kRows);
    scenario.Run(0.1);
    scenario.Reach("loading");
    scenario.RunUntil([&] { return isComplete; }, "the list's last row");
    EXPECT_EQ(PartOf(list.object(), "Grid").childCount(), static_cast<size_t>(kRows));
}

void UseListOfFrames(Scenario& scenario) {
    FillOverFrames(scenario, PartOf<ScrollViewAsyncLoadItem>(scenario.screen, "."));
    ScrollThrough(scenario, PartOf(scenario.screen, "Grid"));
}

// The screen's ScrollViewUIOrder lays out the list again while the list is still loading its rows. Afterwards the list
// must show its first row.
void UseListInAnOpeningScreen(Scenario& scenario) {
    auto& list = PartOf<ScrollViewAsyncLoadItem>(scenario.screen, "Frame/List");
    FillOverFrames(scenario, list);
    scenario.Run(1);
    EXPECT_EQ(FirstRow(PartOf(list.object(), "Grid")), 0);
}

void UseEndlessList(Scenario& scenario) {
    auto& list = PartOf<WrapContent>(scenario.screen, "Grid");
    const Subscription filling =
        list.onInitializeItem.Add([](SceneObject& cell, int, int row) { cell.name = std::to_string(row); });
    for (int cell = 0; cell < 10; ++cell) AddCell(list.object(), cell);
    list.lastRow = kRows - 1;
    list.LayOut();
    ScrollThrough(scenario, list.object());
}

// ---- reels

void UseReel(Scenario& scenario) {
    auto& reel = PartOf<SlotMachine>(scenario.screen, ".");
    for (int spin = 0; spin < 2; ++spin) {
        const SceneObject* winner = nullptr;
        reel.onEnd = [&](SceneObject* item) { winner = item; };
        reel.Begin();
        for (const char* state : {"set off", "fast", "slow", "late"}) {
            scenario.Reach(state);
            scenario.Run(0.7);
        }
        scenario.RunUntil([&] { return winner != nullptr; }, "the winner");
        if (!winner) return;
        EXPECT_EQ(winner->transform.localPosition().y, 0);
        size_t shown = 0;
        for (const SceneObject* item : PartOf(scenario.screen, "ScrollArea").children()) shown += item->activeSelf();
        EXPECT_GE(shown, 3u);
        scenario.Reach("won");
    }
}

void UseTicker(Scenario& scenario) {
    scenario.Run(0.5);
    scenario.Reach("running");
    scenario.Run(60);
    std::vector<float> places;
    for (const SceneObject* item : scenario.screen.children()) places.push_back(item->transform.localPosition().x);
    std::ranges::sort(places);
    EXPECT_EQ(places.size(), 4u);
    for (size_t i = 1; i < places.size(); ++i) EXPECT_FLOAT_EQ(places[i] - places[i - 1], 584);
}

// ---- previews

void ExpectAlive(const ModelShowItem& preview) {
    ASSERT_TRUE(preview.playerModel() && preview.playerModel()->sceneObject());
    EXPECT_TRUE(preview.playerModel()->sceneObject()->activeInHierarchy());
    EXPECT_TRUE(preview.playerModel()->animation()->isPlaying());
}

void UsePreview(Scenario& scenario) {
    auto& preview = PartOf<ModelShowItem>(scenario.screen, ".");
    for (const uint32_t role : {1001u, 1005u, 10001u}) {
        preview.set_ModelID(role);
        scenario.Reach("built");
        scenario.Run(0.4);
        ExpectAlive(preview);
        scenario.Reach("greeting");
        scenario.Fling({200, 0}, "turned");
        scenario.Run(4);
        ExpectAlive(preview);
    }
    AudioManager::Instance().roleMute = true;
    scenario.Run(0.1);
    scenario.Reach("muted");
    scenario.Run(0.1);
    EXPECT_TRUE(PartOf<AudioSource>(scenario.screen, ".").mute());
    AudioManager::Instance().roleMute = false;
    preview.set_ModelID(0);
    scenario.Reach("gone");
    scenario.Run(0.5);
}

void UseGroup(Scenario& scenario) {
    scenario.Run(0.5);
    scenario.Reach("shown");
    scenario.Run(0.5);
    ExpectAlive(PartOf<ModelShowItem>(scenario.screen, "One"));
    scenario.Run(3);
}

// ---- animated results, which the player must always be able to close

void WatchAndGoOn(Scenario& scenario) {
    for (const char* state : {"opening", "beginning", "under way", "far on"}) {
        scenario.Reach(state);
        scenario.Run(1);
    }
    const Ref<SceneObject> screen = scenario.screen;
    scenario.client.Tap(scenario.client.RunUntilShown("ButtonOK", 60));
    scenario.Run(0.5);
    EXPECT_FALSE(screen);
}

void UseRankedResult(Scenario& scenario) {
    WatchAndGoOn(scenario);
    EXPECT_EQ(MainPlayer::Instance().QualifyingNewerScore, MainPlayer::Instance().QualifyingNewerScoreAfterScream());
}

// ---- the widgets and their screens

std::string List(const char* direction, const char* onView, const char* onGrid = "", const char* grid = nullptr) {
    return Format(R"(<Panel isClipping="true" clipRegion="0 0 600 600"/><BoxCollider size="99999 9999999 0"/>
        <ScrollView movement="{0}"/>{1}
        <object name="Grid"><Grid cellWidth="100" cellHeight="100" {3}/>{2}</object>)",
                  direction, onView, onGrid, grid ? grid : Format(R"(arrangement="{0}")", direction));
}

const std::string kOverFrames = R"(<ScrollViewAsyncLoadItem PrefabName="Prefab/GUI/Cell" LoadCountOnce="10"/>)";

// Each widget has a screen of its own: `screen` is the name of a template, or the content of one.
const struct {
    const char* name;
    std::string screen;
    void (*use)(Scenario&);
} kWidgets[] = {
    {"a looping list", List("Vertical", "", "<LoopScrollView_Wq/>"), UseLoopingList},
    {"a looping list to the right", List("Horizontal", "", "<LoopScrollView_Wq/>"), UseLoopingList},
    {"a growing list", List("Vertical", "<ScrollViewIncLoad/>"), UseGrowingList},
    {"a growing list to the right", List("Horizontal", "<ScrollViewIncLoad/>"), UseGrowingList},
    {"a growing list in lines of one", List("Vertical", "<ScrollViewIncLoad/>", "", R"(cellsPerLine="1")"),
     UseGrowingList},
    {"a list of many frames", List("Vertical", kOverFrames.c_str()), UseListOfFrames},
    {"a list of many frames to the right", List("Horizontal", kOverFrames.c_str()), UseListOfFrames},
    {"a list in a screen that opens",
     Format(R"(<Panel/><object name="Frame" template="Prefab/GUI/SlotMachine"><Animator enabled="true"/>
               <ScrollViewUIOrder/><object name="List" layer="GUI">{0}</object></object>)",
            List("Vertical", R"(<ScrollViewAsyncLoadItem PrefabName="Prefab/GUI/Cell"/>)")),
     UseListInAnOpeningScreen},
    {"an endless list",
     R"(<Panel isClipping="true" clipRegion="0 0 600 600"/><BoxCollider size="99999 9999999 0"/><ScrollView/>
        <object name="Grid"><WrapContent/></object>)",
     UseEndlessList},
    {"a slot machine", "SlotMachine", UseReel},
    {"a ticker", "<Panel/><basketballLabel_sender/>", UseTicker},
    {"a preview",
     "<Panel/><Widget width='600' height='900'/><BoxCollider/><AudioSource/><ModelShowItem Rotation='true'/>",
     UsePreview},
    {"previews side by side",
     R"(<Panel/><ModelsShow models="One" widgetTexture="Picture"/><object name="Picture"><TextureWidget/></object>
        <object name="One"><ModelShowItem ModelID="1001"/></object>)",
     UseGroup},
    {"a ranked result", "UIQualifyingNewerResultPanel", UseRankedResult},
    {"a new season", "UINewSeason", WatchAndGoOn},
};

SceneObject& Open(const std::string& screen) {
    if (!screen.starts_with('<')) return OpenScreen(screen);
    AddTemplate("Prefab/GUI/Worn", Format(R"(<object name="Worn" layer="GUI">{0}</object>)", screen));
    return OpenScreen("Worn");
}

TEST(widgets, SurviveBeingHiddenOrDestroyedInAnyState) {
    TestClient client;
    SkipToHall(client);
    AddTemplate("Prefab/GUI/Cell", R"(<object name="Cell"><Widget width="100" height="100"/></object>)");
    MainPlayer& account = MainPlayer::Instance();
    for (const auto& [name, screen, use] : kWidgets) {
        // The first use only counts the states.
        int states = 0;
        for (int when = -1; when < states; ++when) {
            for (const Blow blow : {Blow::Hidden, Blow::Destroyed}) {
                if (when < 0 && blow == Blow::Destroyed) continue;
                SCOPED_TRACE(Format("{0}, {1} in state {2}", name, blow, when));
                client.Note(name);
                account.QualifyingNewerPreScore = 100;
                account.QualifyingNewerScore = 120;
                account.set_QualifyingNewerScoreAfterScream(130);
                const Ref<SceneObject> opened = Open(screen);
                Scenario scenario(client, *opened, blow, when);
                try {
                    scenario.Run(0.05);
                    use(scenario);
                } catch (const IsOver&) {
                    scenario.LetGo();
                }
                if (when < 0) states = scenario.states();
                if (opened) opened->DestroyNow();
                scenario.Run(1);
            }
        }
    }
}

}  // namespace
}  // namespace hc
