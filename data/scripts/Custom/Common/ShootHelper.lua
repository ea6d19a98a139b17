-- Shows the bar that times a shot to everybody who hasn't chosen otherwise. The match shows it only if this preference
-- of the account is SHOWN.
local KEY, NOT_CHOSEN, SHOWN = "ShootHelperEnable", 0, 2

News.enteredGame:Listen(function()
    if CommonFunction.PreferGetInt(KEY) ~= NOT_CHOSEN then return end
    CommonFunction.PreferSetInt(KEY, SHOWN)
    CommonFunction.PreferSave()
end)
