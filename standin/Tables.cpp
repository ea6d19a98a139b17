/*
 * Loads the game's tables from a folder, and answers questions about settings that need parsing.
 * The constructor of Tables lends each table a loader that finds files by name, lets it load and
 * parse, and then checks that the roles are usable. After that, the methods only read.
 */
#include "standin/Tables.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "base/Text.h"
#include "client/halltables/TableCells.h"

namespace hc::standin {

namespace {

class TextFiles : public ConfigBase::IConfigLoader {
public:
    explicit TextFiles(const std::filesystem::path& folder) {
        // With an error code, a folder that can't be opened yields no entries instead of an
        // exception. Tables then reports that it has no tables.
        std::error_code error;
        for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
            // If two names differ only in case or extension, the file that is listed first wins.
            if (entry.is_regular_file()) m_files.InsertIfAbsent(ToLower(entry.path().stem().string()), entry.path());
        }
    }

    ConfigContent LoadText(const std::string& fileName) override {
        const std::filesystem::path* file = m_files.Find(ToLower(fileName));
        return {file ? ReadFile(*file) : std::nullopt, {}};
    }
    ConfigContent LoadBytes(const std::string& fileName) override { return LoadText(fileName); }
    void Clear() override {}

private:
    OrderedMap<std::string, std::filesystem::path> m_files;  // by file name in lower case, without extension
};

}  // namespace

Tables::Tables(const std::filesystem::path& folder) {
    TextFiles files(folder);
    for (ConfigBase* table : std::initializer_list<ConfigBase*>{
             &common, &roles, &computers, &modes, &quickMessages, &features, &goods, &packs, &teamLevels, &roleLevels,
             &roleShop, &career, &drills, &practiceMatches, &ranks, &fashionShop, &lottery, &vip, &adverts}) {
        table->loader = &files;
        table->Load();
        table->Parse();
        // The loader is a local variable of this constructor, so no table may keep the pointer.
        table->loader = nullptr;
    }
    const std::string damage = Format(
        "The table RoleBase in {0} is damaged. `tools/compile build datacheck && build/bin/datacheck` says where.",
        folder.string());
    if (roles.roleBaseDatas.empty()) {
        // A file that exists but gave no roles is damaged. Without the file, the folder is the
        // wrong one or empty.
        const bool isDamaged = files.LoadText("RoleBase").content.has_value();
        throw Error(isDamaged ? damage : Format("There are no tables in {0}.", folder.string()));
    }
    // New accounts may get no captain, but all others can still play.
    const bool isComplete = std::ranges::all_of(
        roleShop.configs, [this](const auto& offer) { return roles.roleBaseDatas.Find(offer.first) != nullptr; });
    if (!isComplete) Debug::LogError(damage);
}

Amounts Tables::GoodsOfSetting(std::string_view key) const {
    Amounts amounts;
    ReadUniquePairs(amounts, common.GetString(key));
    return amounts;
}

std::optional<Amounts> Tables::QualityUpgradePrice(uint32_t quality) const {
    const std::string prices = common.GetString("gQualityPrices");
    const auto steps = Split(prices, '|');
    // The quality is the index of its step: with three prices, qualities 0 to 2 have one, and 3 is
    // the highest.
    if (quality >= steps.size()) return std::nullopt;
    Amounts price;
    ReadUniquePairs(price, steps[quality]);
    return price;
}

}  // namespace hc::standin
