-- The hall's main screen: the account, languages, events, and the message boxes that all screens use.
local Hall = screen("UIHall")

function Hall:Show()
    local me = MainPlayer.Instance
    run("Hall", {
        { "the component sets transform", SOME, function() return self.transform end },
        { "the component sets gameObject", SOME, function() return self.gameObject end },
        { "name", SOME, function() return me.Name end },
        { "level", function(n) return num(n) >= 0 end, function() return me.Level end },
        { "gold counts like an item", function(ok) return ok end, function() return num(me:GetGoodsCount(GlobalConst.GOLD_ID)) == num(me.Gold) end, "GetGoodsCount of GOLD_ID is Gold" },
        { "diamonds count like an item", true, function() return num(me:GetGoodsCount(GlobalConst.DIAMOND_ID)) == num(me.DiamondFree) end },
        { "captain", ANY, function() return me.Captain and me.Captain.m_name end },
        { "version text", SOME, function() return GlobalConst.GetVersionStr() end, "GetVersionStr is static" },
        { "game version code", SOME, function() return GlobalConst.GetGameServiceValidateGameVersionCode() end },
        { "res version code", SOME, function() return GlobalConst.GetsGameServiceValidateResVersionCode() end },
        { "server notice", ANY, function() return value(InterfaceForLua.GetServerNotice) end },
        { "server title", ANY, function() return value(InterfaceForLua.GetServerTitle) end },
        { "close tips", ANY, function() return value(LuaHelper.ServerCloseTips) end },
        { "full-screen phone", function(v) return type(v) == "boolean" end, function() return value(InterfaceForLua.isFullScreenPhone) end },
        { "leaving?", false, function() return value(InterfaceForLua.IsApplicationExit) end },
        { "open item of the announcements", ANY, function() return GameSystem.Instance.AnnouncementConfigData:GetOpenItem() end },
        { "language text", "no such key at all", function() return CommonFunction.GetConstString("no such key at all") end, "a key without text yields the key" },
        { "start-up language text", "no such key at all", function() return CommonFunction.GetLanguageTextString("no such key at all") end },
        { "language atlas", SOME, function() return value(CommonFunction.GetLanguageAtlas) end },
        { "current language", function(v) return v == "cn" or v == "en" end, function() return GameSystem.Instance.LanguageConfigData:getCurrLanguage() end },
        { "language, static", function(v) return v == "cn" or v == "en" end, function() return LanguageConfig.getLanguage() end },
        { "silence", SOME, function() return LuaHelper.GetSilentInfo().reason end, "a table with duration, silentStart and reason" },
        { "events of the account", 2, function()
            me:AddDataChangedDelegate(function(kind) self.kind = num(kind) end, "UIHall")
            me.Gold = me.Gold
            me:RemoveDataChangedDelegate("UIHall")
            return self.kind
        end, "setting Gold raises GOLD, 2" },
        { "events end", NONE, function()
            self.kind = nil
            me.Gold = me.Gold
            return self.kind
        end },
        { "game state events", 5, function()
            local seen
            local first = LuaHelper.RegistOnGameSystemSateChange(function(old, new) seen = num(new) end)
            local was = LuaHelper.GameState
            LuaHelper.GameState = 5
            LuaHelper.UnRegistOnGameSystemSateChange(first)
            LuaHelper.GameState = was
            return seen
        end, "an unregistered handle hears no more" },
    })
    self:Boxes()
    self:Tree()
end

function Hall:Boxes()
    local here = self.transform
    local clicked
    run("Boxes", {
        { "below a transform", SOME, function() return CommonFunction.ShowPopupMsg("hello", here, nil, nil, "", "") end },
        { "two arguments", SOME, function() return CommonFunction.ShowPopupMsg("hello", here) end },
        { "the message arrives", "hello", function() return Popups[#Popups].message end, "SetMessage gets the script table, the message, long or not" },
        { "12 letters are short", false, function() CommonFunction.ShowPopupMsg("abcdefghijkl", here, nil, nil, nil, nil) return Popups[#Popups].isLong end },
        { "13 letters are long", true, function() CommonFunction.ShowPopupMsg("abcdefghijklm", here, nil, nil, nil, nil) return Popups[#Popups].isLong end },
        { "below the base panel", SOME, function() return CommonFunction.ShowPopupMsg("nobody's child", nil, nil, nil, nil, nil) end },
        { "two answers", "ok", function()
            local box = CommonFunction.ShowPopupMsg("really?", here, function() clicked = "ok" end, function() clicked = "cancel" end, "yes", "no")
            box:Get("onOKClick")(box.gameObject)
            return clicked
        end, "the handlers become the fields onOKClick and onCancelClick" },
        { "its labels", { "yes", "no" }, function()
            local box = CommonFunction.ShowPopupMsg("really?", here, function() end, function() end, "yes", "no")
            return { box:Get("okLabel"), box:Get("cancelLabel") }
        end },
        { "handlers by the wrapper", "wrapped", function()
            local box = CommonFunction.ShowPopupMsg("really?", here, LuaHelper.VoidDelegate(function() clicked = "wrapped" end), nil, "", "")
            box:Get("onOKClick")(box.gameObject)
            return clicked
        end },
        { "not unique: two boxes", true, function()
            local a = CommonFunction.ShowPopupMsg("a", here, nil, nil, "", "", false)
            local b = CommonFunction.ShowPopupMsg("b", here, nil, nil, "", "", false)
            return a ~= b
        end },
        { "can be closed", true, function() return CommonFunction.ShowPopupMsgWithClose("x", here, nil, nil, "", ""):Get("canClose") end, "SetCanClose gets true" },
        { "tip", SOME, function() return CommonFunction.ShowTip("[ff0000]red[-]", here) end, "a message that begins with [ is a fading tip" },
        { "rich tip", SOME, function() return CommonFunction.ShowRitchTip("plain", here, nil, nil, "", "", false) end },
        { "rich tip, other account", SOME, function() return CommonFunction.ShowRitchTip("plain", here, function() end, function() end, "a", "b", true) end },
        { "invitation", "42", function() return CommonFunction.ShowInviteMsg("42", "icon", "name", "come!", here, function() end, function() end, "", ""):Get("acc_id") end },
        { "error box", SOME, function() return CommonFunction.ShowErrorMsg(1, here) end },
        { "error box with a handler", SOME, function() return CommonFunction.ShowErrorMsg(1, here, function() end) end },
        { "error text", SOME, function() return CommonFunction.GetErrorMessage(1) end },
        { "pause dialog", SOME, function()
            local box = CommonFunction.PopPauseDlg(here, function() end, function() end)
            return box:Get("outClicked")
        end },
        { "update tip", ANY, function() CommonFunction.ShowUpdateTip("new version", here, function() end, function() end, "", "") end },
        { "wait and stop", ANY, function()
            CommonFunction.ShowWaitUI()
            CommonFunction.StopWaitUI()
            CommonFunction.ShowWait()
            CommonFunction.ShowWaitWithParam(1, 5)
            CommonFunction.StopWait()
            CommonFunction.HideWaitMask()
        end },
        { "wait mask", NONE, function() return CommonFunction.ShowWaitMask() end },
        { "shade", ANY, function() CommonFunction.SetAnimatorShade(true) CommonFunction.SetAnimatorShade(false) end },
    })
end

-- Creates, finds and changes objects below this screen, as every list and card of the hall does.
function Hall:Tree()
    local here = self.transform
    local template, copy
    run("Tree", {
        { "load a template", SOME, function() template = ResourceLoadManager.Instance:LoadPrefab("Prefab/GUI/PopupMessage") return template end },
        { "instantiate below a transform", SOME, function() copy = CommonFunction.InstantiateObject(template, here) return copy end },
        { "instantiate with a path", "Prefab/GUI/PopupMessage", function()
            return component(CommonFunction.InstantiateObject(template, here, "Prefab/GUI/PopupMessage"), "LuaComponent").m_ResPath
        end },
        { "instantiate by path", SOME, function() return CommonFunction.InstantiateObject("Prefab/GUI/PopupMessage", here) end },
        { "instantiate nothing", NONE, function() return CommonFunction.InstantiateObject(nil, here) end },
        { "find a child by its path", SOME, function() copy.name = "Mine" return CommonFunction.FindChildDeep(here, "Mine") end },
        { "find nothing", NONE, function() return CommonFunction.FindChildDeep(here, "nobody") end },
        { "find in nothing", NONE, function() return CommonFunction.FindChildDeep(nil, "nobody") end },
        { "find anywhere, itself included", true, function() return GameUtils.FindChildRecursive(here, here.name) == here end },
        { "layers", ANY, function() GameUtils.SetLayerRecursive(here, self.gameObject.layer) end },
        { "layers of nothing", ANY, function() GameUtils.SetLayerRecursive(nil, self.gameObject.layer) end },
        { "render queue", ANY, function() GameUtils.SetRenderQueue(copy, 3000) end },
        { "colours", ANY, function() GameUtils.SetWidgetColorRecursive(copy.transform, GameUtils.green) end },
        { "children", function(all) return size(all) > 0 end, function() return LuaHelper.GetAllChild(self.gameObject) end },
        { "a component by its class name", SOME, function() return LuaHelper.GetComponent(copy, "LuaComponent") end },
        { "a component that nobody has", NONE, function() return LuaHelper.GetComponent(copy, "NoSuchClass") end },
        { "a component of nothing", NONE, function() return LuaHelper.GetComponent(nil, "LuaComponent") end },
        { "components below", function(all) return size(all) >= 1 end, function() return LuaHelper.GetComponentsInChildren(self.gameObject, "LuaComponent") end },
        { "a class", SOME, function() return LuaHelper.GetType("LuaComponent") end },
        { "no class", NONE, function() return LuaHelper.GetType("") end },
        { "is it gone?", false, function() return CommonFunction.IsEngineObjectNil(copy) end },
        { "nothing is gone", true, function() return CommonFunction.IsEngineObjectNil(nil) end },
        { "id of an object without one", 0, function() return CommonFunction.GetObjectID(copy) end },
        { "clear a box", 0, function() CommonFunction.ClearChild(copy.transform) return copy.transform.childCount end },
        { "clear nothing", ANY, function() CommonFunction.ClearChild(nil) end },
        { "clear a grid that is none", ANY, function() CommonFunction.ClearGridChild(copy.transform) end },
        { "clear a table that is none", ANY, function() CommonFunction.ClearTableChild(copy.transform) end },
        { "shaders", ANY, function() CommonFunction.SetShaderObjOrigin(copy) end },
        { "panels", ANY, function() LuaUIManager.BringPanelForward(copy) LuaUIManager.NormalizePanelDepths() end },
        { "camera", SOME, function() return value(LuaUIManager.Camera) end },
        { "frame rate", function(v) return num(v) ~= nil end, function() return value(LuaUIManager.AvgFPS) end },
        { "upgrade flag", true, function() LuaUIManager.ShowTeamUpgrade2 = true return LuaUIManager.ShowTeamUpgrade2 end },
        { "clear the boxes", ANY, function() LuaUIManager.ClearPopups() end },
    })
end

return Hall
