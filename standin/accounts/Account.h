// One player's record, with the ways in which money, goods and roles come and go. It is a copy: the platform keeps what
// was done to it only when all of it went through, so a step that can't be taken simply throws a Refusal.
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

// The platform says no, with a code that the client has a text for.
class Refusal : public Error {
public:
    explicit Refusal(msg::ErrorID reason) : Error(Format("{0}", reason)), code(reason) {}
    msg::ErrorID code;
};

// What a look-up found; else a Refusal.
template <class T>
T& OrRefuse(T* found, msg::ErrorID reason) {
    if (!found) throw Refusal(reason);
    return *found;
}

// A number of the record that the client is told about. Most of them are also goods, which awards and prices name.
struct Counter {
    uint32_t msg::PlayerInfo::*amount;
    msg::DataInfo::DataType type;
    msg::ErrorID lack;
    const char* setting = nullptr;  // holds the goods' id, unless that is always the same
    uint32_t goods = 0;
};

class Account {
public:
    using Awards = std::vector<msg::KeyValueData>;  // goods and their counts

    static const std::vector<Counter> kCounters;

    Account(const Tables& tables, msg::PlayerInfo record) : info(std::move(record)), m_tables(&tables) {}
    // With every sub-record that a client reads, and what a new account is given.
    static Account New(const Tables& tables, PlayerId player, std::string openId);

    PlayerId id() const { return info.acc_id; }
    msg::ExtraInfo& extra() { return *info.extra_info; }
    const msg::ExtraInfo& extra() const { return *info.extra_info; }
    // Stamina returns, and hired clothes run out.
    void PassTime();

    // --- money and goods, by the ids of the goods' table. A role's id gives the role.
    uint32_t CountOf(uint32_t goods) const;
    void Give(uint32_t goods, uint32_t count);
    void Give(const Awards& awards);
    void Take(uint32_t goods, uint32_t count);

    std::vector<const msg::GoodsProto*> items() const;
    msg::GoodsProto* FindItem(uint32_t goods);
    msg::GoodsProto* FindItem(std::string_view uuid);
    // For so many seconds more, or with 0 for ever.
    void GiveClothing(uint32_t goods, uint32_t seconds);
    // From whoever wears it.
    void TakeOff(msg::GoodsProto& clothing);

    // --- roles
    msg::RoleInfo* FindRole(uint32_t role);
    // One that he has already stays as he is.
    msg::RoleInfo& GiveRole(uint32_t role);
    void Teach(msg::RoleInfo& role, uint32_t skill);
    // His attributes as level and quality make them.
    void Recompute(msg::RoleInfo& role) const;

    // A timed item is kept with its whole time, from `time_start` on, and clothes that are his for ever with none. Clients
    // are told what is left, and have a number for "for ever".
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
