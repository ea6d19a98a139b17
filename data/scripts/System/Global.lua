-- Defines the globals that the script host itself uses. The host runs this file first when it starts.
require "System/Vectors"

-- The masks of the stage's layers, by the names of the layers. The host fills this table.
Layer = {}

-- Maps the members of `Time`, all in seconds, to their names in the stage, where they are read on each access. Use
-- `clock` for what runs on elsewhere while this program is held up, such as a server's countdown.
local clocks = {
    deltaTime = "delta", unscaledDeltaTime = "realDelta", time = "now", realtime = "realNow", clock = "clock",
}
Time = setmetatable({fixedDeltaTime = 0.02}, {
    __index = function(_, name) return clocks[name] and World.Instance.time[clocks[name]] end,
})

function Time:SetFixedDelta(seconds)
    self.fixedDeltaTime = seconds
end

-- Values for the time until an idle device sleeps. They have no effect here, because the game's window keeps the device
-- awake.
SleepTimeout = {NeverSleep = -1, SystemSetting = -2}

traceback = debug.traceback
