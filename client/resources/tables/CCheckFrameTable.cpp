/*
 * Turns check frames into table records and back. CreateCheckFrameTable() copies each frame into a
 * record, OnWriteTxt() writes that record as one flat line, and ExportTurns() builds frames again
 * from the records in memory, not from the text.
 */
#include "client/resources/tables/CCheckFrameTable.h"

#include "client/resources/tables/CArchive.h"

namespace ClientGame {

namespace {

void Write(GameCore::CArchiveWriter& ar, const std::optional<msg::SVector3>& position) {
    // A missing position still writes three numbers, so a player takes six fields and a ball five.
    // Two players and one ball give 1 + 2 * 6 + 5 = 18 fields.
    const msg::SVector3 at = position.value_or(msg::SVector3{});
    ar.WriteDouble(at.x);
    ar.WriteDouble(at.y);
    ar.WriteDouble(at.z);
}

}  // namespace

void CCheckFrameRecord::OnWriteTxt(GameCore::CArchiveWriter& ar) const {
    ar.WriteUint(num);
    for (const msg::RoleKeyState& role : roleDatas) {
        ar.WriteUint(role.index);
        Write(ar, role.position);
        ar.WriteInt(role.hori_angle);
        ar.WriteInt(role.state);
    }
    for (const msg::BallKeyState& ball : ballDatas) {
        ar.WriteUint(ball.index);
        Write(ar, ball.position);
        ar.WriteInt(ball.state);
    }
}

std::unique_ptr<GameCore::CTableRecord> CCheckFrameTable::NewRecord() const {
    return std::make_unique<CCheckFrameRecord>();
}

std::unique_ptr<CCheckFrameTable> CCheckFrameTable::CreateCheckFrameTable(std::string name,
                                                                          std::span<const msg::CheckFrame> frames) {
    auto table = std::make_unique<CCheckFrameTable>(std::move(name));
    for (const msg::CheckFrame& frame : frames) table->AddRecord(std::make_unique<CCheckFrameRecord>(frame));
    return table;
}

std::deque<msg::CheckFrame> CCheckFrameTable::ExportTurns(const CCheckFrameTable& table) {
    std::deque<msg::CheckFrame> frames;
    for (size_t i = 0; i < table.Count(); ++i) {
        // The cast isn't checked, so the table must hold no other type of record.
        frames.push_back(static_cast<const CCheckFrameRecord&>(table[i]).MakeFrame());
    }
    return frames;
}

}  // namespace ClientGame
