-- Helper functions for all scripts.

-- Returns the text with this key in the player's language, and replaces its placeholders: if LEVEL is "Level {0}", then
-- Text("LEVEL", 3) returns "Level 3".
function Text(key, ...)
    local values = {...}
    local text = CommonFunction.GetConstString(key):gsub("{(%d+)}", function(place) return values[place + 1] end)
    return text
end

-- Returns a list of texts as one text, with the commas of the player's language.
function Listed(texts)
    local all = texts[1] or ""
    for place = 2, #texts do all = Text("TEXT_LISTED", all, texts[place]) end
    return all
end

-- Returns the name of an enumeration's member, for keys and logs.
function NameOf(enumeration, value)
    for name, member in pairs(enumeration) do
        if member == value then return name end
    end
    return tostring(value)
end

-- Returns a map's values, sorted by their keys.
function SortedValues(map)
    local keys, values = {}, {}
    for key in pairs(map) do table.insert(keys, key) end
    table.sort(keys)
    for place, key in ipairs(keys) do values[place] = map[key] end
    return values
end

-- Creates an event for scripts. Listen(listener) subscribes, and returns a function that unsubscribes. Raise(...) calls
-- all listeners. If one of them fails, the error is logged, and the others are still called.
function Signal()
    local signal, listeners = {}, {}

    function signal:Listen(listener)
        local entry = {listener = listener}
        listeners = {unpack(listeners)} -- a copy, because a Raise may be walking through the old list
        table.insert(listeners, entry)
        return function()
            entry.listener = nil
            local left = {}
            for _, other in ipairs(listeners) do left[#left + 1] = other.listener and other end
            listeners = left
        end
    end

    function signal:Raise(...)
        for _, entry in ipairs(listeners) do
            if entry.listener then
                local hasWorked, problem = xpcall(entry.listener, traceback, ...)
                if not hasWorked then Util.LogError(problem) end
            end
        end
    end

    return signal
end

function mem_report()
    print(string.format("The scripts hold %d KB.", collectgarbage("count")))
end
