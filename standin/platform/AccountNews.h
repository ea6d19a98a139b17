// Sends a client what a request has changed in its account, by comparing the account before and after: counters (1026),
// goods (1027), new roles (1539), roles of a new quality (1543) and the squad (2050). So request handlers needn't do
// that. Everything else is in the response to the request, or sent at the next login.
#pragma once

namespace hc::standin {

class Account;
class Line;

void SendAccountNews(Line& line, const Account& before, const Account& after);

}  // namespace hc::standin
