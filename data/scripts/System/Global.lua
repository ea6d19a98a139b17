-- Defines the globals that the script host itself uses. The host runs this file first when it starts.
require "System/Vectors"

-- Maps the name of each layer in the scene to its bit mask. The script host fills this table.
Layer = {}

-- Maps the members of `Time`, all in seconds, to the names of the stage's clocks, which are read on each access.
-- `clock` also advances while this program is suspended. Use it to tell how long ago something happened, for example.
-- In a message's handler, `arrival` is the time on that clock at which the message arrived. Begin a server's countdown
-- there, not at `clock`, because the program may have been in the background since.
local clocks = {
    deltaTime = "delta", unscaledDeltaTime = "realDelta", time = "now", realtime = "realNow", clock = "clock",
    arrival = "arrival",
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
