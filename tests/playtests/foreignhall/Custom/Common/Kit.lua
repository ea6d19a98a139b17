-- Helpers for all screens of this hall. They report steps, walk native collections, and create records.

ANY = {}    -- for expect(): any result, but no error
NONE = {}   -- for expect(): nil
SOME = {}   -- for expect(): anything but nil

Results = { passed = 0, failed = 0, list = {} }

-- Receives the result of every step. A test may define its own Report before the start-up script runs.
if Report == nil then
    function Report(step, ok, text)
        Results.list[#Results.list + 1] = { step = step, ok = ok, text = text }
        if ok then Results.passed = Results.passed + 1 else Results.failed = Results.failed + 1 end
        print((ok and "ok    " or "FAILED") .. "  " .. step .. "  " .. text)
    end
end

local function show(value)
    if value == ANY then return "anything" elseif value == NONE then return "nothing" elseif value == SOME then return "something" end
    if type(value) == "string" then return '"' .. value .. '"' end
    return tostring(value)
end

-- Converts an enumeration member, a 64-bit number, a text or a boolean (1 or 0) to a plain number. Returns nil if that
-- isn't possible.
function num(value)
    if type(value) == "number" then return value end
    if type(value) == "boolean" then return value and 1 or 0 end
    if type(value) == "string" then return tonumber(value) end
    if value == nil then return nil end
    local n = tonumber(tostring(value))
    if n then return n end
    local ok, got = pcall(function() return value:ToInt() end)
    return ok and tonumber(got) or nil
end

function same(want, got)
    if want == ANY then return true end
    if want == NONE then return got == nil end
    if want == SOME then return got ~= nil end
    if type(want) == "function" then return want(got) and true or false end
    if type(want) == "number" then
        local n = num(got)
        return n ~= nil and math.abs(n - want) <= 0.001 * math.max(1, math.abs(want))
    end
    if want == got then return true end
    if type(want) == "table" and type(got) ~= "nil" then        -- compares two sequences, element by element
        local all = list(got)
        if #all ~= #want then return false end
        for i = 1, #want do if not same(want[i], all[i]) then return false end end
        return true
    end
    return got ~= nil and type(want) ~= "boolean" and tostring(want) == tostring(got)
end

-- Runs one step, and reports whether it returns `want`. `says` is a remark for the report, such as the rule for scripts
-- (client/script/README.md) on which the step relies.
function expect(step, want, fn, says)
    local ok, got = pcall(fn)
    local text
    if not ok then
        text = "error: " .. tostring(got)
    else
        local fine
        fine, ok = pcall(same, want, got)
        ok = fine and ok
        local seen = got
        if type(want) == "table" and want ~= ANY and want ~= NONE and want ~= SOME and got ~= nil then
            local readable, all = pcall(list, got)
            if readable then for i = 1, #all do all[i] = show(all[i]) end seen = "{" .. table.concat(all, ", ") .. "}" end
        end
        text = (ok and "got " or "got the wrong thing: ") .. show(seen)
        if type(want) ~= "function" and want ~= ANY and type(want) ~= "table" then text = text .. ", wanted " .. show(want) end
    end
    Report(step, ok, says and (text .. "  [" .. says .. "]") or text)
    return ok, got
end

-- Runs several steps. Each is a table { name, want, function, remark }, as for expect(). `first` is put before each
-- name.
function run(first, steps)
    for _, s in ipairs(steps) do expect(first .. ": " .. s[1], s[2], s[3], s[4]) end
end

-- Returns the elements of a native list or array, or of a script table, as a sequence.
function list(native)
    local all = {}
    if native == nil then return all end
    if type(native) == "table" then
        for i = 1, #native do all[i] = native[i] end
        return all
    end
    local ok = pcall(function() for value in each(native) do all[#all + 1] = value end end)
    if not ok then                                              -- arrays may only be read by position, from 0
        all = {}
        for i = 0, size(native) - 1 do all[#all + 1] = native[i] end
    end
    return all
end

-- Returns an iterator for a `for` loop over a sequence, or over a native object that has GetEnumerator().
function each(native)
    if type(native) ~= "table" then return native:GetEnumerator() end
    local i = 0
    return function() i = i + 1 return native[i] end
end

function size(native)
    if native == nil then return 0 end
    if type(native) == "table" then
        local n = 0
        for _ in pairs(native) do n = n + 1 end
        return n
    end
    local ok, n = pcall(function() return native.Count end)
    if ok and n then return n end
    return native.Length
end

-- Returns the first key and value of a native dictionary or a script table.
function first(map)
    if map == nil then return nil end
    if type(map) == "table" then return next(map) end
    for pair in each(map) do return pair.Key, pair.Value end
end

-- Reads a member that may be a property or a function without arguments.
function value(x)
    if type(x) == "function" then return x() end
    return x
end

-- Creates a native record. Some classes have New for this, others are called themselves.
function make(class, ...)
    local hasNew, new = pcall(function() return class.New end)
    if hasNew and new then return new(...) end
    return class(...)
end

function vec3(x, y, z) return GameUtils.String2Vector3(x .. "," .. y .. "," .. z, ",") end

function component(object, name) return LuaHelper.GetComponent(object, name) end
function below(object, name) return LuaHelper.GetComponentInChildren(object, name) end

-- Returns the node with that name, anywhere below a screen. Raises an error if there is none.
function part(screen, name)
    local node = GameUtils.FindChildRecursive(screen.transform, name)
    assert(node ~= nil, "the layout has no node '" .. name .. "'")
    return node
end

function text(node, words)
    local label = component(node.gameObject, "MultiLabel") or below(node.gameObject, "MultiLabel")
    assert(label ~= nil, "no MultiLabel on '" .. tostring(node.name) .. "'")
    label:SetText(words)
end

function destroy(object) object:Destroy() end
function after(seconds, fn) Scheduler.Instance:AddTimer(seconds, false, fn) end

-- Creates the table that a screen's script returns. Its Show runs in the first frame, when all fields are set.
function screen(name)
    local ui = { name = name }
    function ui:Start() expect("screen " .. name .. " shows", ANY, function() self:Show(Opening and Opening.options) end) end
    function ui:onButtons(hit)
        if hit.name:find("Close") then TopPanelManager:ClosePanel(name) end
    end
    function ui:OnEnable() self.shown = true end
    function ui:OnDisable() self.shown = false end
    function ui:OnClose() self.closed = true end
    return ui
end
