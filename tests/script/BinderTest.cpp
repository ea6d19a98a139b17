/*
 * Describes a small family of lamp types to the script binder and then checks, from Lua and from
 * C++, how values, calls, handles and errors cross between the two languages. The fixture
 * registers the descriptions once, binds them to the Lua state of each test and leaves the lamp of
 * the Shed singleton in the Lua global `lamp`. Script and C++ therefore work on the same object,
 * so a test can change it on one side and look at it from the other. Cases within one list run in
 * order and often build on what earlier ones left behind. The later tests destroy owners,
 * containers or the whole Lua state on purpose, to find out which script values survive that.
 */
#include <map>
#include <mutex>

#include "base/ClassInfo.h"
#include "base/Find.h"
#include "client/script/LuaBinder.h"
#include "client/script/LuaTool.h"
#include "matchcore/fixmath/Number.h"
#include "schema/msg/Chat.h"
#include "schema/msg/Mail.h"
#include "stage/maths/TypeTexts.h"
#include "tests/script/ScriptTest.h"

namespace hc {
namespace {

// A plain copyable value with a constructor for scripts. The default of 40 watts is what tells an
// untouched or copied Bulb from a changed one in the cases below.
struct Bulb {
    int32_t watts = 40;
};

// It can't be copied and is described without a constructor, so a script can only meet one that
// C++ owns. Lamp holds it in a unique_ptr, which gives the tests an object that can vanish while
// its lamp stays.
struct Fuse {
    Fuse() = default;
    Fuse(const Fuse&) = delete;
    Fuse& operator=(const Fuse&) = delete;
    int32_t amps = 5;
};

struct Fitting : Referable {
    std::string name = "fitting";
};

// Its description says KeptByScripts, and enable_shared_from_this lets a raw pointer such as the
// one from GetWick be turned back into shared ownership. That works only while a shared_ptr owns
// the object, as in Lamp.
struct Wick : Referable, std::enable_shared_from_this<Wick> {
    int32_t length = 8;
};

// Has a member for each kind of conversion under test: numbers, values, containers, an optional,
// owned, borrowed and shared objects, callbacks and an event. `mails` and `wick` are left out of
// the description, so scripts reach them only through FindMail and GetWick.
struct Lamp : Fitting {
    std::string Blink(int32_t times, float seconds) const { return Format("{0} of {1}", times, seconds); }
    // The reference is described as "out lumen", so a script passes nothing for it and receives
    // 800 as a second result, after the bool.
    bool TryMeasure(int32_t& lumen) const {
        lumen = 800;
        return true;
    }
    static std::string Kind(int32_t watts) { return watts > 50 ? "bright" : "dim"; }
    // Equal watts give "the second", because the comparison is strict. The test with two Bulbs of
    // 40 watts relies on it.
    static std::string Compare(const Bulb& a, const Bulb& b) { return a.watts > b.watts ? "the first" : "the second"; }

    Wick* GetWick() const { return wick.get(); }
    // The pointer leads into the vector, so growing or erasing `mails` would leave a plain C++
    // pointer dangling. The record test does just that while a script holds the result.
    msg::MailInfo* FindMail(uint32_t number) { return FindBy(mails, &msg::MailInfo::id, number); }

    static constexpr int32_t kVolts = 230;
    uint32_t hours = 0;
    // This is the largest uint64_t. A Lua number is a double and is exact only up to 2^53, so the
    // value would be rounded if it passed through one.
    uint64_t id = 18'446'744'073'709'551'615u;
    // Also above 2^53, where neighbouring doubles are more than 1 apart. The final 1 would be lost
    // if the value became a Lua number.
    int64_t ticks = 638'000'000'000'000'001;
    Vector3 place;
    Colour colour;
    IM::Number share;
    Bulb bulb;
    // Makes two default Bulbs: 2 doesn't convert to a Bulb, so the braces choose the constructor
    // that takes a size.
    std::vector<Bulb> spares{2};
    std::map<uint32_t, std::string> labels;
    std::optional<int32_t> timer;
    std::unique_ptr<Fuse> fuse = std::make_unique<Fuse>();
    // Points to a Bulb that the lamp doesn't own. The const is what makes the object read-only for
    // scripts, even if the Bulb itself isn't const.
    const Bulb* borrowed = nullptr;
    zarn::proto::msg::ChatReq note;
    std::shared_ptr<msg::ChatReq> letter = std::make_shared<msg::ChatReq>();
    std::vector<msg::MailInfo> mails;
    std::shared_ptr<Wick> wick = std::make_shared<Wick>();
    OrderedMap<std::string, int32_t> prices;
    std::function<int32_t(int32_t)> dim;
    Event<Fuse&, bool> onSwitch;
};

struct Shed : Singleton<Shed> {
    std::unique_ptr<Lamp> lamp = std::make_unique<Lamp>();
};

void DescribeLamps() {
    // Constructor<>() is what lets scripts write Bulb() or Bulb.New(). Fuse, Wick, Fitting, Lamp
    // and Shed are described without it.
    ClassInfo::Describe<Bulb>("Bulb").HC_MEMBERS(Bulb, watts).Constructor<>();
    ClassInfo::Describe<Fuse>("Lamp.Fuse").HC_MEMBERS(Fuse, amps);
    ClassInfo::Describe<Wick>("Wick").KeptByScripts().HC_MEMBERS(Wick, length);
    ClassInfo::Describe<Fitting>("Fitting").HC_MEMBERS(Fitting, name);
    // Naming Fitting as the base gives Lamp the member `name`, which is reported as Fitting.name
    // in errors. The four functions called Fit share one name and are told apart by the number and
    // type of the arguments.
    ClassInfo::Describe<Lamp, Fitting>("Lamp")
        .HC_MEMBERS(Lamp, kVolts, hours, id, ticks, place, colour, share, bulb, spares, labels, timer, fuse, borrowed,
                    note, letter, prices, dim, onSwitch)
        .Function<&Lamp::Blink>("Blink", {"times", "seconds=0.5"})
        .Function<&Lamp::TryMeasure>("TryMeasure", {"out lumen"})
        .HC_FUNCTIONS(Lamp, Kind, Compare, GetWick, FindMail)
        .Function("Fit", [](Lamp&) { return "nothing"; })
        .Function("Fit", [](Lamp&, int32_t) { return "a number"; })
        .Function("Fit", [](Lamp&, std::string_view) { return "a text"; })
        .Function("Fit", [](Lamp&, const Bulb&) { return "a bulb"; })
        .Function("GetFuse", [](Lamp& lamp) { return lamp.fuse.get(); })
        .Function("AsFitting", [](Lamp& lamp) -> Fitting* { return &lamp; });
    ClassInfo::Describe<Shed>("Shed").HC_MEMBERS(Shed, lamp);
}

// Each test gets a fresh fixture, while the descriptions belong to the process and outlive it.
// This is why the constructor treats the two differently.
class BinderTest : public ScriptTest {
protected:
    BinderTest() {
        static std::once_flag once;
        // The constructor runs for every test, but the types must be described a single time per
        // process. The flag is static for that reason.
        std::call_once(once, DescribeLamps);
        // Binding is repeated for each fixture, because it concerns the Lua state of the current
        // host. It has to come after the descriptions and before the script that uses Shed.
        LuaBinder::Instance().BindTheRest(*host().lua());
        RunScript("lamp = Shed.Instance.lamp");
    }
    // Looks the lamp up anew at each call, so no reference is kept across tests. It mustn't be
    // called once Shed::Destroy has taken the lamp away.
    static Lamp& lamp() { return *Shed::Instance().lamp; }
};

TEST_F(BinderTest, ValuesAreConvertedBetweenCppAndLua) {
    // A class member such as `bulb` is reached in place, but `place` and the elements of `spares`
    // come as copies. So x stays 2 after 9 is written to the copy, and spares[1].watts stays 40.
    // The new list then starts with the lamp's bulb, which has 60 watts by now: its length 3 and
    // 60 join to "360". Vector3(1) has zeros for y and z, hence 2 4 6 becomes 3 4 6.
    ExpectResults({
        {"lamp.name = 7; return type(lamp.name)", "string"},
        {"lamp.hours = 2.9; return lamp.hours", "2"},
        {"return lamp.id", "18446744073709551615"},
        {"lamp.id = '9007199254740993'; return lamp.id", "9007199254740993"},
        {"return lamp.ticks", "638000000000000001"},
        {"lamp.ticks = 5; return lamp.ticks + 1", "6"},
        {"lamp.place = Vector3(1, 2, 3) * 2; return lamp.place + Vector3(1)", "3 4 6"},
        {"lamp.place.x = 9; return lamp.place.x", "2"},
        {"lamp.colour = '#FF0000'; return lamp.colour", "1 0 0 1"},
        {"lamp.share = 1.5; return (lamp.share * 2 + IM.Number.half):ToNumber()", "3.5"},
        {"lamp.bulb.watts = 60; return lamp.bulb.watts", "60"},
        {"lamp.spares[1].watts = 9; return lamp.spares[1].watts", "40"},
        {"lamp.spares = {lamp.bulb, Bulb(), Bulb.New()}; return #lamp.spares .. lamp.spares[1].watts", "360"},
        {"lamp.labels = {[7] = 'seven'}; return lamp.labels[7]", "seven"},
        {"lamp.timer = 3; lamp.timer = nil; return lamp.timer", "nil"},
        {"lamp.note = {content = 'hi', info = {sex = 2}}; return lamp.note.info.sex .. lamp.note.content", "2hi"},
        {"return Lamp.kVolts + lamp.kVolts", "460"},
        {"return ({[lamp] = 'known'})[lamp:AsFitting()]", "known"},
    });
}

TEST_F(BinderTest, FunctionsHaveDefaultsOutsAndOverloads) {
    // Blink(3) takes 0.5 from the text "seconds=0.5", and a surplus nil at the end is tolerated.
    // Fit('1') picks the text overload although Lua could convert '1' to a number. The select(2,
    // ...) skips the bool that TryMeasure returns.
    ExpectResults({
        {"return lamp:Blink(3)", "3 of 0.5"},
        {"return lamp:Blink(3, 2, nil)", "3 of 2"},
        {"return select(2, lamp:TryMeasure())", "800"},
        {"return lamp:Fit()", "nothing"},
        {"return lamp:Fit(1)", "a number"},
        {"return lamp:Fit('1')", "a text"},
        {"return lamp:Fit(Bulb())", "a bulb"},
    });
}

TEST_F(BinderTest, StaticFunctionsAcceptColonAndSingletonsNeedNoInstance) {
    // After a colon, Lua passes `lamp` as first argument, and a static function has to drop it.
    // Compare then gets two Bulbs of 40 watts, not greater, so the answer is "the second".
    // Shed.lamp finds the instance by itself.
    ExpectResults({
        {"return Lamp.Kind(60) .. lamp:Kind(40)", "brightdim"},
        {"return lamp:Compare(Bulb(), lamp.bulb)", "the second"},
        {"return Shed.lamp.name", "fitting"},
        {"return GlobalConst.GetVersionStr() == GlobalConst.Instance:GetVersionStr()", "true"},
    });
}

TEST_F(BinderTest, SceneObjectAndItsTransformAreInterchangeable) {
    // SetParent is given a Transform here, and the cases below mix both kinds of handle in
    // lookups, comparisons and assignments.
    RunScript("box, lid = SceneObject.Create('box'), SceneObject.Create('lid'); lid:SetParent(box.transform)");
    ExpectResults({
        {"return box.transform:Find('lid').name", "lid"},
        {"return GameUtils.FindChildRecursive(box.transform, 'lid') == lid.transform", "true"},
        {"return box == lid or box.transform == lid", "false"},
        {"lid.position = Vector3(1, 2, 3); return lid.transform.gameObject.transform.position", "1 2 3"},
        {"CommonFunction.ClearChild(box.transform); return #box.children", "0"},
    });
    // The Transform is stored before its object is destroyed. The error then speaks of a
    // Transform, the kind the script holds, although the member belongs to SceneObject.
    RunScript("place = box.transform; box:DestroyNow()");
    ExpectErrors({{"place:SetActive(true)", "SceneObject.SetActive: This Transform is gone."}});
}

TEST_F(BinderTest, NobodyWritesToAConstant) {
    // Makes one Bulb reachable in two ways: writable as lamp.bulb and read-only as lamp.borrowed.
    // The refusal below thus depends on the path, not on the object.
    lamp().borrowed = &lamp().bulb;
    // Numbers are handed out as copies. Writing 512 to `zero.raw` leaves the constant at 0, so the
    // sum is 512, and writing to lamp.share.raw changes only a temporary while the share stays 2.
    ExpectResults({
        {"local zero = IM.Number.zero; zero.raw = 512; return zero.raw + IM.Number.zero.raw", "512"},
        {"lamp.share = 2; lamp.share.raw = 5; return lamp.share", "2"},
        {"return lamp.borrowed.watts", "40"},
    });
    ExpectErrors({{"lamp.borrowed.watts = 1", "Bulb.watts: it belongs to a read-only object"},
                  {"World.Instance.time.now = 1e30", "StageTime.now: it belongs to a read-only object"}});
}

TEST_F(BinderTest, ARowOutlivesTheMapThatAScriptReplaced) {
    ReadAllTables();
    // Keeps a row and its id in globals, so that later scripts can still compare them after the
    // map that held the row is replaced.
    RunScript("bodies = GameSystem.Instance.BodyInfoListConfig; _, row = next(bodies.configs); id = row.type_id");
    // The new map has the row under the key 7 and nothing else. Creating 1000 BodyInfo objects
    // gives freed memory a chance to be reused, so a row that had died with the old map would show
    // another type_id.
    ExpectResults({
        {"bodies.configs = {[7] = row}; return next(bodies.configs)", "7"},
        {"local waste = {}; for i = 1, 1000 do waste[i] = BodyInfo() end; return row.type_id == id", "true"},
    });
}

TEST_F(BinderTest, AScriptChangesASharedRecordInPlace) {
    RunScript("letter = lamp.letter");
    // The handle `info` follows the field: after a new record is assigned, it reads "new" and the
    // default 0 for sex. Clone builds a plain table from what pairs visits, so changing its
    // content to 'old' doesn't touch the letter, which still says "new" with time 7. The `count >
    // 5` proves that pairs visits more than the fields that were set.
    ExpectResults({
        {"lamp.letter.content = 'hi'; return letter.content", "hi"},
        {"lamp.letter.info = {sex = 2}; letter.info.sex = letter.info.sex + 1; return lamp.letter.info.sex", "3"},
        {"local info = letter.info; letter.info = {content = 'new'}; return info.content .. info.sex", "new0"},
        {"letter.content = nil; return #lamp.letter.content", "0"},
        {"local fields = {}; for name, value in pairs(letter) do fields[name] = value end; return fields.info.content",
         "new"},
        // Assigning a record shares it.
        {"local old = lamp.letter; lamp.letter = {time = 1}; lamp.letter = old; old.time = 7; return lamp.letter.time",
         "7"},
        {"local function Clone(t) if type(t) ~= 'table' then return t end; local copy = {}; "
         "for k, v in pairs(t) do copy[k] = Clone(v) end; return setmetatable(copy, getmetatable(t)) end; "
         "local copy = Clone(letter); copy.time, copy.info.content = 1, 'old'; local count = 0; "
         "for _ in pairs(copy) do count = count + 1 end; lamp.note = copy; "
         "return lamp.note.info.content .. letter.info.content .. letter.time .. tostring(count > 5 and copy.none)",
         "oldnew7nil"},
        {"local copy = protobuf.decode('ChatReq', protobuf.encode('ChatReq', letter)); return copy.time", "7"},
        {"local json = require 'cjson'; local copy = json.decode(json.encode{all = {letter, 'end'}}).all; "
         "return copy[1].time .. copy[1].info.content .. copy[2]",
         "7newend"},
        {"return require('cjson.safe').encode(letter) == require('cjson').encode(letter)", "true"},
    });
    ExpectErrors({{"letter.time = 'noon'", "ChatReq.time: a number is expected, not a string"}});
    // The refused 'noon' must leave the 7 from the earlier case, and C++ must see the same record
    // that the script changed.
    EXPECT_EQ(lamp().letter->time, 7u);
    EXPECT_EQ(lamp().letter->info->content, "new");
}

// The list that holds the record grows and shrinks meanwhile.
TEST_F(BinderTest, AScriptNeverUsesARecordThatHasMovedOrIsGone) {
    for (uint32_t id = 1; id <= 3; ++id) {
        lamp().mails.push_back({.id = id, .title = Format("Mail {0}", id)});
        // Gives each mail a nested record with a list of one element, to cover records inside
        // records that move along with their owner.
        lamp().mails.back().attachment.emplace().attachment = {{.id = id}};
    }
    // The handles are taken before the list changes. Mail 2 is the second element now and becomes
    // the first after the erase.
    RunScript("mail, letter = lamp:FindMail(2), lamp.letter; attachment = mail.attachment");
    lamp().mails.erase(lamp().mails.begin());
    // Asking for a hundred times the capacity forces a new buffer, so the mails move once more and
    // their old addresses become invalid.
    lamp().mails.reserve(lamp().mails.capacity() * 100);
    // Elements of a list are copies, so setting value to 9 through the long path leaves 0 in the
    // mail. To change one, the script edits the list and assigns it back, as the third case does.
    // The handle `attachment` taken earlier still equals the one fetched now.
    ExpectResults({
        {"mail.state = 5; return lamp:FindMail(2).state", "5"},
        {"mail.attachment.attachment[1].value = 9; return lamp:FindMail(2).attachment.attachment[1].value", "0"},
        {"local list = mail.attachment.attachment; list[1].value = 9; mail.attachment.attachment = list; return #list",
         "1"},
        {"return mail.attachment == attachment and attachment.attachment[1].value", "9"},
    });

    // From here on nothing in C++ holds the mails, and the next line lets go of the letter as
    // well. The handles must carry on with the last contents: title "Mail 2", state 6 and id 2
    // give "Mail 262".
    lamp().mails.clear();
    lamp().letter.reset();
    ExpectResults({
        {"mail.state = 6; return mail.title .. mail.state .. attachment.attachment[1].id", "Mail 262"},
        {"letter.info = {sex = 2}; return letter.info.sex", "2"},
        {"return lamp:FindMail(2)", "nil"},
    });
    Shed::Destroy();
    // Uses the record while the Lua state is closed.
    ExpectResults(
        {{"local last = newproxy(true); getmetatable(last).__gc = function() letter.time = #mail.title end; "
          "_G.last = last; return mail.title",
          "Mail 2"}});
    // Closing the state runs the finalizer that `last` was given, since the global keeps it from
    // being collected earlier. It reads one record and writes another, though their former owners
    // are gone.
    host().Destroy();
}

TEST_F(BinderTest, PairsVisitsANativeMapInItsOrder) {
    std::string expected;
    for (int32_t i = 0; i < 40; ++i) {
        // 7 and 40 have no common factor, so i * 7 % 40 yields 40 different keys in a scrambled
        // order: 0, 7, 14 and so on. The values count up in order of insertion, so a walk sorted
        // by key would fail.
        lamp().prices.InsertOrAssign(Format("lamp {0}", i * 7 % 40), i);
        // Leaves out the entry that the script removes below: i = 5 has the key 5 * 7 % 40 = 35.
        if (i != 5) expected += std::to_string(i) + " ";
    }
    RunScript(
        "function Walk(map) local seen = ''; for _, price in pairs(map) do seen = seen .. price .. ' ' end; return "
        "seen end");
    RunScript("prices = lamp.prices; prices['lamp 35'] = nil");
    EXPECT_EQ(RunScript("return Walk(prices)"), expected);
    // Adds two entries that don't fit a map from text to int32_t, one of them past the metatable.
    // They have to live beside the native entries and still be visited.
    RunScript("prices.new = 'new'; rawset(prices, 1, 'one')");
    // Compares lengths only, because the two extra entries may come in either order. 'new one '
    // has the 8 characters that they add.
    EXPECT_EQ(RunScript("return #Walk(prices) - #'new one '"), std::to_string(expected.size()));
    // The single nil clears both targets, as Lua fills missing values with nil. The extra entries
    // must be gone before the assignment, because the native map has no room for a text value.
    RunScript("prices.new, prices[1] = nil; lamp.prices = prices");
    EXPECT_EQ(RunScript("return Walk(lamp.prices)"), expected);
}

TEST_F(BinderTest, AScriptKeepsAnObjectAlive) {
    RunScript("wick = lamp:GetWick()");
    // Drops the lamp's own reference. The script's handle now keeps the Wick alive, and its length
    // goes from 8 to 9, while GetWick has nothing left to return.
    lamp().wick.reset();
    ExpectResults({{"wick.length = wick.length + 1; return wick.length", "9"}, {"return lamp:GetWick()", "nil"}});
}

TEST_F(BinderTest, ErrorMessagesNameMemberAndExpectedType) {
    // A message names the class that declares the member, then the argument or the type. Passing
    // Bulb() to `borrowed` is refused because a raw pointer wouldn't keep it alive. GetFuse is
    // refused because it returns a bare pointer to a type that isn't KeptByScripts.
    ExpectErrors({
        {"local x = lamp.huors", "Lamp has no member huors"},
        {"lamp.huors = 1", "Lamp has no member huors"},
        {"local x = MsgID.NoSuchID", "zarn.proto.msg.MsgID has no member NoSuchID"},
        {"lamp.hours = -1", "Lamp.hours: -1 is out of range"},
        {"lamp.hours = {}", "Lamp.hours: a number is expected, not a table"},
        {"lamp.place = {1, 2}", "Lamp.place: a Vector3 is expected, not a table"},
        {"lamp.spares = {Bulb(), nil, Bulb()}", "Lamp.spares: it has no element 2"},
        {"Lamp.kVolts = 1", "Lamp.kVolts: it is read-only"},
        {"lamp:Blink(lamp)", "Lamp.Blink: argument times: a number is expected, not a Lamp"},
        {"lamp:Blink()", "Lamp.Blink: it can't be called with 0 arguments"},
        {"lamp.Blink(3)", "Lamp.Blink: a Lamp before a colon is expected, not a number"},
        {"lamp.Blink(io.stdout, 3, 1)", "Lamp.Blink: a Lamp before a colon is expected, not a userdata"},
        {"lamp.borrowed = Bulb()", "Lamp.borrowed: this Bulb would be destroyed while it is still in use"},
        {"lamp:GetFuse()",
         "Lamp.GetFuse: A script can't keep a Lamp.Fuse, since it wouldn't notice when that is destroyed."},
    });
}

TEST_F(BinderTest, AHandleKnowsWhenItsObjectIsGone) {
    // Takes handles to four different things, all owned by C++ in the end: the singleton, a
    // unique_ptr's object, a member and an event.
    RunScript("shed, fuse, bulb, event = Shed.Instance, lamp.fuse, lamp.bulb, lamp.onSwitch");
    // Copies amps during the call, while `given` is valid, and also stores the handle itself,
    // which must not outlive the call.
    RunScript("lamp.onSwitch = function(given) argument = given; amps = given.amps end");
    // Passes the same Fuse that `fuse` refers to. Yet `argument` is dead afterwards and `fuse` is
    // alive, so liveness belongs to how the handle was obtained. The sum is 5 + 5.
    lamp().onSwitch(*lamp().fuse, true);
    ExpectResults({{"return amps + fuse.amps", "10"}, {"return IsAlive(argument)", "false"}});

    // Ends the Fuse alone. The bulb is part of the lamp and lives until the Shed goes.
    lamp().fuse.reset();
    ExpectResults({{"return IsAlive(fuse)", "false"}, {"return IsAlive(bulb)", "true"}});
    Shed::Destroy();
    ExpectErrors({
        {"local x = shed.lamp", "Shed.lamp: This Shed is gone."},
        {"local x = lamp.name", "Fitting.name: This Lamp is gone."},
        {"bulb.watts = 1", "Bulb.watts: This Bulb is gone."},
        {"event:Add(print)", "This Event is gone."},
    });
}

TEST_F(BinderTest, SettingAnEventReplacesAndAddingAppends) {
    int native = 0;
    // Counts how often C++ hears the event, to show what script assignments do to handlers that
    // scripts didn't add.
    const Subscription held = lamp().onSwitch.Add([&](Fuse&, bool) { ++native; });
    const auto heardAfter = [](std::string_view script) {
        // Empties `heard` first, so each result holds only what this one firing caused.
        RunScript(Format("heard = ''; {0}", script));
        lamp().onSwitch(*lamp().fuse, true);
        return RunScript("return heard");
    };
    RunScript("function a() heard = heard .. 'a' end function b() heard = heard .. 'b' end");
    EXPECT_EQ(heardAfter("lamp.onSwitch:Add(a); lamp.onSwitch:Add(b)"), "ab");
    EXPECT_EQ(heardAfter("lamp.onSwitch:Remove(a)"), "b");
    EXPECT_EQ(heardAfter("lamp.onSwitch = a"), "a");
    EXPECT_EQ(heardAfter("lamp.onSwitch = nil"), "");
    // The event fires four times, but the native handler hears just the first two. The assignment
    // of `a` replaces all handlers, including those from C++.
    EXPECT_EQ(native, 2);
}

TEST_F(BinderTest, CallbacksWorkBothWaysUntilScriptHostIsDestroyed) {
    // The surplus 'more' in the call below is ignored, so the result is 1 + 1.
    lamp().dim = [](int32_t by) { return by + 1; };
    EXPECT_EQ(RunScript("return lamp.dim(1, 'more')"), "2");
    // Stores a Lua function in a std::function, which C++ can call like any other.
    RunScript("lamp.dim = function(by) return by * 2 end");
    EXPECT_EQ(lamp().dim(4), 8);
    // A coroutine can call `lamp.dim`, too, and can still yield afterwards.
    EXPECT_EQ(RunScript("return coroutine.wrap(function() coroutine.yield(lamp.dim(5)) end)()"), "10");
    // The lamp still holds the callback after its Lua state is gone. Calling it must then do
    // nothing and give the default value 0.
    host().Destroy();
    EXPECT_EQ(lamp().dim(4), 0);
}

TEST_F(BinderTest, ToolsMakeTablesOfNativeData) {
    const std::vector<std::string> words = {"a", "b", "c"};
    // toLuaTable counts from 1, as Lua does, so "c" is at 3. SequenceToLuaTable uses texts that
    // count from 0 as keys, so "c" is at "2".
    EXPECT_EQ(LuaTool::toLuaTable(words)[3].ToString(), "c");
    EXPECT_EQ(LuaTool::SequenceToLuaTable(words)["2"].ToString(), "c");
    // The table includes members of the base, such as `name` from Fitting. A null object gives an
    // empty LuaTable instead of an error.
    const LuaTable table = LuaTool::ObjectToLuaTable(lamp());
    EXPECT_EQ(table["name"].ToString(), "fitting");
    EXPECT_EQ(table["bulb"].As<Bulb>().watts, 40);
    EXPECT_FALSE(LuaTool::ObjectToLuaTable(nullptr));
}

}  // namespace
}  // namespace hc
