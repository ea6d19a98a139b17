-- Enables the shot timing bar for players who haven't chosen whether to see it. In a match, the bar is visible only if
-- this preference of the account is SHOWN.
local KEY, NOT_CHOSEN, SHOWN = "ShootHelperEnable", 0, 2

News.enteredGame:Listen(function()
    if CommonFunction.PreferGetInt(KEY) ~= NOT_CHOSEN then return end
    CommonFunction.PreferSetInt(KEY, SHOWN)
    CommonFunction.PreferSave()
end)
