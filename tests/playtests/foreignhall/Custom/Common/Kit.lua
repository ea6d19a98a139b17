-- What every screen of this hall leans on: the report of each step, ways to walk native collections, small makers.

ANY = {}    -- expect: whatever comes, as long as no error comes
NONE = {}   -- expect: nothing
SOME = {}   -- expect: something

Results = { passed = 0, failed = 0, list = {} }

-- The one way out of this hall. A runner replaces it by its own before the start-up script runs.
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

-- An enumeration's member, a 64-bit number and a plain number all count as the number that they stand for.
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
    if type(want) == "table" and type(got) ~= "nil" then        -- a sequence: element by element
        local all = list(got)
        if #all ~= #want then return false end
        for i = 1, #want do if not same(want[i], all[i]) then return false end end
        return true
    end
    return got ~= nil and type(want) ~= "boolean" and tostring(want) == tostring(got)
end

-- Runs one step and reports it. `says` is what it relies on, in words.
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

-- A table of steps { name, want, function, what it relies on }, under a common first name.
function run(first, steps)
    for _, s in ipairs(steps) do expect(first .. ": " .. s[1], s[2], s[3], s[4]) end
end

-- Elements of a native list or array, or of a script table, as a script sequence.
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

-- Walks a list, which is a table here, or the rows of a native one, whose enumerator is a function that gives one after
-- another.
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

-- The first key and value of a dictionary, native or of this script.
function first(map)
    if map == nil then return nil end
    if type(map) == "table" then return next(map) end
    for pair in each(map) do return pair.Key, pair.Value end
end

-- What the client lists may be a property or an operation without arguments: either is read by this.
function value(x)
    if type(x) == "function" then return x() end
    return x
end

-- A new native record: classes are made by calling New, or the class itself.
function make(class, ...)
    local hasNew, new = pcall(function() return class.New end)
    if hasNew and new then return new(...) end
    return class(...)
end

function vec3(x, y, z) return GameUtils.String2Vector3(x .. "," .. y .. "," .. z, ",") end

function component(object, name) return LuaHelper.GetComponent(object, name) end
function below(object, name) return LuaHelper.GetComponentInChildren(object, name) end

-- The node of that name anywhere below a screen, or an error that names it.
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

-- A screen of this hall: its script returns the table; Show runs on the first frame, when all its fields stand.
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
