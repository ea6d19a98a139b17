-- The screens that fill the display. One is seen; those that led to it wait behind it, switched off.
local TopPanelManager = {}
local stack = {}

local function IsGone(screen)
    return screen.hasGivenUp or not IsAlive(screen.gameObject)
end

-- Native code may have destroyed some.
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
    if not object then error("There is no screen " .. name, 3) end
    local component = object:GetComponent("LuaComponent")
    return component and component.table or Screen():View(object)
end

-- A popup, "Prefab/GUI/NAME", in front of everything. Answers with its script.
function TopPanelManager:Open(name)
    local popup = Make(name)
    popup.gameObject:BringForward()
    return popup
end

-- To one that is waiting it goes back. Each time, the screen's OnShow(subID, params) is called.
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

-- Shows the uppermost again, after another has vanished from above it.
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
