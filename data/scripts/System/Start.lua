-- The first script of all. It runs once the version check is over, before the first scene that it may have changed.
-- What an update brings are bundles. So with the first of them on the device, all that the game shows comes from bundles:
-- the newest where there is one, else that of the program.
local Paths = Loader.CCommonPath
Paths.IS_DEV = not Paths.Exists(Paths.AB_ROOT_DIR .. "bundlemap.map.txt")
