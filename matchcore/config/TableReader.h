// Reads a table whose columns are declared once, each with its name and what its cells mean:
//
//     static const TableReader<SkillSlot> kSlots = {
//         {"id", &SkillSlot::id},
//         {"weight", Strict(&SkillSlot::weight)},
//         {"price", [](SkillSlot& slot, std::string_view cell) { ... }},
//     };
//     kSlots.Read(text, [&](SkillSlot& slot) { slots.InsertIfAbsent(slot.id, slot); });
//
// In the text form, lines end with CR LF (a file with only LF has no rows). The first line names the columns, in any
// order, and tabs separate the cells. Empty lines and unknown columns are skipped. A missing cell leaves the member's
// default. A "#" in the column "switch" drops the row. In the XML form, the columns are elements of each row.
//
// A column with just a member is lenient: an invalid number becomes 0. Strict() throws instead, OrDefault() keeps the
// member's default, and SkipEmpty() ignores an empty cell. All work for whole numbers, IM::Number, IM::PrecNumber and
// texts. List(), ValidList() and StrictList() append the parts of a cell to a list.
#pragma once

#include <algorithm>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/Errors.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "matchcore/config/TableCursor.h"
#include "matchcore/fixmath/PrecNumber.h"

namespace hc {

template <class T>
concept FixedNumber = std::is_same_v<T, IM::Number> || std::is_same_v<T, IM::PrecNumber>;

// Returns the value of a cell. Throws if it is invalid.
template <class T>
T ReadStrict(std::string_view cell) {
    if constexpr (FixedNumber<T>) {
        return T::Parse(cell);
    } else if constexpr (std::is_enum_v<T>) {
        return static_cast<T>(ParseStrict<std::underlying_type_t<T>>(cell));
    } else if constexpr (NumberType<T>) {
        return ParseStrict<T>(cell);
    } else {
        return T(cell);
    }
}

// Reads the value of a cell. Returns false, and sets `value` to 0, if it is invalid.
template <class T>
bool ReadLenient(std::string_view cell, T& value) {
    if constexpr (FixedNumber<T>) {
        try {
            return T::TryParse(cell, value);
        } catch (const FormatError&) {  // a malformed part, such as the fraction of "1.x"
            value = T();
            if (TableCursor::observer) TableCursor::observer->OnIgnored(cell);
            return false;
        }
    } else if constexpr (std::is_enum_v<T>) {
        const auto number = ParseNumber<std::underlying_type_t<T>>(cell);
        value = static_cast<T>(number.value_or(0));
        return number.has_value();
    } else if constexpr (NumberType<T>) {
        const auto number = ParseNumber<T>(cell);
        value = number.value_or(T(0));
        if (!number && !cell.empty() && TableCursor::observer) TableCursor::observer->OnIgnored(cell);
        return number.has_value();
    } else {
        value = T(cell);
        return true;
    }
}

template <class Row>
using CellReader = std::function<void(Row& row, std::string_view cell)>;

template <class Row, class T>
CellReader<Row> Lenient(T Row::*member) {
    return [member](Row& row, std::string_view cell) { ReadLenient(cell, row.*member); };
}

template <class Row, class T>
CellReader<Row> Strict(T Row::*member) {
    return [member](Row& row, std::string_view cell) { row.*member = ReadStrict<T>(cell); };
}

template <class Row, class T>
CellReader<Row> OrDefault(T Row::*member) {
    return [member](Row& row, std::string_view cell) {
        T value{};
        if (ReadLenient(cell, value)) row.*member = std::move(value);
    };
}

template <class Row, class Reader>
CellReader<Row> SkipEmptyReader(Reader reader) {
    return [reader = CellReader<Row>(std::move(reader))](Row& row, std::string_view cell) {
        if (!cell.empty()) reader(row, cell);
    };
}
template <class Row>
CellReader<Row> SkipEmpty(CellReader<Row> reader) {
    return SkipEmptyReader<Row>(std::move(reader));
}
template <class Row, class T>
CellReader<Row> SkipEmpty(T Row::*member) {
    return SkipEmptyReader<Row>(Lenient(member));
}

// Appends every part between the separators, even an empty one. An invalid number becomes 0.
template <class Row, class T>
CellReader<Row> List(std::vector<T> Row::*member, char separator) {
    return [member, separator](Row& row, std::string_view cell) {
        for (const std::string_view part : Split(cell, separator)) {
            T value{};
            ReadLenient(part, value);
            (row.*member).push_back(std::move(value));
        }
    };
}

// Appends only the parts that are valid.
template <class Row, class T>
CellReader<Row> ValidList(std::vector<T> Row::*member, char separator) {
    return [member, separator](Row& row, std::string_view cell) {
        for (const std::string_view part : Split(cell, separator)) {
            T value{};
            if (ReadLenient(part, value)) (row.*member).push_back(std::move(value));
        }
    };
}

template <class Row, class T>
CellReader<Row> StrictList(std::vector<T> Row::*member, char separator) {
    return [member, separator](Row& row, std::string_view cell) {
        for (const std::string_view part : Split(cell, separator)) (row.*member).push_back(ReadStrict<T>(part));
    };
}

// Splits "a:b" into its two parts. Returns false unless there are exactly two.
inline bool SplitPair(std::string_view text, char separator, std::string_view& first, std::string_view& second) {
    const auto parts = Split(text, separator);
    if (parts.size() != 2) return false;
    first = parts[0];
    second = parts[1];
    return true;
}

// Calls `use`(first, second) for each pair in "a:b&c:d". Parts that aren't pairs are skipped.
template <class F>
void ForEachPair(std::string_view text, char separator, F use) {
    for (const std::string_view part : Split(text, separator)) {
        std::string_view first, second;
        if (SplitPair(part, ':', first, second)) use(first, second);
    }
}

// Returns whether the text has a line after its header, and logs an error if not.
bool HasRows(std::string_view text);

namespace detail {

// The part of a table reader that doesn't depend on the row's type.
class TableParser {
public:
    using OnCell = std::function<void(size_t column, std::string_view cell)>;

    // Calls `onCell` for every cell of a known column. `endRow` isn't called for a row that is switched off: its column
    // "switch" contains "#".
    static void Read(std::string_view text, const std::vector<std::string_view>& columns, const OnCell& onCell,
                     const std::function<void()>& beginRow, const std::function<void()>& endRow);
    static void ReadXml(std::string_view text, const std::vector<std::string_view>& columns, const OnCell& onCell,
                        const std::function<void()>& beginRow, const std::function<void()>& endRow);
};

}  // namespace detail

template <class Row>
class TableReader {
public:
    struct Column {
        std::string name;
        CellReader<Row> read;

        // `Record` is Row or a base class of it. So a Row can extend a record by further members, such as a key.
        template <class T, class Record>
        Column(std::string name_, T Record::*member) : name(std::move(name_)), read(Lenient(member)) {}
        template <class F>
        requires std::is_invocable_v<F, Row&, std::string_view> Column(std::string name_, F reader)
            : name(std::move(name_)), read(std::move(reader)) {}
    };

    TableReader(std::initializer_list<Column> columns) : m_columns(columns) {}

    TableReader& With(std::initializer_list<Column> columns) {
        m_columns.insert(m_columns.end(), columns);
        return *this;
    }

    // Adds the columns name1 to name<count>. Their cells are passed to reader(row, number, cell).
    template <class F>
    TableReader& Numbered(std::string_view name, int count, F reader) {
        for (int i = 1; i <= count; ++i) {
            m_columns.push_back(Column(std::string(name) + std::to_string(i),
                                       [reader, i](Row& row, std::string_view cell) { reader(row, i, cell); }));
        }
        return *this;
    }

    // Adds all columns of this text that aren't declared yet, for tables whose columns vary. Their cells are passed to
    // reader(row, column, cell).
    template <class F>
    TableReader& Others(std::string_view text, F reader) {
        for (const std::string_view name : UnknownColumns(text)) {
            m_columns.push_back(
                Column(std::string(name), [reader, column = std::string(name)](Row& row, std::string_view cell) {
                    reader(row, std::string_view(column), cell);
                }));
        }
        return *this;
    }

    // Adds all columns of this text that aren't declared yet and whose names contain `word`.
    template <class F>
    TableReader& Containing(std::string_view text, std::string_view word, F reader) {
        for (const std::string_view name : UnknownColumns(text)) {
            if (name.find(word) != std::string_view::npos) m_columns.push_back(Column(std::string(name), reader));
        }
        return *this;
    }

    // Calls `keep`(Row&) for every row, in file order. Returns the number of rows.
    template <class F>
    size_t Read(std::string_view text, F keep) const {
        return ReadWith(&detail::TableParser::Read, text, keep);
    }
    template <class F>
    size_t ReadXml(std::string_view text, F keep) const {
        return ReadWith(&detail::TableParser::ReadXml, text, keep);
    }

private:
    std::vector<std::string_view> UnknownColumns(std::string_view text) const {
        std::vector<std::string_view> names = Split(text.substr(0, text.find("\r\n")), '\t');
        std::erase_if(names, [this](std::string_view name) {
            const auto isName = [name](const Column& column) { return column.name == name; };
            return name.empty() || name == "switch" || std::any_of(m_columns.begin(), m_columns.end(), isName);
        });
        return names;
    }

    template <class F>
    size_t ReadWith(decltype(&detail::TableParser::Read) read, std::string_view text, F& keep) const {
        std::vector<std::string_view> names;
        for (const Column& column : m_columns) names.push_back(column.name);
        size_t rows = 0;
        Row row{};
        read(
            text, names, [&](size_t column, std::string_view cell) { m_columns[column].read(row, cell); },
            [&] { row = Row{}; },
            [&] {
                keep(row);
                ++rows;
            });
        return rows;
    }

    std::vector<Column> m_columns;
};

}  // namespace hc
