-- The squad: positions, equipment, icons that are dragged, the radar of a role.
local Squad = screen("UISquad")

function Squad:Show()
    local me = MainPlayer.Instance
    run("Squad", {
        { "who plays main", function(n) return num(n) ~= nil end, function() return me:GetFightRole(1) end },
        { "is he in it?", true, function() local id = me:GetFightRole(1) return num(id) == 0 or me:IsInSquad(id) end },
        { "set again", true, function()
            local was = me:GetFightRole(1)
            me:SetFightRole({ { status = 1, role_id = 77 } })
            local now = me:GetFightRole(1)
            me:SetFightRole({ { status = 1, role_id = was } })
            return now == 77 and me:GetFightRole(1) == was
        end },
        { "his equipment", 1, function() return size(me:GetEquipInfoByPos(1)) end },
        { "put on", { "tape", "new" }, function()
            local was = me:GetEquipInfoBySlotID(1, 1)
            me:SetEquipInfoBySlotID(1, 1, "new")
            return { was, me:GetEquipInfoBySlotID(1, 1) }
        end },
        { "captain stays", true, function() local id = me.CaptainID me:SwitchCaptain(id) return num(me.CaptainID) == num(id) end },
        { "radar", ANY, function() below(self.gameObject, "RadarItem"):drawRadar({ 100, 80, 60, 100, 80, 60 }) end, "six values on the node 'Radar'" },
        { "dragged", ANY, function()
            local item = below(self.gameObject, "UIDragDropItemEvent")
            item.OnDragStart = function(object) self.dragged = object end
            item.OnDragDrop = function(surface) self.dropped = surface end
            return item.OnDragStart
        end },
        { "counting up", ANY, function()
            local number = below(self.gameObject, "TweenNumber")
            number.prefix, number.mode = "x", TweenNumber.Mode and TweenNumber.Mode.Linear or 1
            number.targetValue = 100
        end, "a TweenNumber on the node 'Number'" },
        { "a shadowed text", ANY, function() text(part(self, "Title"), "Squad") end },
        { "in colour", ANY, function() below(self.gameObject, "MultiLabel"):SetColor(GlobalConst.YELLOW) end },
        { "pressed hard", ANY, function()
            LuaHelper.Add3DTouchAction(self.gameObject, LuaHelper.Action(function() self.first = true end))
            LuaHelper.Add3DTouchAction(self.gameObject, LuaHelper.Action(function() self.second = true end))
        end, "the second replaces the first" },
        { "results' buttons", ANY, function() LuaHelper.SetClickOKCallback(self.gameObject, function() end) end, "an object without such a panel is left alone" },
        { "events of an animation", ANY, function()
            local events = below(self.gameObject, "AnimationResp")
            events:AddResp(function(words) self.heard = words end, self.gameObject)
            events:OnResp("hello")
            events:RemoveResp(self.gameObject)
            return self.heard
        end, "an AnimationResp on 'Flight'" },
        { "a flight", ANY, function()
            local flight = below(self.gameObject, "BezierAnimator")
            flight.duration = 0.5
            flight:SetFinishCback(LuaHelper.Action(function() self.landed = true end))
            flight:PlayAni(vec3(100, 50, 0))
        end, "a BezierAnimator on 'Flight'" },
        { "thrown", ANY, function()
            local path = make(Bezier, vec3(0, 0, 0), vec3(0, 1, 0), vec3(0, 1, 0), vec3(2, 0, 0))
            return { path:GetPointAtTime(0.5), path:GetAngle(0.2, 0.4) }
        end },
    })
end

return Squad
