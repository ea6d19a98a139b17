-- Manages the stack of full-size screens. Only the top screen is active. Below it are the previous screens,
-- deactivated.
local TopPanelManager = {}
local stack = {}

local function IsGone(screen)
    return screen.hasGivenUp or not IsAlive(screen.gameObject)
end

-- Returns the current screen, or nil. First removes screens from the top of the stack that have failed to open, or that
-- native code has destroyed.
local function Top()
    while #stack > 0 and IsGone(stack[#stack]) do table.remove(stack) end
    return stack[#stack]
end

local function PlaceOf(name)
    for place, screen in ipairs(stack) do
        if not IsGone(screen) and screen.screenName == name then return place end
    end
end

local function Make(name)
    LuaUIManager.CreateUIRoot(false)
    local object = CommonFunction.InstantiateObject("Prefab/GUI/" .. name, LuaUIManager.RootBasePanel)
    if not object then
        -- Without any screen, the player would see nothing, and not know why.
        if not Top() then CommonFunction.ShowPopupMsg(Text("GAME_VERSION_ERROR2")) end
        error("There is no screen " .. name, 3)
    end
    local component = object:GetComponent("LuaComponent")
    local screen = component and component.table or Screen():View(object)
    -- If its script can't be loaded, say because of a syntax error, a screen is empty, and its buttons do nothing.
    if component and not component.table then
        Util.LogError("The script of the screen " .. name .. " has failed, or doesn't return its table at the end.")
        screen:FailToOpen()
    end
    return screen
end

-- Opens the popup "Prefab/GUI/NAME" in front of everything. Returns its script's table.
function TopPanelManager:Open(name)
    local popup = Make(name)
    popup.gameObject:BringForward()
    return popup
end

-- Opens a screen or, if it is already in the stack, goes back to it. Calls its OnShow(subID, params) in both cases.
-- Returns the screen that is then current.
function TopPanelManager:ShowPanel(name, subID, params)
    local place = PlaceOf(name)
    if place then
        while Top() ~= stack[place] do table.remove(stack):Close() end
        Top().gameObject:SetActive(true)
    else
        local before, screen = Top(), Make(name)
        if screen.hasGivenUp then return before end
        screen.screenName = name
        if before then before.gameObject:SetActive(false) end
        table.insert(stack, screen)
    end
    local screen = Top()
    if screen.OnShow then screen:OnShow(subID, params) end
    if screen.hasGivenUp then return Top() end
    News.screenShown:Raise(name)
    return screen
end

function TopPanelManager:GoBack()
    if not Top() then return end
    table.remove(stack):Close()
    if Top() then self:ShowPanel(Top().screenName) end
end

-- Shows the top screen again, after a screen above it has closed.
function TopPanelManager:Uncover()
    if Top() and not Top().gameObject.active then self:ShowPanel(Top().screenName) end
end

function TopPanelManager:CloseAll()
    while Top() do table.remove(stack):Close() end
end

function TopPanelManager:Current()
    return Top()
end

return TopPanelManager
