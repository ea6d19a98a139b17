-- Shows the name of the grade below its badge. Native code changes the badge's icon during an animation, so this script
-- checks the icon in each frame. In the highest grade, which has no steps, the number of stars replaces the numeral.
--
-- At a promotion, native code hides the icon and the stars, and lets the new badge grow in `upgrade`. Only with the new
-- stars, a second later, it also changes the numeral.
local Badge = Screen()

function Badge:Awake()
    self.icon, self.titles = self:Part("Icon", "Sprite"), {}
    self.newIcon = self:Part("upgrade/Win_eff/win_dun/duanwei_ui1", "Sprite")
    for _, grade in ipairs(GameSystem.Instance.qualifyingNewerConfig.grades) do
        self.titles[grade.icon_small], self.titles["z_" .. grade.icon] = grade.title, grade.title
    end
end

function Badge:lateUpdate()
    local isIconShown = self:Part("Icon").activeSelf
    local isGrowing = not isIconShown and #self:Part("StarGrid").children == 0
    self:SetShown("danLevel", not isGrowing and not self:Part("xN").activeSelf)
    local title = self.titles[(isIconShown and self.icon or self.newIcon).spriteName]
    if title == self.shown then return end
    self.shown = title
    self:SetText("Title", title and Text(title) or "")
end

return Badge
