-- Small parts of screens: the coach's speech bubble, placeholders, and the debugging aid ShowProp. Also the functions
-- that convert a direction to an angle.
local Parts = screen("UIParts")

function Parts:Show()
    run("Parts", {
        { "the bubble says what it was told", { "Go", "coach" }, function()
            local tip = below(self.gameObject, "GuideTip")
            tip.firstButtonText, tip.instructor = "Go", "coach"
            return { tip.firstButtonText, tip.instructor }
        end, "a GuideTip on the node 'Tip'" },
        { "its coach moves", 20, function()
            local tip = below(self.gameObject, "GuideTip")
            tip.instructorPos = vec3(10, 20, 0)
            return tip.instructorPos.y
        end },
        { "there is more to say", { true, false }, function()
            local tip = below(self.gameObject, "GuideTip")
            tip.nextButtonVisible, tip.firstButtonVisible = true, false
            return { tip.nextButtonVisible, tip.firstButtonVisible }
        end },
        { "no placeholder", "Words", function() return SceneObjectPlaceholder.Replace(part(self, "Words").gameObject).name end, "it is returned itself" },
        { "a hidden placeholder", { "Later", false }, function()
            local later = part(self, "Later").gameObject
            component(later, "SceneObjectPlaceholder").templateObj = part(self, "Words").gameObject
            local spawned = SceneObjectPlaceholder.Replace(later)
            return { spawned.name, spawned.activeSelf }
        end, "its copy has its name, and is as hidden as it was" },
        { "straight up", 90, function() return Bezier.Vector2ToAngle(GameUtils.String2Vector2("0,1", ",")) end },
        { "the last two points of a flight", { 0, 30 }, function()
            local flight = Bezier.New(vec3(0, 0, 0), vec3(0, 0, 0), vec3(0, 0, 0), vec3(30, 0, 0))
            flight:GetPointAtTime(0)
            flight:GetPointAtTime(1)
            return { Bezier.lastPosition.x, Bezier.curPosition.x }
        end, "they are shared by all curves" },
        { "a field of a screen's script", { "Parts", "UI/UIParts.lua", "Big parts" }, function()
            local script = component(self.gameObject, "LuaComponent")
            self.title = "Parts"
            local was = script["title"]
            script["title"] = "Big parts"
            return { was, script["scriptFile"], self.title }
        end, "an index reads the script's table, but real members win" },
        { "a turn to the right", 270, function() return Bezier.angle_360(vec3(0, 1, 0), vec3(1, 0, 0)) end, "counted to the left" },
        { "an inspected thing", ANY, function()
            after(0.5, function()
                local queue = below(self.gameObject, "ShowProp").intProp
                Report("Parts: its render queue", num(queue) == 2000, tostring(queue))
            end)
        end, "a ShowProp beside a renderer" },
    })
end

return Parts
