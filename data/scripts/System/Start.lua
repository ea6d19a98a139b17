-- Decides where the game loads its assets from. This script runs before all others: after the version check, and before
-- the next scene loads. Updates consist of bundles. So once an update is installed, the game looks for each asset first
-- in the updates' bundles, then in those that came with the program, and then among the single files.
local Paths = Loader.CCommonPath
Paths.IS_DEV = not Paths.Exists(Paths.AB_ROOT_DIR .. "bundlemap.map.txt")
