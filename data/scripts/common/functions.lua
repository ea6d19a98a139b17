-- Small tools for all scripts.

-- In the player's language, with its marks filled: Text("LEVEL", 3) for "Level {0}".
function Text(key, ...)
    local values = {...}
    local text = CommonFunction.GetConstString(key):gsub("{(%d+)}", function(place) return values[place + 1] end)
    return text
end

-- The name of an enumeration's member, for keys and logs.
function NameOf(enumeration, value)
    for name, member in pairs(enumeration) do
        if member == value then return name end
    end
    return tostring(value)
end

-- A map's values, in the order of their keys.
function SortedValues(map)
    local keys, values = {}, {}
    for key in pairs(map) do table.insert(keys, key) end
    table.sort(keys)
    for place, key in ipairs(keys) do values[place] = map[key] end
    return values
end

-- News among scripts. Listen answers with a function that ends the listening. A listener that fails is logged, and costs
-- the others nothing.
function Signal()
    local signal, listeners = {}, {}

    function signal:Listen(listener)
        local entry = {listener = listener}
        listeners = {unpack(listeners)} -- a Raise that is under way walks the old list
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
