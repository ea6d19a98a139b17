// One player's record, with the operations on his money, goods and roles. It is a copy, which the platform saves only
// if the whole request succeeds. So an operation that isn't possible simply throws a Refusal.
#pragma once

#include <string>
#include <vector>

#include "base/Errors.h"
#include "base/Format.h"
#include "schema/msg/Account.h"
#include "schema/msg/AccountValues.h"
#include "standin/wire/Line.h"

namespace hc::standin {

struct Tables;

// Refuses a request, with an error code for which the client has a text.
class Refusal : public Error {
public:
    explicit Refusal(msg::ErrorID reason) : Error(Format("{0}", reason)), code(reason) {}
    msg::ErrorID code;
};

// Returns what a look-up has found; throws a Refusal if that is nullptr.
template <class T>
T& OrRefuse(T* found, msg::ErrorID reason) {
    if (!found) throw Refusal(reason);
    return *found;
}

// A numeric field of the account, such as gold, whose changes are sent to the client. Most counters also have an id in
// the table of goods, so that awards and prices can name them.
struct Counter {
    uint32_t msg::PlayerInfo::*amount;
    msg::DataInfo::DataType type;
    msg::ErrorID lack;
    const char* setting = nullptr;  // names the setting that holds the goods' id; nullptr if `goods` is the id
    uint32_t goods = 0;
};

class Account {
public:
    using Awards = std::vector<msg::KeyValueData>;  // goods and their counts

    static const std::vector<Counter> kCounters;

    Account(const Tables& tables, msg::PlayerInfo record) : info(std::move(record)), m_tables(&tables) {}
    // Creates a record with every sub-record that a client reads, and with the goods that each new account gets.
    static Account New(const Tables& tables, PlayerId player, std::string openId);

    PlayerId id() const { return info.acc_id; }
    msg::ExtraInfo& extra() { return *info.extra_info; }
    const msg::ExtraInfo& extra() const { return *info.extra_info; }
    // Restores stamina, and removes clothes whose time is over.
    void PassTime();

    // --- money and goods, by their ids in the table of goods. For a role's id, Give() gives the player that role.
    uint32_t CountOf(uint32_t goods) const;
    void Give(uint32_t goods, uint32_t count);
    void Give(const Awards& awards);
    void Take(uint32_t goods, uint32_t count);

    std::vector<const msg::GoodsProto*> items() const;
    msg::GoodsProto* FindItem(uint32_t goods);
    msg::GoodsProto* FindItem(std::string_view uuid);
    // Gives the player this clothing for `seconds`, or permanently if that is 0. If he already has it, extends the
    // time.
    void GiveClothing(uint32_t goods, uint32_t seconds);
    // Takes the clothing off the role that wears it.
    void TakeOff(msg::GoodsProto& clothing);

    // --- roles
    msg::RoleInfo* FindRole(uint32_t role);
    // Gives the player a role. If he already has it, it stays unchanged.
    msg::RoleInfo& GiveRole(uint32_t role);
    void Teach(msg::RoleInfo& role, uint32_t skill);
    // Computes the role's attributes from its level and quality.
    void Recompute(msg::RoleInfo& role) const;

    // Converts an item, or the whole record, for clients. In a saved item, `time_left` is the time from `time_start`
    // until the item expires, or 0 if there is no time limit. Clients get the remaining seconds, and Goods::kForever
    // for clothes without a time limit.
    static msg::GoodsProto ForClient(msg::GoodsProto item);
    msg::PlayerInfo ForClient() const;

    msg::PlayerInfo info;

private:
    const Counter* CounterOf(uint32_t goods) const;
    msg::GoodsProto& AddItem(uint32_t goods, msg::GoodsCategory category);
    void RemoveEmptyItems();
    void RaiseLevel();
    void RestoreStamina();

    const Tables* m_tables;
};

}  // namespace hc::standin
