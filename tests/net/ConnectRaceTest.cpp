#include "client/net/sockets/ConnectRace.h"

#include <gtest/gtest.h>

#include "base/Format.h"

namespace hc {
namespace {

using std::chrono::milliseconds;
using State = Stream::State;

// What a server does with a connection.
struct Answer {
    State state = State::connecting;  // `connecting` stands for a server that stays silent
    int after = 0;                    // milliseconds
};
constexpr Answer kSilent{};
constexpr Answer Accepts(int after) {
    return {State::open, after};
}
constexpr Answer Refuses(int after) {
    return {State::refused, after};
}

struct Attempt {
    State Advance() const {
        return Clock::Now() - begin < milliseconds(answer.after) ? State::connecting : answer.state;
    }
    uint16_t number;
    Answer answer;
    Clock::Duration begin = Clock::Now();
};

// Connects to these servers, and returns when the client has called each of them, and how that ended. Times are in
// milliseconds.
std::string CallsTo(const std::vector<Answer>& servers) {
    ManualClock clock;
    std::vector<Endpoint> addresses;
    for (size_t i = 0; i < servers.size(); ++i) {
        addresses.push_back(*Endpoint::Parse("10.0.0.1", static_cast<uint16_t>(i)));
    }
    std::string story;
    ConnectRace<Attempt> race(addresses, [&](const Endpoint& address) {
        story += Format("{0} at {1}, ", address.port(), Clock::Milliseconds());
        return Attempt{address.port(), servers[address.port()]};
    });
    State state = race.Advance();
    for (; state == State::connecting && Clock::Milliseconds() < 3000; state = race.Advance()) clock.Advance(0.01);
    const std::string end = state == State::open      ? Format("{0} accepts", race.TakeWinner().number)
                            : state == State::refused ? "all have refused"
                                                      : "silence";
    return story + Format("{0} at {1}", end, Clock::Milliseconds());
}

TEST(ConnectRace, FirstServerThatAcceptsWins) {
    struct Case {
        std::vector<Answer> servers;
        const char* story;
    };
    const Case cases[] = {
        {{Accepts(100), Accepts(0)}, "0 at 0, 0 accepts at 100"},
        {{Refuses(0), Accepts(30)}, "0 at 0, 1 at 0, 1 accepts at 30"},
        {{Refuses(60), Refuses(10), Accepts(30)}, "0 at 0, 1 at 60, 2 at 70, 2 accepts at 100"},
        {{kSilent, kSilent, Accepts(30)}, "0 at 0, 1 at 250, 2 at 500, 2 accepts at 530"},
        {{kSilent, Refuses(20), Accepts(30)}, "0 at 0, 1 at 250, 2 at 270, 2 accepts at 300"},
        // On a slow line, the first server accepts while the client is already calling the others.
        {{Accepts(1000), Accepts(1000), Accepts(1000)}, "0 at 0, 1 at 250, 2 at 500, 0 accepts at 1000"},
        {{Refuses(1000), Accepts(1000)}, "0 at 0, 1 at 250, 1 accepts at 1250"},
        {{Refuses(0), Refuses(300)}, "0 at 0, 1 at 0, all have refused at 300"},
        {{kSilent, Refuses(0)}, "0 at 0, 1 at 250, silence at 3000"},
        {{}, "all have refused at 0"},
    };
    for (const Case& c : cases) EXPECT_EQ(CallsTo(c.servers), c.story);
}

}  // namespace
}  // namespace hc
