-- Phone services for the hall's buttons: adverts and sharing. The phone may answer late, twice or never, so no function
-- here waits for its answer.
local Services = {}

local SHARE_SCREEN = 1 -- the id of a row in the table "Share"
local TO_TIMELINE = 5

-- Requests the award for an advert that the player has watched. The platform counts each request as a watched advert.
-- If a request seems to be lost, it is repeated once. The request belongs to the base panel, because the player may
-- leave the screen where he watched the advert.
local function AskForReward(slot, onRewarded, isRepeated)
    local request = {category = slot.category, sub_category = slot.sub_category}
    local function Count() return MainPlayer.Instance:GetAdWatchTime(slot.category, slot.sub_category) end
    local count, award = Count(), GameSystem.Instance.AwardPackConfigData:GetAwardPackByID(slot.awardpack).awards[1]
    local held
    -- The platform sends its count only when the client enters. If it carries out the request later, only the award
    -- arrives.
    local function hasArrived()
        local heldBefore = held
        held = Club.CountOf(award.award_id)
        return Count() > count or (heldBefore ~= nil and held - heldBefore == award.award_value)
    end
    local function onAnswered()
        if Count() == count then MainPlayer.Instance:SetAdWatchTime(slot.category, slot.sub_category, count + 1) end
        if onRewarded then onRewarded(slot.awardpack) end
    end
    local askAgain = not isRepeated and function() AskForReward(slot, onRewarded, true) end
    Screen():View(LuaUIManager.RootBasePanel):Order(MsgID.GetAdAwardReqID, request, MsgID.GetAdAwardRespID, hasArrived, onAnswered, askAgain)
end

-- Shows the category's next advert, if there is one left. Once the player has the award, calls onRewarded(id) with the
-- id of the award pack.
function Services.WatchAdvert(category, onRewarded)
    local adverts = GameSystem.Instance.AdConfigData
    local slot = adverts:GetAdDataByCategoryAndSub_category(category, MainPlayer.Instance:GetNextAd(category))
    if not slot then return end
    if Screen():IsAwaiting(MsgID.GetAdAwardRespID) then return Look.Tip(Text("AWARD_UNHEARD")) end
    local isWatched = false
    AdManager.Instance:ShowRewardAd(slot.adid_google, function()
        if isWatched then return end
        isWatched = true
        AskForReward(slot, onRewarded)
    end)
end

-- Shortens the player's home folder to "~", because its name usually contains his login on this computer.
local function Shorten(path)
    local home = (os.getenv("HOME") or ""):gsub("/+$", "")
    local isInHome = home ~= "" and path:sub(1, #home + 1) == home .. "/"
    return isInHome and "~" .. path:sub(#home + 1) or path
end

-- Saves a screenshot, and offers to share it in the player's social network. `onTaken`, if given, is called right after
-- the attempt, even if there is no screenshot.
function Services.ShareScreen(onTaken)
    SDKStaticManager.Screenshot(function(path)
        if onTaken then onTaken() end
        if not path then return CommonFunction.ShowTip(Text("SHARE_FAILED")) end
        CommonFunction.ShowTip(Text("SHARE_SAVED", Shorten(path)))
        SDKStaticManager.SharePhoto(SHARE_SCREEN, TO_TIMELINE, path, function() end)
    end)
end

return Services
