#include "tests/rig/TestServers.h"

#include <gtest/gtest.h>

#include "base/Errors.h"
#include "schema/Bodies.h"
#include "schema/codec/RecordInfo.h"
#include "schema/msg/Rooms.h"
#include "standin/platform/Platform.h"

namespace hc {

using namespace standin;

namespace {

// Returns the path of the first required text that has no value, or an empty string if there is none.
std::string MissingText(const RecordInfo& info, const void* record) {
    for (const FieldInfo& field : info.fields) {
        if (field.kind == FieldKind::String && field.presence == FieldPresence::Required && field.IsDefault(record)) {
            return std::string(field.name);
        }
        // Single records and lists take the same way: `count` elements, each `size` bytes after
        // the one before. An empty list lacks nothing. If the second element of `items` lacks its
        // `name`, the result is "items.name", without the position.
        if (field.kind != FieldKind::Record) continue;
        size_t count = 0;
        const auto* const first = static_cast<const char*>(field.elements->first(&field.In<char>(record), count));
        for (size_t i = 0; i < count; ++i) {
            const std::string missing = MissingText(*field.record, first + i * field.record->size);
            if (!missing.empty()) return Format("{0}.{1}", field.name, missing);
        }
    }
    return {};
}

// Fails the test if a request lacks a required text. Our servers accept such a request, but a strict server would
// refuse it.
void ExpectAllTexts(const Pack& pack) {
    const RecordInfo* const info = BodyOf(pack.MessageID);
    if (!info) return;
    const AnyRecord request = info->Create();
    try {
        DecodeRecord(*info, request.get(), pack.BodyBuffer.GetByteBuffer());
    } catch (const FormatError&) {
        return;  // some tests send invalid requests
    }
    const std::string missing = MissingText(*info, request.get());
    EXPECT_EQ(missing, "") << info->name << " lacks a required text.";
}

}  // namespace

TestServers::TestServers(Options settings) : options(std::move(settings)) {
    // Shares a network that exists already, and otherwise owns one. It must be there before the
    // servers start.
    if (!MemoryNetwork::Existing()) m_network.emplace(options.seed);
    Restart();
}

TestServers::~TestServers() = default;

void TestServers::Restart() {
    Stop();
    m_standIns = std::make_unique<StandIns>(options);
    // The interception belongs to the StandIns object, so each new one needs it again.
    m_standIns->Intercept(std::bind_front(&TestServers::Intercept, this));
}

PlayerId TestServers::player() const {
    if (m_player == 0) throw MissingError("No player has entered the platform yet.");
    return m_player;
}

void TestServers::Change(const std::function<void(Account&)>& change) {
    m_standIns->WithPlatform([&](Platform& platform) {
        platform.Change(player(), [&](RequestContext& context) {
            const uint32_t before = context.account.info.level;
            change(context.account);
            // Adds an award entry for each level gained: a change from 3 to 5 adds 4 and 5. If the
            // level stays or falls, nothing is added.
            for (uint32_t level = before + 1; level <= context.account.info.level; ++level)
                context.account.extra().level_award_state.push_back({.id = level, .value = 1});
        });
    });
}

Account TestServers::account() {
    std::optional<Account> found;
    m_standIns->WithPlatform([&](Platform& platform) { found = platform.Look(player()); });
    return *found;
}

void TestServers::PushBody(msg::MsgID id, std::string body) {
    m_standIns->WithPlatform([&](Platform& platform) { platform.TellBody(player(), id, std::move(body)); });
}

void TestServers::CloseRoom(msg::ErrorID reason) {
    // Set before the push, so that a client that asks about its room at once gets an empty one.
    Replace(msg::MsgID::GetRoomInfoID,
            [](Line& line, const Pack&) { line.Send(msg::MsgID::NotifyRoomInfoID, msg::NotifyRoomInfo{}); });
    Push(msg::MsgID::DestroyRoomID, msg::DestroyRoom{.result = Code(reason)});
}

void TestServers::Replace(msg::MsgID request, Reply reply, int times) {
    m_replacements[request] = {std::move(reply), times};
}

void TestServers::PostponeUntilReconnection(msg::MsgID request) {
    Platform* platform = nullptr;
    m_standIns->WithPlatform([&](Platform& each) { platform = &each; });
    // Works in three steps, each prepared by the one before. The request is copied, because the
    // reply only borrows it. Then the entry to the platform is handled as usual, and the heartbeat
    // after it makes the platform handle the copy, on the new line.
    Replace(request, [this, platform](Line&, const Pack& early) {
        const auto postponed = std::make_shared<PackTCP>(static_cast<const PackTCP&>(early));
        Replace(msg::MsgID::EnterPlatID, [=, this](Line& line, const Pack& entry) {
            platform->OnPack(line, entry);
            Replace(msg::MsgID::HeartbeatID, [=](Line& later, const Pack&) { platform->OnPack(later, *postponed); });
        });
    });
}

bool TestServers::Intercept(Line& line, const Pack& pack) {
    // A test may have refused the handshake. Then the servers don't know the key of an encrypted request.
    const bool isReadable = line.server != 0 || !pack.IsEncrypted();
    if (wantsAllTexts && isReadable) ExpectAllTexts(pack);
    m_heard[pack.MessageID].push_back(pack.BodyBuffer.GetByteBuffer());
    if (pack.MessageID == msg::MsgID::EnterPlatID) m_player = line.player;
    // Comes first, so a request that the meddler takes doesn't use up a replacement.
    if (meddler && meddler(line, pack)) return true;
    Replacement& replacement = m_replacements[pack.MessageID];
    if (replacement.times == 0) return false;
    // Counted before the reply runs, because that may set a new count for the same request. If
    // `times` is 2, the third request goes to the servers.
    --replacement.times;
    const Reply reply = replacement.reply;  // a copy, because the reply may call Replace()
    reply(line, pack);
    return true;
}

}  // namespace hc
