#include "standin/wire/FaultInjector.h"

#include <protozero/exception.hpp>
#include <protozero/pbf_reader.hpp>

#include <algorithm>
#include <array>

#include "base/Find.h"
#include "schema/Bodies.h"
#include "schema/codec/RecordInfo.h"

namespace hc::standin {

namespace {

using namespace std::chrono_literals;
using enum msg::MsgID;

constexpr NetworkConditions kUpToThreeSeconds{.delay = 1500ms, .jitter = 1500ms};
// Responses that are delayed by at most two seconds. A client that reconnects may have to request them twice, and gives
// up after 15 seconds.
constexpr std::array kReconnectResponses = {GatewayHandshakeRespID, EnterPlatRespID};
constexpr NetworkConditions kUpToTwoSeconds{.delay = 1s, .jitter = 1s};

// Notifications that may be split, because each entry of their list is complete by itself.
constexpr std::array kSplittable = {UpdatePlayerDataID, UpdateGoodsID, UpdateFightRoleID};
// Notifications that may arrive twice, because they hold the new state and not the difference.
constexpr std::array kMayComeTwice = {UpdatePlayerDataID, UpdateFightRoleID, NotifyRoomInfoID, NotifyRoomUserID};

// Responses that keep the fields which repeat data of their request, because the client needs the guide's id. All other
// responses lose such fields.
constexpr std::array kNeedTheirEchoes = {BeginGuideRespID, EndGuideRespID};

struct Field {
    const FieldInfo* info;  // nullptr for an unknown or unreadable field
    std::string_view bytes, value;
};

std::vector<Field> FieldsOf(msg::MsgID id, std::string_view body) {
    std::vector<Field> fields;
    const RecordInfo* const record = BodyOf(id);
    if (!record) return fields;
    const char* start = body.data();
    try {
        for (protozero::pbf_reader reader(start, body.size()); reader.next(); start = reader.data().data()) {
            const FieldInfo* const info = FindBy(record->fields, &FieldInfo::number, reader.tag());
            const char* const value = reader.data().data();
            reader.skip();
            const char* const end = reader.data().data();
            fields.push_back({info, {start, end}, {value, end}});
        }
    } catch (const protozero::exception&) {
        fields.push_back({nullptr, {start, body.data() + body.size()}, {}});
    }
    return fields;
}

std::string WithoutEchoes(msg::MsgID id, std::string_view body, const Pack& request) {
    const std::vector<Field> asked = FieldsOf(request.MessageID, request.BodyBuffer.GetByteBuffer());
    std::string rest;
    for (const Field& field : FieldsOf(id, body)) {
        const bool isEcho =
            field.info && field.info->presence == FieldPresence::Optional && FindIf(asked, [&](const Field& other) {
                return other.info && other.info->name == field.info->name && other.value == field.value;
            });
        if (!isEcho) rest += field.bytes;
    }
    return rest;
}

// Splits a message into several, one for each element of its list. Each of them also gets all other fields. These can
// always follow the element, because the order of fields has no meaning.
std::vector<std::string> Pieces(msg::MsgID id, std::string_view body) {
    std::string head;
    std::vector<std::string> pieces;
    for (const Field& field : FieldsOf(id, body)) {
        const bool isElement = field.info && field.info->presence == FieldPresence::Repeated;
        (isElement ? pieces.emplace_back() : head) += field.bytes;
    }
    if (pieces.empty()) return {head};
    for (std::string& piece : pieces) piece += head;
    return pieces;
}

}  // namespace

NetworkConditions FaultInjector::QualityFor(msg::MsgID id) const {
    const auto named = m_kind.late.find(id);
    if (named != m_kind.late.end()) return {.delay = named->second};
    if (m_kind.seed == 0) return {};
    return std::ranges::count(kReconnectResponses, id) > 0 ? kUpToTwoSeconds : kUpToThreeSeconds;
}

void FaultInjector::Put(msg::MsgID id, const std::string& body, const Pack* request) {
    const NetworkConditions quality = QualityFor(id);
    if (m_kind.seed == 0) return m_underWay[id].PutInOrder(body, quality, m_random);
    const bool saysLess = request && BodyOf(id) && std::ranges::count(kNeedTheirEchoes, id) == 0;
    std::vector<std::string> messages = {saysLess ? WithoutEchoes(id, body, *request) : body};
    if (std::ranges::count(kSplittable, id) > 0) messages = Pieces(id, messages.front());
    for (const std::string& message : messages) {
        const bool isSaidTwice = std::ranges::count(kMayComeTwice, id) > 0 && m_random() % 4 == 0;
        for (int copies = isSaidTwice ? 2 : 1; copies > 0; --copies) {
            m_underWay[id].PutInOrder(message, quality, m_random);
        }
    }
}

std::optional<std::pair<msg::MsgID, std::string>> FaultInjector::Take() {
    for (auto& [id, messages] : m_underWay) {
        if (std::optional<std::string> message = messages.Take()) return std::pair(id, std::move(*message));
    }
    return std::nullopt;
}

bool FaultInjector::empty() const {
    return std::ranges::all_of(m_underWay, [](const auto& entry) { return entry.second.empty(); });
}

}  // namespace hc::standin
