// Plays matches between persons under real conditions. Every client is a process with the machine's clock, threads and
// sockets, so each match takes its real time, half a minute. The clients meet through the program `standin`, over a bad
// network.
#include <gtest/gtest.h>

#include <algorithm>
#include <iostream>
#include <list>
#include <random>
#include <set>

#include "base/Files.h"
#include "base/Find.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "base/digest/Md5.h"
#include "base/zip/Zip.h"
#include "client/account/MainPlayer.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/common/Texts.h"
#include "client/net/Links.h"
#include "client/session/Client.h"
#include "client/session/match/GameMsgSender.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/SyncCheck.h"
#include "client/session/match/TurnController.h"
#include "headless/DataFolder.h"
#include "headless/TraceDifference.h"
#include "schema/Converter.h"
#include "schema/msg/MatchResults.h"
#include "schema/msg/MatchTrace.h"
#include "schema/msg/Matching.h"
#include "schema/msg/Rooms.h"
#include "standin/StandIns.h"
#include "standin/accounts/AccountStore.h"
#include "tests/base/TemporaryFolder.h"
#include "tests/net/OwnNetworks.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Process.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

using enum msg::MsgID;
namespace fs = std::filesystem;

// Seconds to wait for anything. They are generous, for a busy machine.
constexpr double kTimeout = 180;
constexpr double kFrameRates[] = {30, 60, 12, 45, 20, 90};

// ---- one person, inside his own process

class Person {
public:
    Person(size_t number, const std::string& server) : m_client(SetupFor(server)), m_random(number + 1) {
        m_client.RunUntilShown("FBLogin", kTimeout);
        SignIn(m_client, Format("person{0}@example.org", number), "jump shot");
        const auto isNew = [this] { return m_client.IsShown(In("UIWelcome")); };
        const auto hasCaptain = [] { return MainPlayer::Instance().CaptainID() != 0; };
        m_client.RunUntil([&] { return isNew() || hasCaptain(); }, kTimeout, "the entry");
        if (isNew()) {
            m_client.Type("Form/Name", NameOf(number));
            m_client.Tap("Form/Start");
            m_client.RunUntil(hasCaptain, kTimeout, "the captain");
        }
        m_view = &UseHeadlessPresenter();
        m_client.RunUntilScene(GlobalConst::SCENE_HALL, kTimeout);
        m_client.setup.framesPerSecond = kFrameRates[number];
    }

    void OpenRoom(size_t persons) {
        Send(CreateRoomReqID,
             msg::CreateRoomReq{.match_type = msg::MatchType::MT_NORMAL, .league_type = msg::LeagueType::LT_ROOM});
        Process::Say("room " + *Await<msg::CreateRoomResp>(CreateRoomRespID).room_info->id);
        for (msg::NotifyRoomUser room; room.home_info.size() + room.away_info.size() < persons;) {
            room = Await<msg::NotifyRoomUser>(NotifyRoomUserID);
        }
        Send(StartMatchReqID, msg::StartMatchReq{});
        ChooseRole();
    }
    void JoinRoom(const std::string& room) {
        Send(JoinRoomReqID, msg::JoinRoomReq{.room_id = room, .invite_source = msg::RoomInviteSource::RIS_WORLD});
        ChooseRole();
    }

    // ---- the same through the hall's screens

    static std::string NameOf(size_t number) { return Format("Person {0}", number); }
    void OpenRoomInHall() { OpenFromHall(m_client, "Room", "UIRoom"); }
    // Invites a player, and waits until he has taken this seat.
    void Invite(const std::string& name, const std::string& seat) {
        m_client.Tap("Away/Seat3");  // it stays free until the last player joins
        m_client.Type(In("RoomInvite", "Window/Name"), name);
        m_client.Press(Key::Return);
        AwaitSeat(name, seat);
    }
    void AwaitSeat(const std::string& name, const std::string& seat) {
        const std::string label = seat + "/Name";
        m_client.RunUntil([&] { return m_client.IsShown(label) && m_client.TextOf(label) == name; }, kTimeout, label);
    }
    void Tap(const std::string& path) {
        m_client.RunUntilShown(path, kTimeout);
        m_client.Tap(path);
    }
    // Returns the names of his team in the match, in alphabetical order.
    std::string TeamInMatch() {
        Tap(In("UISelectRole", "Ready"));
        RunUntilBegun(m_client, kTimeout);
        const std::vector<msg::PlayerData>& people =
            MatchMsgCenter::Instance().notifyGameStart()->match_data->role_players;
        const uint32_t side = FindBy(people, &msg::PlayerData::name, MainPlayer::Instance().Name())->is_home_field;
        std::set<std::string> names;
        for (const msg::PlayerData& person : people) {
            if (person.is_home_field == side) names.insert(person.name);
        }
        std::string team;
        for (const std::string& name : names) team += name + ", ";
        return team;
    }

    // Plays until `isEnough` returns true, and presses something all the time.
    GameMatch& PlayUntil(const std::function<bool(const GameMatch&)>& isEnough) {
        GameMatch& match = RunUntilBegun(m_client, kTimeout);
        const auto play = [&] {
            if (Clock::Seconds() >= m_nextPress) Press();
            return isEnough(match);
        };
        m_client.RunUntil(play, kTimeout, "the match");
        return match;
    }
    GameMatch& PlayUntilTurn(int32_t turn) {
        return PlayUntil([=](const GameMatch& match) { return match.curTurnID >= turn; });
    }

    // Plays on until `isFree` returns true. Meanwhile the client reports no result, so the match stays open.
    void HoldOn(const std::function<bool()>& isFree) {
        m_view->holdsResult = true;
        PlayUntil([&](auto&) { return isFree(); });
        m_view->holdsResult = false;
    }

    // Plays to the end, and sends the test a digest for each sync check. Then the platform's result must have the
    // match's score.
    void PlayToEnd() {
        const GameMatch& match = PlayUntil([](const GameMatch& played) { return played.over; });
        const SyncCheck& check = *TurnController::Instance().syncCheck();
        std::string seen;
        for (int32_t turn = match.turnCheckInterval; turn <= match.curTurnID; turn += match.turnCheckInterval) {
            seen += Md5Text(Encode(*check.GetTurnCheckData(static_cast<uint32_t>(turn)))).substr(0, 7) + ' ';
        }
        Process::Say("seen " + seen);
        m_client.RunUntil([] { return MatchMsgCenter::Instance().exitGameResp(); }, kTimeout, "the result");
        EXPECT_FALSE(check.outsyncFrame());
        EXPECT_FALSE(MainPlayer::Instance().inPvpJoining);
        const msg::ExitGameResp& result = *MatchMsgCenter::Instance().exitGameResp();
        EXPECT_EQ(result.home_score, static_cast<uint32_t>(match.m_homeScore()));
        EXPECT_EQ(result.away_score, static_cast<uint32_t>(match.m_awayScore()));
    }

    void FindRankedMatch() { SearchRankedMatch(m_client); }

    // Stays on the screen for longer than the client needs to follow a change of network. It mustn't follow this one.
    void IgnoreChangeOfNetwork(const std::function<void()>& change, double seconds = 3) {
        m_client.log().Clear();
        change();
        m_client.Run(seconds);
        EXPECT_EQ(m_client.log().Count("Change of network"), 0u);
    }

    // Makes a change, and plays until the client has connected to the match again. Then it must have noticed the change
    // itself, and not only that no turns arrive.
    void FollowChangeOfNetwork(const std::function<void()>& change) {
        TestLog& log = m_client.log();
        log.Clear();
        change();
        PlayUntil([&](auto&) { return log.Count("eGameServer connected") > 0; });
        EXPECT_GT(log.Count("Change of network"), 0u);
    }

    void FindNoWayIn() {
        SearchRankedMatch(m_client);
        m_client.RunUntilShown("PopupMessage", 30);
        EXPECT_EQ(m_client.TextOf("PopupMessage/Window/Message"), CommonFunction::GetConstString("MATCH_OUT_OF_REACH"));
    }

    void ExpectVersionMismatch() {
        m_client.log().ExpectError("Client version mismatched");
        m_client.RunUntilShown("PopupMessage", kTimeout);
        EXPECT_EQ(m_client.TextOf("PopupMessage/Window/Message"),
                  CommonFunction::GetConstString("MATCH_OTHER_VERSION") +
                      std::to_string(ClientStatus::Instance().svnVersion));
        EXPECT_EQ(CurrentMatch()->curTurnID, 0);
        m_client.Tap("PopupMessage/Window/OK");
        m_client.RunUntil([] { return !CurrentMatch(); }, kTimeout, "the way out");
    }

    // Plays until a desync is found, and then for three more checks, in which no second archive may be written.
    void PlayUntilDesync(const fs::path& archives) {
        m_client.log().ExpectError("发生不同步");
        const GameMatch& match =
            PlayUntil([](auto&) { return TurnController::Instance().syncCheck()->outsyncFrame().has_value(); });
        PlayUntilTurn(match.curTurnID + 3 * match.turnCheckInterval);
        fs::copy(m_client.home() / "MatchTrace", archives);
    }

private:
    static TestSetup SetupFor(const std::string& server) {
        return {.framesPerSecond = 200,  // high until the hall, because one table is read per frame
                .firstScene = "Startup",
                .serverConfig = Format("http://{0}/resourcelist\nhttp://{0}/serverlist\nhttp://{0}/serverinfo", server),
                .isInRealTime = true};
    }

    template <class T>
    static void Send(msg::MsgID id, T message) {
        message.acc_id = MainPlayer::Instance().AccountID();
        Links::Instance().SendToPlatform(id, message);
    }
    template <class T>
    T Await(msg::MsgID id) {
        std::optional<T> message;
        const Subscription ear = Links::Instance().platHandler.RegisterHandler(
            id, [&](const PackPtr& pack) { message = pack->Deserialize<T>(); });
        m_client.RunUntil([&] { return message.has_value(); }, kTimeout, Format("{0}", id));
        return *message;
    }

    void ChooseRole() {
        const std::vector<uint32_t> roles = Await<msg::NotifyMatchInfo>(NotifyMatchInfoID).role_list;
        Send(SelectFightRoleID, msg::SelectFightRole{.flag = 1, .role_id = roles.at(m_random() % roles.size())});
    }

    void Press() {
        constexpr Command kCommands[] = {Command::None, Command::None, Command::Shoot, Command::Pass, Command::Steal};
        const auto direction = static_cast<InputDirection>(m_random() % 24);
        GameMsgSender::SendInput(direction, kCommands[m_random() % std::size(kCommands)]);
        m_nextPress = Clock::Seconds() + 0.3;
    }

    TestClient m_client;
    TestPresenter* m_view = nullptr;
    std::minstd_rand m_random;
    double m_nextPress = 0;
};

// ---- the test, which only starts the persons and compares what they report

class online : public testing::Test {
protected:
    using Part = std::function<void(Person& person, size_t number)>;
    enum class Way { streams, datagrams };

    ~online() override { persons.clear(); }

    void Serve(std::vector<std::string> options) {
        options.insert(options.end(), {"--port", "0", "--skip-introduction"});
        m_server = serverProcess.emplace("standin", options)
                       .Await("To play on these servers, start the game with --server ", kTimeout);
    }

    void Meet(size_t count, Way way, const Part& play, const std::string& seconds = "5") {
        // These persons press at random, and may never score. So the overtime must be short, too.
        std::vector<std::string> options = {"--match-seconds", seconds, "--overtime-seconds", seconds, "--loss", "20",
                                            "--delay",         "150",   "--jitter",           "50"};
        if (way == Way::streams) options.push_back("--streams");
        Serve(std::move(options));

        Start(0, [&](Person& person, size_t number) {
            person.OpenRoom(count);
            play(person, number);
        });
        const std::string room = persons.front().Await("room ", kTimeout);
        while (persons.size() < count) {
            Start(persons.size(), [&](Person& person, size_t number) {
                person.JoinRoom(room);
                play(person, number);
            });
        }
    }

    void Start(size_t number, const Part& part) {
        persons.emplace_back([&] {
            // A process that is killed can't delete its data folder. So the data folder is created in the test's own
            // folder, which the test deletes.
            setenv("TMPDIR", folder.path().c_str(), 1);
            Person person(number, m_server);
            part(person, number);
        });
    }

    // Starts a client on a device whose connections survive when it begins to prefer another network.
    void StartOverWifi(const std::function<void(Person& person, const OwnNetworks& device)>& part) {
        persons.emplace_back([&] {
            const OwnNetworks device;
            device.Connect(OwnNetworks::wifi);
            const standin::Options options{.address = OwnNetworks::kServer, .skipsIntroduction = true};
            const auto servers = device.AtServers([&] {
                OwnNetworks::AcceptAnyAddress();
                return std::make_unique<standin::StandIns>(options);
            });
            Person person(0, Format("{0}:{1}", OwnNetworks::kServer, options.port));
            part(person, device);
        });
    }

    // A slow client may have played a turn or two beyond the end, so only the checks that all have are compared.
    void ExpectAllToAgree() {
        std::vector<std::string> seen;
        for (Process& person : persons) {
            seen.push_back(person.Await("seen ", kTimeout));
            person.Join(kTimeout);
            std::cout << "seen " << seen.back() << '\n';
        }
        const size_t common = std::ranges::min(seen, {}, &std::string::size).size();
        EXPECT_GE(common / 8, 5u) << "A check for each second of play, at least.";
        for (const std::string& one : seen) EXPECT_EQ(one.substr(0, common), seen.front().substr(0, common));
    }

    // Kills the last person's process during play, and starts it again. The match stays open until he is back.
    void PlayWithACrash(size_t count, Way way) {
        const fs::path isBack = folder / "back";
        const auto play = [&](Person& person, size_t number) {
            if (number == count - 1) {
                person.PlayUntilTurn(100);
                Process::Say("playing");
            }
            person.HoldOn([&] { return fs::exists(isBack); });
            person.PlayToEnd();
        };
        Meet(count, way, play, "12");
        persons.back().Await("playing", kTimeout);
        persons.pop_back();
        Start(count - 1, [&](Person& person, size_t) {
            person.PlayUntilTurn(1);
            WriteFile(isBack, "");
            person.PlayToEnd();
        });
        ExpectAllToAgree();
    }

    // Suspends the guest's process during play, as if his machine slept. The host keeps the match open until the guest
    // is awake.
    void PlayWithSuspension(Way way, double seconds) {
        const fs::path isAwake = folder / "awake";
        const auto play = [&](Person& person, size_t number) {
            if (number == 1) {
                person.PlayUntilTurn(100);
                Process::Say("playing");
            } else {
                person.HoldOn([&] { return fs::exists(isAwake); });
            }
            person.PlayToEnd();
        };
        Meet(2, way, play, "12");
        persons.back().Await("playing", kTimeout);
        persons.back().Suspend(seconds);
        WriteFile(isAwake, "");
        ExpectAllToAgree();
    }

    static void PlayToEnd(Person& person, size_t) { person.PlayToEnd(); }

    const TemporaryFolder folder;
    std::list<Process> persons;
    std::optional<Process> serverProcess;

private:
    std::string m_server;
};

TEST_F(online, TwoPlayersStayInSyncOverUdp) {
    Meet(2, Way::datagrams, PlayToEnd);
    ExpectAllToAgree();
}

TEST_F(online, SixPlayersStayInSyncOverTcp) {
    Meet(6, Way::streams, PlayToEnd);
    ExpectAllToAgree();
}

TEST_F(online, PlayerRejoinsMatchOfTwoOverTcpAfterCrash) {
    PlayWithACrash(2, Way::streams);
}

TEST_F(online, PlayerRejoinsMatchOfSixOverUdpAfterCrash) {
    PlayWithACrash(6, Way::datagrams);
}

TEST_F(online, PlayerCatchesUpOverUdpAfterSuspension) {
    PlayWithSuspension(Way::datagrams, 20);
}

// Ann's three friends and Bob's three come one after the other, so that both teams are mixed and full. Ann's second
// player and Bob's second change places.
TEST_F(online, SixFriendsPlayInTheirTeams) {
    const std::vector<std::string> seats = {"Home/Seat1", "Away/Seat1", "Home/Seat2",
                                            "Away/Seat2", "Home/Seat3", "Away/Seat3"};
    const auto play = [&](Person& person, size_t number) {
        GlobalConst::Instance().IS_GUIDE = false;  // a guide would hide the invitation
        Process::Say("ready");
        if (number == 0) {
            person.OpenRoomInHall();
            for (size_t friendly = 1; friendly < seats.size(); ++friendly) {
                person.Invite(Person::NameOf(friendly), seats[friendly]);
            }
            person.AwaitSeat(Person::NameOf(1), "Home/Seat2");
            person.Tap(In("UIRoom", "Start"));
        } else {
            person.Tap("PopupMessage3/Window/OK");
            if (number == 1) {
                person.AwaitSeat(Person::NameOf(5), seats[5]);
                person.Tap(seats[4]);
            }
            if (number == 4) person.Tap("SeatQuestion/Window/OK");
        }
        Process::Say("team " + person.TeamInMatch());
    };
    Serve({});
    for (size_t number = seats.size(); number-- > 0;) {
        Start(number, play);
        persons.back().Await("ready", kTimeout);
    }
    std::vector<std::string> teams;
    for (Process& person : persons) teams.push_back(person.Await("team ", kTimeout));
    std::ranges::reverse(teams);  // the host has come last
    for (const size_t number : {1, 2}) EXPECT_EQ(teams[number], teams[0]);
    for (const size_t number : {4, 5}) EXPECT_EQ(teams[number], teams[3]);
    EXPECT_NE(teams[0], teams[3]);
}

TEST_F(online, MatchFollowsTheBetterNetwork) {
    if (!OwnNetworks::AreAllowed()) GTEST_SKIP() << "This user can't create networks.";
    persons.emplace_back([] {
        const OwnNetworks device;
        device.Connect(OwnNetworks::wifi);
        device.Connect(OwnNetworks::cable);
        const standin::Options options{.address = OwnNetworks::kServer, .skipsIntroduction = true};
        const auto servers = device.AtServers([&] { return std::make_unique<standin::StandIns>(options); });
        Person person(0, Format("{0}:{1}", OwnNetworks::kServer, options.port));
        person.FindRankedMatch();
        person.PlayUntilTurn(20);
        person.FollowChangeOfNetwork([&] { device.Disconnect(OwnNetworks::cable); });
        person.FollowChangeOfNetwork([&] { device.Connect(OwnNetworks::cable); });
        person.FollowChangeOfNetwork([&] { device.Connect(OwnNetworks::vpn); });
    });
    persons.front().Join(kTimeout);
}

// His connection to the platform has survived over Wi-Fi, but the match uses the cable.
TEST_F(online, MatchFollowsTheDeviceBackToItsFirstNetwork) {
    if (!OwnNetworks::AreAllowed()) GTEST_SKIP() << "This user can't create networks.";
    StartOverWifi([](Person& person, const OwnNetworks& device) {
        person.IgnoreChangeOfNetwork([&] { device.Connect(OwnNetworks::cable); }, 11);
        person.FindRankedMatch();
        person.IgnoreChangeOfNetwork([&] { person.PlayUntilTurn(60); });
        person.FollowChangeOfNetwork([&] { device.Disconnect(OwnNetworks::cable); });
    });
    persons.front().Join(kTimeout);
}

TEST_F(online, RoomOutlastsTheStartOfABetterNetwork) {
    if (!OwnNetworks::AreAllowed()) GTEST_SKIP() << "This user can't create networks.";
    StartOverWifi([](Person& person, const OwnNetworks& device) {
        person.OpenRoomInHall();
        person.IgnoreChangeOfNetwork([&] { device.Connect(OwnNetworks::cable); });
    });
    persons.front().Join(kTimeout);
}

TEST_F(online, RelayUnreachableOverUdpShowsMessageWithinThirtySeconds) {
    Serve({"--loss", "100"});
    Start(0, [](Person& person, size_t) { person.FindNoWayIn(); });
    persons.front().Join(kTimeout);
}

// Whoever starts the servers in the wrong folder must notice it before his friends have new clubs there.
TEST_F(online, ServersPrintFolderOfAccountsAndWhetherThereAreAny) {
    const fs::path home = fs::canonical(folder.path()) / "accounts";
    for (int start = 0; start < 2; ++start) {
        Serve({"--home", home});
        EXPECT_EQ(serverProcess->Await("There are no accounts yet in ", kTimeout), home);
    }
    serverProcess.reset();
    standin::AccountStore(home / "accounts.sqlite").Save({.acc_id = 1, .name = "Ann"});
    Serve({"--home", home});
    EXPECT_EQ(serverProcess->Await("The accounts are in ", kTimeout), home);
}

TEST_F(online, ChangedTableShowsVersionMismatchInsteadOfMatch) {
    const fs::path changed = folder / "data";
    fs::create_directory(changed);
    for (const fs::path& file : fs::directory_iterator(fs::canonical(DataFolder::DefaultFolder()))) {
        fs::create_symlink(file, changed / file.filename());
    }
    const std::string table = ReadFile(changed / "ArticleStrength.txt").value();
    // Removes the symbolic link first. Otherwise WriteFile() would follow it, and change the game's own table.
    fs::remove(changed / "ArticleStrength.txt");
    WriteFile(changed / "ArticleStrength.txt", ReplaceAll(table, "-0.15", "-0.1"));

    Serve({});
    Start(0, [](Person& host, size_t) {
        host.OpenRoom(2);
        host.ExpectVersionMismatch();
    });
    const std::string room = persons.front().Await("room ", kTimeout);
    setenv("HC_DATA", changed.c_str(), 1);
    Start(1, [&](Person& guest, size_t) {
        guest.JoinRoom(room);
        guest.ExpectVersionMismatch();
    });
    unsetenv("HC_DATA");
    for (Process& person : persons) person.Join(kTimeout);
}

TEST_F(online, BothClientsSaveTracesThatRevealTurnOfDesync) {
    const auto play = [&](Person& person, size_t number) {
        if (number == 1) {
            const GameMatch& match = person.PlayUntilTurn(45);
            match.m_random->RandomInt();
            Process::Say(Format("altered {0}", match.curTurnID));
        }
        person.PlayUntilDesync(folder / std::to_string(number));
    };
    Meet(2, Way::datagrams, play, "600");  // the persons leave long before the end
    const auto altered = ParseStrict<int32_t>(persons.back().Await("altered ", kTimeout));

    std::vector<core::MatchTraceData> traces;
    for (Process& person : persons) {
        person.Join(kTimeout);
        const std::vector<fs::path> archives(fs::directory_iterator(folder / std::to_string(traces.size())), {});
        ASSERT_EQ(archives.size(), 1u);
        traces.push_back(
            core::conv::Converter::ToCore(Decode<msg::MatchTraceData>(ZipReader::OfFile(archives[0]).Read(0))));
    }
    const std::optional<TraceDifference> difference = TraceDifference::Find(traces[0], traces[1]);
    ASSERT_TRUE(difference);
    std::cout << Format("turn {0}: {1} | {2}\n", difference->turn, difference->left, difference->right);
    EXPECT_EQ(difference->turn, altered);
}

}  // namespace
}  // namespace hc
