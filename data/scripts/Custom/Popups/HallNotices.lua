-- Shows the notices of the table "Announcement".
local Notices = Screen()

local HEAD_AND_FOOT = 230

function Notices:Awake()
    local paragraphs = {}
    for _, item in ipairs(GameSystem.Instance.AnnouncementConfigData.AnnouncementItems) do
        if item.is_open == 1 then table.insert(paragraphs, "[177D74]" .. Text(item.title) .. "[-]\n" .. Text(item.info)) end
    end
    self:SetText("Window/Text", #paragraphs > 0 and table.concat(paragraphs, "\n\n") or Text("HALL_NO_NEWS"))
    self:Part("Window", "Sprite").height = HEAD_AND_FOOT + self:Part("Window/Text", "Label").height
    self:OnClick("Window/Close", self.Close)
end

return Notices
