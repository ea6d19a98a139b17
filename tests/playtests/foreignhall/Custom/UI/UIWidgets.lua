-- Long lists, filled through the client's widgets.
local Widgets = screen("UIWidgets")

local rows = 40

local function cell(parent, index)
    local one = CommonFunction.InstantiateObject("Prefab/GUI/ForeignCell", parent)
    one.name = "row" .. index
    pcall(function() text(one.transform, "row " .. index) end)
    return one
end

function Widgets:Show()
    run("Lists", {
        { "line by line", function(n) return n > 0 and n <= rows end, function()
            local growing = component(part(self, "Growing").gameObject, "ScrollViewIncLoad")
            local made = 0
            growing.maxLineNum, growing.preloadLineNum = 30, 3
            growing.onAcquireItem = function(index, grid)
                if num(index) >= rows then return nil end
                made = made + 1
                return cell(grid, num(index))
            end
            growing.onDestroyItem = function(index, object) self.dropped = num(index) end
            growing:Refresh()
            self.growing = growing
            return made
        end, "a ScrollViewIncLoad on 'Growing'; it asks for what fits and three lines more" },
        { "a held row", SOME, function()
            local held = part(self, "row0").gameObject
            self.growing.holdItem = held
            return self.growing.holdItem
        end },
        { "over several frames", ANY, function()
            local spread = component(part(self, "Spread").gameObject, "ScrollViewAsyncLoadItem")
            self.filled = 0
            spread.PrefabName, spread.LoadCountOnce, spread.NeedSetGOActive = "ForeignCell", 5, true
            spread.OnFillItemData = function(index, object)
                self.filled = self.filled + 1
                return nil
            end
            spread.OnLoadComplete = LuaHelper.Action(function()
                Report("Lists: complete", self.filled == rows, self.filled .. " rows of " .. rows .. " were filled")
                spread.OnFillItemData = function() end
                spread:Refresh(10)
            end)
            spread:Refresh(rows)
        end, "a ScrollViewAsyncLoadItem on 'Spread'" },
        { "clicks outside", ANY, function()
            local closer = below(self.gameObject, "UICloseOnClick")
            closer.closeCallBack = UICloseOnClick.OnClosed(function() self.clickedOutside = true end)
        end, "a UICloseOnClick on 'Outside'" },
        { "placeholders", ANY, function() return below(self.gameObject, "SceneObjectPlaceholder"):Replace() end, "a SceneObjectPlaceholder on 'Holder'" },
        { "a widget's placeholder", ANY, function() return below(self.gameObject, "WidgetPlaceholder"):Replace() end },
        { "a video", ANY, function() below(self.gameObject, "MediaPlayer"):Load("movies/none.mp4") end, "a MediaPlayer on 'Video'" },
        { "a running strip", ANY, function() below(self.gameObject, "DBG_0"):set_y(10) below(self.gameObject, "DBG_1"):set_y(10) end, "on 'Strip'" },
        { "a comparison", ANY, function() return LuaHelper.BetterListCB(function(a, b) return a.name < b.name and -1 or 1 end) end },
        { "all wrappers", 6, function()
            local f = function() end
            local n = 0
            for _, name in ipairs { "Action", "Callback", "dwCallback", "BoolDelegate", "VoidDelegate", "VectorDelegate" } do
                if LuaHelper[name](f) ~= nil and LuaHelper[name](nil) == nil then n = n + 1 end
            end
            return n
        end, "without a function: none" },
    })
end

return Widgets
