#include "standin/LoginServer.h"

#include "base/Debug.h"
#include "standin/platform/Platform.h"

namespace hc::standin {

namespace {

constexpr size_t kLongestOpenId = 128;
constexpr int kMostAttempts = 5;  // logins per connection, since hashing a credential is slow

}  // namespace

void LoginServer::OnPack(Line& line, const Pack& pack) {
    if (pack.MessageID != msg::MsgID::VerifyCDKeyID) return;
    if (++line.attempts == kMostAttempts) line.HangUp();
    const auto request = pack.Deserialize<msg::VerifyCDKey>();
    uint64_t account = 0;
    const msg::ErrorID result = Verify(request, account);
    if (result != msg::ErrorID::SUCCESS) Debug::LogFormat("A login was refused: {0}", result);
    const msg::VerifyCDKeyResp refusal{.open_id = request.open_id, .result = Code(result)};
    line.Send(msg::MsgID::VerifyCDKeyRespID,
              result == msg::ErrorID::SUCCESS ? Welcome(account, request.open_id) : refusal);
}

msg::ErrorID LoginServer::Verify(const msg::VerifyCDKey& request, uint64_t& account) {
    using enum msg::ErrorID;
    if (!isOpen) return LOGIN_SERVER_CLOSED;
    if (request.open_id.empty() || request.open_id.size() > kLongestOpenId) return LOGIN_ACCOUNT_FAILED;
    if (request.access_token.empty()) return LOGIN_WRONG_PASSWORD;

    const std::optional<AccountStore::Login> known = m_store.FindLogin(request.open_id);
    if (!known) {
        account = Register(request);
        return SUCCESS;
    }
    if (!Secrets::AreEqual(Secrets::Hash(request.access_token, known->salt, known->rounds), known->hash)) {
        return request.is_regist == 1 ? LOGIN_ALREADY_ACCOUNT : LOGIN_WRONG_PASSWORD;
    }
    account = known->account;
    return SUCCESS;
}

uint64_t LoginServer::Register(const msg::VerifyCDKey& request) {
    AccountStore::Login login{.salt = Secrets::Token(), .rounds = m_options.hashRounds, .hash = {}};
    login.hash = Secrets::Hash(request.access_token, login.salt, login.rounds);
    return m_store.AddLogin(request.open_id, login);
}

msg::VerifyCDKeyResp LoginServer::Welcome(uint64_t account, const std::string& openId) {
    const Session session = m_sessions.Begin(account, openId);
    msg::VerifyCDKeyResp answer{
        .open_id = openId,
        .account_id = std::to_string(account),
        .session = session.token,
        .session_expire = static_cast<uint32_t>(Session::kLife.count()),
        .secret_key = session.key,
        .plat_ip = m_options.address,
        .plat_port = platformPort,
        .plat_id = Platform::kServerId,
        .plat_protocol = static_cast<uint32_t>(msg::EndpointProtocol::ENDPOINT_PROTOCOL_TCP),
    };
    for (uint32_t area = 1; area <= m_options.areas.size(); ++area) {
        const std::optional<msg::PlayerInfo> player = m_store.Load(PlayerOf(account, area));
        if (!player) continue;
        answer.zone_role_list.push_back({.zone_id = area, .name = player->name, .level = player->level, .open = 1});
    }
    return answer;
}

}  // namespace hc::standin
