// Tests each of the developers' tools with taps and keys. Also tests that none of them exists unless
// TestSetup::isDeveloper is set.
#include <gtest/gtest.h>
#include <imgui.h>
// This header needs imgui.h before it.
#include <imgui_internal.h>

#include <thread>

#include "base/Files.h"
#include "client/account/MainPlayer.h"
#include "client/common/Util.h"
#include "client/debug/CheatHandler.h"
#include "client/debug/experiments/Experiments.h"
#include "client/debug/log/ErrorDisplay.h"
#include "client/debug/log/LoggerNet.h"
#include "client/debug/windows/DebugStreamer.h"
#include "client/debug/windows/HUDFPS.h"
#include "client/debug/windows/SolutionSet.h"
#include "client/net/Links.h"
#include "client/net/sockets/Network.h"
#include "client/session/Client.h"
#include "client/session/match/GameMsgSender.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/UIManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/players/Player.h"
#include "matchcore/terms/Debugger.h"
#include "matchcore/terms/PredefColor.h"
#include "schema/msg/Operations.h"
#include "stage/draw/Mesh.h"
#include "stage/objects/World.h"
#include "stage/render/MeshRenderer.h"
#include "stage/touch/UICamera.h"
#include "standin/accounts/Account.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// A client with the developers' tools. Their windows are drawn by ImGui and aren't scene objects,
// so the paths used for Tap don't reach them. This class finds a control through ImGui's internal
// state and then taps it with a finger like a player, so the touch input is tested along with the
// tool.
class Developer : public TestClient {
public:
    // The accounts are those the platform accepts as game masters. By default there are none, and
    // commands to the platform are refused.
    explicit Developer(std::vector<uint64_t> gmAccounts = {}) : TestClient(SetupWith(std::move(gmAccounts))) {}

    // Taps the control with this label. Moves the keyboard focus to the control to find its position.
    void Click(std::string_view windowName, std::string_view label) {
        // Brings the windows up to date with whatever the test did before, so that a control that
        // has just appeared can be found.
        Frame();
        ImGuiWindow& window = WindowNamed(windowName);
        GImGui->NavWindow = &window;
        // ImGui derives a control's ID from its label and the ID of its window, so the same sum
        // gives the same ID. The label must include its hidden part, as in "##Filter0". A control
        // in a child window has another seed and needs that window's name, such as
        // "Console/Entries".
        GImGui->NavId = ImHashStr(label.data(), label.size(), window.ID);
        GImGui->NavLayer = ImGuiNavLayer_Main;
        // ImGui notes the focused control's rectangle while drawing it, so the position is known
        // only after this frame.
        Frame();
        // Stays false if nothing with this ID was drawn in the frame, so a wrong label ends the
        // test here and no tap lands elsewhere.
        if (!GImGui->NavIdIsAlive) throw MissingError(Format("{0} shows no \"{1}\".", windowName, label));
        TapAt(ImGui::WindowRectRelToAbs(&window, window.NavRectRel[ImGuiNavLayer_Main]).GetCenter());
    }

    // The tap gives the field the focus, which it needs before the characters arrive. They stay in
    // a queue until the next frame. Nothing confirms the text; where that is needed, the caller
    // presses Return or a button.
    void Write(std::string_view windowName, std::string_view field, const char* text) {
        Click(windowName, field);
        ImGui::GetIO().AddInputCharactersUTF8(text);
        Frame();
    }

    // Opens the menu, chooses a tool, and folds the menu again.
    void Choose(std::string_view tool) {
        // Folding is a toggle, so the menu must be folded when this is called. If it were open,
        // this would close it and the tool wouldn't be found.
        FoldMenu();
        Click("Tools", tool);
        FoldMenu();
    }
    void FoldMenu() {
        // ImGui's default for a double click is two clicks within 0.3 s.
        Run(0.4);  // otherwise it would be a double tap
        const ImGuiWindow& menu = WindowNamed("Tools");
        // Aims at the arrow at the left end of the title bar, halfway down its height.
        TapAt({menu.Pos.x + 10, menu.Pos.y + ImGui::GetFrameHeight() / 2});
    }

    // Returns the content of the one file in the data folder whose name ends with `end`.
    std::string SavedFile(std::string_view end, const char* folder = "") const {
        // Takes the first match in no particular order and doesn't look into subfolders, so the
        // ending must fit one file only.
        for (const auto& file : std::filesystem::directory_iterator(home() / folder)) {
            if (file.path().string().ends_with(end)) return ReadFile(file.path()).value();
        }
        throw MissingError(Format("No file ends in {0}.", end));
    }

private:
    // Static, because it runs before the base class is constructed.
    static TestSetup SetupWith(std::vector<uint64_t> gmAccounts) {
        TestSetup wanted{.isDeveloper = true};
        wanted.servers.gmAccounts = std::move(gmAccounts);
        return wanted;
    }

    static ImGuiWindow& WindowNamed(std::string_view name) {
        for (ImGuiWindow* const window : GImGui->Windows) {
            const std::string_view its = window->Name;
            // ImGui keeps closed windows in its list, so only active ones count. It names a child
            // window after its parent and itself and adds an ID, as in "Console/Entries_" and
            // eight digits. The comparison with the underscore finds those without the ID.
            if (window->Active && (its == name || its.starts_with(Format("{0}_", name)))) return *window;
        }
        throw MissingError(Format("There is no window {0}.", name));
    }

    void TapAt(ImVec2 place) {
        // ImGui counts y from the top and the touch input from the bottom. On a screen 720 high, y
        // 100 becomes 620.
        FingerDown(0, {place.x, setup.screen.y - place.y});
        Frame();
        FingerUp(0);
        Frame();
        // ImGui's buttons act on release. One more frame lets the tool show the effect before the
        // test looks.
        Frame();
    }
};

// The reference is good only while the component exists. After a restart of the client it has to
// be fetched again.
template <class T>
T& FindTool() {
    T* const component = World::Instance().FindComponent<T>();
    if (!component) throw MissingError("The tool isn't there.");
    return *component;
}

bool Has(std::string_view text, std::string_view words) {
    return text.find(words) != text.npos;
}

// Waits only until the attempt is decided, not until it succeeds. The last test uses this to see
// the connection refused.
std::unique_ptr<Stream> ConnectToLogPort(TestClient& client) {
    std::unique_ptr<Stream> reader = Network::Current().Connect("127.0.0.1", LoggerNet::logNetPort, AF_INET);
    client.RunUntil([&] { return reader->Advance() != Stream::State::connecting; }, 2, "the log's port");
    return reader;
}

TEST(tools, TheConsoleFiltersSearchesAndSaves) {
    Developer client;
    LogIn(client);
    ErrorDisplay& console = FindTool<ErrorDisplay>();
    client.Picture("console-hidden");
    client.Click("Console edge", "###Edge");
    // While the console is open, the game's own touch handling is off, so taps on the console
    // don't also hit the screen under it.
    EXPECT_FALSE(UICamera::Current()->enabled());

    client.Press(Key::C);
    EXPECT_TRUE(console.list().logs().empty());
    for (const char* line : {"ball in", "ball out", "whistle", "ball ping", "ball lost"}) Debug::Log(line);
    Debug::LogWarning("ball is flat");
    client.Click("Console", "Add Filter");
    client.Write("Console", "##Filter0", "ball");
    client.Press(Key::C);
    EXPECT_GE(console.list().logs().size(), 6u) << "While he types, C is a letter.";
    client.Click("Console", "Add Filter");
    // A filter with "~" drops the lines that contain the word. With both filters, "whistle" and
    // "ball ping" disappear from the list.
    client.Write("Console", "##Filter1", "~ping");

    // Of the lines logged above, only "ball lost" contains this text. With a single hit, the next
    // one must be the same again.
    client.Write("Console", "##Find", "ball l");
    EXPECT_EQ(console.searchHitIndex(), 1);
    client.Click("Console", "Next");
    EXPECT_EQ(console.searchHitIndex(), 1) << "After the last comes the first.";
    client.Picture("console-filter");

    // Both files are saved within one second, so they have the same name.
    client.setup.framesPerSecond = 1000;
    // Starts early in a second, so that both saves fit into what is left of it. The high frame
    // rate shortens the frames that the clicks need.
    client.RunUntil(
        [] {
            return Clock::SystemTime().time_since_epoch() % std::chrono::seconds(1) < std::chrono::milliseconds(100);
        },
        2);
    client.Click("Console", "Save");
    const std::string saved = client.SavedFile(").log");
    EXPECT_TRUE(saved.starts_with("Filters: ball, ~ping, \n\n(")) << saved;
    EXPECT_TRUE(Has(saved, ") ball out\n\n\n") && !Has(saved, "whistle") && !Has(saved, "ball ping")) << saved;
    client.Click("Console", "Clear");
    client.Click("Console", "Save");
    // Nothing but the line with the filters is left, so the second save replaced the file and
    // didn't append to it.
    EXPECT_EQ(client.SavedFile(").log"), "Filters: ball, ~ping, \n\n");
    client.setup.framesPerSecond = 30;

    // Takes away the first filter only. After the restart the other one must still be there, which
    // shows that the settings are stored outside the running client.
    client.Click("Console", "X##Filter0");
    client.Click("Console edge", "###Edge");
    EXPECT_TRUE(UICamera::Current()->enabled());
    client.Picture("console-log-view");
    client.Restart();
    LogIn(client);
    EXPECT_EQ(FindTool<ErrorDisplay>().settings.filters, std::vector<std::string>{"~ping"});
}

TEST(tools, TheConsoleRunsScriptsAndPausesAtTheirErrors) {
    Developer client;
    StartOfflineMatch(client, {.isSeen = false});
    ErrorDisplay& console = FindTool<ErrorDisplay>();
    client.Click("Console edge", "###Edge");
    for (const char* button : {"Clear", "Script", "Error Pause", "###KindL"}) client.Click("Console", button);
    // The blank at the end is on purpose: the history checked below must hold the script without
    // it.
    client.Write("Console", "##Script", "Answer = 6 * 7 ");
    client.Press(Key::Return);
    // The test's scripts share their globals with the console's, so the value set there can be
    // read here.
    EXPECT_EQ(RunScript("return Answer"), "42");
    EXPECT_FALSE(Client::Current()->pause());

    client.log().ExpectError("no such hoop");
    // The call of error isn't a tail call, so the function is still on the stack and its name must
    // appear in the trace.
    client.Write("Console", "##Script", "local function dunk() error('no such hoop') end dunk()");
    client.Click("Console", "E");
    EXPECT_TRUE(Client::Current()->pause());
    EXPECT_EQ(console.settings.scriptHistory.front(), "Answer = 6 * 7");
    // A reference to the console's list, so the checks at the end see the lines logged in the
    // meantime. The iterator into it is used only before more lines are logged.
    const auto& logs = console.list().logs();
    const auto error = std::ranges::find(logs, LogType::Exception, &LogList::Log::type);
    ASSERT_NE(error, logs.end());
    EXPECT_TRUE(Has(error->stackTrace, "dunk")) << error->stackTrace;
    client.Click("Console/Entries", Format("Trace{0}", error->number));
    client.Click("Console", "H");
    client.Picture("console-script");
    // The same button that made errors pause the game also ends the pause.
    client.Click("Console", "Error Pause");
    EXPECT_FALSE(Client::Current()->pause());

    client.log().ExpectError("with a trace of its own");
    Util::LogError("with a trace of its own", "here and there");
    // Lines logged while the console is frozen don't enter its list. The error logged just before
    // must be there with exactly the trace that its caller gave.
    client.Click("Console", "Frozen");
    Debug::LogWarning("unheard");
    client.Frame();
    EXPECT_EQ(std::ranges::count(logs, "\nhere and there", &LogList::Log::stackTrace), 1);
    EXPECT_FALSE(Has(logs.back().log, "unheard"));
}

// Works on the open GM panel. The half second at the end is for the way to the platform and back,
// so callers can check the account right afterwards.
void SendCommand(TestClient& client, std::string_view toggle, std::string_view first, std::string_view second) {
    client.Tap(Format("Commands/{0}", toggle));
    client.Type("Val1", first);
    client.Type("Val2", second);
    client.Tap("UICheat(Clone)/Confirm");
    client.Run(0.5);
}

TEST(tools, TheGMPanelChangesTheAccount) {
    Developer client({standin::kEveryAccount});
    LogIn(client);
    client.FoldMenu();
    client.Picture("menu");
    // Doesn't use Choose, because the picture of the open menu is taken between opening it and
    // choosing the tool.
    client.Click("Tools", "GM panel");
    client.FoldMenu();
    // The list grows as commands arrive, and the reference follows it. The index counts the
    // commands received in this test, so adding one to the test shifts the numbers below it.
    const std::vector<std::string>& heard = client.servers().Heard(msg::MsgID::GMCommondExcuID);
    const auto command = [&](size_t index) { return Decode<msg::GMCommondExcu>(heard.at(index)).commond_str; };

    // Confirms with both fields empty. The negative second value in the command after it is sent
    // as 0.
    client.Tap("UICheat(Clone)/Confirm");
    SendCommand(client, "SetLevel", "9", "-3");
    EXPECT_EQ(command(0), "SetLevel(9,0);") << "Without a first value nothing was sent.";
    EXPECT_EQ(MainPlayer::Instance().Level(), 9u);
    const uint32_t gold = MainPlayer::Instance().Gold();
    SendCommand(client, "AddGoods", "2", "500");
    EXPECT_EQ(MainPlayer::Instance().Gold(), gold + 500);
    client.Tap("Val1");
    // While a field has the focus, N must not act as the shortcut for UICreateTeam. The hall has no such screen, so
    // this would be an error.
    client.Press(Key::N);
    client.Picture("gm-panel");
    SendCommand(client, "WinPoint", "5", "7");
    EXPECT_EQ(command(2), "AddWeekPoint(5,7);");
    SendCommand(client, "SetExp", "12", "0");
    SendCommand(client, "AddQualifyingNewerScore", "34", "0");
    // A copy, taken before all goods are added, since those include experience and would change
    // the value to be checked.
    const msg::PlayerInfo kept = client.servers().account().info;
    EXPECT_EQ(std::pair(kept.exp, kept.qualifying_newer_score), std::pair(12u, 34u));

    client.Tap("AddAllGoods");
    // Five commands were sent above, and the button sends one more for each of 452 goods. Their
    // number and the one at index 346 depend on the goods table and change with it.
    client.RunUntil([&] { return heard.size() == 5 + 452; }, 10, "all goods");
    EXPECT_EQ(command(5 + 346), "AddGoods(4024, 9999)");
    client.RunUntil([&] { return MainPlayer::Instance().Gold() == gold + 500 + 99999; }, 10, "the gold");
    CloseLevelUp(client);  // the goods include experience

    // Passing a section also opens the next one: after 101 is completed, the chapter has an entry
    // for 102.
    SendCommand(client, "PassCareer", "1", "101");
    const std::vector<msg::SectionProto> sections = client.servers().account().extra().chapters.at(0).sections;
    EXPECT_TRUE(sections.at(0).is_complete);
    EXPECT_EQ(sections.at(1).id, 102u);

    client.Tap("DisplayLog");
    EXPECT_FALSE(ErrorDisplay::IsEnabled());
    client.Tap("CloseBtn");
    client.RunUntilGone("UICheat(Clone)");
}

// Tries an empty list and a list with only some other account. The command goes straight to the
// platform without the panel, so it is the platform that must refuse it.
TEST(tools, ThePlatformObeysOnlyItsGameMasters) {
    for (const std::vector<uint64_t>& masters : {std::vector<uint64_t>{}, {4711}}) {
        Developer client(masters);
        LogIn(client);
        Links::Instance().SendToPlatform(msg::MsgID::GMCommondExcuID,
                                         msg::GMCommondExcu{.commond_str = "SetLevel(9,0);"});
        // Waiting for the refusal matters: before the command arrives, the level would be 1 in any
        // case and the check would prove nothing.
        client.RunUntil([&] { return client.log().Count("isn't a game master") == 1; }, 2, "the refusal");
        EXPECT_EQ(client.servers().account().info.level, 1u);
    }
}

TEST(tools, DebugDrawingAndWatchersWorkInRunningMatch) {
    using IM::Number;
    Developer client;
    GameMatch& match = StartOfflineMatch(client);
    Debugger& debugger = Debugger::Instance();
    debugger.DrawSphere("Marker", {}, PredefColor::Red, 1);
    // The tool for shapes isn't chosen yet, so drawing must leave nothing in the scene.
    EXPECT_FALSE(World::Instance().Find("Marker"));

    for (const char* tool : {"Shapes and messages", "Frame rate", "Watchers"}) client.Choose(tool);
    RunUntilPlaying(client);
    // The condition also does work: each time it is checked, the computer gets to steer, so that
    // the match goes on and produces messages.
    const auto isAllShown = [&] {
        LetComputerSteer(match);
        return FindTool<HUDFPS>().showFps() && !FindTool<DebugStreamer>().displayText().empty();
    };
    client.RunUntil(isAllShown, 60, "the frame rate and a message of the match");
    RunUntilPlaying(client);
    EXPECT_EQ(FindTool<HUDFPS>().sFPS(), "30.0");
    const IM::Vector3 feet = match.GetMainRole(MainPlayer::Instance().AccountID())->position();
    const IM::Vector3 way = {Number::zero, Number::two, Number::zero};
    debugger.DrawSphere("Marker", {}, PredefColor::Red, 1);
    // The name is the same as in the call before. The existing sphere must move, and it is then
    // found at y 2 and not at the origin.
    debugger.DrawSphere("Marker", feet + way + IM::Vector3::right, PredefColor::Magenta, 0.3f);
    debugger.DrawVector("Way", feet + IM::Vector3::right, way, PredefColor::Cyan, 0.1f);
    const Transform& cylinder = World::Instance().Find("Way")->transform;
    // The vector is 2 long and starts at the feet, on the ground. The cylinder for it has scale 1,
    // because its mesh is two units high, and its centre is halfway up, at y 1.
    EXPECT_NEAR(cylinder.localScale().y, 1, 0.01);
    EXPECT_NEAR(cylinder.position().y, 1, 0.01);
    EXPECT_NEAR(World::Instance().Find("Marker")->transform.position().y, 2, 0.01);
    client.Frame();
    client.Picture("shapes-and-watchers");

    client.Click("Watchers", "Save");
    const std::string watchers = client.SavedFile(").log");
    for (const char* section : {"m_StateMachine.Update ", "Player.GameLateUpdate ", "PlayGround.GetArea "})
        EXPECT_TRUE(Has(watchers, section)) << section;
    // Choosing a tool a second time closes it. The first three go away here, with the shapes they
    // drew, and the flights open.
    for (const char* tool : {"Shapes and messages", "Frame rate", "Watchers", "Shot flights"}) client.Choose(tool);
    EXPECT_FALSE(World::Instance().Find("Way"));

    SolutionSet& flights = FindTool<SolutionSet>();
    RunUntilPlaying(client);
    client.Frame();
    EXPECT_FALSE(flights.sector.empty());
    EXPECT_TRUE(World::Instance().Find("Gizmos"));
    client.Picture("flights");
    for (const char* tool : {"Shot flights", "Shot sector"}) client.Choose(tool);
    client.Click("Shot sector", "isForward");
    EXPECT_TRUE(match.shootSimulation.isForward);
    for (const char* tool : {"Shot sector", "Sectors of the AI", "Scene"}) client.Choose(tool);
    EXPECT_TRUE(World::Instance().Find("audiencesShadow"));
    // The braces belong to the label as it stands and aren't filled in. ImGui takes the ID only
    // from the part after "###", so the visible text doesn't matter.
    for (const char* tick : {"###{0}观众", "###{0}观众影子"}) client.Click("TestScene", tick);
    EXPECT_FALSE(World::Instance().Find("audiencesShadow"));
    client.Picture("sectors-and-scene");
    client.Choose("Simple console");
    client.Run(2);
    client.Picture("simple-console");
}

TEST(tools, ShotFlightWindowAppliesEditedSettings) {
    Developer client;
    const ShootSimulation& simulation = StartOfflineMatch(client, {.isSeen = false}).shootSimulation;
    client.Choose("Shot flights");
    FlightSettings& settings = FindTool<SolutionSet>().settings;
    EXPECT_EQ(simulation.H0, ShootSimulation().H0) << "Nothing is pushed until it is edited.";
    // Changes the window's settings directly, which alone has no effect on the match. The clicks
    // below count as an edit and push all settings at once.
    settings.xFixed = 1.5f;
    for (const char* tick : {"isAddMiddleState", "isOpenIn"}) client.Click("Shot flights", tick);
    // The match calculates with fixed-point numbers of 1024 steps per unit, and 1.5 times 1024 is
    // 1536.
    EXPECT_EQ(simulation.xFixed.raw, 1536);
    EXPECT_FALSE(settings.isOpenIn) << "Only a shot that succeeds goes in.";
    // After success is ticked, a shot may go in, but in one way only: ticking isOpenIn takes back
    // isBounceIn.
    for (const char* tick : {"success", "isBounceIn", "isOpenIn"}) client.Click("Shot flights", tick);
    EXPECT_TRUE(simulation.isSuccess && simulation.isOpenIn && !simulation.isBounceIn);
    client.Click("Shot flights", "success");
    client.Frame();
    EXPECT_FALSE(simulation.isSuccess || simulation.isOpenIn);
    EXPECT_EQ(simulation.FallInCount, 100);
}

// Runs a match to its end and sums up its state in one number, so that two runs can be compared.
// With plays set, the test steers; without it, no input is sent and the moves have to come from
// the replay.
uint64_t DigestAtEnd(TestClient& client, bool plays) {
    const GameMatch& match = RunUntilBegun(client);
    int frame = 0;
    const auto isOver = [&] {
        // The input depends on nothing but the frame count. The direction changes every 20 frames
        // in steps of 7 out of 24, which passes through all 24: frames 0 to 19 give 0, frames 20
        // to 39 give 7, and frame 100 gives 35 % 24 = 11, along with a shot.
        if (plays)
            GameMsgSender::SendInput(InputDirection{frame / 20 * 7 % 24},
                                     frame % 100 == 0 ? Command::Shoot : Command::None);
        ++frame;
        return MatchMsgCenter::Instance().isMatchOver();
    };
    client.RunUntil(isOver, 900, "the match's end");
    return DigestOf(match);
}

TEST(tools, TheReplayMenuSavesAMatchAndPlaysItAgain) {
    Developer client;
    SkipToHall(client);
    client.Choose("Replays");
    AnnounceOfflineMatch(client, {.seconds = 30, .isSeen = false});
    const uint64_t live = DigestAtEnd(client, true);
    client.Click("Replays", "Save");
    // Leaves the finished match, so that the replay starts from the saved file and not from what
    // is still in memory.
    Client::Current()->Reset();
    client.Click("Replays", "Load");
    client.Picture("replay-menu");
    client.Click("Replays", "Replay");
    // Equal digests mean that the replay reached the same final state without any input from the
    // test.
    EXPECT_EQ(DigestAtEnd(client, false), live);
    client.Note(Format("digest {0}", live));
}

TEST(tools, TheLogGoesToItsFileAndItsPort) {
    Developer client;
    LogIn(client);
    const std::unique_ptr<Stream> reader = ConnectToLogPort(client);
    Debug::LogWarning("for whoever reads");
    std::string heard;
    // The line may arrive in pieces, so the text received is collected over all checks and
    // searched as a whole.
    client.RunUntil([&] { return Has(heard += reader->Receive(), "\nfor whoever reads\n"); }, 5, "the line");
    // This line was logged before the reader connected, so the port must also deliver the earlier
    // log.
    EXPECT_TRUE(Has(heard, "\nStarting: tables\n"));
    const std::string file = client.SavedFile(".txt", "marllog");
    EXPECT_TRUE(file.starts_with(std::string(40, '=') + "启动时间："));
    EXPECT_TRUE(Has(file, "\n[Warning][") && Has(file, "] for whoever reads \n"));

    // The keys write their files only after this tool has been chosen.
    client.Choose("Table keys P C H M G O");
    for (const Key key : {Key::P, Key::G, Key::O}) client.Press(key);
    EXPECT_TRUE(client.SavedFile("ConfigMemory.txt").starts_with("Memory usage"));
}

TEST(tools, ErrorsOfEveryThreadReachTheMatchsTrace) {
    Developer client;
    MatchTracer& tracer = *StartOfflineMatch(client, {.isSeen = false}).tracer;
    tracer.enabled = true;
    client.log().ExpectError("for the trace");
    Debug::LogWarning("not for the trace");
    Debug::LogError("for the trace");
    // Joined before the trace is assembled, so the other thread's error is certain to have been
    // logged by then.
    std::thread([] { Debug::LogException(Error("for the trace")); }).join();
    client.Frame();
    tracer.Assemble();
    for (const TraceType type : {TraceType::LogError, TraceType::LogException}) {
        const auto isOfType = [&](const auto& entry) {
            // The lower 16 bits of the entry hold its type and the rest the frame.
            return static_cast<TraceType>(entry.frame_and_type & 0xFFFF) == type;
        };
        // Exactly one of each: the error of this thread and the exception of the other. The
        // warning isn't expected in either count.
        EXPECT_EQ(std::ranges::count_if(tracer.traceData().trace_data, isOfType), 1) << Format("{0}", type);
    }
    EXPECT_TRUE(Has(client.SavedFile(".txt", "marllog"), "][0] for the trace")) << "No frame is another thread's.";
}

TEST(tools, FrameRateDisplayIsHiddenBelowFiveFps) {
    Developer client;
    LogIn(client);
    client.Choose("Frame rate");
    const HUDFPS& rate = FindTool<HUDFPS>();
    // Nothing is shown until ten samples have been taken, and after nine seconds the tenth is
    // still due.
    client.Run(9);
    EXPECT_FALSE(rate.showFps());
    client.RunUntil([&] { return rate.showFps(); }, 2, "the tenth sample");
    client.setup.framesPerSecond = 4;
    // Five frames at 4 per second, enough for a new sample. The rate is still calculated then,
    // only its display is off.
    client.Run(1.25);
    EXPECT_EQ(rate.sFPS(), "4.0");
    EXPECT_FALSE(rate.showFps());
}

TEST(tools, ExperimentsScrollTileDrawChartAndPinModel) {
    TestClient client;
    client.RunUntilScene("Startup");
    SceneObject& tile = SceneObject::Create("Tile");
    tile.AddComponent<DBG_1>().set_y(7);
    SceneObject& figure = SceneObject::Create("Figure");
    Transform& root = SceneObject::Create("root", &figure).transform;
    figure.AddComponent<AnimationBlenderTester>();
    // Moves the child away from its origin. The tester must put it back within one frame.
    root.set_localPosition({1, 2, 3});
    client.Frame();
    EXPECT_EQ(root.localPosition(), Vector3());
    EXPECT_EQ(tile.transform.localPosition(), (Vector3{1279, 7, 0}));
    // Close to the left end of its way. The next frame takes the tile past it, and it starts again
    // at the right end, at 1280.
    tile.transform.set_localPosition({-1279.5f, 7, 0});
    client.Frame();
    EXPECT_EQ(tile.transform.localPosition().x, 1280);

    figure.AddComponent<gameTest>();
    const Mesh& radar = *figure.Find("DrawWithMesh")->GetComponent<MeshRenderer>()->mesh;
    // The centre and six corners. The corners begin at index 1, so the last triangle has to use
    // that index again to meet the first.
    ASSERT_EQ(radar.vertices.size(), 7u);
    EXPECT_NEAR(radar.vertices[2].position.y, 210, 0.01) << "The second corner points straight up.";
    EXPECT_EQ(std::ranges::count(radar.indices, 1u), 2) << "The last triangle closes the shape.";
}

TEST(tools, ToolsDontExistWithoutDeveloperOption) {
    TestClient client;
    LogIn(client);
    // Refused, and not merely silent: without the option nothing listens on the port.
    EXPECT_EQ(ConnectToLogPort(client)->Advance(), Stream::State::refused);
    EXPECT_FALSE(std::filesystem::exists(client.home() / "marllog"));

    // Tries everything that would open a tool: keys, both buttons of the mouse, the screen's edge, a drag with two
    // fingers.
    for (const Key key : {Key::C, Key::N, Key::O}) client.Press(key);
    for (const Key key : {Key::MouseLeft, Key::MouseRight}) client.SetKey(key, true);
    // Both fingers start at the left edge of the screen, where the console is opened, and then
    // move 100 down together.
    for (const int finger : {0, 1}) client.FingerDown(finger, {5, 400});
    client.Frame();
    for (const int finger : {0, 1}) client.FingerMove(finger, {5, 300});
    client.Frame();

    // Tries what a script or an update could do: components by name, the panel's template, the table's switch.
    SceneObject& object = SceneObject::Create("Of a script");
    for (const char* name : {"DeveloperTools", "ErrorDisplay", "GuiConsole", "MatchReplayMenu", "ClientGame.TestScene",
                             "HUDFPS", "SolutionSet", "ConfigTest"}) {
        // Asking for a tool by name must end like asking for a name that doesn't exist.
        EXPECT_THROW(object.AddComponent(name), MissingError) << name;
    }
    // The panel's template can be created, as it is part of the game's data. The check below makes
    // sure that it comes without the component that would send commands.
    ASSERT_TRUE(UIManager::Current()->CreateUI("UICheat"));
    Debugger& debugger = Debugger::Instance();
    debugger.EnableDebugMsg = true;
    debugger.Reset();
    debugger.SetMessage("a message");
    debugger.DrawSphere("Marker", {}, PredefColor::Red, 1);
    // Gives everything tried above a few frames to appear before the scene is searched.
    client.Run(0.1);

    EXPECT_FALSE(World::Instance().FindComponent<CheatHandler>());
    EXPECT_FALSE(World::Instance().Find("Marker"));
    EXPECT_FALSE(World::Instance().Find("Developer windows"));
}

}  // namespace
}  // namespace hc
