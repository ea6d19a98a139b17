-- The main screen of the hall: the captain, the club, and buttons to all other screens.
local Hall = Screen()

local DataType = zarn.proto.msg.DataInfo.DataType

local screenBehind = {
    ["Ways/Ranked"] = "UIQualifyingNewer",
    ["Ways/Room"] = "UIRoom",
    ["Ways/Squad"] = "UISquad",
    ["Ways/Fashion"] = "UIFashion",
    ["Ways/Lottery"] = "UILottery",
}

local function WayTo(name)
    return function()
        if Club.AskToUse(name) then TopPanelManager:ShowPanel(name) end
    end
end

function Hall:Awake()
    local solo = self:Part("Ways/Solo", "PVEEntrance")
    solo.onCareer, solo.onTour = WayTo("UICareer"), WayTo("UIPracticeCourt")
    for path, name in pairs(screenBehind) do self:OnClick(path, WayTo(name)) end
    self:OnClick("Corner/Notices", function() TopPanelManager:Open("HallNotices") end)
    self:OnClick("Corner/Sound", self.SwitchSound)
    self:OnClick("Corner/Logout", self.AskToLeave)
    local showAccount, showCaptain = self:OnceAFrame(self.ShowAccount), self:OnceAFrame(self.ShowCaptain)
    for _, news in ipairs{MainPlayer.Instance.onDataChanged, News.redDot, Club.rolesChanged} do
        self:Listen(news, showAccount)
    end
    -- Shows the captain again when the goods change, because his clothes may have expired.
    self:Listen(MainPlayer.Instance.onDataChanged, function(_, what)
        if what == DataType.GOODS or what == DataType.CAPTAIN then showCaptain() end
    end)
end

-- Doesn't close the screen after an error: a hall with a few faults is better than none.
function Hall:GiveUp() end

function Hall:OnShow()
    self:ShowCaptain()
    self:SetShown("Corner/Sound/Off", AudioSettings.soundMute)
    self:ShowAccount()
    Rooms.ReturnToSeat(self)
end

function Hall:ShowCaptain()
    Look.Model(self, "Model", MainPlayer.Instance.CaptainID)
end

function Hall:ShowAccount()
    self:ShowClub()
    self:ShowWays()
end

function Hall:ShowClub()
    local account = MainPlayer.Instance
    local _, icon = Look.Person(account.CaptainID)
    local needed = Club.ExperienceForLevel() or 0
    Look.Portrait(self, "Club/Portrait", icon)
    self:SetText("Club/Name", account.Name)
    self:SetText("Club/Level", Text("HALL_LEVEL", account.Level))
    self:Part("Club/Experience", "ProgressBar").value = needed > 0 and account.Exp / needed or 1
end

-- Says what the player can still reach in the career: its next match, then the missing stars.
local function AimInCareer()
    local _, section, hasWonAll = Club.NextSection()
    if not hasWonAll then return Text("HALL_CAREER_NEXT", Text(section.name)) end
    local stars, all = 0, 0
    for _, chapter in ipairs(Club.Chapters()) do
        for _, won in ipairs(Club.SectionsOf(chapter)) do
            stars, all = stars + MainPlayer.Instance:GetSection(chapter.id, won.id).medal_rank, all + 3
        end
    end
    return stars < all and Text("HALL_CAREER_STARS", stars, all) or Text("HALL_CAREER_WON")
end

function Hall:ShowWays()
    self:SetText("Ways/Solo/Career/About", AimInCareer())

    local grade, isOpen = Club.Grade(), Club.MayUse("UIQualifyingNewer")
    self:SetSprite("Ways/Ranked/Icon", grade.icon_small)
    self:SetText("Ways/Ranked/About", isOpen and Text(grade.title) or Text("HALL_LOCKED", Club.LevelFor("UIQualifyingNewer")))
    self:SetShown("Ways/Ranked/Lock", not isOpen)

    local canRaise = false
    for _, id in ipairs(Club.Squad()) do canRaise = canRaise or Club.CanRaise(id) end
    self:SetShown("Ways/Squad/Dot", canRaise)
end

function Hall:SwitchSound()
    local isOff = not AudioSettings.soundMute
    AudioSettings.musicMute, AudioSettings.soundMute, AudioSettings.roleSoundMute = isOff, isOff, isOff
    self:SetShown("Corner/Sound/Off", isOff)
end

function Hall:AskToLeave()
    local function leave() GameSystem.Instance.mNetworkManager:ReturnToLogin() end
    CommonFunction.ShowPopupMsg(Text("HALL_LOGOUT"), nil, leave, function() end)
end

return Hall
