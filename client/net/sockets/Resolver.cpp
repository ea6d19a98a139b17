/*
 * Starts look-ups and keeps slow ones for later attempts. LookUp() shares a Query between the
 * callback, which fills it in, and a Lookup, which polls it. If the Lookup is destroyed before it
 * has used the answer, it leaves the Query in a shared list, and the next Lookup for the same
 * name, port and family takes it over. So a new attempt can use an answer that came too late for
 * the one before.
 */
#include "client/net/sockets/Resolver.h"

#include <atomic>
#include <mutex>
#include <tuple>
#include <utility>

namespace hc {

struct Resolver::Query {
    const std::tuple<std::string, uint16_t, int> name;  // with port and family
    std::vector<Endpoint> addresses{};                  // don't read this before `isOver`
    std::atomic<bool> isOver = false;
};

// The queries whose attempt to connect has ended without an address.
struct Resolver::LateQueries {
    std::mutex lock;
    std::vector<std::shared_ptr<Query>> queries;
};

class Resolver::Lookup : public HostLookup {
public:
    Lookup(std::shared_ptr<LateQueries> late, std::shared_ptr<Query> own) : m_late(std::move(late)) {
        m_queries.push_back(std::move(own));
        const std::lock_guard lock(m_late->lock);
        // Taking a query out of the list leaves it to one Lookup at a time.
        std::erase_if(m_late->queries, [&](const std::shared_ptr<Query>& query) {
            const bool isSame = query->name == m_queries.front()->name;
            if (isSame) m_queries.push_back(query);
            return isSame;
        });
    }
    ~Lookup() override {
        const std::lock_guard lock(m_late->lock);
        for (const std::shared_ptr<Query>& query : m_queries) {
            // Failures are dropped, as they can't help a later attempt. Unfinished queries and
            // unused answers are kept.
            const bool hasFailed = query->isOver && query->addresses.empty();
            if (!hasFailed) m_late->queries.push_back(query);
        }
    }

    std::optional<std::vector<Endpoint>> Take() override {
        for (const std::shared_ptr<Query>& query : m_queries) {
            if (!query->isOver || query->addresses.empty()) continue;
            std::vector<Endpoint> addresses = query->addresses;
            // This also keeps the destructor from offering a used answer again, so the next
            // attempt relies on a new query.
            m_queries.clear();  // the results of the others are no longer needed
            return addresses;
        }
        // Only the attempt's own query decides on failure, so an older one that is still running
        // can't delay it.
        if (!m_queries.front()->isOver) return std::nullopt;
        return std::vector<Endpoint>();
    }

private:
    const std::shared_ptr<LateQueries> m_late;
    std::vector<std::shared_ptr<Query>> m_queries;  // the attempt's own one, then late ones for the same name
};

Resolver::Resolver(Start start) : m_start(std::move(start)), m_late(std::make_shared<LateQueries>()) {}

std::unique_ptr<HostLookup> Resolver::LookUp(const std::string& host, uint16_t port, int family) {
    if (const auto address = Endpoint::Parse(host, port)) return std::make_unique<ReadyLookup>(std::vector{*address});
    const std::shared_ptr<Query> query(new Query{.name = {host, port, family}});
    m_start(host, port, family, [query](std::vector<Endpoint> addresses) {
        // The addresses must be stored before `isOver` is set, because a Lookup on another thread
        // may read them as soon as it is true.
        query->addresses = std::move(addresses);
        query->isOver = true;
    });
    return std::make_unique<Lookup>(m_late, query);
}

}  // namespace hc
