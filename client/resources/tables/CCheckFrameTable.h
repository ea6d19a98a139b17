// A debug table with a record for each check frame of a match: the positions of players and balls. It is only for
// people to read. A line doesn't show where the players end and the balls begin, so it can't be parsed.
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
    // Returns the frame without the states of the match and of the random number generator, which the table doesn't
    // store.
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
