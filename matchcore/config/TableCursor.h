// Where in the tables reading stands: the file, the row (as an editor counts lines) and the column. Readers keep
// it up to date, so that an error can be told by its place, and whoever checks the data can do the same for
// every line that is logged meanwhile.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace hc {

class TableCursor {
public:
    // A file is being read for as long as this object lives.
    class File {
    public:
        explicit File(std::string_view name);
        ~File();
        File(const File&) = delete;
        File& operator=(const File&) = delete;
    };

    static std::string_view file();  // empty outside of a file
    static size_t line();            // as an editor counts; 0 outside of a row
    static std::string_view column();
    static size_t rowsRead();  // rows kept so far, or in the last file
    // "RoleBase, line 7, column attrs", as far as known.
    static std::string Text();

    // Hears of what readers pass over in silence: for whoever checks the data.
    class IObserver {
    public:
        virtual ~IObserver() = default;
        // The columns that a reader knows, and those that the file has.
        virtual void OnColumns(const std::vector<std::string_view>& known,
                               const std::vector<std::string_view>& header) = 0;
        // A text that should have been a number.
        virtual void OnIgnored(std::string_view cell) = 0;
    };
    static inline IObserver* observer = nullptr;

    static void SetRow(size_t line);
    static void SetColumn(std::string_view name);
    static void CountRow();
};

}  // namespace hc
