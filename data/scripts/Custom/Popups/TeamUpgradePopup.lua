-- The club's new level, and what that opens.
local Popup = Screen()

function Popup:Awake()
    local level = MainPlayer.Instance.Level
    local opened = GameSystem.Instance.TeamLevelConfigData:GetUnLockdata(level)
    local words = {Text("TEAM_UPGRADE_TEXT", level)}
    for _, key in ipairs(opened and opened.unlock_describe or {}) do
        table.insert(words, "[1F8A80]" .. Text(key):gsub("&", "\n") .. "[-]")
    end
    self:SetText("Window/Message", table.concat(words, "\n"))
end

return Popup
