// Measures what a player waits for between the login and the hall, the game's main menu: loading the tables, and
// filling a large account.
#include <benchmark/benchmark.h>

#include "client/account/MainPlayer.h"
#include "client/app/ClientTables.h"
#include "client/halltables/GoodsConfig.h"
#include "headless/DataFolder.h"
#include "tests/account/SampleAccount.h"

namespace hc {
namespace {

// Loads and parses all tables, and computes their digests. The tables include the ball's flight paths and the data of
// animation clips.
void ReadAllTables(benchmark::State& state) {
    for (auto _ : state) DataFolder(DataFolder::DefaultFolder(), RegisterClientTables).LoadAll();
}
BENCHMARK(ReadAllTables)->Unit(benchmark::kMillisecond);

void FillAccount(benchmark::State& state) {
    DataFolder data(DataFolder::DefaultFolder(), RegisterClientTables);
    data.LoadAll();
    const auto& rows = ConfigManager::GetConfig<GoodsConfig>()->goodsAttrConfig;
    msg::PlayerInfo info = sample::Account("rich");
    for (size_t i = 0; i < static_cast<size_t>(state.range(0)); ++i) {
        const GoodsAttrConfig& row = rows.At(i % rows.size()).second;
        info.extra_info->goods[0].item.push_back(
            sample::Item(std::to_string(7'000'000'000'000'000'000u + i), row.id, msg::GoodsCategory(row.category)));
    }
    for (auto _ : state) MainPlayer::Instance().SetBaseInfo(info);
    MainPlayer::Destroy();
}
BENCHMARK(FillAccount)->Arg(2000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace hc
