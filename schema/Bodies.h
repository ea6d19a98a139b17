// Finds the description of a message by the id it travels under, or by its name.
#pragma once

#include <cstdint>
#include <string_view>

namespace zarn::proto::msg {
enum class MsgID : int32_t;
}

namespace hc {

struct RecordInfo;

// Null for an id whose body is no message of ours.
const RecordInfo* BodyOf(zarn::proto::msg::MsgID id);

// Null for a name that no record has. A nested record is named Outer.Inner.
const RecordInfo* FindMessage(std::string_view name);
const RecordInfo* FindConfigRecord(std::string_view name);

}  // namespace hc
