-- The first file that the host runs: what the host itself counts on.
require "System/Vectors"

-- Masks by the names of the stage's layers. The host fills it.
Layer = {}

-- Seconds. All but the fixed step are read from the stage as they are asked for. By `clock` is due what others count on
-- without us.
local clocks = {
    deltaTime = "delta", unscaledDeltaTime = "realDelta", time = "now", realtime = "realNow", clock = "clock",
}
Time = setmetatable({fixedDeltaTime = 0.02}, {
    __index = function(_, name) return clocks[name] and World.Instance.time[clocks[name]] end,
})

function Time:SetFixedDelta(seconds)
    self.fixedDeltaTime = seconds
end

-- How long a device waits until it sleeps. The game's window never lets it.
SleepTimeout = {NeverSleep = -1, SystemSetting = -2}

traceback = debug.traceback
