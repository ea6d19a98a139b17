-- What the script of a screen, a popup or a list's item can do. Its file runs anew for each object, and so the table
-- that it returns is that object's own:
--
--     local Shop = Screen()
--     function Shop:Awake() self:OnClick("Window/Close", self.Close) end
--     return Shop
--
-- Paths begin at the object; "." is the object itself. Handlers get the screen first, and none outlives it.
local Screen = {}
Screen.__index = Screen

-- --- opening

local openings = {Awake = true, Start = true, OnShow = true, Show = true, SetData = true}

-- One that fails while it opens would be a trap, half made and without its buttons: so it gives up.
local function Fenced(open)
    return function(self, ...)
        if self.isOpening then return open(self, ...) end
        self.isOpening = true
        local hasWorked, answer = xpcall(open, traceback, self, ...)
        self.isOpening = false
        if hasWorked then return answer end
        Util.LogError(answer)
        Look.Tip(Text("SCREEN_FAILED"))
        self:GiveUp()
    end
end

function Screen:__newindex(name, value)
    rawset(self, name, openings[name] and Fenced(value) or value)
end

-- Screens with nothing behind them say here where it goes on.
function Screen:GiveUp()
    self.hasGivenUp = true
    self:Close()
    TopPanelManager:Uncover()
end

-- --- parts

-- An object, or its component of that class. What the template lacks is an error that says so.
function Screen:Part(path, class)
    local object = self.gameObject:Find(path)
    if not object then error(string.format('%s has no part "%s"', self.gameObject.name, path), 2) end
    if not class then return object end
    return object:GetComponent(class) or error(string.format("%s has no %s", object.path, class), 2)
end

function Screen:SetText(path, text)
    self:Part(path, "Label").text = text
end

function Screen:SetSprite(path, name)
    self:Part(path, "Sprite").spriteName = name
end

function Screen:SetShown(path, isShown)
    self:Part(path):SetActive(isShown and true or false)
end

-- The same abilities for an object without a script, such as a row of a list.
function Screen:View(object)
    return setmetatable({gameObject = object, transform = object.transform, owner = self.owner or self}, Screen)
end

-- A copy of "Prefab/GUI/NAME" below that part. Answers with its script, or else with a view of it.
function Screen:Add(path, name)
    local object = CommonFunction.InstantiateObject("Prefab/GUI/" .. name, self:Part(path))
    if not object then error("There is no template " .. name, 2) end
    local component = object:GetComponent("LuaComponent")
    return component and component.table or self:View(object)
end

-- Empties a Grid or Table, and adds one copy for each entry: fill(row, entry, place).
function Screen:Fill(path, name, entries, fill)
    CommonFunction.ClearChild(self:Part(path))
    for place, entry in ipairs(entries) do fill(self:Add(path, name), entry, place) end
    self:Part(path, "ChildLayout"):LayOut()
end

-- --- hearing

-- begin(listener) answers with what ends it. A view isn't told of its object's end, and so looks each time.
local function WhileItLives(self, handler, begin)
    local stop
    stop = self:AtEnd(begin(function(...)
        if IsAlive(self.gameObject) then handler(self, ...) else stop() end
    end))
    return stop
end

-- Takes the place of what the part did before.
function Screen:OnClick(path, handler)
    local object = self:Part(path)
    local source = object:GetComponent("Button") or EventListener.Get(object)
    source.onClick = function() handler(self, object) end
end

-- To a message's id, a Signal or a native event. Answers with a function that ends it sooner.
function Screen:Listen(source, handler)
    if type(source) == "number" then source = Net.Message(source) end
    return WhileItLives(self, handler, function(listener)
        if type(source) == "table" then return source:Listen(listener) end
        source:Add(listener)
        return function()
            if IsAlive(source) then source:Remove(listener) end
        end
    end)
end

-- By the ids of answers: what ends the wait for one.
local giveUp = {}
News.loggedOut:Listen(function()
    for _, ending in pairs(giveUp) do ending() end
end)

-- Waits for the first of these: handlers, by what they listen to.
local function SendAndWait(self, id, request, answerId, handlers)
    -- An earlier request that was never answered must not take this one's answer for its own.
    if giveUp[answerId] then giveUp[answerId]() end
    Net.Send(id, request)
    CommonFunction.ShowWaitUI()
    local stops = {CommonFunction.StopWaitUI}
    local ending = self:AtEnd(function()
        for _, stop in ipairs(stops) do stop() end
    end)
    for source, handler in pairs(handlers) do
        table.insert(stops, self:Listen(source, function(_, news)
            ending()
            handler(news)
        end))
    end
    giveUp[answerId] = ending
    return ending
end

-- Sends a request and shows the wait until its answer is there. The handler, if any, only gets one that agrees. What has
-- changed in the account is not the answer's business: that is news, and comes when it likes. Answers with a function that
-- ends the wait. `onRefusalRead`, if any, runs once the player has read why not.
function Screen:Ask(id, request, answerId, handler, onRefusalRead)
    return SendAndWait(self, id, request, answerId, {[answerId] = function(answer)
        local function onRead()
            if onRefusalRead and IsAlive(self.gameObject) then onRefusalRead(self) end
        end
        if Net.Succeeded(answer, onRead) and handler then handler(self, answer) end
    end})
end

-- The same for what costs him something, or brings him something. Once he has been let in anew no answer comes any more,
-- and `hasArrived` tells whether the order had. It must look at what only this order changes: meanwhile clothes run out,
-- energy and gifts come. If it had, the handler gets no answer. If not, he may try again. He is told, except where he
-- can't: `onUnheard` then sees to it.
function Screen:Order(id, request, answerId, hasArrived, handler, onUnheard)
    SendAndWait(self, id, request, answerId, {
        [answerId] = function(answer)
            if Net.Succeeded(answer) then handler(self, answer) end
        end,
        [News.enteredGame] = function()
            local isHeard = hasArrived()
            if not onUnheard then Look.Tip(Text(isHeard and "ORDER_HEARD" or "ORDER_UNHEARD")) end
            if isHeard then return handler(self) end
            if onUnheard then onUnheard() end
        end,
    })
end

-- Both answer with a function that stops the timer.
function Screen:Every(seconds, handler)
    return WhileItLives(self, handler, function(due)
        Scheduler.Instance:AddTimer(seconds, true, due)
        return function() Scheduler.Instance:RemoveTimer(due) end
    end)
end

function Screen:After(seconds, handler)
    local stop
    stop = self:Every(seconds, function()
        stop()
        handler(self)
    end)
    return stop
end

-- --- its end

-- To the screen that waits behind it.
function Screen:GoBack()
    TopPanelManager:GoBack()
end

-- A popup of this screen's, which goes with it.
function Screen:OpenPopup(name)
    local popup = TopPanelManager:Open(name)
    self:AtEnd(function()
        if IsAlive(popup.gameObject) then popup:Close() end
    end)
    return popup
end

function Screen:Close()
    self.gameObject:SetActive(false)
    self.gameObject:Destroy()
end

-- Runs when the object is destroyed, or sooner by the function that it answers with; but only once.
function Screen:AtEnd(action)
    self = self.owner or self
    if not self.endings then
        self.endings = {}
        local own = self.OnDestroy
        function self.OnDestroy()
            for ending in pairs(self.endings) do ending() end
            if own then own(self) end
        end
    end
    local function ending()
        if not self.endings[ending] then return end
        self.endings[ending] = nil
        action()
    end
    self.endings[ending] = true
    return ending
end

return function() return setmetatable({}, Screen) end
