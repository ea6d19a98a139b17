/*
 * Turns the records of a turn table into archive text and back, and makes tables of blank turns. A
 * line holds the time, the frame number and the number of operations, then dir, cmd and acc_id for
 * each operation. Both directions rely on this order, so a new field must be added to both at the
 * same place.
 */
#include "client/resources/tables/CTurnTable.h"

#include "client/resources/tables/CArchive.h"

namespace ClientGame {

void CTurnRecord::OnReadTxt(GameCore::CArchiveRecord& ar) {
    time = ar.ReadDouble();
    frameNum = ar.ReadUint();
    // With zero or a negative number, the loop below isn't entered.
    const int32_t announced = ar.ReadInt();
    // Each operation takes three fields. If the number of operations is too high, reading stops at the end of the line.
    for (int32_t i = 0; i < announced && !ar.atEnd(); ++i) {
        // Appends, so operations that the record already holds stay in front.
        COperation& operation = OperationList.emplace_back();
        operation.dir = ar.ReadUint();
        operation.cmd = ar.ReadUint();
        operation.acc_id = ar.ReadText();
    }
}

void CTurnRecord::OnWriteTxt(GameCore::CArchiveWriter& ar) const {
    ar.WriteDouble(time);
    ar.WriteUint(frameNum);
    ar.WriteInt(static_cast<int32_t>(OperationList.size()));
    for (const COperation& operation : OperationList) {
        ar.WriteUint(operation.dir);
        ar.WriteUint(operation.cmd);
        ar.WriteText(operation.acc_id);
    }
}

std::unique_ptr<GameCore::CTableRecord> CTurnTable::NewRecord() const {
    return std::make_unique<CTurnRecord>();
}

std::unique_ptr<CTurnTable> CTurnTable::CreateTurnTable(std::string name, std::span<const msg::FrameInfo> frames) {
    auto table = std::make_unique<CTurnTable>(std::move(name));
    for (size_t i = 0; i < frames.size(); ++i) table->AddRecord(table->NewRecord());
    return table;
}

std::deque<msg::FrameInfo> CTurnTable::ExportTurns(const CTurnTable& table) {
    return std::deque<msg::FrameInfo>(table.Count());
}

}  // namespace ClientGame
