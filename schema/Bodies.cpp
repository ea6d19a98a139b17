/*
 * Builds lookup tables that lead from message ids and record names to the descriptions of records.
 * Each table is built by the first call that needs it and kept in a static local variable, which
 * C++ initialises once even if several threads call. Building the table of ids calls FindMessage,
 * so it also fills the table of message names. Callers receive pointers to the schema's
 * descriptions and don't own them.
 */
#include "schema/Bodies.h"

#include <span>
#include <unordered_map>

#include "schema/Namespaces.h"
#include "schema/codec/RecordInfo.h"
#include "schema/config/ConfigRecords.h"
#include "schema/ids/MsgID.h"
#include "schema/msg/MsgRecords.h"

namespace hc {
namespace {

using RecordsByName = std::unordered_map<std::string_view, const RecordInfo*>;
using enum msg::MsgID;

// The keys are views of the names and not copies, so the text must outlive the map. If two records
// have the same name, the first one stays.
RecordsByName ByName(std::span<const RecordInfo* const> records) {
    RecordsByName found;
    for (const RecordInfo* record : records) found.emplace(record->name, record);
    return found;
}

const RecordInfo* Find(const RecordsByName& records, std::string_view name) {
    const auto found = records.find(name);
    return found == records.end() ? nullptr : found->second;
}

std::unordered_map<msg::MsgID, const RecordInfo*> ById() {
    std::unordered_map<msg::MsgID, const RecordInfo*> bodies = {
        {BeginGuideReqID, FindMessage("BeginGuideModuleReq")},
        {BeginGuideRespID, FindMessage("BeginGuideModuleResp")},
        {EndGuideReqID, FindMessage("EndGuideModuleReq")},
        {EndGuideRespID, FindMessage("EndGuideModuleResp")},
        {RefreshQualifyingNewInfoID, FindMessage("QualifyingNewInfo")},
        {RefreshLadderInfoID, FindMessage("PvpLadderInfo")},
        {BadgeBookRandomReqID, FindMessage("BadgeBookRadomReq")},
        {BadgeBookRandomRespID, FindMessage("BadgeBookRadomResp")},
        {GetTaskAwardReqID, FindMessage("GetTaskAward")},
        {AqOpsqQueryID, FindMessage("AqOpsqQueryReq")},
        {QueryPlayerShowBaseReqID, FindMessage("QueryPlayerBaseShowReq")},
        {QueryPlayerShowBaseRespID, FindMessage("QueryPlayerBaseShowResp")},
        {QueryPlayerShowDetailReqID, FindMessage("QueryPlayerDetailShowReq")},
        {QueryPlayerShowDetailRespID, FindMessage("QueryPlayerDetailShowResp")},
        {JoinRoomRoomCatChannelReqID, FindMessage("JoinRoomChatChannelReq")},
        {JoinRoomRoomCatChannelRespID, FindMessage("JoinRoomChatChannelResp")},
        {ExitRoomRoomCatChannelReqID, FindMessage("ExitRoomChatChannelReq")},
        {ExitRoomRoomCatChannelRespID, FindMessage("ExitRoomChatChannelResp")},
        {SendDelPlayerRankingRspID, FindMessage("SendDelPlayerRankingResp")},
    };
    // The ids above are exceptions. All others have the name of their message, with "ID" appended.
    for (const auto& [id, name] : EnumTable(msg::MsgID())) {
        // For BeginGuideRespID this would look up BeginGuideResp, but the message is called
        // BeginGuideModuleResp, hence the list above. Since emplace doesn't replace an existing
        // entry, the exceptions take precedence. An id whose shortened name is unknown gets no
        // entry.
        if (const RecordInfo* body = FindMessage(name.substr(0, name.size() - 2))) bodies.emplace(id, body);
    }
    return bodies;
}

}  // namespace

const RecordInfo* BodyOf(msg::MsgID id) {
    static const auto bodies = ById();
    const auto found = bodies.find(id);
    // An exception whose message wasn't found is in the map with nullptr, so both branches can
    // report a missing body.
    return found == bodies.end() ? nullptr : found->second;
}

const RecordInfo* FindMessage(std::string_view name) {
    static const RecordsByName messages = ByName(MsgRecords());
    return Find(messages, name);
}

const RecordInfo* FindConfigRecord(std::string_view name) {
    static const RecordsByName records = ByName(ConfigRecords());
    return Find(records, name);
}

}  // namespace hc
