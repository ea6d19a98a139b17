-- What the hall's buttons ask of the phone. Its answers may come late, twice or never, so nothing here waits for them.
local Services = {}

local SHARE_SCREEN = 1 -- a row of the table "Share"
local TO_TIMELINE = 5

-- The platform counts each request. He has watched it already, and maybe left the screen from which he did: so one that
-- hasn't arrived is sent once more.
local function AskForReward(slot, onRewarded, isRepeated)
    local request = {category = slot.category, sub_category = slot.sub_category}
    local function Count() return MainPlayer.Instance:GetAdWatchTime(slot.category, slot.sub_category) end
    local count = Count()
    local function hasArrived() return Count() > count end
    local function onAnswered(_, answer)
        if answer then MainPlayer.Instance:SetAdWatchTime(slot.category, slot.sub_category, Count() + 1) end
        if onRewarded then onRewarded(slot.awardpack) end
    end
    local function onUnheard()
        if isRepeated then return Look.Tip(Text("FAILED")) end
        AskForReward(slot, onRewarded, true)
    end
    Screen():View(LuaUIManager.RootBasePanel):Order(MsgID.GetAdAwardReqID, request, MsgID.GetAdAwardRespID, hasArrived, onAnswered, onUnheard)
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
