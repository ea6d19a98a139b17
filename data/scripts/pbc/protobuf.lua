-- Converts message bodies: encode(message, table) returns a body, and decode(message, body) returns a table. `message`
-- is the id or the name of the message type.
protobuf = require "protobuf.c"
return protobuf
