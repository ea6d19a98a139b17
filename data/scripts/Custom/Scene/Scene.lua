-- On the object "SceneLua" of a scene: opens the screen that was asked for before the scene was loaded.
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
