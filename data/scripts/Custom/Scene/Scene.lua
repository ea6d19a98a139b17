-- The script of the object "SceneLua" in the hall and on the courts. Opens the screen that `Scene` names, once the
-- scene has loaded.
local SceneScript = Screen()

function SceneScript:Start()
    if CommonFunction.GetLoadLevelName() == GlobalConst.SCENE_HALL then
        LuaHelper.GameState = GameSystemSate.GAME_STATE_HOME
    end
    local name = Scene.targetUI
    Scene.targetUI = nil
    if name then TopPanelManager:ShowPanel(name, Scene.subID, Scene.params) end
end

return SceneScript
