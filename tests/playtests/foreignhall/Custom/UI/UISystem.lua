-- Timers, scenes, resources, chunks (QXChunk: named objects that the client updates in every frame), and the network.
local System = screen("UISystem")

function System:Show()
    local scheduler, scenes, resources = Scheduler.Instance, SceneManager.Instance, ResourceLoadManager.Instance
    local client = GameSystem.Instance.mClient
    local frames, seconds = 0, 0
    local every = function() frames = frames + 1 end
    local tick = function() seconds = seconds + 1 end
    run("Timers", {
        { "every frame", ANY, function() scheduler:AddUpdator(every) end },
        { "after frames", ANY, function() scheduler:AddFrame(3, false, function() Report("Timers: three frames later", frames >= 2, frames .. " frames") end) end },
        { "again and again", true, function() scheduler:AddTimer(0.1, true, tick) return scheduler:CheckIsExists(tick) end },
        { "by the unscaled clock", ANY, function()
            scheduler:AddUnscaleTimer(1, false, function()
                Report("Timers: a second later", seconds > 2 and frames > 5, seconds .. " ticks, " .. frames .. " frames")
                expect("Timers: they end", ANY, function()
                    scheduler:RemoveTimer(tick)
                    scheduler:RemoveUpdator(every)
                end)
            end)
        end },
        { "removed before it runs", ANY, function()
            local never = function() Report("Timers: removed", false, "a removed timer ran") end
            scheduler:AddFrame(1, false, never)
            scheduler:RemoveFrame(never)
            scheduler:AddUnscaleTimer(0.1, false, never)
            scheduler:RemoveUnScaleTimer(never)
        end },
        { "the game's clock", function(n) return num(n) ~= nil end, function() return GameSystem.mTime end },
        { "is it set?", function(v) return type(v) == "boolean" end, function() return GameSystem.mTimeHasInit end },
        { "as fast as ever", 1, function() return client.timeScale end },
        { "pauses", 0, function() return client.mPauseTimes end },
    })
    run("Scenes", {
        { "is there a manager?", true, function() return SceneManager.IsHasInstance() end },
        { "the current scene again", false, function() return scenes:ChangeScene(CommonFunction.GetLoadLevelName(), true, true, nil) end },
        { "only a callback", true, function()
            local came
            local changed = scenes:ChangeScene("Loading", true, true, LuaHelper.Action(function() came = true end))
            return came and changed == false
        end, "a request for Loading only runs the callback" },
        { "no scene", false, function() return scenes:ChangeScene("", true, true, nil) end },
        { "music of a scene", ANY, function() scenes:PlayerSceneMusic("Hall") scenes:PlayerSceneMusic("nowhere") end },
        { "when one is loaded", ANY, function() scenes.OnSceneLoad = LuaHelper.Action(function() System.loaded = true end) end },
    })
    run("Resources", {
        { "a template", ANY, function() return resources:LoadPrefab("Prefab/GUI/ForeignCell", true, ResourceTag.etDefault) end },
        { "none", NONE, function() return resources:LoadPrefab("Prefab/GUI/NoSuchThing") end },
        { "an atlas", ANY, function() return resources:GetAtlas(CommonFunction.GetLanguageAtlas()) end },
        { "no atlas", NONE, function() return resources:GetAtlas("") end },
        { "a texture", ANY, function() return resources:LoadTextureDefault("Texture/none") end },
        { "any kind", ANY, function() return resources:GetResources("Audio/Misc/net_01") end },
        { "a sound with an excuse", SOME, function()
            local excuse
            resources:LoadSound("Audio/none", nil, function(words) excuse = words end, false, ResourceTag.etDefault)
            return excuse
        end },
        { "given back", ANY, function() resources:UnLoadResource("Prefab/GUI/ForeignCell") resources:UnloadRefZeroResource() resources:UnloadUnusedAssets() end },
        { "pictures of the activities", SOME, function() return CDNActiveFileManager.Instance.CDNFolder end },
        { "no picture", ANY, function() CDNActiveFileManager.Instance:LoadTexture("", function() end) end },
        { "a developer's client?", function(v) return type(v) == "boolean" end, function() return Loader.CCommonPath.IS_DEV end },
        { "tidy up", ANY, function() LuaHelper.TriggerObjectTranslatorClear() Util.ClearMemory() collectgarbage() end },
    })
    run("Chunks", {
        { "a container", true, function() self.box = make(QXContainer) return self.box:register("foreign box") end },
        { "the name is taken", false, function() return make(QXContainer):register("foreign box") end },
        { "by its name", true, function() return QXChunk.sGetChunk("foreign box") == self.box end },
        { "a child in slot 5", 1, function() self.box:addChild(make(QXContainer), 5) return self.box:getChildCount() end },
        { "a slot made for it", SOME, function() return self.box:addSubContainer(0) end },
        { "swapped", true, function() return self.box:swapChild(0, 3) end },
        { "selected", SOME, function() self.box:selectChild(5) return self.box:getSelectChild() end },
        { "unselected", NONE, function() self.box:clearAllSelect() return self.box:getSelectChildren() end, "none when nothing is selected" },
        { "a child goes", true, function() return self.box:removeChild(5) end },
        { "a container of this screen", true, function() return make(QXContainer, self.luaComponent):getBehaviour() == self.luaComponent end },
        { "a new language", ANY, function() QXChunk.sPostLanguageChange() end },
        { "a new world", ANY, function() QXChunk.sPostLoadWorld("court") QXChunk.sPostEnterWorld("court") QXChunk.sPostLeaveWorld("court") end },
        { "gone", NONE, function() self.box:unregister() return QXChunk.sGetChunk("foreign box") end },
        { "this screen's own component", SOME, function() return self.luaComponent:getTableData() end },
        { "its fields from outside", 7, function() self.luaComponent:Set("seven", 7) return self.luaComponent:Get("seven") end },
        { "it can't animate itself shut", false, function() return self.luaComponent:AnimClose() end },
        { "its functions from outside", ANY, function() self.luaComponent:callFunc("Nothing", self) end },
    })
    run("Network", {
        { "no server of the game", ANY, function() return GameManager.Instance.gameServerId end },
        { "its address", "here", function()
            local holder = GameManager.Instance
            local was = holder.gameServerIp
            holder.gameServerIp = "here"
            local now = holder.gameServerIp
            holder.gameServerIp = was
            return now
        end },
        { "the platform's connection", ANY, function() local network = GameSystem.Instance.mNetworkManager return network.m_platConn and network.m_platConn.name end },
        { "a wrong start of the heartbeat", true, function() pcall(function() NetworkProfiler.Instance:Start(nil) end) return true end, "an error at worst" },
        { "a booking that is over", ANY, function() LuaHelper.AppointMatchOverTips() end },
        { "payments in the sandbox", function(v) return type(v) == "boolean" end, function() return value(LuaHelper.IsSanBoxPay) end },
        { "a wrong connection", NONE, function() return LuaHelper.GetMsgHandlers(0) end },
    })
end

return System
