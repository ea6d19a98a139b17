#pragma once

namespace hc {

// Ends the access of scripts to records that they have looked up in the account, such as a mail. They keep the records'
// last values. Call this at a logout, because the next account may have a record with the same id.
void DetachRecords();

}  // namespace hc
