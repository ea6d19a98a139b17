-- Writes and reads bodies of protocol messages by field number. Scripts get the server's answers as raw bytes.
local Wire = { waiting = {} }      -- waiting: the answers that have yet to come

local function varint(n)
    local out = {}
    repeat
        local low = n % 128
        n = (n - low) / 128
        out[#out + 1] = string.char(n > 0 and low + 128 or low)
    until n == 0
    return table.concat(out)
end

-- Encodes a sequence of { field number, value }. A number becomes a varint, a text stays as it is, and a table becomes
-- an embedded message.
function Wire.encode(fields)
    local out = {}
    for _, field in ipairs(fields) do
        local tag, value = field[1], field[2]
        if type(value) == "table" then value = Wire.encode(value) end
        if type(value) == "boolean" then value = value and 1 or 0 end
        if type(value) == "number" then
            out[#out + 1] = varint(tag * 8) .. varint(value)
        elseif value ~= nil then
            out[#out + 1] = varint(tag * 8 + 2) .. varint(#value) .. value
        end
    end
    return table.concat(out)
end

-- Returns a table that maps each field number to the sequence of its values, which are numbers and byte strings.
function Wire.decode(body)
    local at, fields = 1, {}
    local function number()
        local n, scale = 0, 1
        while true do
            local byte = body:byte(at) or error("the body ends within a number")
            at = at + 1
            n = n + (byte % 128) * scale
            if byte < 128 then return n end
            scale = scale * 128
        end
    end
    while at <= #body do
        local key = number()
        local kind, tag = key % 8, math.floor(key / 8)
        local value
        if kind == 0 then value = number()
        elseif kind == 2 then
            local length = number()
            value = body:sub(at, at + length - 1)
            at = at + length
        elseif kind == 1 then value = body:sub(at, at + 7) at = at + 8
        elseif kind == 5 then value = body:sub(at, at + 3) at = at + 4
        else error("unknown kind of field " .. kind) end
        fields[tag] = fields[tag] or {}
        table.insert(fields[tag], value)
    end
    return fields
end

-- Sends a request to the platform, and passes the answer's fields to `fn`, once. `fn` returns false if the answer is
-- wrong.
function Wire.ask(screen, request, answer, fields, fn)
    Wire.waiting[answer] = screen
    LuaHelper.RegisterPlatMsgHandler(answer, function(body)
        Wire.waiting[answer] = nil
        LuaHelper.UnRegisterPlatMsgHandler(answer, screen)
        expect(screen .. ": answer " .. answer, true, function()
            return fn(Wire.decode(body)) ~= false
        end, "the handler gets the body's bytes as a text")
    end, screen)
    CommonFunction.ShowWaitUI()
    LuaHelper.SendPlatMsgFromLua(request, Wire.encode(fields))
end

return Wire
