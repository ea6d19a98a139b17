-- The functions that scripts of screens, popups and list items inherit. A script's file runs again for each object, so
-- each object has its own table:
--
--     local Shop = Screen()
--     function Shop:Awake() self:OnClick("Window/Close", self.Close) end
--     return Shop
--
-- Paths are relative to the object; "." is the object itself. Handlers receive the screen as their first argument. They
-- are no longer called once the screen is destroyed.
local Screen = {}
Screen.__index = Screen

-- --- opening

local openings = {Awake = true, Start = true, OnShow = true, Show = true, SetData = true}

-- Wraps a function that opens a screen. If the function fails, closes the screen, because an incomplete screen might
-- have no button to leave it.
local function Fenced(open)
    return function(self, ...)
        if self.isOpening then return open(self, ...) end
        self.isOpening = true
        local hasWorked, answer = xpcall(open, traceback, self, ...)
        self.isOpening = false
        if hasWorked then return answer end
        Util.LogError(answer)
        self:FailToOpen()
    end
end

function Screen:__newindex(name, value)
    rawset(self, name, openings[name] and Fenced(value) or value)
end

-- Tells the player that the screen can't be shown, and gives it up.
function Screen:FailToOpen()
    Look.Tip(Text("SCREEN_FAILED"))
    self:GiveUp()
end

-- Closes a screen that failed to open, and shows the previous one. A screen without a previous one overrides this
-- function, and decides there where the game continues.
function Screen:GiveUp()
    self.hasGivenUp = true
    self:Close()
    TopPanelManager:Uncover()
end

-- --- parts

-- Returns the object at this path or, with `class`, its component of that class. Raises an error if there is none.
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

-- Returns a view: a table with the functions of a screen, for an object without a script, such as a row of a list.
function Screen:View(object)
    return setmetatable({gameObject = object, transform = object.transform, owner = self.owner or self}, Screen)
end

-- Adds a copy of the template "Prefab/GUI/NAME" below a part. Returns the table of its script or, if it has none, a
-- view of the copy.
function Screen:Add(path, name)
    local object = CommonFunction.InstantiateObject("Prefab/GUI/" .. name, self:Part(path))
    if not object then error("There is no template " .. name, 2) end
    local component = object:GetComponent("LuaComponent")
    return component and component.table or self:View(object)
end

-- Fills a Grid or Table with new rows: one copy of the template for each entry. Calls fill(row, entry, index) for each.
function Screen:Fill(path, name, entries, fill)
    CommonFunction.ClearChild(self:Part(path))
    for place, entry in ipairs(entries) do fill(self:Add(path, name), entry, place) end
    self:Part(path, "ChildLayout"):LayOut()
end

-- Like Fill, but keeps a row if describe(entry) returns the same text as last time. Otherwise the player's tap would be
-- lost if news arrived between its press and its release.
function Screen:Renew(path, name, entries, describe, fill)
    self.renewed = self.renewed or {}
    local rows = self.renewed[path] or {}
    if #rows ~= #entries then
        CommonFunction.ClearChild(self:Part(path))
        rows = {}
    end
    self.renewed[path] = rows
    for place, entry in ipairs(entries) do
        local text, old = describe(entry), rows[place]
        if not old or old.text ~= text then
            local row = self:Add(path, name)
            if old then
                old.object:SetActive(false)
                old.object:SetParent(nil)
                old.object:Destroy()
            end
            row.gameObject.siblingIndex = place - 1
            rows[place] = {text = text, object = row.gameObject}
            fill(row, entry, place)
        end
    end
    self:Part(path, "ChildLayout"):LayOut()
end

-- --- events, requests and timers

-- Subscribes a handler until the screen's object is destroyed. `begin` is a function that subscribes the listener
-- passed to it, and returns a function that unsubscribes it. The listener checks on each call whether the object still
-- exists, because a view isn't notified when its object is destroyed.
local function WhileItLives(self, handler, begin)
    local stop
    stop = self:AtEnd(begin(function(...)
        if IsAlive(self.gameObject) then handler(self, ...) else stop() end
    end))
    return stop
end

-- Sets the part's click handler, in place of any earlier one.
function Screen:OnClick(path, handler)
    local object = self:Part(path)
    local source = object:GetComponent("Button") or EventListener.Get(object)
    source.onClick = function() handler(self, object) end
end

-- Subscribes a handler to a message's id, a Signal or a native event, until the screen is destroyed. Returns a function
-- that unsubscribes it sooner.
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

-- The time after a reconnection in which a slow platform may still carry out an earlier order.
local SECONDS_FOR_SLOW_ORDERS = 15

-- Maps the id of each expected response to a function that ends the wait for it.
local giveUp = {}
News.loggedOut:Listen(function()
    for _, ending in pairs(giveUp) do ending() end
end)

-- Waits for the first of several events. `handlers` maps each event to its handler. Calls `onEnd` when the wait ends,
-- for whatever reason. Returns a function that ends the wait.
local function Await(self, answerId, handlers, onEnd)
    -- Ends the wait of an earlier, unanswered request. It would otherwise take the new request's response for its own.
    if giveUp[answerId] then giveUp[answerId]() end
    local stops = {onEnd}
    local ending = self:AtEnd(function()
        giveUp[answerId] = nil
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

-- Returns whether a request still waits for its response. For a lost order, this lasts longer than the wait spinner.
function Screen:IsAwaiting(answerId)
    return giveUp[answerId] ~= nil
end

-- Sends a request, and shows the wait spinner until the first of several events. Returns a function that ends the wait.
local function SendAndWait(self, id, request, answerId, handlers)
    local ending = Await(self, answerId, handlers, CommonFunction.StopWaitUI)
    Net.Send(id, request)
    CommonFunction.ShowWaitUI()
    return ending
end

-- Sends a request, and shows the wait spinner until the response arrives. Calls `handler`, if given, only if the
-- platform accepts the request. If it refuses, the player gets the reason, and `onRefusalRead`, if given, runs once he
-- has read it. Returns a function that ends the wait.
--
-- The response only completes the request. Changes to the account arrive as notifications, before or after it.
function Screen:Ask(id, request, answerId, handler, onRefusalRead)
    return SendAndWait(self, id, request, answerId, {[answerId] = function(answer)
        local function onRead()
            if onRefusalRead and IsAlive(self.gameObject) then onRefusalRead(self) end
        end
        if Net.Succeeded(answer, onRead) and handler then handler(self, answer) end
    end})
end

-- Like Ask, but calls `handler` in any case. It decides what the player reads if the platform refuses the request.
function Screen:AskQuietly(id, request, answerId, handler)
    return SendAndWait(self, id, request, answerId, {[answerId] = function(answer) handler(self, answer) end})
end

-- Sends a request that costs or brings the player something, and calls `handler` once the platform has carried it out.
--
-- If the connection is lost, the response may never arrive. So after a reconnection, hasArrived() must return whether
-- the platform has carried out the request. It must check something that only this request changes. Clothes, energy and
-- gifts may also change for other reasons. If it returns true, `handler` is called without a response.
--
-- If it returns false, the platform may just be slow. So hasArrived() is called repeatedly for some seconds. Meanwhile,
-- the player can do other things. A message asks him to look at his money before he tries again. If `askAgain` is
-- given, the message asks him to wait instead, and `askAgain` is called if hasArrived() stays false.
function Screen:Order(id, request, answerId, hasArrived, handler, askAgain)
    local function onAnswered(answer)
        if Net.Succeeded(answer) then handler(self, answer) end
    end
    local function onHeard()
        if not askAgain then Look.Tip(Text("ORDER_HEARD")) end
        handler(self)
    end
    local function onUnheard()
        Look.Tip(Text(askAgain and "AWARD_UNHEARD" or "ORDER_UNHEARD"))
        local stopLooking
        local ending = Await(self, answerId, {[answerId] = onAnswered}, function() stopLooking() end)
        local deadline = Time.realtime + SECONDS_FOR_SLOW_ORDERS
        stopLooking = self:Every(0.5, function()
            local isHeard = hasArrived()
            -- Without a connection, it continues to wait, because the next request would be lost, too. It also waits
            -- during a match, because the wait spinner of the next request would block the match's controls.
            local isOver = Time.realtime >= deadline and Net.IsOnPlatform()
                and LuaHelper.GameState < GameSystemSate.GAME_STATE_LOAD_MATCH
            if not isHeard and not isOver then return end
            ending()
            if isHeard then return onHeard() end
            if askAgain then askAgain() end
        end)
    end
    SendAndWait(self, id, request, answerId, {
        [answerId] = onAnswered,
        [News.enteredGame] = function()
            if hasArrived() then onHeard() else onUnheard() end
        end,
    })
end

-- Calls the handler repeatedly, at this interval. Returns a function that stops the timer.
function Screen:Every(seconds, handler)
    return WhileItLives(self, handler, function(due)
        Scheduler.Instance:AddTimer(seconds, true, due)
        return function() Scheduler.Instance:RemoveTimer(due) end
    end)
end

-- Calls the handler once, after this time. Returns a function that stops the timer.
function Screen:After(seconds, handler)
    local stop
    stop = self:Every(seconds, function()
        stop()
        handler(self)
    end)
    return stop
end

-- Returns a function that schedules the handler for the next frame. However often it is called until then, the handler
-- runs only once. Use it for expensive reactions to events of which hundreds may come at once, such as changed goods.
function Screen:OnceAFrame(handler)
    local isDue = false
    return function()
        if isDue then return end
        isDue = true
        self:After(0, function()
            isDue = false
            handler(self)
        end)
    end
end

-- --- closing

-- Closes this screen, and shows the previous one.
function Screen:GoBack()
    TopPanelManager:GoBack()
end

-- Opens a popup that closes with this screen. Returns its script's table.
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

-- Runs `action` once, when the screen is destroyed. Returns a function that runs it sooner.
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
