// A debug table with a record for each check frame of a match: where players and balls were. It is written for people
// and never read back, since a line doesn't say where the players end and the balls begin.
#pragma once

#include <deque>
#include <span>

#include "client/resources/tables/CTable.h"
#include "schema/Namespaces.h"
#include "schema/msg/MatchTurns.h"

namespace ClientGame {

namespace msg = hc::msg;

class CCheckFrameRecord : public GameCore::CTableRecord {
public:
    CCheckFrameRecord() = default;
    explicit CCheckFrameRecord(const msg::CheckFrame& frame)
        : num(frame.frameNum), roleDatas(frame.roleDatas), ballDatas(frame.ballDatas) {}

    void OnWriteTxt(GameCore::CArchiveWriter& ar) const override;
    // Without the states of match and generator, which the table doesn't keep.
    msg::CheckFrame MakeFrame() const { return {.frameNum = num, .roleDatas = roleDatas, .ballDatas = ballDatas}; }

    uint32_t num = 0;
    std::vector<msg::RoleKeyState> roleDatas;
    std::vector<msg::BallKeyState> ballDatas;
};

class CCheckFrameTable : public GameCore::CTable {
public:
    using CTable::CTable;

    std::unique_ptr<GameCore::CTableRecord> NewRecord() const override;

    static std::unique_ptr<CCheckFrameTable> CreateCheckFrameTable(std::string name,
                                                                   std::span<const msg::CheckFrame> frames);
    static std::deque<msg::CheckFrame> ExportTurns(const CCheckFrameTable& table);
};

}  // namespace ClientGame
