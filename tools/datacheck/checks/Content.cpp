#include "tools/datacheck/checks/Content.h"

#include <algorithm>
#include <chrono>

#include "base/Files.h"
#include "base/Text.h"
#include "client/app/ClientTables.h"
#include "matchcore/config/TableReader.h"
#include "matchcore/fixmath/ParseNumbers.h"

namespace hc::datacheck {

namespace {

// Returns the edit distance: how many characters must be added, removed or changed to turn one text into the other.
size_t EditDistance(std::string_view a, std::string_view b) {
    std::vector<size_t> row(b.size() + 1);
    for (size_t j = 0; j <= b.size(); ++j) row[j] = j;
    for (size_t i = 1; i <= a.size(); ++i) {
        size_t diagonal = std::exchange(row[0], i);
        for (size_t j = 1; j <= b.size(); ++j) {
            const size_t change = diagonal + (a[i - 1] == b[j - 1] ? 0 : 1);
            diagonal = row[j];
            row[j] = std::min({change, row[j] + 1, row[j - 1] + 1});
        }
    }
    return row[b.size()];
}

}  // namespace

Content::Content(const std::filesystem::path& folder) : DataFolder(folder, RegisterClientTables) {
    Debug::set_logger(this);
    TableCursor::observer = this;
}

Content::~Content() {
    TableCursor::observer = nullptr;
    Debug::set_logger(nullptr);
}

std::vector<LoadedFile> Content::Load() {
    using Clock = std::chrono::steady_clock;
    std::vector<LoadedFile> files;
    std::vector<Subscription> subscriptions;
    Clock::time_point last;
    for (int32_t i = 0; i < static_cast<int32_t>(EnumConfigGroup::Count); ++i) {
        const auto group = static_cast<EnumConfigGroup>(i);
        for (ConfigBase* table : ConfigManager::Instance().group(group).configs) {
            // A table parses its files in the order of fileNames(), so `next` is the index of the parsed file.
            subscriptions.push_back(
                table->onFileParsed.Add([&, group, names = table->fileNames(), next = size_t{0}]() mutable {
                    const std::string& name = names[next++];
                    const auto now = Clock::now();
                    const std::chrono::duration<double, std::milli> time = now - std::exchange(last, now);
                    files.push_back({group, FileName(name), CountRows(name), time.count()});
                }));
        }
        last = Clock::now();
        ConfigManager::Instance().ParseGroupSync(group);
    }
    return files;
}

// Returns the number of rows in the file that was read last. Only "Debug", which has the switches for developers, may
// be empty. Reports an empty file only if nothing else is wrong with it, since that may be the reason.
size_t Content::CountRows(const std::string& table) {
    if (PathOf(table).empty()) return 0;
    const size_t rows = TableCursor::rowsRead();
    if (rows == 0 && table != "Debug" && report.CountIn(FileName(table)) == 0)
        report.Add(WholeFile(table), "This file has no rows.");
    return rows;
}

std::string Content::FileName(const std::string& table) const {
    const std::filesystem::path path = PathOf(table);
    return path.empty() ? table : path.filename().string();
}

ConfigContent Content::LoadText(const std::string& table) {
    CheckForm(table);
    return PathOf(table).empty() ? ConfigContent() : DataFolder::LoadText(table);
}

// Reports a file that is missing, or of which the game can't read the rows. Does so only once for each file.
void Content::CheckForm(const std::string& table) {
    if (!m_checked.insert(ToLower(table)).second) return;
    if (PathOf(table).empty()) return report.Add({table, 0, {}}, "This file is missing.");
    if (PathOf(table).extension() != ".txt") return;
    const std::string content = ReadFile(PathOf(table)).value_or("");
    const std::string_view text = content;
    if (text.starts_with("\xEF\xBB\xBF")) {
        report.Add(
            WholeFile(table),
            "The file begins with a byte order mark, which hides its first column. Save it as UTF-8 without one.");
    }
    if (ReportLostRow(report, FileName(table), text)) return;
    const std::vector<std::string_view> lines = Split(text, "\r\n");
    const bool hasOneColumn = lines[0].find('\t') == std::string_view::npos;
    for (size_t i = 1; i < lines.size() && !hasOneColumn; ++i) {
        if (lines[i].find('\t') != std::string_view::npos || lines[i].find("  ") == std::string_view::npos) continue;
        report.Add({FileName(table), i + 1, {}},
                   "This row has no tabs between its cells. Some editors turn tabs into spaces.");
        return;
    }
}

void Content::LogError(std::string_view message) {
    if (message.ends_with("，未读出内容！")) return;  // "nothing could be read": CountRows() reports this in English
    const std::string_view table = TableCursor::file();
    if (table.empty()) {
        report.Add({}, "{0}", message);
        return;
    }
    // Some messages already begin with the position. It is removed, because the report adds it to every message.
    const std::string place = TableCursor::Text() + ": ";
    if (message.starts_with(place)) message.remove_prefix(place.size());
    report.Add(CurrentPlace(), "{0}", message);
}

SourceLocation Content::CurrentPlace() const {
    return {FileName(std::string(TableCursor::file())), TableCursor::line(), std::string(TableCursor::column())};
}

// Reports tables without any known column, and misspelt columns. Authors may add columns, but not one whose name almost
// equals that of a missing column.
void Content::OnColumns(const std::vector<std::string_view>& known, const std::vector<std::string_view>& header) {
    if (header.empty()) return;  // CountRows() reports an empty file
    const auto isIn = [](const std::vector<std::string_view>& names, std::string_view name) {
        return std::find(names.begin(), names.end(), name) != names.end();
    };
    if (std::ranges::none_of(known, [&](std::string_view name) { return isIn(header, name); })) {
        report.Add(
            {CurrentPlace().file, 1, {}},
            "The game knows none of these columns. Tabs must separate them, but some editors turn tabs into spaces.");
        return;
    }
    for (const std::string_view name : header) {
        if (isIn(known, name)) continue;
        for (const std::string_view other : known) {
            if (isIn(header, other) || EditDistance(ToLower(name), ToLower(other)) > name.size() / 3) continue;
            report.Add({CurrentPlace().file, 1, std::string(name)},
                       "The game doesn't read this column. Did you mean \"{0}\"?", other);
            break;
        }
    }
}

void Content::OnIgnored(std::string_view cell) {
    report.Add(CurrentPlace(), "\"{0}\" isn't a number.", cell);
}

const SourceTable& Content::Source(const std::string& table) {
    CheckForm(table);  // the game itself loads the texts in only one language
    auto& source = m_sources[table];
    if (!source) source = std::make_unique<SourceTable>(FileName(table), ReadFile(PathOf(table)).value_or(""));
    return *source;
}

bool Content::IsDecimal(const SourceLocation& place, std::string_view text) {
    if (!ParseNumber<float>(IM::TrimNumber(text))) return false;  // the caller reports this in plain words
    const TableCursor::File position(place.file);
    TableCursor::SetRow(place.line);
    TableCursor::SetColumn(place.column);
    IM::Number value;
    return ReadLenient(text, value);
}

SourceLocation Content::LineWith(const std::string& table, std::string_view text) const {
    const std::string content = ReadFile(PathOf(table)).value_or("");
    const size_t at = content.find(text);
    if (at == std::string::npos) return WholeFile(table);
    const auto end = content.begin() + static_cast<std::ptrdiff_t>(at);
    return {FileName(table), 1 + static_cast<size_t>(std::count(content.begin(), end, '\n')), {}};
}

}  // namespace hc::datacheck
