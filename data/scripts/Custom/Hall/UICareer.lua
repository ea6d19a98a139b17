-- The career: all its chapters, and the sections of the chosen one, `chapterID`.
local Career = Screen()

function Career:Awake()
    self:OnClick("Back", self.GoBack)
    for _, news in ipairs{News.enteredGame, Club.careerChanged} do
        self:Listen(news, function() self:ShowChapter(GameSystem.Instance.CareerConfigData.chapterConfig[self.chapterID]) end)
    end
end

function Career:OnShow(chapterID)
    local chapter = chapterID and GameSystem.Instance.CareerConfigData.chapterConfig[chapterID] or Club.NextSection()
    self:ShowChapter(chapter)
end

-- Returns why the player can't play in a chapter yet, or nil if he can.
local function WhyLocked(chapter)
    local account = MainPlayer.Instance
    if not account:CheckChapter(chapter.id) then return Text("CAREER_CHAPTER_LOCKED") end
    if account.Level < chapter.unlock_level then return Text("CAREER_LEVEL_LOCKED", chapter.unlock_level) end
end

function Career:ShowChapter(chapter)
    Club.OpenCareer()
    self.chapterID = chapter.id
    local _, following, hasWonAll = Club.NextSection()
    self.nextID = not hasWonAll and following.id
    local chapters = Club.Chapters()
    -- More than three tabs share the width of three.
    local grid, width = self:Part("Chapters", "Grid"), 3 * 522 / #chapters
    grid.cellWidth = math.min(grid.cellWidth, width)
    self:Fill("Chapters", "Hall/ChapterTab", chapters, function(tab, each)
        local ground = tab:Part(".", "Sprite")
        ground.width = math.min(ground.width, width - 14)
        self:FillTab(tab, each)
    end)
    local list, sections = self:Part("Sections", "ScrollViewAsyncLoadItem"), Club.SectionsOf(chapter)
    list.OnFillItemData = function(row, cell) self:FillCard(self:View(cell), chapter, sections[row + 1], row + 1) end
    list:Refresh(#sections)
end

function Career:FillTab(tab, chapter)
    local isOpen = not WhyLocked(chapter)
    local stars = isOpen and MainPlayer.Instance:GetChapter(chapter.id).star_num
    tab.gameObject.name = "Chapter" .. chapter.id
    tab:SetText("Text", Text(chapter.name))
    tab:SetSprite("Icon", isOpen and "icon_star" or "icon_lock")
    tab:SetText("Stars", stars and stars .. "/" .. 3 * #Club.SectionsOf(chapter) or "")
    Look.Chosen(tab, chapter.id == self.chapterID)
    tab:OnClick(".", function() self:ShowChapter(chapter) end)
end

function Career:FillCard(card, chapter, section, place)
    local account = MainPlayer.Instance
    local whyLocked = WhyLocked(chapter)
    if not whyLocked and not account:CheckSection(chapter.id, section.id) then whyLocked = Text("CAREER_SECTION_LOCKED") end

    card.gameObject.name = "Section" .. section.id
    local isNext = section.id == self.nextID and not whyLocked
    card:SetSprite(".", isNext and "button_sun" or "button_cream")
    card:SetText("Number", chapter.id .. "-" .. place)
    card:SetText("Name", Text(section.name))
    card:SetText("Mode", Look.ModeName(GameSystem.Instance.GameModeConfig:GetGameMode(section.game_mode_id).matchType))
    card:SetShown("Lock", whyLocked)
    Look.Portrait(card, "Portrait", section.icon)
    local gift = Club.GiftOf(section)
    card:SetShown("Gift", gift)
    if gift then
        card:Part("Gift", "Sprite").colour = isNext and Look.cream or Look.sun -- stands out from the card
        Look.Portrait(card, "Gift", select(2, Look.Person(gift)))
    end
    Look.Stars(card, "Stars", whyLocked and 0 or account:GetSection(chapter.id, section.id).medal_rank)
    card:OnClick(".", function()
        if whyLocked then return Look.Explain(whyLocked) end
        self:Add(".", "UICareerSection"):Show(chapter.id, section)
    end)
end

return Career
