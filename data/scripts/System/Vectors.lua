-- Defines vectors and colours as plain tables with arithmetic: Vector3(0, 10, 0) * 2. Native code returns copies of
-- them. As arguments it also accepts the text form that templates use: "0 10 0", "#FFAE00".

local function VectorClass(parts, defaults)
    local class = {}
    class.__index = class

    local function Each(valueOf)
        local vector = {}
        for i, part in ipairs(parts) do vector[part] = valueOf(part, i) end
        return setmetatable(vector, class)
    end

    function class.New(...)
        local given = {...}
        return Each(function(_, i) return given[i] or defaults[i] end)
    end

    function class.__add(a, b) return Each(function(part) return a[part] + b[part] end) end
    function class.__sub(a, b) return Each(function(part) return a[part] - b[part] end) end
    function class.__unm(a) return a * -1 end
    function class.__div(a, divisor) return a * (1 / divisor) end
    function class.__mul(a, factor)
        if type(a) == "number" then a, factor = factor, a end
        return Each(function(part) return a[part] * factor end)
    end

    function class.__eq(a, b)
        for _, part in ipairs(parts) do
            if a[part] ~= b[part] then return false end
        end
        return true
    end

    function class:__tostring()
        local numbers = {}
        for i, part in ipairs(parts) do numbers[i] = string.format("%g", self[part]) end
        return table.concat(numbers, " ")
    end

    function class:Length()
        local sum = 0
        for _, part in ipairs(parts) do sum = sum + self[part] ^ 2 end
        return math.sqrt(sum)
    end

    function class.Lerp(from, to, part) return from + (to - from) * part end

    return setmetatable(class, {__call = function(_, ...) return class.New(...) end})
end

Vector2 = VectorClass({"x", "y"}, {0, 0})
Vector3 = VectorClass({"x", "y", "z"}, {0, 0, 0})
Vector4 = VectorClass({"x", "y", "z", "w"}, {0, 0, 0, 0})
Quaternion = VectorClass({"x", "y", "z", "w"}, {0, 0, 0, 1})
Colour = VectorClass({"r", "g", "b", "a"}, {1, 1, 1, 1})
