-- The bar that times a shot shows only for an account whose preference says so. One that has never chosen gets it.
local KEY, NOT_CHOSEN, SHOWN = "ShootHelperEnable", 0, 2

News.enteredGame:Listen(function()
    if CommonFunction.PreferGetInt(KEY) ~= NOT_CHOSEN then return end
    CommonFunction.PreferSetInt(KEY, SHOWN)
    CommonFunction.PreferSave()
end)
