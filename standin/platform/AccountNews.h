// Tells a client what has changed in his account, by comparing it before and after: counters (1026), goods (1027), new
// roles (1539), those of a new quality (1543) and the squad (2050). So no topic has to think of that. Everything else
// stands in the topic's answer.
#pragma once

namespace hc::standin {

class Account;
class Line;

void SendAccountNews(Line& line, const Account& before, const Account& after);

}  // namespace hc::standin
