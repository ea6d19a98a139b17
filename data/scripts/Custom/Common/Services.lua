-- What the hall's buttons ask of the phone. Its answers may come late, twice or never, so nothing here waits for them.
local Services = {}

local SHARE_SCREEN = 1 -- a row of the table "Share"
local TO_TIMELINE = 5

local stopListening

-- The platform counts each request, so there is only one at a time.
local function AskForReward(slot, onRewarded)
    if stopListening then stopListening() end -- for an answer that never came
    CommonFunction.ShowWaitUI()
    stopListening = Net.Message(MsgID.GetAdAwardRespID):Listen(function(answer)
        stopListening()
        CommonFunction.StopWaitUI()
        if not Net.Succeeded(answer) then return end
        local account = MainPlayer.Instance
        account:SetAdWatchTime(slot.category, slot.sub_category, account:GetAdWatchTime(slot.category, slot.sub_category) + 1)
        if onRewarded then onRewarded(slot.awardpack) end
    end)
    Net.Send(MsgID.GetAdAwardReqID, {category = slot.category, sub_category = slot.sub_category})
end

-- Shows the category's next advert, if one is left. `onRewarded` gets the id of the award pack, which is already given.
function Services.WatchAdvert(category, onRewarded)
    local adverts = GameSystem.Instance.AdConfigData
    local slot = adverts:GetAdDataByCategoryAndSub_category(category, MainPlayer.Instance:GetNextAd(category))
    if not slot then return end
    local isWatched = false
    AdManager.Instance:ShowRewardAd(slot.adid_google, function()
        if isWatched then return end
        isWatched = true
        AskForReward(slot, onRewarded)
    end)
end

-- Saves a picture of the screen, and offers it to the player's network. `onTaken`, if any, runs as soon as it is there.
function Services.ShareScreen(onTaken)
    SDKStaticManager.Screenshot(function(path)
        if onTaken then onTaken() end
        if not path then return CommonFunction.ShowTip(Text("SHARE_FAILED")) end
        CommonFunction.ShowTip(Text("SHARE_SAVED", path))
        SDKStaticManager.SharePhoto(SHARE_SCREEN, TO_TIMELINE, path, function() end)
    end)
end

return Services
