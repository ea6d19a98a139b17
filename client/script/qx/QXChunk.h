// A chunk is a named object that is updated in every frame and can receive the scripts' broadcasts, as long as it is
// registered. The static functions are the registry. The registry shares ownership of the chunks, so create them with
// make_shared.
//
// Chunks may be registered and removed while the registry calls all of them. A new chunk is called in the same pass. A
// removed one is only marked, and is dropped after the next update.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/Errors.h"
#include "base/Ref.h"

namespace hc {

class LuaValue;

// The bits of a chunk's type.
struct QXChunkType {
    static constexpr int32_t _ChunkType_Normal = 1;
    static constexpr int32_t _ChunkType_LuaInterface = 2;
    static constexpr int32_t _ChunkType_Container = 4;
    static constexpr int32_t _ChunkType_ContainerSub = 8;
    static constexpr int32_t _ChunkType_UIBase = 16;
    static constexpr int32_t _ChunkType_SystemBase = 32;
};

// A message from a script: a table with a function getMsgType, and any other content.
using IQXMessage = LuaValue;

class QXChunk : public Referable, public std::enable_shared_from_this<QXChunk> {
public:
    QXChunk() = default;
    QXChunk(const QXChunk&) = delete;
    QXChunk& operator=(const QXChunk&) = delete;

    // --- the registry
    static std::shared_ptr<QXChunk> sGetChunk(std::string_view name);
    // Returns the chunk with that name. Creates and registers it if there is none. Throws ArgumentError if the chunk is
    // of another class.
    template <class T>
    static std::shared_ptr<T> sGetChunk(const std::string& name) {
        std::shared_ptr<QXChunk> chunk = sGetChunk(name);
        if (!chunk) sRegister(name, *(chunk = std::make_shared<T>()));
        if (auto wanted = std::dynamic_pointer_cast<T>(chunk)) return wanted;
        throw ArgumentError("The chunk " + name + " is of another class.");
    }
    static bool sRegister(const std::string& name, QXChunk& chunk);
    static void sUnregister(std::string_view name);
    static void sUnregister(QXChunk& chunk) { chunk.unregister(); }
    static void sClear();

    // --- calls to all chunks, and messages
    // Updates all chunks. If a chunk throws an exception, logs it and goes on.
    static void sUpdate(float seconds);
    static void sLateUpdate(float seconds);
    static void sFixUpdate(float seconds);
    static void sPostLoadWorld(const std::string& world);
    static void sPostEnterWorld(const std::string& world);
    static void sPostLeaveWorld(const std::string& world);
    static void sPostClearWorldRes(const std::string& world);
    static void sPostLanguageChange();
    static void sReset();
    static void sBroadcastMessage(const IQXMessage& message);
    static void sSendMessage(std::string_view name, const IQXMessage& message);
    static void sSendMessage(QXChunk* chunk, const IQXMessage& message);

    // --- one chunk
    const std::string& getName() const { return mName; }
    int32_t getType() const { return mType; }
    bool isRemoved() const { return mIsRemoved; }
    bool isRegister() const { return !mIsRemoved; }
    void markRemove() { mIsRemoved = true; }
    bool Register(const std::string& name);
    void unregister();

    virtual void onEnterWorld(const std::string& world) {}
    virtual void onLoadWorld(const std::string& world) {}
    virtual void onLeaveWorld(const std::string& world) {}
    virtual void onClearWorldRes(const std::string& world) {}
    virtual void onLanguageChange() {}
    virtual void onUpdate(float seconds) {}
    virtual void onLateUpdate(float seconds) {}
    virtual void onFixedUpdate(float seconds) {}
    virtual bool onRegister(const std::string& name);
    virtual void onUnregister() { mIsRemoved = true; }
    virtual bool canReceiveMsg() const { return mIsCanReceiveMsg; }
    virtual void onReceiveMsg(const IQXMessage& message) {}
    virtual void deleteObject();
    virtual void onDeleted() {}
    virtual void onReset() {}

    bool mIsCanReceiveMsg = false;  // whether it receives broadcasts

protected:
    std::string mName;
    int32_t mType = QXChunkType::_ChunkType_Normal;
    bool mIsRemoved = true;
};

}  // namespace hc
