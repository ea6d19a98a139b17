-- The roster: the roles, what each of them can do, and previews of their models and clothes.
local Roles = screen("UIRoles")

function Roles:Show()
    local me = MainPlayer.Instance
    local id = num(me.MasterID)
    local role = me:GetRole(id)
    run("Roles", {
        { "main role", SOME, function() return role end },
        { "the same by other ways", true, function() return num(me:GetRole2(id).id) == id and num(me:GetRoleInfo(id).id) == id and me:HasRole(id) end },
        { "roles", function(n) return n > 0 end, function() return size(me.PlayerList) end },
        { "by position in the list", SOME, function() return me:GetRoleByIndex(0) end },
        { "one too far", NONE, function() return me:GetRoleByIndex(size(me.PlayerList)) end },
        { "all ids", function(n) return n > 0 end, function() return size(me:GetRoleIDList()) end },
        { "positions", ANY, function() return list(me:GetRolePositionList()) end },
        { "of a kind", function(n) return num(n) ~= nil end, function() return me:RoleCountByType(role:RoleType()) end },
        { "skills", true, function() return me:GetHaveSkillCount(id) == #me:GetRoleInfo(id).skill_slot_info end },
        { "matches played", true, function() return me:GetRoleMatchTimes(id) == me:GetRoleInfo(id).qualifying.show_race_times end, "he has played no others" },
        { "matches of nobody", -1, function() return me:GetRoleMatchTimes(987654) end },
        { "position", ANY, function() return role.m_position end },
        { "grade, proficiency, own time", ANY, function() return { num(role:GetGrade()), num(role:Getproficiency()), num(role:OwnLimitTime()) } end },
        { "changed attributes", function(v) return type(v) == "boolean" end, function() return role:IsAttrisChanged() end },
        { "an attribute", ANY, function() return role:GetAttriNumByID(1) end },
        { "what skills and clothes add", ANY, function() return { num(role:GetPassiveAddNum(1)), num(role:GetFashionAddNum(1)), num(role:GetAttrAddNum(1)) } end },
        { "a set attribute", 77, function()
            local was = role:GetAttriNumByID(1)
            role:RefreshPlayerAttriData(1, 77)
            local now = role:GetAttriNumByID(1)
            role:RefreshPlayerAttriData(1, was)
            return now
        end },
        { "quality ends at 15", 15, function()
            local was = role:GetQuality()
            role:SetQuality(20)
            local now = role:GetQuality()
            me:SetRoleQuality(id, was)
            return now
        end },
        { "level and experience", 5, function()
            local was = me:GetRoleInfo(id)
            me:SetRoleLvAndExp(id, was.level, 5)
            local now = me:GetRoleInfo(id).exp
            me:SetRoleLvAndExp(id, was.level, was.exp)
            return now
        end },
        { "clothes not shown, and shown again", { 0, 1 }, function()
            me:SetRoleFashionShow(id, 0)
            local hidden = me:GetRoleInfo(id).is_show_fashion
            me:SetRoleFashionShow(id, 1)
            return { hidden, me:GetRoleInfo(id).is_show_fashion }
        end },
        { "the captain can't be set", SOME, function() me.Captain = nil return me.Captain end, "setting does nothing" },
        { "a skill that he has", true, function()
            local skill = me:GetGoods(zarn.proto.msg.GoodsCategory.GC_SKILL, me:GetRoleInfo(id).skill_slot_info[1].skill_uuid)
            return me:CheckSkillInRoleList(id, { skill })
        end },
        { "a skill that he hasn't", false, function() return me:CheckSkillInRole(id, "0") end },
        { "goods that he hasn't", false, function() return me:CheckSkillInRoleList(id, me:GetGoodsList(zarn.proto.msg.GoodsCategory.GC_SKILL, 987654)) end },
        { "a goal show that he hasn't", false, function() return me:CheckGShowInRole(id, "0") end },
        { "attributes for the match", SOME, function() return me:GetRoleAttrData(id) end },
        { "attributes by the bridge", SOME, function() return LuaHelper.GetRoleAttrs(me:GetRoleInfo(id), nil) end },
        { "hedging levels", SOME, function() return LuaHelper.GetHedgingsLevel(me:GetRoleInfo(id), nil) end },
        { "the match-side record", SOME, function() return GameUtils.ConvertRoleInfo(me:GetRoleInfo(id)) end },
        { "of nothing", NONE, function() return GameUtils.ConvertRoleInfo(nil) end },
        { "data by league", ANY, function() return LuaHelper.GetRoleDataByLeagueType(id, 3) end },
        { "data of rooms", SOME, function() return LuaHelper.GetRoleDataByLeagueType(id, 7).race_times end },
        { "can he be made again?", false, function() return me:IsCanCreateRole(GameSystem.Instance.RoleBaseConfigData2:GetConfigData(id)) end },
        { "new roles", true, function()
            local news = NewRoleManager.Instance
            news:AddNewRoleData(id)
            local there = news:CheckRoleData(id)
            return there and news:RemoveRoleData(id) and not news:CheckRoleData(id)
        end },
        { "a removal of nothing", false, function() return NewRoleManager.Instance:RemoveRoleData(987654) end },
        { "a hint without a match", false, function() return NewRoleManager.Instance:CheckShowStrategyEffect(false) end },
        { "another manager", SOME, function() NewRoleManager.Instance:Destroy() return NewRoleManager.Instance end },
        { "icon's atlas", ANY, function() return { CommonFunction.GetRoleIconAtlas(id) ~= nil, CommonFunction.GetRoleBustAtlas(id) ~= nil, CommonFunction.GetRoleBustIconName(id) } end },
        { "by the roster", ANY, function()
            local roster = GameSystem.Instance.RoleBaseConfigData2
            local icon = roster:GetIcon(id)
            assert(num(roster:GetIDByIcon(icon)) ~= nil)
            return { size(roster:GetIconList()), size(roster:GetPlayerSoundByID(id)), size(roster:GetPlayerEffectByID(id)), roster:GetPlayerDisplayAnimation(id) ~= nil,
                roster:GetPlayerMvpAnimation(id) ~= nil, roster:GetOnStageAni(id) ~= nil, roster:GetDownStageAni(id) ~= nil }
        end },
        { "his main attributes", ANY, function()
            local row = GameSystem.Instance.RoleBaseConfigData2:GetConfigData(id)
            return { row:IsMainAttrsContain(1), num(row:GetRecommendedIDByIndex(0)), num(row:GetRecommendedIDByIndex(-1)), size(row:GetTrainingSkill()) }
        end },
        { "a random name", SOME, function() return GameSystem.Instance.nameConfig:GetName() end },
    })
    self:Previews(id)
end

function Roles:Previews(id)
    local preview
    local function found()
        preview = component(part(self, "Preview").gameObject, "ModelShowItem")
        return preview
    end
    if not expect("Previews: the widget", SOME, found, "a ModelShowItem on the node 'Preview'") or preview == nil then return end
    run("Previews", {
        { "a role", id, function() preview.ModelID = id return preview.ModelID end, "writing the id builds at once" },
        { "its model", SOME, function() return preview.playerModel end },
        { "turned, scaled", ANY, function() preview.Rotation = true preview.ModelScale = 0.8 preview.ModelRotation = vec3(0, 90, 0) end },
        { "a bone", ANY, function() return preview:GetSkeleton("root") end },
        { "no bone", NONE, function() return preview:GetSkeleton("") end },
        { "particles", ANY, function() preview:EffectScale() end },
        { "display", ANY, function() preview:PlayDefalutDisplayAnimation() end },
        { "on stage, off it", ANY, function() preview:OnStage(true) preview:OnStage(false) end },
        { "start over", ANY, function() preview:SetAnimationSeqReset(true) preview:SetAnimationSeqReset(false) end },
        { "worn clothes with a show", function(v) return num(v) ~= nil end, function() return preview:GetFashionId(0) end },
        { "no such kind", 0, function() return preview:GetFashionId(9) end },
        { "a sound of theirs", function(v) return type(v) == "boolean" end, function() return preview:isHaveFashionAudio(0) end },
        { "clothes that are none", false, function() return preview:PlayFashionAnimation(987654) end },
        { "have they a show?", false, function() return preview:isHaveFashionAnation(987654) end },
        { "a sound", ANY, function() preview:PlayAnimationSound(nil) preview:PlayAnimationSound("net_01") end },
        
        { "quiet", true, function() ModelShowItem.Mute = true local quiet = ModelShowItem.Mute ModelShowItem.Mute = false return quiet end },
        { "alone", ANY, function() ModelShowItem.HideExcept(preview) ModelShowItem.ResumeHidden() end },
        { "picture for a texture", SOME, function() return preview.CameraRenderTexture end },
        { "its camera", SOME, function() return preview.RenderCamera end },
        { "aligned", ANY, function()
            preview.isRenderTexture = true
            preview.ModelID = id
            preview:AlignmentCamera(vec3(0, 0, 0), ModelShowItem.CameraAlignmentType.Bottom, true)
            preview.isRenderTexture = false
        end },
        { "as the best of a match", ANY, function() preview.isMvp = true preview.ModelID = id preview.isMvp = false end },
        { "with given clothes", ANY, function()
            preview.AutoDressUp = false
            preview.fashion_slot_info = MainPlayer.Instance:GetRoleInfo(id).fashion_slot_info
            preview.ModelID = id
            return preview.AutoDressUp
        end },
        { "bones and grey", ANY, function()
            local model = preview.playerModel
            model:EnableGrey(true)
            model:EnableGrey(false)
            model:Show(true)
            model:SetMainColor(GlobalConst.YELLOW, false)
            model:RestoreMaterial()
            model:ChangeRQ(3000)
            return model:GetBone("Head")
        end },
        { "dressed and undressed", ANY, function()
            local model = preview.playerModel
            local shop = first(GameSystem.Instance.FashionShopConfig.configs)
            model:DressOnFashion(shop)
            model:DressDownFashion(shop)
            model:UndressAll()
            return model:CheckIsFitting(1)
        end },
        { "the model of the last role", ANY, function()
            local old = preview.playerModel
            preview.ModelID = id
            old:DressOnFashion((first(GameSystem.Instance.FashionShopConfig.configs)))
        end, "a model whose preview went on gives an error at worst" },
        { "nobody", 0, function() preview.ModelID = 0 return preview.ModelID end },
    })
    preview.ModelID = id
    Roles.later = preview
    after(1, function()
        expect("Previews: after a second", ANY, function() return preview.playerModel end)
    end)
end

return Roles
