// The position at which a table is being read: file, line and column. Readers keep it up to date, so that error
// messages can name it. datacheck also adds it to every error that is logged meanwhile.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace hc {

class TableCursor {
public:
    // Marks a file as being read for as long as this object exists.
    class File {
    public:
        explicit File(std::string_view name);
        ~File();
        File(const File&) = delete;
        File& operator=(const File&) = delete;
    };

    static std::string_view file();  // empty while no file is read
    static size_t line();            // counted from 1; 0 while no row is read
    static std::string_view column();
    static size_t rowsRead();  // rows read so far in the current file; while no file is read, rows of the last one
    // Returns the position, as far as it is known: "RoleBase, line 7, column attrs".
    static std::string Text();

    // Is notified of columns and cells that readers silently ignore. Used by datacheck.
    class IObserver {
    public:
        virtual ~IObserver() = default;
        // Called with the columns that a reader knows, and those that the file has.
        virtual void OnColumns(const std::vector<std::string_view>& known,
                               const std::vector<std::string_view>& header) = 0;
        // Called with a cell that should have been a number.
        virtual void OnIgnored(std::string_view cell) = 0;
    };
    static inline IObserver* observer = nullptr;

    static void SetRow(size_t line);
    static void SetColumn(std::string_view name);
    static void CountRow();
};

}  // namespace hc
