// A fixed copy of the tables. It keeps the matches of the digest tests the same when the game's own tables change.
//
// If the copy lacks a table, the game's own table is used. Add such a table to the copy, but never replace one that is
// already there: in build/data, run `zip -9 ../../tests/engine/digest/tables.zip NAME`.
#pragma once

#include <map>

#include "base/Format.h"
#include "base/zip/Zip.h"
#include "headless/DataFolder.h"

namespace hc {

class KeptTables : public DataFolder {
public:
    KeptTables() : m_zip(ZipReader::OfFile(DIGEST_FOLDER "/tables.zip")) {
        for (size_t i = 0; i < m_zip.count(); ++i) m_indices.emplace(std::filesystem::path(m_zip.name(i)).stem(), i);
        LoadAll();
    }

    ConfigContent LoadText(const std::string& table) override {
        const auto found = m_indices.find(table);
        if (found != m_indices.end()) return {m_zip.Read(found->second), ""};
        m_missing += " " + table;
        return DataFolder::LoadText(table);
    }

    // Returns advice for developers whose change has altered the course of a match.
    std::string Advice() const {
        std::string advice =
            "Other clients play by the rules as they were. When clients disagree, the server calls their match off. "
            "So undo the change, even if the rule looks wrong.\n"
            "\"What looks wrong, and stays\" in matchcore/README.md says more, and when to update this test instead.";
        if (!m_missing.empty()) {
            FormatTo(advice, "\nOr was one of these tables edited? KeptTables.h says how to keep them:{0}", m_missing);
        }
        return advice;
    }

private:
    ZipReader m_zip;
    std::map<std::string, size_t> m_indices;
    std::string m_missing;
};

}  // namespace hc
