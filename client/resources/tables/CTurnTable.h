// A debug table with a record for each turn of a match: the operations of all players. A turn is a network frame with
// one input per account (matchcore/terms/TurnInfo.h).
#pragma once

#include <deque>
#include <span>

#include "client/resources/tables/CTable.h"
#include "schema/Namespaces.h"
#include "schema/msg/MatchTurns.h"

namespace ClientGame {

namespace msg = hc::msg;

struct COperation {
    uint32_t dir = 0;
    uint32_t cmd = 0;
    std::string acc_id;

    friend bool operator==(const COperation&, const COperation&) = default;
};

class CTurnRecord : public GameCore::CTableRecord {
public:
    void OnReadTxt(GameCore::CArchiveRecord& ar) override;
    void OnWriteTxt(GameCore::CArchiveWriter& ar) const override;

    double time = 0;
    uint32_t frameNum = 0;
    std::vector<COperation> OperationList;
};

class CTurnTable : public GameCore::CTable {
public:
    using CTable::CTable;

    std::unique_ptr<GameCore::CTableRecord> NewRecord() const override;

    // CreateTurnTable() only creates an empty record for each frame, and ExportTurns() an empty frame for each record.
    // Nothing is converted, because a frame contains neither a time nor account ids. To keep the inputs, save a replay.
    static std::unique_ptr<CTurnTable> CreateTurnTable(std::string name, std::span<const msg::FrameInfo> frames);
    static std::deque<msg::FrameInfo> ExportTurns(const CTurnTable& table);
};

}  // namespace ClientGame
