// Measures reading a table of ten thousand rows, with columns of the types that the game's tables have.
#include <benchmark/benchmark.h>

#include "base/Format.h"
#include "base/OrderedMap.h"
#include "matchcore/config/TableReader.h"

namespace hc {
namespace {

// Has a member for each column of the text except `notes`, which the reader isn't told about.
struct Item {
    uint32_t id = 0;
    std::string name;
    int32_t price = 0;
    IM::Number weight;
    std::vector<uint32_t> parts;
};

// Builds the text once, outside the timed loop. For i = 1234, the row has the id 1235, the price
// 638 (8638 % 1000), the weight 4.234 and the parts 1234&1235&1236.
void ReadTenThousandRows(benchmark::State& state) {
    constexpr int kRows = 10000;
    std::string text = "id\tname\tprice\tweight\tparts\tnotes\r\n";
    for (int i = 0; i < kRows; ++i) {
        text += Format("{0}\tItem number {0}\t{1}\t{2}.{3:D3}\t{4}&{5}&{6}\tonly for people\r\n", i + 1, i * 7 % 1000,
                       i % 5, i % 1000, i, i + 1, i + 2);
    }
    const TableReader<Item> reader = {
        {"id", Strict(&Item::id)},          {"name", &Item::name}, {"price", &Item::price}, {"weight", &Item::weight},
        {"parts", List(&Item::parts, '&')},
    };
    for (auto _ : state) {
        // A new map for each pass, so the time includes filling and destroying it.
        OrderedMap<uint32_t, Item> items;
        reader.Read(text, [&](Item& item) { items.InsertIfAbsent(item.id, std::move(item)); });
        // The ids run from 1 to 10,000 without duplicates, so InsertIfAbsent drops nothing, and a
        // smaller map means that rows weren't read.
        if (items.size() != kRows) state.SkipWithError("rows are missing");
    }
    state.SetItemsProcessed(state.iterations() * kRows);
    state.SetBytesProcessed(state.iterations() * static_cast<int64_t>(text.size()));
}
BENCHMARK(ReadTenThousandRows)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace hc
