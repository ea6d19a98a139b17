-- Phone services for the hall's buttons: adverts and sharing. The phone may answer late, twice or never, so no function
-- here waits for its answer.
local Services = {}

local SHARE_SCREEN = 1 -- the id of a row in the table "Share"
local TO_TIMELINE = 5

-- Requests the award for an advert that the player has watched. The platform counts each request as a watched advert.
-- If its count hasn't grown after a reconnection, the request was lost, and is repeated once. The request belongs to
-- the base panel, because the player may leave the screen where he watched the advert.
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

-- Shows the category's next advert, if there is one left. Once the player has the award, calls onRewarded(id) with the
-- id of the award pack.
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

-- Saves a screenshot, and offers to share it in the player's social network. `onTaken`, if given, is called right after
-- the attempt, even if there is no screenshot.
function Services.ShareScreen(onTaken)
    SDKStaticManager.Screenshot(function(path)
        if onTaken then onTaken() end
        if not path then return CommonFunction.ShowTip(Text("SHARE_FAILED")) end
        CommonFunction.ShowTip(Text("SHARE_SAVED", path))
        SDKStaticManager.SharePhoto(SHARE_SCREEN, TO_TIMELINE, path, function() end)
    end)
end

return Services
