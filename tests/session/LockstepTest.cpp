/*
 * Plays one match on four clients over a simulated network and checks that they stay identical.
 * One loop counts milliseconds. Every tenth one steps the server, whose messages go into each
 * seat's mail queue with a random delay; each seat, at its own frame length, delivers what is due
 * and then runs a frame. The digests that clients compute travel through the same queues, so each
 * client can compare all four. The second test disturbs one client's random numbers and uses the
 * saved traces to find the turn where that happened.
 */
#include <gtest/gtest.h>
#include <zip.h>

#include <random>

#include "client/session/match/SyncCheck.h"
#include "headless/HeadlessMatch.h"
#include "headless/Stick.h"
#include "headless/TraceDifference.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "schema/Converter.h"
#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchTrace.h"
#include "tests/base/Seed.h"
#include "tests/base/TemporaryZone.h"
#include "tests/session/LocalServer.h"
#include "tests/session/Peer.h"

namespace hc {

namespace {

using Driver = MatchSetup::Side::Driver;

constexpr IM::Vector3 kUnderTheBasket = {IM::Number::zero, IM::Number::zero, IM::Number::FromInt(12)};

// A simulated person who watches his own client's match. He runs after a loose ball, drives and shoots. Otherwise his
// input is random.
class Hands {
public:
    explicit Hands(uint32_t seed) : m_engine(seed) {}

    TurnInput Next(const Peer& peer) {
        // A drawn count of n keeps the input for n more calls, 0 to 19, before the next draw.
        if (m_turns-- > 0) return m_input;
        m_turns = Draw(20);
        // Elements in braces are evaluated from left to right, so a seed gives the same draws with
        // every compiler. Half of the inputs have no command, the others one from 1 to 23.
        m_input = {InputDirection{Draw(24)}, Draw(2) == 0 ? Command::None : Command{1 + Draw(23)}};
        const Player* self = peer.match->GetMainRole(peer.account);
        const UBasketball* ball = peer.match->mCurScene->mBall();
        if (self && ball && !ball->m_owner()) m_input.dir = StickTowards(*self, ball->position());
        // This check comes last because it replaces the random command as well as the direction.
        // About one in three of these inputs shoots.
        if (self && self->m_bWithBall()) {
            m_input = {StickTowards(*self, kUnderTheBasket), Draw(3) == 0 ? Command::Shoot : Command::None};
        }
        return m_input;
    }

private:
    // The remainder is taken of unsigned numbers, so the result lies between 0 and count - 1 and
    // is never negative. `count` must not be zero. The standard distributions would give other
    // numbers with another standard library.
    int Draw(int count) { return static_cast<int>(m_engine() % static_cast<uint32_t>(count)); }

    std::mt19937 m_engine;
    TurnInput m_input;
    int m_turns = 0;
};

// A match of four persons. The in-process server makes the turns from the first person's input, and this class adds the
// others'. Each message reaches each client after a random delay. Sometimes a client receives nothing for two seconds,
// and then everything at once.
class Lockstep {
public:
    static constexpr uint32_t kInterval = 10;

    Lockstep() {
        MatchSetup setup;
        setup.seconds = 60;
        setup.shotClock = 20;
        setup.trace = true;
        setup.home = {.roles = {1001, 1005}, .driver = Driver::Persons};
        setup.away = {.roles = {1009, 1010}, .driver = Driver::Persons};
        core::MatchDetailData data = setup.MatchData();
        data.isPvP = 1;
        data.room_id = "room/7";
        for (uint32_t slot = 0; slot < 4; ++slot) {
            Seat& seat = seats.emplace_back();
            seat.peer = std::make_unique<Peer>(data, data.role_players[slot].acc_id);
            // The callback captures the slot's number and not `seat`, since the vector may move
            // its elements when the next seat is added. It also keeps `this`, so a Lockstep must
            // stay at its address.
            seat.peer->onCheckSum = [this, slot](uint32_t turn, uint16_t digest) {
                ++digests;
                const msg::BroadcastFrameSync sync{.index = slot, .frame_no = turn, .frame_digest = digest};
                // Arrives at least 200 ms later. By then, every client has played the turn, unless its messages are
                // delayed by two seconds.
                Broadcast([sync](Peer& peer) { peer.controller.syncCheck()->HandleFrameSync(sync); }, 200);
            };
            seat.frameLength = 12 + 11 * static_cast<int>(slot);  // 83 frames a second for one, 22 for another
        }
        m_server.Send(msg::MsgID::GameBeginReqID, msg::GameBeginReq{});
    }

    // Plays until every client has played this many turns.
    void Play(int32_t turns) {
        const auto isThere = [turns](const Seat& seat) { return seat.peer->turn() >= turns; };
        for (; !std::all_of(seats.begin(), seats.end(), isThere); ++m_now) {
            // A failed assertion leaves Play(), so a match that stands still ends the loop after
            // 1000 simulated seconds.
            ASSERT_LT(m_now, 1'000'000) << "The match came to a halt.";
            // Step() moves the server's clock by 10 ms unless told otherwise, so a call every
            // tenth millisecond keeps that clock in pace with m_now.
            if (m_now % 10 == 0) StepServer(turns);
            for (Seat& seat : seats) {
                if (m_now % seat.frameLength != 0) continue;
                // Looking at the front is enough, because Broadcast() never gives a mail an
                // earlier due time than the one before it.
                for (; !seat.mail.empty() && seat.mail.front().due <= m_now; seat.mail.pop_front()) {
                    seat.mail.front().deliver(*seat.peer);
                }
                seat.peer->Frame(static_cast<float>(seat.frameLength));
                if (afterFrame) afterFrame(*seat.peer);
            }
        }
    }

    struct Mail {
        int due;  // milliseconds since the start
        std::function<void(Peer&)> deliver;
    };
    struct Seat {
        std::unique_ptr<Peer> peer;
        int frameLength = 0;
        std::deque<Mail> mail;
    };
    std::vector<Seat> seats;
    std::function<void(Peer&)> afterFrame;
    int digests = 0;
    bool hasStalls = true;

private:
    void StepServer(int32_t lastTurn) {
        const TurnInput first = m_hands[0].Next(*seats[0].peer);
        m_server.Press(first.dir, first.cmd);
        for (const auto& [id, body] : m_server.Step()) {
            if (id == msg::MsgID::GameBeginRespID) {
                const core::GameBeginResp resp{.sync_check_interval = kInterval};
                Broadcast([resp](Peer& peer) { peer.Begin(resp); });
            } else if (id == msg::MsgID::PlayFrameID) {
                auto turns = Decode<msg::PlayFrame>(body);
                for (msg::FrameInfo& frame : turns.frames) {
                    // The inputs are drawn here, once, and the finished message is then copied to
                    // all clients. Drawing them at delivery would give each client a different
                    // match. The slot order matters, too: the first person's input is already in
                    // the frame.
                    for (size_t slot = 1; slot < 4; ++slot)
                        frame.inputs.push_back(m_hands[slot].Next(*seats[slot].peer).Pack());
                }
                // Turns after the last one are not sent to anyone. Otherwise a client with short
                // frames would play on while the slowest catches up, and the final digests would
                // belong to different turns.
                if (turns.frames.back().frame_num > static_cast<uint32_t>(lastTurn)) return;
                Broadcast([turns](Peer& peer) { peer.Receive(turns); });
            }
        }
    }

    void Broadcast(const std::function<void(Peer&)>& deliver, int leastDelay = 0) {
        for (Seat& seat : seats) {
            int delay = leastDelay + static_cast<int>(m_network() % 60);
            if (hasStalls && m_network() % 300 == 0) delay += 2000;
            const int before = seat.mail.empty() ? 0 : seat.mail.back().due;
            // A mail never overtakes an earlier one. If the last one is due at 2100 and a new one
            // would arrive at 150, it is due at 2100 as well. So after a stall everything that was
            // held up arrives together and in order.
            seat.mail.push_back({std::max(before, m_now + delay), deliver});
        }
    }

    // Members are initialized in the order of their declaration, so the seed has to stand before
    // the hands and the network that use it. Each gets a seed of its own, or all persons would
    // draw the same inputs.
    uint32_t m_seed = FirstSeed();
    LocalServer m_server;
    Hands m_hands[4] = {Hands(m_seed), Hands(m_seed + 1), Hands(m_seed + 2), Hands(m_seed + 3)};
    std::mt19937 m_network{m_seed + 4};
    int m_now = 0;
};

// Reads the client's trace, which is the only entry of the only archive in the client's trace folder. Sets `name` to
// the archive's file name and the entry's name, with a space between them.
core::MatchTraceData ReadTrace(const Peer& peer, std::string& name) {
    const std::filesystem::directory_iterator files(peer.folder / "MatchTrace");
    // The path is copied before the files are counted, because copies of a directory_iterator
    // share their position and std::distance() moves it to the end.
    const std::filesystem::path path = files->path();
    EXPECT_EQ(std::distance(begin(files), end(files)), 1);
    zip_t* zip = zip_open(path.c_str(), ZIP_RDONLY, nullptr);
    zip_stat_t stat;
    zip_stat_index(zip, 0, 0, &stat);
    EXPECT_EQ(stat.comp_method, ZIP_CM_DEFLATE);
    name = path.filename().string() + " " + stat.name;
    // `stat.size` is the size after decompression, so one read fetches the whole entry.
    std::string content(stat.size, '\0');
    zip_file_t* file = zip_fopen_index(zip, 0, 0);
    EXPECT_EQ(zip_fread(file, content.data(), content.size()), static_cast<zip_int64_t>(content.size()));
    zip_fclose(file);
    zip_discard(zip);
    return core::conv::Converter::ToCore(Decode<msg::MatchTraceData>(content));
}

}  // namespace

TEST(Lockstep, AllClientsPlayTheSameMatchWhateverTheNetworkDoes) {
    constexpr int kTurns = 3000;
    Lockstep game;
    game.Play(kTurns);
    const Peer& first = *game.seats[0].peer;
    uint32_t shots = 0;
    for (const Player* player : *first.match->playerMgr) {
        const core::MatchRoleData& box = player->mStatistics->data;
        shots += box.near_shoot + box.mid_shoot + box.far_shoot + box.layup_near_shoot + box.layup_mid_shoot;
    }
    EXPECT_GT(shots, 0u) << "Nothing happened in this match.";
    // Each of the four clients sends a digest on every tenth turn, which makes 4 * 3000 / 10 =
    // 1200.
    EXPECT_EQ(game.digests, 4 * kTurns / static_cast<int>(Lockstep::kInterval));
    for (const Lockstep::Seat& seat : game.seats) {
        EXPECT_EQ(seat.peer->turn(), kTurns);
        EXPECT_EQ(seat.peer->digest(), first.digest());
        EXPECT_EQ(seat.peer->controller.syncCheck()->outsyncFrame(), std::nullopt);
        EXPECT_FALSE(std::filesystem::exists(seat.peer->folder / "MatchTrace"));
    }
}

TEST(Lockstep, DesyncIsDetectedAndTracesShowFirstDifference) {
    const TemporaryZone zone("UTC0");  // for the time in the files' names
    Lockstep game;
    game.hasStalls = false;
    // One client draws one random number too many.
    int32_t disturbed = 0;
    Peer& odd = *game.seats[2].peer;
    game.afterFrame = [&](Peer& peer) {
        // `disturbed` is zero until the draw has happened, so it happens once. The turn is
        // compared with "less than" and stored, because one frame can play several turns and may
        // pass 500.
        if (&peer != &odd || disturbed || peer.turn() < 500) return;
        disturbed = peer.turn();
        peer.match->m_random->RandomInt();
    };
    game.Play(600);

    // The next multiple of ten after the disturbed turn: 503 gives (50 + 1) * 10 = 510. 500 gives
    // 510 as well, since the digest of turn 500 was taken before the extra draw.
    const uint32_t nextCheck = (static_cast<uint32_t>(disturbed) / Lockstep::kInterval + 1) * Lockstep::kInterval;
    for (const Lockstep::Seat& seat : game.seats) {
        EXPECT_EQ(seat.peer->controller.syncCheck()->outsyncFrame(), nextCheck);
    }
    std::string name;
    const core::MatchTraceData right = ReadTrace(odd, name);
    // This call overwrites `name`, so the names checked below are those of the first seat's files.
    // The slash in the room's id has become an underscore there.
    const core::MatchTraceData left = ReadTrace(*game.seats[0].peer, name);
    EXPECT_EQ(name, "101_2027_06_01_12_00_25.zip room_7_101_2027_06_01_12_00_25.bytes");
    EXPECT_TRUE(left.version.starts_with("Game Version: 1"));
    EXPECT_GT(left.trace_data.front().frame_and_type >> 16, 480) << "What all agreed on is dropped.";
    const auto difference = TraceDifference::Find(left, right);
    ASSERT_TRUE(difference);
    EXPECT_EQ(difference->turn, disturbed);
    EXPECT_EQ(difference->right.substr(0, 9), "RandomSeq");
}

}  // namespace hc
