-- Settings of sound and voice.
local Sound = screen("UISound")

function Sound:Show()
    local audio = AudioManager.Instance
    run("Sound", {
        { "ready", true, function() audio:Init() return audio.m_bInited end },
        { "path", "Audio/", function() return audio.AudioPath end },
        { "a clip", ANY, function() self.clip = audio:GetClip("Misc/net_01") return self.clip and self.clip.name end },
        { "no clip", NONE, function() return audio:GetClip("no/such/clip") end },
        { "played", ANY, function() audio:PlaySound(self.clip, 1, false, 1, 1, false) audio:PlaySound(nil, 1, false, 1, 1, false) end },
        { "an unknown channel", ANY, function() audio:PlaySound(self.clip, 42, true, 1, 1, false) audio:StopSound(42) end, "created on first use" },
        { "muted by the settings", true, function()
            AudioSettings.soundMute = true
            audio:UpdateByAudioSettings()
            local quiet = audio.m_UIChannel.mute
            AudioSettings.soundMute = false
            audio:UpdateByAudioSettings()
            return quiet
        end },
        { "previews too", true, function()
            AudioSettings.roleSoundMute = true
            audio:UpdateByAudioSettings()
            local quiet = audio.roleMute and ModelShowItem.Mute
            AudioSettings.roleSoundMute = false
            audio:UpdateByAudioSettings()
            return quiet
        end, "roleSoundMute reaches the role previews" },
        { "louder", 0.5, function() audio.m_BgmChannel.volume = 0.5 local now = audio.m_BgmChannel.volume audio.m_BgmChannel.volume = 1 return now end },
        { "the master fades", ANY, function() audio.volume = 0.2 audio.volume = 1 end },
        { "music", ANY, function() audio:PlaySpecifiedMusic("Hall", 1) audio:PlaySpecifiedMusic("nowhere", 0) return audio.m_bgmPlayer end },
        { "a clip as music", ANY, function() if self.clip then audio:PlayBGM(self.clip, 0) end end },
        { "unused sources go", ANY, function() audio.m_matchEffectChannel:CleanUnusedAudioSrc() end },
        { "all stop", ANY, function() audio:StoppAllSound() end },
        { "voice", ANY, function()
            LuaHelper.Init("me", false)
            LuaHelper.SetMicEnable(false)
            LuaHelper.SetSpeakerEnable(false)
            local room = LuaHelper.GetVoiceRoomId("1", 1, 3, 1)
            LuaHelper.JoinVoiceRoom(LuaHelper.GetVoiceUserId("1", "1"), room)
            local joined = value(LuaHelper.isJoinedVoice)
            LuaHelper.QuitVoiceRoom()
            LuaHelper.ClearAllDelegationProxy()
            return joined
        end },
        { "no voice states", NONE, function() return LuaHelper.GetCloudVoiceStates() end },
    })
end

return Sound
