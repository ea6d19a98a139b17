-- Asks the player to confirm a match, and shows who has done so. The search for players (Hall/Matching) opens and closes
-- this popup.
local Confirm = Screen()

local TeamType = zarn.proto.msg.TeamType

function Confirm:Awake()
    self:OnClick("Window/OK", self.Accept)
    self:OnClick("Window/Cancel", function()
        self:Close()
        self.onDeclined()
    end)
    self:Listen(MsgID.NotifyMatchingConfirmedID, function(_, news) self:ShowReady(news.acc_id) end)
    self:Listen(News.screenShown, self.Close) -- the players choose their roles
    self:Every(0.1, self.ShowClock)
end

function Confirm:SetData(match, onDeclined)
    self.onDeclined, self.endsAt = onDeclined, Time.arrival + match.confirm_time
    self.league = Text(match.league_type == LeagueType.LT_QUALIFYING and "HALL_RANKED" or "HALL_ROOM")
    self.cards, self.isReady = {}, {}
    local players = {}
    for side, members in pairs{[TeamType.TT_HOME] = match.home_member_info, [TeamType.TT_AWAY] = match.away_member_info} do
        for _, member in ipairs(members) do
            if member.user_info then table.insert(players, {user = member.user_info, role = member.role_id}) end
            if member.user_info and member.user_info.acc_id == MainPlayer.Instance.AccountID then
                self.seat = {acc_id = member.user_info.acc_id, side = side, index = member.pos}
            end
        end
    end
    self:Fill("Window/Players", "Hall/PlayerCard", players, function(card, player)
        Look.Role(card, player.role)
        card:SetText("Name", Look.Name(player.user.name))
        self.cards[player.user.acc_id] = card
    end)
    self:ShowClock()
end

function Confirm:ShowClock()
    local left = Look.SecondsUntil(self.endsAt)
    self:SetText("Window/Message", string.format("%s · %s %d", self.league, Text("SELECT_TIME_LEFT"), left))
end

function Confirm:Accept()
    self.isAccepted = true
    Net.Send(MsgID.MatchingConfirmedID, self.seat or {acc_id = MainPlayer.Instance.AccountID})
    for _, path in ipairs{"Window/OK", "Window/Cancel"} do self:SetShown(path, false) end
    self:SetShown("Window/Waiting", true)
end

function Confirm:ShowReady(account)
    self.isReady[account] = true
    if self.cards[account] then self.cards[account]:SetSprite(".", "button_sun") end
end

return Confirm
