-- The rules of a kind of match, for the tutorial.
local Rules = Screen()

function Rules:Awake()
    self:OnClick("Window/Button", self.Close)
end

-- The kind by its name, such as "MT_BULLFIGHT"; without one the normal match.
function Rules:OnShow(kind)
    if not kind or kind == "" then kind = "MT_NORMAL" end
    self:SetText("Window/Title", CommonFunction.GetConstString("MATCH_TYPE_NAME_" .. kind))
    self:SetText("Window/Rules", CommonFunction.GetConstString("MATCH_RULE_" .. kind))
end

return Rules
