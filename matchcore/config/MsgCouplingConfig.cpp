/*
 * Builds the map from each request to its possible responses and its resend flag. For each Line
 * that isn't commented out, Read() turns the message names into ids with ReadMsgID() and moves the
 * table cursor along, so that the cursor shows the row and column being read if a value throws.
 */
#include "matchcore/config/MsgCouplingConfig.h"

#include "base/Errors.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "matchcore/config/TableCursor.h"
#include "matchcore/config/XmlUtils.h"
#include "schema/ids/MsgID.h"

namespace hc {

namespace {

// Reads a message's name or number.
msg::MsgID ReadMsgID(std::string_view text) {
    text = Trim(text);
    // A name is tried before a number. A number isn't checked against the enum, so an id without a
    // name can be used too.
    if (const auto id = EnumValue<msg::MsgID>(text)) return *id;
    if (const auto number = ParseNumber<int32_t>(text)) return static_cast<msg::MsgID>(*number);
    throw FormatError(Format("No message has the name \"{0}\".", text));
}

}  // namespace

MsgCouplingConfig::MsgCouplingConfig() {
    RegisterFile("MsgCoupling", [this](std::string_view text) { Read(text); });
}

void MsgCouplingConfig::Read(std::string_view text) {
    const pugi::xml_document document = LoadXmlConfig(text);
    for (const pugi::xml_node row : RequireChild(document, "Data").children("Line")) {
        if (IsCommented(row)) continue;
        TableCursor::SetRow(LineOf(text, row));
        TableCursor::SetColumn("RequestId");
        // Lines with the same request share one item, and their responses add up.
        Item& item = mapMsgs.GetOrAdd(ReadMsgID(row.child("RequestId").text().get()));
        TableCursor::SetColumn("ResponseId");
        for (const std::string_view name : Split(row.child("ResponseId").text().get(), '|')) {
            item.responses.push_back(ReadMsgID(name));
        }
        TableCursor::SetColumn("Resend");
        // Without a Resend element the flag keeps its value, which is false for a new item.
        if (const pugi::xml_node resend = row.child("Resend")) item.resendOnReconn = ReadBool(resend);
        TableCursor::CountRow();
    }
}

}  // namespace hc
