#include "tests/rig/TestServers.h"

#include "standin/platform/Platform.h"

namespace hc {

using namespace standin;

TestServers::TestServers(Options settings) : options(std::move(settings)) {
    if (!MemoryNetwork::Living()) m_network.emplace(options.seed);
    Restart();
}

TestServers::~TestServers() = default;

void TestServers::Restart() {
    Stop();
    m_standIns = std::make_unique<StandIns>(options);
    m_standIns->Intercept(std::bind_front(&TestServers::Intercept, this));
}

PlayerId TestServers::player() const {
    if (m_player == 0) throw MissingError("Nobody has entered the platform yet.");
    return m_player;
}

void TestServers::Change(const std::function<void(Account&)>& change) {
    m_standIns->WithPlatform(
        [&](Platform& platform) { platform.Change(player(), [&](Visit& visit) { change(visit.account); }); });
}

Account TestServers::account() {
    std::optional<Account> found;
    m_standIns->WithPlatform([&](Platform& platform) { found = platform.Look(player()); });
    return *found;
}

void TestServers::PushBody(msg::MsgID id, std::string body) {
    m_standIns->WithPlatform([&](Platform& platform) { platform.TellBody(player(), id, std::move(body)); });
}

void TestServers::Replace(msg::MsgID request, Reply reply, int times) {
    m_replacements[request] = {std::move(reply), times};
}

bool TestServers::Intercept(Line& line, const Pack& pack) {
    m_heard[pack.MessageID].push_back(pack.BodyBuffer.GetByteBuffer());
    if (pack.MessageID == msg::MsgID::EnterPlatID) m_player = line.player;
    if (meddler && meddler(line, pack)) return true;
    Replacement& replacement = m_replacements[pack.MessageID];
    if (replacement.times == 0) return false;
    --replacement.times;
    const Reply reply = replacement.reply;  // it may replace itself
    reply(line, pack);
    return true;
}

}  // namespace hc
