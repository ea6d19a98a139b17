-- What the player has switched off: musicMute, soundMute and roleSoundMute. The device remembers them, and setting one
-- is heard at once.
return setmetatable({}, {
    __index = function(_, name) return Preferences.Instance:GetInt(name) == 1 end,
    __newindex = function(_, name, isMute)
        Preferences.Instance:SetInt(name, isMute and 1 or 0)
        AudioManager.Instance:UpdateByAudioSettings()
    end,
})
