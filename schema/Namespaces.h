// Short names for the namespaces of the wire schema.
#pragma once

namespace zarn::proto::msg::core {}
namespace zarn::proto::config::core {}

namespace hc {

namespace msg = zarn::proto::msg;         // messages, message ids, result codes
namespace core = zarn::proto::msg::core;  // the match engine's own records
namespace cfg = zarn::proto::config;      // configuration records; cfg::core are the match engine's

}  // namespace hc
