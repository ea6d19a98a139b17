-- Small conversion functions that every screen uses, with the results that screens rely on.
local Tools = screen("UITools")

local function xyz(v) return { v.x, v.y, v.z } end

function Tools:Show()
    run("Texts", {
        { "digits of 7, three of them", { 7, 0, 0 }, function() return CommonFunction.GetDigits(7, 3) end },
        { "digits of 120", { 0, 2, 1 }, function() return CommonFunction.GetDigits(120, 0) end },
        { "lines", { "a", "", "b" }, function() return CommonFunction.SplitLines("a\r\nb") end },
        { "quality", "GOOD", function() return CommonFunction.GetQualityString("good1") end },
        { "quality's symbol", "abc", function() return CommonFunction.GetQualitySymbolString("01234ABC") end },
        { "too short a symbol", "", function() return CommonFunction.GetQualitySymbolString("abc") end },
        { "an address", true, function() return CommonFunction.isEmail("a.b-c@site.org") end },
        { "no address", false, function() return CommonFunction.isEmail("a.b@") end },
        { "digest", "5D41402ABC4B2A76B9719D911017C592", function() return CommonFunction.StringToMD5("hello") end },
        { "digest of nothing", "D41D8CD98F00B204E9800998ECF8427E", function() return CommonFunction.StringToMD5(nil) end, "none counts as empty" },
        { "small digest", "5d41402abc4b2a76b9719d911017c592", function() return Util.md5("hello") end },
        { "the same", true, function() return Util.HashToMD5Hex("hello") == Util.md5("hello") end },
        { "digest of no file", false, function() return (CommonFunction.GetFileMD5("/no/such/file")) end },
        { "digest of no file, the other way", true, function() return not pcall(Util.md5file, "/no/such/file") end, "an error reaches the script" },
        { "script's path", function(p) return p:sub(-4) == ".lua" and not p:find("%.lua%.lua") end, function() return Util.LuaPath("a.LUA"):lower() end },
        { "an environment", true, function() return Util.CheckEnvironment() end },
        { "an apple?", function(v) return type(v) == "boolean" end, function() return value(Util.isApplePlatform) end },
        { "logged", ANY, function() Util.logLevel = 1 Util.LogWarningFormat("{0}", "quiet") Util.LogErrorFormat("{0} {1}", "a", 1) Util.LogError("object", "trace") end },
        { "a zone's name", ANY, function() return CommonFunction.GetAreaName(1) end },
        { "scene's name", SOME, function() return CommonFunction.GetLoadLevelName() end },
        { "platform", ANY, function() return CommonFunction.GetApplicationPaltform() end },
        { "a debugger's switch", function(v) return type(v) == "boolean" end, function() return CommonFunction.IsDebugMode() end },
        { "a line for developers", ANY, function() CommonFunction.DebugLog("hello", 0) CommonFunction.DebugLog("hello", 9) end },
        { "schema", ANY, function() return LuaHelper.GetProtoText("common.proto") end },
        { "schema's asset", ANY, function() return LuaHelper.GetProtoResource("common.proto") end },
        { "a line of the log", ANY, function() IMLog.LogManager.LogError("a hall's error", "") end },
        { "without its first line", "b", function() return (LuaHelper.RemoveSyntaxIdentifier("syntax=\"proto2\";\nb"):gsub("^%s+", "")) end },
        { "unchanged", "syntax = x\nb", function() return LuaHelper.RemoveSyntaxIdentifier("syntax = x\nb") end },
        { "an answer in JSON", "{}", function() local got LuaHelper.OnJsonCallFunc("{}", function(words) got = words end) return got end },
    })
    run("Times", {
        { "seconds", function(n) return num(n) > 1e9 end, function() return CommonFunction.TickTime() end },
        { "a time", SOME, function() return CommonFunction.GetTime("0") end },
        { "no time", true, function() return not pcall(CommonFunction.GetTime, "soon") end, "an error reaches the script" },
        { "empty", 0, function() return CommonFunction.ConvertStrTimeInt("") end },
        { "a date", function(n) return num(n) > 1.5e9 end, function() return CommonFunction.ConvertStrTimeInt("2020-01-02 03:04:05") end },
    })
    run("Numbers", {
        { "a float", 1.5, function() return GameUtils.String2Float("1.5") end },
        { "a float in another style", -1200.5, function() return GameUtils.String2Float("(1,200.5)") end },
        { "no float", 0, function() return GameUtils.String2Float("x") end },
        { "floats", { 1.5, -2 }, function() return GameUtils.String2FloatList("1.5,2-", ",") end },
        { "integers", { 1, 2, 3 }, function() return GameUtils.String2IntList("1&2&3", "&") end },
        { "none", 0, function() return size(GameUtils.String2FloatList("", ",")) end },
        { "a vector", { 1.5, 2, 3 }, function() return xyz(GameUtils.String2Vector3("1.5,2,3", ",")) end },
        { "too few for one", { 0, 0, 0 }, function() return xyz(GameUtils.String2Vector3("1.5,2", ",")) end },
        { "a flat vector", 2, function() return GameUtils.String2Vector2("1.5,2", ",").y end },
        { "in words", "1.500,2.000,3.000", function() return GameUtils.Vector32String(vec3(1.5, 2, 3), ",") end },
        { "flat, in words", "1.000,2.500", function() return GameUtils.Vector22String(GameUtils.String2Vector2("1,2.5", ","), ",") end },
        { "nothing is invalid", { true }, function() return { GameUtils.CheckStringInvalid(nil) } end },
        { "0 is invalid", true, function() return GameUtils.CheckStringInvalid("0") end },
        { "00 isn't", false, function() return GameUtils.CheckStringInvalid("00") end },
        { "length", 5, function() return GameUtils.GetStringLength("hello") end },
        { "how far on the ground", 5, function() return GameUtils.HorizonalDistance(vec3(0, 9, 0), vec3(3, 0, 4)) end },
        { "which way", { 1, 0, 0 }, function() return xyz(GameUtils.HorizonalNormalized(vec3(5, 3, 0), vec3(0, 0, 0))) end },
        { "a cross product", -2, function() return GameUtils.Vector2Cross(GameUtils.String2Vector2("1,2", ","), GameUtils.String2Vector2("3,4", ",")) end },
        { "without its height", 3, function() return GameUtils.StripV3Y(vec3(1, 2, 3)).y end },
        { "with one again", { 1, 0, 3 }, function() return xyz(GameUtils.DummyV2Y(GameUtils.String2Vector2("1,3", ","))) end },
        { "an angle straight below", 3 * math.pi / 2, function() return CommonFunction.PointToAngle(vec3(0, 0, 0), vec3(0, -1, 0), 1) end },
        { "to the right", 3, function()
            local here = part(self, self.transform.name)
            return GameUtils.GetDirection(here, here.position + here.right)
        end, "eRight" },
        { "a box", SOME, function() return GameUtils.CreateBounds(vec3(2, 2, 2), vec3(0, 0, 0)) end },
        { "a message's vector", 2, function() return GameUtils.Convert(vec3(1, 2, 3)).y end },
    })
end

return Tools
