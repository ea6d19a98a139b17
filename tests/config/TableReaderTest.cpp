// Tests the rules that apply to every table file.
#include "matchcore/config/TableReader.h"

#include <gtest/gtest.h>

#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

// The defaults show which cells were absent: a row with nothing but the id 1 comes out as "1 ?
// 0;".
struct FruitRow {
    uint32_t id = 0;
    std::string name = "?";
    uint32_t weight = 0;
};

class FruitConfig : public ConfigBase {
public:
    FruitConfig() {
        // The handler keeps a pointer to this object, so the config must stay where it was built
        // for as long as the handler can run.
        RegisterFile("Fruit", [this](std::string_view text) {
            // One static reader serves all objects of this class, as it holds pointers to members
            // and no row. Strict makes a bad weight end the file, whereas a bad id becomes 0.
            static const TableReader<FruitRow> kColumns = {
                {"id", &FruitRow::id}, {"name", &FruitRow::name}, {"weight", Strict(&FruitRow::weight)}};
            if (HasRows(text)) kColumns.Read(text, [this](const FruitRow& fruit) { Add(fruit); });
        });
    }
    std::string rows;

private:
    // Rows are joined in the order in which they are read, so a test sees order and content in one
    // string.
    void Add(const FruitRow& fruit) { rows += Format("{0} {1} {2};", fruit.id, fruit.name, fruit.weight); }
};

TEST(TableReader, ReadsTabSeparatedText) {
    struct Case {
        const char* what;
        const char* text;
        const char* rows;
        std::vector<std::string> errors;
    };
    // In the case with the empty column name, the header "id, nothing, name" counts as "id, name".
    // The cell fig therefore becomes the name, and plum lies beyond the last column. A cell
    // switches its row off only if it is exactly "#", so "##" doesn't.
    const Case cases[] = {
        {"columns in any order, unknown ones between them",
         "weight\tnote\tname\tid\r\n3\tx\tpear\t7\r\n",
         "7 pear 3;",
         {}},
        {"short rows, long rows, empty lines", "id\tname\tweight\r\n1\r\n\r\n2\tfig\t5\t9\t9", "1 ? 0;2 fig 5;", {}},
        {"a row that is switched off in its last column", "id\tswitch\r\n1\t#\r\n2\t##\r\n", "2 ? 0;", {}},
        {"an empty column name moves the names after it", "id\t\tname\r\n1\tfig\tplum\r\n", "1 fig 0;", {}},
        {"a byte-order mark in front", "\xEF\xBB\xBFid\tname\r\n1\tfig\r\n", "1 fig 0;", {}},
        {"a lenient number that is none", "id\tname\r\nx\tfig\r\n", "0 fig 0;", {}},
        {"a strict number that is none ends the file",
         "id\tweight\r\n1\t1\r\n2\tx\r\n3\t3\r\n",
         "1 ? 1;",
         {"Fruit, line 3, column weight: Not a number: \"x\""}},
        {"bare line feeds are no line ends", "id\tname\n1\tfig\n", "", {"配置文件Fruit，未读出内容！"}},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.what);
        FakeLoader files = {{"Fruit", test.text}};
        // Reading comes first, since it produces the errors that the next line takes.
        EXPECT_EQ(files.Read<FruitConfig>()->rows, test.rows);
        EXPECT_EQ(files.TakeErrors(), test.errors);
    }
}

}  // namespace
}  // namespace hc
