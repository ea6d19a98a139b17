-- encode(message, table) and decode(message, body). A message is named by its id or its name.
protobuf = require "protobuf.c"
return protobuf
