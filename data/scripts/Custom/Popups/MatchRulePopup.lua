-- Shows the rules of a match type, for the tutorial.
local Rules = Screen()

function Rules:Awake()
    self:OnClick("Window/Button", self.Close)
end

-- `kind` is the name of a match type, such as "MT_BULLFIGHT". The default is the normal match.
function Rules:OnShow(kind)
    if not kind or kind == "" then kind = "MT_NORMAL" end
    self:SetText("Window/Title", CommonFunction.GetConstString("MATCH_TYPE_NAME_" .. kind))
    self:SetText("Window/Rules", CommonFunction.GetConstString("MATCH_RULE_" .. kind))
end

return Rules
