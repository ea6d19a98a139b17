-- Shows the name of the grade below its badge. Native code changes the badge's icon during an animation, so this script
-- checks the icon in each frame. In the highest grade, which has no steps, the number of stars replaces the numeral.
local Badge = Screen()

function Badge:Awake()
    self.icon, self.titles = self:Part("Icon", "Sprite"), {}
    for _, grade in ipairs(GameSystem.Instance.qualifyingNewerConfig.grades) do
        self.titles[grade.icon_small], self.titles["z_" .. grade.icon] = grade.title, grade.title
    end
end

function Badge:lateUpdate()
    self:SetShown("danLevel", not self:Part("xN").activeSelf)
    local title = self.titles[self.icon.spriteName]
    if title == self.shown then return end
    self.shown = title
    self:SetText("Title", title and Text(title) or "")
end

return Badge
