/*
 * Keeps the registered chunks and passes updates, world events and messages on to them. A map
 * finds a chunk by name, and a list fixes the order of the calls. sRegister() adds to both.
 * sUnregister() takes the name out at once but only marks the chunk as removed, and a later
 * sUpdate() drops it from the list when no pass is running. Chunks can thus be registered and
 * unregistered during a pass, and WalkRegistered() skips the marked ones.
 */
#include "client/script/qx/QXChunk.h"

#include <algorithm>
#include <map>
#include <utility>
#include <vector>

#include "base/Debug.h"
#include "base/Singleton.h"
#include "client/script/qx/QXConfig.h"

namespace hc {

namespace {

struct Registry : Singleton<Registry> {
    std::map<std::string, std::shared_ptr<QXChunk>, std::less<>> sChunkPool;
    std::vector<std::shared_ptr<QXChunk>> sChunkList;  // in the order of registration
    bool sHasRemoved = false;
    int walks = 0;  // number of passes in progress; a script may start a nested one
};

bool IsDebug() {
    return QXConfig::Instance().isDebug;
}

template <class Visit>
void WalkListed(const Visit& visit) {
    // The destructor lowers the count even if a visit throws. Otherwise, removed chunks would stay
    // listed for good.
    struct Walk {
        Walk() { ++registry.walks; }
        ~Walk() { --registry.walks; }
        Registry& registry = Registry::Instance();
    } walk;
    const auto& list = walk.registry.sChunkList;
    // Uses an index and reads the size anew, because a visit may register a chunk and reallocate
    // the list. The new chunk is then visited in the same pass. The copied pointer keeps the chunk
    // alive during its visit.
    for (size_t i = 0; i < list.size(); ++i) visit(*std::shared_ptr(list[i]));
}

template <class Visit>
void WalkRegistered(const Visit& visit) {
    WalkListed([&](QXChunk& chunk) {
        // Checked at the chunk's turn, so one that an earlier visit has unregistered is skipped.
        if (!chunk.isRemoved()) visit(chunk);
    });
}

}  // namespace

// --- the registry

std::shared_ptr<QXChunk> QXChunk::sGetChunk(std::string_view name) {
    const Registry* const registry = Registry::Existing();
    if (!registry) return nullptr;
    const auto found = registry->sChunkPool.find(name);
    return found == registry->sChunkPool.end() ? nullptr : found->second;
}

bool QXChunk::sRegister(const std::string& name, QXChunk& chunk) {
    if (IsDebug()) Debug::LogFormat("尝试注册chunk +  {0}", name);
    if (sGetChunk(name)) {
        Debug::LogErrorFormat("{0}名字重复,已经存在同名chunk!", name);
        return false;
    }
    // Taken before onRegister(), because it throws if no shared_ptr owns the chunk, and nothing
    // has changed by then.
    const std::shared_ptr<QXChunk> shared = chunk.shared_from_this();
    if (!chunk.onRegister(name)) {
        Debug::LogErrorFormat("{0}已经注册,不能重复注册!", name);
        return false;
    }
    Registry& registry = Registry::Instance();
    registry.sChunkPool[name] = shared;
    // A chunk that is registered again soon after its removal is still listed. It must not be called twice.
    if (std::ranges::find(registry.sChunkList, shared) == registry.sChunkList.end())
        registry.sChunkList.push_back(shared);
    if (IsDebug()) Debug::LogFormat("!!!!!!!!! chunk : {0}注册成功!!", name);
    return true;
}

void QXChunk::sUnregister(std::string_view name) {
    const std::shared_ptr<QXChunk> chunk = sGetChunk(name);
    if (!chunk) return;
    Registry& registry = Registry::Instance();
    // Erased before onUnregister(), so within that call the name is free and a nested unregister()
    // finds nothing to do.
    registry.sChunkPool.erase(std::string(name));
    registry.sHasRemoved = true;
    chunk->onUnregister();
    chunk->markRemove();
}

void QXChunk::sClear() {
    Registry& registry = Registry::Instance();
    if (IsDebug()) Debug::LogWarningFormat("释放了 {0} 个Chunk", registry.sChunkPool.size());
    // Includes chunks already marked as removed. For these, deleteObject() calls onDeleted() but
    // doesn't unregister them again.
    WalkListed([](QXChunk& chunk) {
        if (IsDebug()) Debug::LogWarningFormat("释放 {0}", chunk.getName());
        chunk.deleteObject();
    });
    registry.sChunkPool.clear();
}

// --- calls to all chunks, and messages

void QXChunk::sUpdate(float seconds) {
    WalkRegistered([seconds](QXChunk& chunk) {
        try {
            chunk.onUpdate(seconds);
        } catch (const std::exception& exception) {
            Debug::LogError(exception.what());
        }
    });
    Registry& registry = Registry::Instance();
    // Erasing during an outer pass would shift its indexes and make it skip chunks. The count is
    // tested first, so the flag stays set for a later update.
    if (registry.walks == 0 && std::exchange(registry.sHasRemoved, false))
        std::erase_if(registry.sChunkList, [](const auto& chunk) { return chunk->isRemoved(); });
}

void QXChunk::sLateUpdate(float seconds) {
    WalkRegistered([&](QXChunk& chunk) { chunk.onLateUpdate(seconds); });
}

void QXChunk::sFixUpdate(float seconds) {
    WalkRegistered([&](QXChunk& chunk) { chunk.onFixedUpdate(seconds); });
}

void QXChunk::sPostLoadWorld(const std::string& world) {
    WalkRegistered([&](QXChunk& chunk) { chunk.onLoadWorld(world); });
}

void QXChunk::sPostEnterWorld(const std::string& world) {
    WalkRegistered([&](QXChunk& chunk) { chunk.onEnterWorld(world); });
}

void QXChunk::sPostLeaveWorld(const std::string& world) {
    WalkRegistered([&](QXChunk& chunk) { chunk.onLeaveWorld(world); });
}

void QXChunk::sPostClearWorldRes(const std::string& world) {
    WalkRegistered([&](QXChunk& chunk) { chunk.onClearWorldRes(world); });
}

void QXChunk::sPostLanguageChange() {
    WalkRegistered([](QXChunk& chunk) { chunk.onLanguageChange(); });
}

void QXChunk::sReset() {
    WalkListed([](QXChunk& chunk) { chunk.onReset(); });
}

void QXChunk::sBroadcastMessage(const IQXMessage& message) {
    WalkRegistered([&](QXChunk& chunk) {
        // Only broadcasts ask this. A message sent to one chunk arrives regardless.
        if (chunk.canReceiveMsg()) chunk.onReceiveMsg(message);
    });
}

void QXChunk::sSendMessage(std::string_view name, const IQXMessage& message) {
    // The temporary pointer keeps the chunk alive until the call returns. An unknown name gives
    // nullptr, and the message is dropped.
    sSendMessage(sGetChunk(name).get(), message);
}

void QXChunk::sSendMessage(QXChunk* chunk, const IQXMessage& message) {
    if (chunk && !chunk->isRemoved()) chunk->onReceiveMsg(message);
}

// --- one chunk

bool QXChunk::Register(const std::string& name) {
    if (!sRegister(name, *this)) return false;
    mName = name;
    return true;
}

void QXChunk::unregister() {
    if (!mIsRemoved) sUnregister(mName);
}

bool QXChunk::onRegister(const std::string& name) {
    mName = name;
    mIsRemoved = false;
    return true;
}

void QXChunk::deleteObject() {
    // Unregistering may release the last other owner. lock() gives null instead of throwing if no
    // shared_ptr owns the chunk.
    const std::shared_ptr<QXChunk> held = weak_from_this().lock();
    onDeleted();
    unregister();
}

}  // namespace hc
