-- The player's audio settings: musicMute, soundMute and roleSoundMute. They are stored on this device. Assigning a
-- value takes effect immediately.
return setmetatable({}, {
    __index = function(_, name) return Preferences.Instance:GetInt(name) == 1 end,
    __newindex = function(_, name, isMute)
        Preferences.Instance:SetInt(name, isMute and 1 or 0)
        AudioManager.Instance:UpdateByAudioSettings()
    end,
})
