/*
 * Exercises the helpers beneath the asset loaders: path building, cache clearing, archives,
 * tables, XML and CSV reading, serialization, encryption and file lists. The tests work in two
 * temporary folders, `home` for writable storage and `package` for the installed game. Many of
 * them pass a small input through one helper and compare the exact text or bytes, so a changed
 * format is noticed even if its reader and writer still agree with each other.
 */
#include <pugixml.hpp>

#include "base/zip/Zip.h"
#include "client/resources/format/CryptographyHelper.h"
#include "client/resources/paths/CCommonPath.h"
#include "client/resources/paths/CGamePath.h"
#include "client/resources/paths/CSyncLoader.h"
#include "client/resources/tables/CArchive.h"
#include "client/resources/tables/CTable.h"
#include "client/resources/tools/CSVUtility.h"
#include "client/resources/tools/XMLUtility.h"
#include "client/resources/tools/XmlZip.h"
#include "client/resources/update/PackUtils.h"
#include "stage/draw/Texture.h"
#include "tests/base/TemporaryZone.h"
#include "tests/resources/ResourcesTest.h"

namespace hc {
namespace {

namespace fs = std::filesystem;
using namespace std::string_literals;
using FileTools = ResourcesTest;

TEST_F(FileTools, ClearingCacheDeletesNothingOutsideIt) {
    using GameCore::CGamePath;
    // Clearing reaches one folder deep. It deletes `res/a` and `res/full/b`, but keeps the folder
    // `res/full` itself and the file `c`, which is two folders down.
    for (const char* name : {"res/a", "res/full/b", "res/only/folders/c"}) WriteFile(home / name, "");
    WriteFile(package / "precious", "");
    // One link lies inside a cleared folder, the other is itself the path to clear. The slash in
    // "link/" matters, because the file system follows a link that is written with a slash at its
    // end. Neither way may lead to `precious`.
    fs::create_directory_symlink(package.path(), home / "res/link");
    fs::create_directory_symlink(package.path(), home / "link");
    CGamePath::ClearCachePath("res");
    CGamePath::ClearCachePath("link/");
    // Without a cache path in front, an absolute argument would name a folder anywhere on the
    // device. Such a call must delete nothing.
    CGamePath::Instance().CachePath.clear();
    CGamePath::ClearCachePath(package.path().string());

    EXPECT_FALSE(fs::exists(home / "res/a") || fs::exists(home / "res/full/b"));
    EXPECT_TRUE(fs::exists(home / "res/full") && fs::exists(home / "res/only/folders/c"));
    EXPECT_TRUE(fs::exists(package / "precious"));
}

// An archive has the same bytes in every time zone. Otherwise a build in another time zone would distribute each
// archive as an update.
TEST_F(FileTools, AnArchiveHasTheSameBytesInEveryTimeZone) {
    // The zone applies until the lambda returns, so the archive is made inside it. ZIP entries
    // store local times, which is how a zone could get into the bytes. In this notation the sign
    // is reversed: "IST-5:30" is ahead of UTC.
    const auto makeIn = [](const char* zone) {
        const TemporaryZone there(zone);
        return MakeZip({{"ball.png", "round"}});
    };
    EXPECT_EQ(makeIn("IST-5:30"), makeIn("UTC0"));
}

TEST_F(FileTools, TabSeparatedFieldsAreParsedLeniently) {
    GameCore::CArchiveRecord line("1,5\tabc\t(2.5)\t 7- \t1.5|2\t3");
    // The comma is dropped as a group separator, so "1,5" is 15. Text that isn't a number gives 0.
    // Parentheses and a minus sign at the end both make a number negative, and spaces around it
    // are ignored.
    for (const float expected : {15.0f, 0.0f, -2.5f, -7.0f}) EXPECT_EQ(line.ReadFloat(), expected);
    EXPECT_EQ(line.ReadVector2(), (Vector2{1.5f, 2}));
    // The field "3" has no second part, so the result is a default vector. The line is then used
    // up, and reading on gives empty text, not an error.
    EXPECT_EQ(line.ReadVector2(), Vector2());
    EXPECT_EQ(line.ReadText(), "");

    GameCore::CArchiveWriter writer("numbers.txt");
    // Numbers are written with at most seven significant digits. 16777216 has eight, so it is
    // rounded and written with an exponent.
    for (const float number : {0.1f, 16777216.0f}) writer.WriteFloat(number);
    writer.WriteEndLine();
    writer.Close();
    EXPECT_EQ(GameCore::CSyncLoader::LoadString("numbers.txt"), "0.1\t1.677722e+07\n");

    // The pair \r\n ends one line, and the lone \r after it ends another. The three lines are
    // therefore "a\tb", an empty one and "c", and the empty line still reaches the callback.
    WriteFile(home / "lines.txt", "a\tb\r\n\rc\n");
    GameCore::CArchiveReader reader("lines.txt");
    std::string firstFields;
    reader.Execute([&](GameCore::CArchiveRecord& record, int) { firstFields += record.ReadText() + ';'; });
    EXPECT_EQ(firstFields, "a;;c;");
    // This isn't the number of fields present, which is four. Three lines times the two fields of
    // the widest line give 6.
    EXPECT_EQ(reader.ValueCount(), 6);
}

// A record with a single number, which is enough to follow it through reading and writing. An
// element without the attribute gives id 0.
struct Item : GameCore::CTableRecord {
    void OnReadXml(const pugi::xml_node& element) override { id = element.attribute("id").as_int(); }
    void OnWriteXml(pugi::xml_node& element) const override { element.append_attribute("id") = id; }
    int id = 0;
};
struct ItemReference : GameCore::CTable {
    using CTable::CTable;
    // The table gets its records from here when it loads a file, and this is what makes the casts
    // to `Item` in these tests valid.
    std::unique_ptr<GameCore::CTableRecord> NewRecord() const override { return std::make_unique<Item>(); }
};

TEST_F(FileTools, AReferenceTableNamesItsElementsAfterItsClass) {
    // The comment and the loose text between the elements are skipped. The names A and B don't
    // matter for reading and aren't kept: both elements are saved as `Item`.
    WriteFile(home / "items.xml", R"(<Reference><!-- two --><A id="4"/>text<B id="5"/></Reference>)");
    ItemReference table("no/such/folder");
    // The load is a routine. It has to finish within this call, because the table is saved right
    // after it and no frame runs in between.
    RoutineRunner().Start(table.LoadReferenceXml("items.xml"));
    table.SaveReferenceXml(home / "saved.xml");
    EXPECT_EQ(ReadFile(home / "saved.xml"),
              "<?xml version=\"1.0\" encoding=\"utf-8\" standalone=\"yes\"?>\n"
              "<Reference>\n  <Item id=\"4\" />\n  <Item id=\"5\" />\n</Reference>\n");
    // The table's name contains a folder that doesn't exist, so the text can't be written. The
    // failure is returned as false, and a missing file is returned as a null pointer below.
    // Neither throws.
    EXPECT_FALSE(ItemReference::SaveArchiveTxt(&table));
    EXPECT_EQ(ItemReference::LoadArchiveTxt<ItemReference>("none.txt"), nullptr);
}

TEST_F(FileTools, TablesAreFoundByTheirNamesAndRecordsByWhatTheyHold) {
    Package({});
    WriteFile(package / "gameres/items.xml", R"(<Reference><A id="4"/><B id="5"/></Reference>)");
    const auto loaded = std::make_shared<ItemReference>("items");
    loaded->LoadReferenceXmlByFileName("items.xml");
    auto& tables = GameCore::CTableManager::Instance();
    tables.Set("items", loaded);
    EXPECT_THROW(tables["prices"], MissingError);

    const GameCore::CTable& items = tables["items"];
    const auto isWanted = [](const GameCore::CTableRecord& record) { return static_cast<const Item&>(record).id == 5; };
    // The record with id 5 is the last one and also has the largest id.
    EXPECT_EQ(items.Find(isWanted), items.GetMaxReference());
    EXPECT_EQ(items.GetReference(2), nullptr);
    std::string ids;
    items.ForEach([&](int index, GameCore::CTableRecord& record) {
        FormatTo(ids, "{0}:{1} ", index, static_cast<Item&>(record).id);
        // Adding a record during the loop is allowed, and the loop still reaches it: the new
        // record appears as index 2 with the default id 0. `ForEach` must therefore not rely on a
        // size or on iterators taken before the loop.
        if (index == 0) loaded->AddRecord(loaded->NewRecord());
    });
    EXPECT_EQ(ids, "0:4 1:5 2:0 ");
}

TEST_F(FileTools, XmlZipConvertsXmlToBytesAndBack) {
    const char* const xml = R"(<a><b/><!-- x --><b k="é">t</b></a>)";
    XmlZip zip;
    // `Init` collects the paths that documents may use. `XmlToBytes` then refuses a document with
    // another path, such as the element `c` at the end of this test.
    zip.Init(xml);
    const std::string bytes = zip.XmlToBytes(xml);
    EXPECT_TRUE(bytes.starts_with("\4\0\0\0\1\0\2/a\1a\0\0\0\0"s));
    // Both "b" elements have the same path. The table lists this path twice, as numbers 2 and 3, and the document uses
    // number 3 for both elements.
    EXPECT_TRUE(bytes.ends_with("\1\0\3\0\xFF\xFF\3\0\4\0\2\0é\0\0\1\0t\xFF\xFF\xFF\xFF"s));
    // This object was never given a document. The bytes bring their own table of paths, so they
    // can be read without `Init`.
    EXPECT_EQ(XmlZip().BytesToXml(bytes), "<a>\n  <b />\n  <b k=\"é\">t</b>\n</a>\n");
    // The last five bytes are the text "t" and the four bytes after it. Without them, the
    // announced text is missing.
    EXPECT_THROW(XmlZip().BytesToXml(bytes.substr(0, bytes.size() - 5)), FormatError);
    EXPECT_THROW(zip.XmlToBytes("<a><c/></a>"), FormatError);
}

// The defaulted comparison covers all members, so one `EXPECT_EQ` checks a whole object after its
// round trip.
struct Score {
    std::string name;
    int32_t points = 0;
    bool isBest = false;
    friend bool operator==(const Score&, const Score&) = default;
};
// Its member has the same name and type as one in `Score`. A file of a `Score` can therefore be
// refused only because of its class, not because the member doesn't fit.
struct Other {
    int32_t points = 0;
};

TEST_F(FileTools, SerializedObjectLoadsOnlyAsItsOwnClass) {
    // The descriptions outlive the test, so they are made only if an earlier run in the same
    // process hasn't made them.
    if (!ClassInfoOf<Score>()) {
        ClassInfo::Describe<Score>("Score").HC_MEMBERS(Score, name, points, isBest);
        ClassInfo::Describe<Other>("Other").HC_MEMBERS(Other, points);
    }
    // The character '<' has a meaning in XML, so the name survives only if it is escaped when
    // written and restored when read.
    const Score score = {std::string(200, '<'), -3, true};
    XMLUtility::XmlSerialize(score, home / "xml");
    XMLUtility::BinSerialize(score, home / "bin");
    EXPECT_EQ(XMLUtility::XmlDeserialize<Score>(home / "xml"), score);
    EXPECT_EQ(XMLUtility::BinDeserialize<Score>(home / "bin"), score);
    EXPECT_THROW(XMLUtility::XmlDeserialize<Other>(home / "xml"), FormatError);
    EXPECT_THROW(XMLUtility::BinDeserialize<Other>(home / "bin"), FormatError);
    const std::string whole = ReadFile(home / "bin").value();
    // Tries every incomplete length, from the empty file to one byte less than the whole. A file
    // that was cut anywhere must be refused, not loaded with default values.
    for (size_t size = 0; size < whole.size(); ++size) {
        WriteFile(home / "cut", whole.substr(0, size));
        EXPECT_THROW(XMLUtility::BinDeserialize<Score>(home / "cut"), FormatError);
    }
}

TEST_F(FileTools, XmlItemListsAreWrittenAndKeyValueTablesRead) {
    // The first call creates the file with its `Items` element, and the second adds to it. The
    // name is passed without ".xml".
    for (const char* name : {"a", "b"}) XMLUtility::AddItemToXml(home.path(), "list", "dir", name, "00");
    EXPECT_EQ(ReadFile(home / "list.xml"),
              "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<Items Version=\"1\">\n"
              "  <Item Name=\"a\" Path=\"dir\" MD5=\"00\" />\n"
              "  <Item Name=\"b\" Path=\"dir\" MD5=\"00\" />\n</Items>\n");
    // Of three entries, one remains. The key "x" isn't a number, so its entry is logged and left
    // out. The entry whose `switch` is "#" is left out without a message. The first argument
    // serves as the name in the error text.
    const auto values = XMLUtility::LoadXml("words", "k", "v",
                                            "<Data><L><k>1</k><v>one</v></L><L><k>x</k><v/></L>"
                                            "<L><switch>#</switch><k>2</k><v/></L></Data>");
    ASSERT_EQ(values.size(), 1u);
    EXPECT_EQ(*values.Find(1), "one");
    EXPECT_EQ(Errors(), "error: LoadXml Error : words ID=x\n");
}

TEST_F(FileTools, CsvCellsAreFoundByPositionAndByColumnName) {
    // The row of 7 has one cell more than the header, and the row of 8 has one cell less. Both
    // kinds of row must be readable.
    Package({{"art/Prices.csv", "id,price\r\n7,12,extra\r\n8"}});
    CSVUtility table;
    // The name alone is enough: the folder and ".csv" aren't given.
    table.ReadFile("Prices");
    EXPECT_EQ(table.GetDataByIdAndName(7, "price"), "12");
    EXPECT_EQ(table.GetDataByIdAndName(7, "weight") + table.GetDataByIdAndName(8, "price"), "");
    // A column beyond the two of the header, a row past the end and a negative row all give empty
    // text.
    EXPECT_EQ(table.GetDataByRowAndCol(1, 2) + table.GetDataByRowAndCol(3, 0) + table.GetDataByRowAndCol(-1, 0), "");
    EXPECT_EQ(table.ArrayByte[0], "\2id\5price");
}

TEST_F(FileTools, DesEncryptionMatchesStandardTestVector) {
    auto& des = CryptographyHelper::DES::Instance();
    des.Key = "\x01\x23\x45\x67\x89\xab\xcd\xef";
    // DES works on blocks of 8 bytes. The dots make the value longer than a block, and the result
    // still matches the test vector, so just the first 8 bytes count.
    des.IV = "\x12\x34\x56\x78\x90\xab\xcd\xef........";
    const std::string encrypted = des.DESEncrypt("Now is the time for all ").value();
    EXPECT_EQ(encrypted.substr(0, 8), "\xe5\xc7\xcd\xde\x87\x2b\xf2\x7c");
    EXPECT_EQ(des.DESDecrypt(encrypted), "Now is the time for all ");
    // The text fills three blocks exactly, so the padding is in a fourth. Two blocks alone decrypt
    // to text that ends in "he time ", where no valid padding is found. The result is then empty
    // and an error is logged.
    EXPECT_EQ(des.DESDecrypt(encrypted.substr(0, 16)), std::nullopt);
    EXPECT_NE(Errors(), "");

    WriteFile(home / "plain", "Now is the time for all ");
    des.DESEncrypt(home / "plain", home / "locked");
    EXPECT_EQ(ReadFile(home / "locked"), encrypted);
    des.DESDecrypt(home / "locked", home / "open");
    EXPECT_EQ(ReadFile(home / "open"), ReadFile(home / "plain"));
    des.DESDecrypt(home / "plain", home / "open");  // `plain` isn't encrypted, so `open` isn't written
    EXPECT_EQ(ReadFile(home / "open"), ReadFile(home / "plain"));
}

TEST_F(FileTools, HashesListsAndDeletesFiles) {
    WriteFile(home / "a.ab", "abc");
    // Quotation marks around the path are accepted. The digest is the well-known one of "abc".
    EXPECT_EQ(SHA1::GetFileSHA1('"' + (home / "a.ab").string() + '"'), "a9993e364706816aba3e25717850c26c9cd0d89d");
    for (const char* name : {"a.ab.meta", "below/b.ab"}) WriteFile(home / name, "");
    using enum PackUtils::SearchOption;
    // `a.ab` fits both patterns but is listed once. `a.ab.meta` fits "a*" too, but files with this
    // ending are left out of the list.
    EXPECT_EQ(PackUtils::GetAllFiles(home.path(), "*.ab|a*", TopDirectoryOnly).size(), 1u);
    EXPECT_EQ(PackUtils::GetAllFiles(home.path(), "*.ab", AllDirectories).size(), 2u);

    WriteFile(home / "bundlemapmd5.txt", "a\t1\r\na\t\t2\nb\t3\t4\nc\t5\n");
    EXPECT_EQ(PackUtils::GetBundleMd5s(home.path()), (std::map<std::string, std::string>{{"a", "2"}}));

    EXPECT_EQ(PackUtils::GetFileLength(home / "a.ab"), 3);
    // Deletes `a.ab` and `bundlemapmd5.txt`. The ".meta" file stays although "a*" fits it, and the
    // list below doesn't show it either, so its existence is checked separately.
    PackUtils::ClearFolder(home.path(), "a*|*.txt", TopDirectoryOnly);
    EXPECT_EQ(PackUtils::GetAllFiles(home.path(), "*", AllDirectories), std::vector{(home / "below/b.ab").string()});
    EXPECT_TRUE(fs::exists(home / "a.ab.meta"));
}

TEST_F(FileTools, TheGameCoreFindsItsFilesOnTheDevice) {
    using namespace GameCore;
    Package({});
    const std::string path = CCommonPath::GetResPath(EResType::Audio, "whistle.wav");
    EXPECT_EQ(CCommonPath::GetResName("a\\b\\c.txt"), "c");
    EXPECT_FALSE(CCommonPath::Exists(EResPos::Auto, path));
    // `home` is the writable storage, so the positions `Auto` and `Persistent` lead to this file.
    // `Streaming` means the package, where there is none.
    WriteFile(home / "gamebundle/res/sound/whistle.wav", "");
    EXPECT_TRUE(CCommonPath::Exists(EResPos::Auto, path));
    EXPECT_FALSE(CCommonPath::Exists(EResPos::Streaming, path));
    EXPECT_TRUE(fs::exists(FileOfAddress(CCommonPath::CreateCacheUrlRequest(EResPos::Persistent, path, 3).url)));

    // The bundle has no file extension and contains the picture under its own name. The path to
    // load is written with a backslash, which must work as well.
    WriteFile(home / "res/icons/ball", MakeZip({{"ball.png", Png(3)}}, Packing::Stored));
    const auto ball = CSyncLoader::LoadTexture("icons\\ball");
    ASSERT_TRUE(ball);
    EXPECT_EQ(ball->width, 3);
    EXPECT_FALSE(CSyncLoader::LoadTexture("icons/none"));
}

TEST_F(FileTools, GameCoreBuildsPathsInItsOwnFormat) {
    using namespace GameCore;
    Package({});
    // The first case contains "mobile" twice and is cut at the first one. A path that already
    // starts there stays unchanged. `AppendDirectoryChar` doesn't double an existing backslash and
    // leaves an empty path empty, so that "" doesn't turn into the root.
    const std::pair<std::string, std::string> cases[] = {
        {CCommonPath::GetSubResPath("data/mobile/hall/mobile/a"), "mobile/hall/mobile/a"},
        {CCommonPath::GetSubResPath("mobile/a"), "mobile/a"},
        {CCommonPath::GetAssetPath(CCommonPath::GetEnginePath("hall\\a")), "Assets/gameres/hall/a"},
        {CCommonPath::GetResPath(EResType::Scene, "court"), "scenes/court"},
        {CGamePath::MakeStreamingPath("a"), (package / "streaming/a").string()},
        {CGamePath::AppendDirectoryChar("a"), "a\\"},
        {CGamePath::AppendDirectoryChar("a\\"), "a\\"},
        {CGamePath::AppendDirectoryChar(""), ""},
    };
    for (const auto& [path, expected] : cases) EXPECT_EQ(path, expected);
}

}  // namespace
}  // namespace hc
