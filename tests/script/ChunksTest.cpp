/*
 * Drives the QX chunk layer, in which named containers written in Lua receive events from screens,
 * messages, worlds and threads. The fixture defines Lua functions that record events as text, so a
 * test acts and then compares the notes with an expected line. Screen tests first register a chunk
 * named "Board" and then show an object of that name, because binding the behaviour looks for the
 * chunk. Reading the notes also clears them, and many tests do this once just to discard what the
 * set-up caused.
 */
#include "client/script/LuaComponent.h"
#include "client/script/qx/QXThread.h"
#include "client/script/qx/QXUIBehaviour.h"
#include "client/ui/UIManager.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/Templates.h"
#include "stage/widgets/Panel.h"
#include "tests/script/ScriptTest.h"

namespace hc {
namespace {

// In these tests, Chunk(name) registers a container whose script notes its events. Told() returns the notes, and clears
// them.
class ChunksTest : public ScriptTest {
protected:
    // `notes` is local to this script and shared by the closures Note and Told alone. Chunk fills
    // in its own handlers after taking the given table, so a test can't override onSelectChange,
    // onChildChange, onReceiveMsg or onButtons. It returns the container for further calls.
    ChunksTest() {
        RunScript(R"(
            local notes = {}
            function Note(...) notes[#notes + 1] = table.concat({...}, ' ') end
            function Told() local told = table.concat(notes, ', '); notes = {}; return told end
            function Chunk(name, script)
                script = script or {}
                function script:onSelectChange() Note(name, 'unselected') end
                function script:onChildChange(isAdded, child) Note(isAdded and 'added' or 'removed', child:getName()) end
                function script:onReceiveMsg(kind, message) Note(name, kind, message.text) end
                function script:onButtons(object) Note('button', object.name) end
                local chunk = QXContainer()
                chunk:register(name)
                chunk:initScript(script)
                return chunk
            end)");
    }
    // Runs the script and reads the notes in the same chunk of Lua, so locals declared in `script`
    // end with it. Without an argument it only collects what frames or input have caused.
    static std::string Told(std::string_view script = {}) { return RunScript(Format("{0} return Told()", script)); }

    // Shows a screen and binds it to the chunk "Board". `behaviour` is the XML of the component that is bound, and
    // `parts` that of the objects on the screen.
    SceneObject& ShowBoard(std::string_view behaviour, std::string_view parts) {
        // Adds the template under the same name at every call, as the trigger test does in its
        // loop. The Panel is given a depth that setPanelLayer later has to replace.
        Templates::Instance().Add(
            "Board",
            Format(R"(<object name="Board" layer="GUI"><Panel depth="1234"/>{0}{1}</object>)", behaviour, parts));
        // The board is placed below the base panel of the current UIManager, so that it is part of
        // the running interface and can be tapped.
        SceneObject& board = *Instantiate("Board", &UIManager::Current()->BasePanel());
        // Binds at once rather than waiting for a frame. The lookup by QXBehaviour also has to
        // find the QXUIBehaviour and QXEventBehaviour that some tests put on the board.
        board.GetComponent<QXBehaviour>()->initContainer();
        return board;
    }
};

TEST_F(ChunksTest, ChunksMayBeAddedAndRemovedDuringUpdate) {
    // The chunk 'first' removes itself and 'second' in the middle of an update, then registers
    // another 'second'. The old one mustn't run any more, and the new one runs in this same frame.
    // 'failing' unregisters before it raises its error, so the error comes only once.
    RunScript(R"(
        Chunk('first', {Update = function()
            Note('first')
            QXChunk.sUnregister('first')
            QXChunk.sUnregister('second')
            Chunk('second', {Update = function() Note('new second') end})
        end})
        Chunk('second', {Update = function() Note('old second') end})
        Chunk('failing', {Update = function() QXChunk.sUnregister('failing'); error('oops') end}))");
    // The error has to be announced before the frame in which it is logged.
    client.log().ExpectError("oops");
    client.Frame();
    EXPECT_EQ(Told(), "first, new second");
    client.Frame();
    EXPECT_EQ(Told(), "new second");
    // The name is still taken by the new 'second'. A duplicate is logged and register returns
    // false, without replacing the holder.
    client.log().ExpectError("second名字重复,已经存在同名chunk!");
    EXPECT_EQ(RunScript("return QXChunk():register('second')"), "false");
}

TEST_F(ChunksTest, BroadcastsReachThoseWhoAskedForThem) {
    // Only 'keen' sets mIsCanReceiveMsg. The message is a Lua table that supplies its kind through
    // getMsgType.
    RunScript(
        "message = {text = 'hi', getMsgType = function() return 7 end}; Chunk('deaf'); Chunk('keen').mIsCanReceiveMsg "
        "= true");
    // A broadcast passes over chunks that haven't set the flag, while a message sent by name
    // arrives regardless of it. After sClear, even a chunk given as an object hears nothing.
    EXPECT_EQ(Told("QXChunk.sBroadcastMessage(message)"), "keen 7 hi");
    EXPECT_EQ(Told("QXChunk.sSendMessage('deaf', message)"), "deaf 7 hi");
    EXPECT_EQ(Told("local keen = QXChunk.sGetChunk('keen'); QXChunk.sClear(); QXChunk.sSendMessage(keen, message)"),
              "");
}

TEST_F(ChunksTest, ChunkRegisteredAsUIManagerBecomesUIManager) {
    EXPECT_EQ(RunScript("return QXChunkDefine.uiManager"), "nil");
    // The name 'UIManager' alone makes the difference: registering under it fills
    // QXChunkDefine.uiManager, which is nil before.
    EXPECT_EQ(RunScript("local manager = Chunk('UIManager'); return QXChunkDefine.uiManager == manager"), "true");
}

TEST_F(ChunksTest, ChunkScriptsReceiveWorldAndLanguageEvents) {
    // Each handler drops its first parameter, the script table, so the notes hold the event's name
    // and its own arguments.
    RunScript(R"(
        local script = {}
        for _, name in ipairs{'onLoadWorld', 'onEnterWorld', 'onLeaveWorld', 'onLanguageChange', 'onReset', 'onMessage'} do
            script[name] = function(_, ...) Note(name, ...) end
        end
        chunk = Chunk('keen', script))");
    // The cases run in order on one chunk. sPostClearWorldRes calls none of the handlers listed,
    // and the last case unregisters the chunk first, so it has to stay at the end.
    const Case news[] = {{"QXChunk.sPostLoadWorld('Pier')", "onLoadWorld Pier"},
                         {"QXChunk.sPostEnterWorld('Pier')", "onEnterWorld Pier"},
                         {"QXChunk.sPostLeaveWorld('Pier')", "onLeaveWorld Pier"},
                         {"QXChunk.sPostClearWorldRes('Pier')", ""},
                         {"QXChunk.sPostLanguageChange()", "onLanguageChange"},
                         {"QXChunk.sReset()", "onReset"},
                         {"chunk:onMessage('a', 2)", "onMessage a 2"},
                         {"chunk:unregister(); QXChunk.sPostEnterWorld('Pier')", ""}};
    for (const Case& one : news) EXPECT_EQ(Told(one.script), one.expected) << one.script;
}

TEST_F(ChunksTest, ContainerKeepsChildrenInNumberedSlots) {
    RunScript("box, a, b = Chunk('box'), Chunk('a'), Chunk('b')");
    // A child with a given position goes there, and one without takes the first free slot. So `a`
    // is at 5 and `b` at 0, which addChild returns, and the count is 2.
    EXPECT_EQ(Told("box:addChild(a, 5); Note(box:addChild(b), box:getChildCount())"), "added a, added b, 0 2");
    // The swap puts `a` into slot 8, though its getPos still gives 5. Swapping two empty slots
    // fails, and so does moving `b` to slot 8, which `a` occupies. `b` can't take `box` as a
    // child, since `box` is its parent. The sub-container in slot 1 shares the table data of
    // `box`.
    ExpectResults({
        {"return box:swapChild(5, 8) and box:getChild(8) == a and a:getPos()", "5"},
        {"return box:swapChild(20, 21)", "false"},
        {"return b:setPos(8, true)", "false"},
        {"return b:setPos(3, true) and box:getChild(3) == b and b:getPos()", "3"},
        {"return b:addChild(box, 0)", "false"},
        {"return box:addSubContainer(1):getTableData() == box:getTableData()", "true"},
    });
    // Slot 3 holds `b` since the cases above. A taken slot is logged and refused, not overwritten.
    client.log().ExpectError("pos = 3 已经存在数据 !!!");
    EXPECT_EQ(RunScript("return box:addChild(QXContainer(), 3)"), "false");
    Told();
    // Deleting `b` also takes it out of its parent, which reports the removal. `a` and the
    // sub-container are what remains.
    EXPECT_EQ(Told("b:deleteObject(); Note(box:getChildCount())"), "removed b, 2");
}

TEST_F(ChunksTest, SupportsSingleAndMultipleSelection) {
    Told("box, a, b = Chunk('box'), Chunk('a'), Chunk('b'); box:addChild(a); box:addChild(b)");
    // In single selection, choosing `b` takes the selection from `a`. Handlers are told about
    // losing it, not about gaining it, hence the one note.
    EXPECT_EQ(Told("box:selectChild(0); b:setSelected(true, true); Note(#box:getSelectChildren())"), "a unselected, 1");
    // Selecting a child that is already selected changes nothing in this mode.
    EXPECT_EQ(Told("b:setSelected(true, true)"), "");
    // With multiple selection the same call works as a toggle: `b` was selected, so it is switched
    // off while `a` stays.
    EXPECT_EQ(Told("box.mIsMultiSelected = true; box:selectChild(a); b:setSelected(true, true)"), "b unselected");
    // With nothing selected, getSelectChildren gives nil and not an empty table, so a script must
    // check before it takes the length.
    EXPECT_EQ(Told("box:clearAllSelect(); Note(tostring(a:isSelected()), tostring(box:getSelectChildren()))"),
              "a unselected, false nil");
    // The sub-container goes to slot 2, after `a` in 0 and `b` in 1. Both are selected while the
    // multiple mode is still on.
    Told("box:addSubContainer(2); box:selectChild(a); box:selectChild(b)");
    EXPECT_EQ(Told("box.mIsMultiSelected = false; box:selectChild(2); Note(box:getSelectChild():getPos())"),
              "a unselected, 2");
}

TEST_F(ChunksTest, ATriggersNameSaysWhatItReports) {
    // The part after the first dot decides. A bare name reports the press, "click" also counts
    // within "drag|click", and "press" alone reports nothing through onButtons.
    const Case triggers[] = {{"ok", "press"}, {"ok.click", "click"}, {"ok.drag|click", "click"}, {"ok.press", ""}};
    RunScript("Chunk('Board')");
    for (const auto& [name, when] : triggers) {
        SceneObject& board = ShowBoard(
            "<QXBehaviour/>", Format(R"(<object name="{0}"><Widget/><BoxCollider/><EventListener/></object>)", name));
        client.Run(0.7);  // otherwise the tap would be part of a double click on the previous board
        client.FingerDown(0, client.PlaceOf(board));
        client.Frame();
        // Told clears the notes, so the press and the release are checked apart. An event that
        // came in both phases, or in the wrong one, would fail.
        EXPECT_EQ(Told(), when == "press" ? Format("button {0}", name) : "");
        client.FingerUp(0);
        client.Frame();
        EXPECT_EQ(Told(), when == "click" ? Format("button {0}", name) : "");
        // Removes the board before the next one is shown in the same place, where it would
        // otherwise compete for the finger.
        board.DestroyNow();
    }
}

TEST_F(ChunksTest, AnEventBehaviourReportsClicksWhateverTheName) {
    RunScript("Chunk('Board')");
    // The same name "ok.press" reports nothing under QXBehaviour. Here it gives a click, so the
    // suffix plays no part.
    ShowBoard("<QXEventBehaviour/>", R"(<object name="ok.press"><Widget/><BoxCollider/><EventListener/></object>)");
    client.Tap("ok.press");
    EXPECT_EQ(Told(), "button ok.press");
}

TEST_F(ChunksTest, AScriptReachesItsBehavioursParts) {
    // The handler notes what it receives as text, which below is the class name of the behaviour.
    RunScript("board = Chunk('Board', {onAttachToContainer = function(_, other) Note(tostring(other)) end})");
    const SceneObject& board = ShowBoard("<QXBehaviour/>", R"(<object name="Ok" template="Kit/Button"/>)");
    // A sub-container leads to the same behaviour as its board. Objects are found by a path such
    // as 'Ok/Text', and a missing one gives nil. Disabling colliders on the behaviour reaches the
    // BoxCollider of the child 'Ok'.
    ExpectResults({
        {"return board:addSubContainer(0):getBehaviour():getObject('Ok/Text').name", "Text"},
        {"return board:getBehaviour():getTransform('Nothing')", "nil"},
        {"board:getBehaviour():setColliderEnable(false); "
         "return board:getBehaviour():EngineComponent('Ok', 'BoxCollider').enabled",
         "false"},
    });
    Told();
    EXPECT_EQ(Told("board:getBehaviour():onAttachToContainer(board:getBehaviour())"), "QXBehaviour");
    RunScript("board:getBehaviour():setActive(false)");
    EXPECT_FALSE(board.activeSelf());
}

TEST_F(ChunksTest, ListedWidgetsNotifyScriptButFastSecondClickIsIgnored) {
    RunScript(R"(
        local script = {}
        for _, kind in ipairs{'Scale', 'Pos', 'Alpha', 'Rot'} do
            script['onFinishTween' .. kind] = function(_, object) Note(kind, object.name) end
        end
        Chunk('Board', script))");
    // Each attribute names the objects whose events the behaviour listens to, and "." stands for
    // the board itself. The durations rise from 0.1 to 0.4, so the order in which the tweens end
    // is fixed.
    SceneObject& board = ShowBoard(
        R"(<QXUIBehaviour mButtons="Ok" mTweenScale="Ok" mTweenPosition="Ok" mTweenAlpha="Ok" mTweenRotation="Ok" mPanels="."/>)",
        R"(<object name="Ok" template="Kit/Button"><TweenScale duration="0.1"/><TweenPosition duration="0.2"/>
            <TweenAlpha duration="0.3"/><TweenRotation duration="0.4"/></object>)");
    client.Run(0.6);
    EXPECT_EQ(Told(), "Scale Ok, Pos Ok, Alpha Ok, Rot Ok");
    client.Tap("Ok");
    // The second tap follows without a pause and is swallowed. After another 0.2 seconds a tap
    // counts again, which the last one below shows.
    client.Tap("Ok");
    EXPECT_EQ(Told(), "button Ok");
    client.Run(0.2);
    client.Tap("Ok");
    EXPECT_EQ(Told(), "button Ok");
    board.GetComponent<QXUIBehaviour>()->setPanelLayer(200);
    // The depth was 1234 before. With layer 200 it becomes 204, so the layer replaces most of the
    // old depth and isn't added to it.
    EXPECT_EQ(board.GetComponent<Panel>()->depth, 204);
}

TEST_F(ChunksTest, ListedBarsInputsAndScrollListsReportChanges) {
    RunScript(R"(Chunk('Board', {
        onSliderValueChange = function(_, value) Note('bar', value) end,
        onInputChange = function() Note('typed') end,
        onScrollStoppedMoving = function() Note('stopped') end}))");
    // Bar and Field lie 400 above and below the centre, away from the drag on the list. The list's
    // content is 4000 high in a window of 400, so it has room to scroll.
    SceneObject& board = ShowBoard(R"(<QXUIBehaviour mProgressBar="Bar" mUIInput="Field" mScroll="List"/>)", R"(
        <object name="Bar" template="Kit/Bar" position="0 400 0"/>
        <object name="Field" template="Kit/Field" position="0 -400 0"/>
        <object name="List" layer="GUI">
            <Panel isClipping="true" clipRegion="0 0 400 400"/><BoxCollider size="400 4000 0"/><ScrollView/>
            <object name="Long"><Widget height="4000"/></object>
        </object>)");
    client.Run(0.2);
    // Throws away what the first frames noted, so that only the changes made below count.
    Told();
    EXPECT_EQ(Told("World.Instance:Find('Bar'):GetComponent('ProgressBar').value = 0.25"), "bar 0.25");
    client.Drag(client.PlaceOf(board), client.PlaceOf(board) + Vector2{0, 60});
    // The list goes on moving after the finger is lifted. The 3 seconds let it come to rest, which
    // is when the handler is called.
    client.Run(3);
    EXPECT_EQ(Told(), "stopped");
    client.Type("Field", "a");
    EXPECT_EQ(Told(), "typed");
}

TEST_F(ChunksTest, ListedPagesAndEndlessListsReportWhatTheyShow) {
    RunScript(R"(Chunk('Board', {
        onCenterCallback = function(_, page, pages) Note(page.name, 'of', pages.name) end,
        onCenterSpringFinished = function() Note('arrived') end,
        onInitializeItem = function(_, item, _, row, list) Note(item.name, row, list.name) end}))");
    // The pages are 280 wide in cells of 300. The endless list has three items of 100 for the rows
    // up to 9, so it must reuse them while it scrolls.
    ShowBoard(R"(<QXUIBehaviour mCenterOnChild="Book/Pages" mWrapContent="List/Rows"/>)", R"(
        <object name="Book" layer="GUI"><Panel isClipping="true" clipRegion="0 0 400 200"/>
            <ScrollView movement="Horizontal"/>
            <object name="Pages"><Grid cellWidth="300"/><CentreOnChild/>
                <object name="a"><Widget width="280"/></object><object name="b"><Widget width="280"/></object>
            </object>
        </object>
        <object name="List" layer="GUI"><Panel isClipping="true" clipRegion="0 0 300 100"/><ScrollView/>
            <object name="Rows"><WrapContent itemSize="100" lastRow="9"/>
                <object name="c"><Widget/></object><object name="d"><Widget/></object><object name="e"><Widget/></object>
            </object>
        </object>)");
    // Both lists report their first page or rows during this second, and the next line discards
    // those notes.
    client.Run(1);
    Told();
    RunScript(R"(
        local pages = World.Instance:Find('Book/Pages')
        pages:GetComponent('CentreOnChild'):CentreOn(pages:Find('b')))");
    client.Run(2);
    // The page is reported when it is chosen, and 'arrived' follows when the movement ends.
    EXPECT_EQ(Told(), "b of Pages, arrived");
    // At first c, d and e show the rows 0, 1 and 2. Moving by 170 pushes `c` out at the top, so it
    // is placed below `e` and filled again as row 3.
    EXPECT_EQ(Told("World.Instance:Find('List'):GetComponent('ScrollView'):MoveRelative(Vector3(0, 170, 0))"),
              "c 3 Rows");
}

TEST_F(ChunksTest, ListedTriggerReportsDragEvents) {
    // `way` starts at 0 with each press and sums up the x parts of all drag steps. The end handler
    // checks the sum only roughly, as the number and size of the steps don't matter.
    RunScript(R"(Chunk('Board', {
        onPress = function(_, pressed) Note('press', pressed.name); way = 0 end,
        onDragStart = function(_, dragged) Note('start', dragged.name) end,
        onDrag = function(_, _, delta) way = way + delta.x end,
        onDragOver = function(_, below, dragged) Note(dragged.name, 'over', below.name) end,
        onDragEnd = function(_, _, below) Note('end on', below.name, tostring(way > 50)) end}))");
    // Pad covers x from -50 to 50 and Bin from 70 to 170. The drag of 100 from the centre thus
    // starts on Pad and ends on Bin.
    SceneObject& board = ShowBoard(R"(<QXUIBehaviour mTriggers_="Pad.none; Bin.none"/>)", R"(
        <object name="Pad.none"><Widget width="100"/><BoxCollider/><EventListener/></object>
        <object name="Bin.none" position="120 0 0"><Widget width="100"/><BoxCollider/><EventListener/></object>)");
    client.Frame();
    client.Drag(client.PlaceOf(board), client.PlaceOf(board) + Vector2{100, 0});
    // The finger is released over Bin, which reports the drop through onButtons before Pad hears
    // of the end of the drag.
    EXPECT_EQ(Told(), "press Pad.none, start Pad.none, Pad.none over Bin.none, button Bin.none, end on Bin.none true");
}

TEST_F(ChunksTest, ObjectsCreatedInSameFrameGetSeparateScriptTables) {
    // `count` is global and shared by all items, while `self.number` belongs to one. If two items
    // shared a table, the later Awake would overwrite the earlier number.
    AddScreen("Item", "return {Awake = function(self) self.number = count or 0; count = self.number + 1 end}");
    std::vector<SceneObject*> items;
    for (int i = 0; i < 1000; ++i) items.push_back(Instantiate("Prefab/GUI/Item"));
    // Item i must have the number i, so Awake has also run in the order of creation.
    for (int i = 0; i < 1000; ++i) EXPECT_EQ(items[i]->GetComponent<LuaComponent>()->Get("number").As<int>(), i);
}

TEST_F(ChunksTest, CompletionOfThreadJobIsCalledDuringUpdate) {
    const auto threads = QXChunk::sGetChunk<QXThread>("threads");
    std::string order;
    const auto note = [&](char step) { return std::function<void()>([&order, step] { order += step; }); };
    // The first function is the job and the second its completion. The next job starts only within
    // the completion of the first, so the four steps follow one another and their order is fixed.
    threads->startThread(note('a'), std::function<void()>([&] {
                             order += 'b';
                             threads->startThread(note('c'), note('d'));
                         }));
    // The frames are needed as well as the time, since completions are called during the update.
    // `order` has to stay in scope until then, because the functions refer to it.
    client.Run(0.2);
    EXPECT_EQ(order, "abcd");
}

}  // namespace
}  // namespace hc
