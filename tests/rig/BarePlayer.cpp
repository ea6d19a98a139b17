/*
 * Plays a client's part in the login and match protocol over real connections. Bytes from the
 * stream pass through Line, which hands finished packets to OnPack(), and these wait in m_inbox
 * until AwaitBody() takes them. Nothing runs in the background: the inbox grows when a method
 * calls Read(), and waiting loops call m_passTime between attempts. A player calls Verify() first,
 * because Enter() and id() use the session it stores; EnterRelay() also needs that id.
 */
#include "tests/rig/BarePlayer.h"

#include <algorithm>

#include "base/Format.h"
#include "base/ParseNumber.h"
#include "schema/msg/Connection.h"
#include "standin/accounts/AccountStore.h"

namespace hc {

using enum msg::MsgID;

BareLine::BareLine(uint16_t port, PassTime passTime)
    : Line(Kind::stream)
    , m_passTime(std::move(passTime))
    , m_stream(Network::Current().Connect("127.0.0.1", port, AF_INET)) {
    while (m_stream->Advance() == Stream::State::connecting) m_passTime();
    if (m_stream->Advance() != Stream::State::open) throw Error(Format("No server listens on port {0}.", port));
}

// The request and its answer travel before the cipher is switched on; setting the key earlier
// would encipher the handshake itself. The cipher is switched on even if the result is a refusal.
uint32_t BareLine::ShakeHands(standin::PlayerId as, uint32_t withServer, uint32_t key) {
    player = as;
    const msg::GatewayHandshakeReq request{.acc_id = std::to_string(as), .dest_srv_id = withServer};
    const auto answer = Ask<msg::GatewayHandshakeResp>(GatewayHandshakeReqID, request, GatewayHandshakeRespID);
    cipher.setSecretKey(key);
    enciphers = true;
    return answer.result;
}

void BareLine::OnPack(Line&, const Pack& pack) {
    m_inbox.emplace_back(pack.MessageID, pack.BodyBuffer.GetByteBuffer());
}

void BareLine::Read() {
    // An empty result means that nothing more has arrived for now. A packet may come in pieces, so
    // the bytes are collected first and served afterwards.
    for (std::string bytes; !(bytes = m_stream->Receive()).empty();) Take(bytes);
    while (hasUnread()) ServeNext(*this);
}

std::vector<msg::MsgID> BareLine::Waiting() {
    Read();
    std::vector<msg::MsgID> ids;
    for (const auto& [id, body] : m_inbox) ids.push_back(id);
    return ids;
}

bool BareLine::Has(msg::MsgID id) {
    return std::ranges::count(Waiting(), id) > 0;
}

void BareLine::Forget() {
    Read();
    m_inbox.clear();
}

bool BareLine::hasEnded() {
    Read();
    return m_stream->Advance() == Stream::State::ended;
}

std::string BareLine::AwaitBody(msg::MsgID id, double seconds, const CallSite& caller) {
    for (const double end = Clock::Seconds() + seconds; !Has(id); m_passTime()) {
        if (Clock::Seconds() >= end)
            throw Error(Format("{0}: Timed out after {1} s, waiting for {2}.", caller.ToText(), seconds, id));
    }
    // The loop ended because Has() found the id, so the search succeeds. It starts at the oldest
    // message, and the others keep their order.
    const auto at = std::ranges::find(m_inbox, id, &decltype(m_inbox)::value_type::first);
    std::string body = std::move(at->second);
    m_inbox.erase(at);
    return body;
}

void BarePlayer::LogIn() {
    // If Verify() is refused, Enter() isn't called, and the error shows the previous
    // `entry.result`.
    if (Verify().result != 0 || Enter().result != 0) {
        throw Error(Format("The servers refuse {0}: {1}, {2}.", openId, session.result, entry.result));
    }
}

const msg::VerifyCDKeyResp& BarePlayer::Verify() {
    const msg::VerifyCDKey request{.open_id = openId, .access_token = credential};
    // The connection is a temporary, which closes once the answer is stored.
    return session =
               BareLine(loginPort, m_passTime).Ask<msg::VerifyCDKeyResp>(VerifyCDKeyID, request, VerifyCDKeyRespID);
}

standin::PlayerId BarePlayer::id() const {
    return standin::PlayerOf(ParseOr<uint64_t>(session.account_id), area);
}

const msg::EnterPlatResp& BarePlayer::Enter() {
    platform = std::make_unique<BareLine>(static_cast<uint16_t>(session.plat_port), m_passTime);
    platform->ShakeHands(id(), session.plat_id, session.secret_key);
    const msg::EnterPlat request{.player_id = std::to_string(id()), .session = session.session};
    return entry = platform->Ask<msg::EnterPlatResp>(EnterPlatID, request, EnterPlatRespID);
}

std::unique_ptr<BareLine> BarePlayer::EnterRelay(const msg::NotifyGameStart& start) {
    // Throws std::out_of_range if the message lists no end point.
    auto relay = std::make_unique<BareLine>(static_cast<uint16_t>(start.end_point_list.at(0).port), m_passTime);
    const msg::EnterGameSrv request{.acc_id = start.acc_id, .session = start.session_id};
    if (relay->ShakeHands(id(), start.relay_id, start.secret_key) != 0 ||
        relay->Ask<msg::EnterGameSrvResp>(EnterGameSrvID, request, EnterGameSrvRespID).result != 0) {
        throw Error(Format("The relay refuses {0}.", openId));
    }
    return relay;
}

}  // namespace hc
