// Finds the description of a message by its id or its name.
#pragma once

#include <cstdint>
#include <string_view>

namespace zarn::proto::msg {
enum class MsgID : int32_t;
}

namespace hc {

struct RecordInfo;

// Returns nullptr for an id whose message isn't in the schema.
const RecordInfo* BodyOf(zarn::proto::msg::MsgID id);

// These two functions return nullptr for an unknown name. The name of a nested record is Outer.Inner.
const RecordInfo* FindMessage(std::string_view name);
const RecordInfo* FindConfigRecord(std::string_view name);

}  // namespace hc
