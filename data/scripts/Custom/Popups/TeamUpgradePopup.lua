-- Shows the club's new level, and the features that it opens.
local Popup = Screen()

function Popup:Awake()
    local level = MainPlayer.Instance.Level
    local opened = GameSystem.Instance.TeamLevelConfigData:GetUnLockdata(level)
    local words = {Text("TEAM_UPGRADE_TEXT", level)}
    for _, key in ipairs(opened and opened.unlock_describe or {}) do
        local features = {}
        for feature in Text(key):gmatch("[^&]+") do table.insert(features, feature) end
        table.insert(words, Text("TEAM_UPGRADE_OPENS", Listed(features)))
    end
    self:SetText("Window/Medal/Level", tostring(level))
    self:SetText("Window/Message", table.concat(words, "\n"))
end

return Popup
