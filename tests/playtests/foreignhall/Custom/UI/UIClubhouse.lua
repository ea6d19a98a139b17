-- The clubhouse: the daily sign-in, the list of tasks, and the captain beside a visitor's. Unlike the other screens, it
-- does what a real hall does, and only reports the result.
local Clubhouse = {}
local msg = zarn.proto.msg

function Clubhouse:Awake()
    self.me = MainPlayer.Instance
    self.captain = self.me.Captain
    self.sign = self.me.signInfo
    self.rows = {}
    LuaHelper.RegisterPlatMsgHandler(msg.MsgID.GetSignAwardRespID, function() self:CountDay() end, "UIClubhouse")
    LuaHelper.RegisterPlatMsgHandler(msg.MsgID.GetSignAwardRespID, function() self:ShowDays() end, "UIClubhouse")
    self.me:AddDataChangedDelegate(function(kind) self.news = kind end, "UIClubhouse")
end

function Clubhouse:Start()
    self:FillTasks()
    self:Receive({ id = self.captain.m_id, level = 30, quality = 12, acc_id = "10007" })
    LuaHelper.SendPlatMsgFromLua(msg.MsgID.GetSignAwardReqID, Wire.encode { { 1, 1 }, { 2, 1 } })
end

-- Lists the main tasks as the table does. A task with a jump target names its screen.
function Clubhouse:FillTasks()
    local tasks = GameSystem.Instance.TaskConfigData
    for id, task in pairs(tasks.taskMainConfig) do
        self.rows[#self.rows + 1] = { id = id, title = task.title, screen = tasks:GetLinkUIName(task.link[1] or 0) }
    end
end

-- Shows a visitor's captain, who isn't one of the account's roles.
function Clubhouse:Receive(record)
    local info = msg.RoleInfo.New()
    for field, value in pairs(record) do info[field] = value end
    self.visitor = Role.New(info)
end

-- Counts the signed day at once, since the platform only sends the record when the player enters.
function Clubhouse:CountDay()
    self.sign.signed = 1
    self.sign.signed_times = self.sign.signed_times + 1
    local days = self.sign.sign_list
    days[#days + 1] = self.sign.signed_times
    self.sign.sign_list = days
end

function Clubhouse:ShowDays()
    local sign = MainPlayer.Instance.signInfo
    self.luaComponent["caption"] = string.format("%d of %d", #sign.sign_list, sign.signed_times)
end

function Clubhouse:OnDestroy()
    LuaHelper.UnRegisterPlatMsgHandler(msg.MsgID.GetSignAwardRespID, "UIClubhouse")
    LuaHelper.UnRegisterPlatMsgHandler(msg.MsgID.GetSignAwardRespID, "UIClubhouse")
    self.me:RemoveDataChangedDelegate("UIClubhouse")
end

-- Called by the test after the connection was lost. The screen still shows what it showed before.
function CheckClubhouse()
    local house = component(TopPanelManager.open.UIClubhouse, "LuaComponent").table
    run("Clubhouse", {
        { "the signed days", true, function() return house.caption:match("^(%d+) of %1$") ~= nil end },
        { "the first task", GameSystem.Instance.TaskConfigData:GetTaskMainInfoByID(1001).title, function() return house.rows[1].title end },
        { "the captain", true, function() return house.captain.m_name == house.visitor.m_name and house.captain:GetQuality() < 12 end },
        { "the visitor", 12, function() return house.visitor:GetQuality() end },
    })
end

return Clubhouse
