-- Decides where the game loads its assets from. This script runs before all others: after the version check, and before
-- the next scene loads. Updates consist of bundles. So once there is a bundle on the device, all assets come from
-- bundles: from the newest one, or else from the one that came with the program.
local Paths = Loader.CCommonPath
Paths.IS_DEV = not Paths.Exists(Paths.AB_ROOT_DIR .. "bundlemap.map.txt")
