// A scripted chunk that is also a node of a tree. It has numbered slots for children, of which some may be selected. It
// may be bound to a scene object. It passes updates, messages and most other events from the chunk registry (QXChunk.h)
// on to its script. If a container has no table or behaviour, getTable() and getBehaviour() return its parent's.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/script/qx/QXScriptInterface.h"

namespace hc {

class QXBehaviour;

class QXContainer : public QXScriptInterface {
public:
    QXContainer() { mType |= QXChunkType::_ChunkType_Container; }
    explicit QXContainer(QXBehaviour* behaviour);

    // --- children, whose ownership the container shares
    virtual bool addChild(QXContainer& child, int32_t pos);
    virtual int32_t addChild(QXContainer& child);  // uses the first empty slot; returns its index, or -1
    virtual QXContainer* addSubContainer(int32_t pos);
    virtual QXContainer* getChild(int32_t pos) const;
    virtual int32_t getChildCount() const { return mChildCount; }
    virtual bool removeChild(QXContainer& child);
    virtual bool removeChild(int32_t pos);
    // Swaps the children in two slots. Their getPos() still returns the old slots.
    virtual bool swapChild(int32_t a, int32_t b);
    virtual void clearChild();

    // --- position and selection in the parent. With `active`, the setters also move this container to another slot of
    // its parent, or select it there. Without `active`, they only store the value.
    QXContainer* getContainer() const { return mParentContainer.get(); }
    int32_t getPos() const { return mPosInContainer; }
    bool setPos(int32_t pos, bool active);
    bool isSelected() const { return mIsSelected; }
    void setSelected(bool selected, bool active);

    // --- the selection
    bool selectChild(int32_t pos);
    bool selectChild(QXContainer& child) { return Holds(child) && selectChild(child.getPos()); }
    bool unselectChild(int32_t pos);
    bool unselectChild(QXContainer& child) { return Holds(child) && unselectChild(child.getPos()); }
    QXContainer* getSelectChild() const;
    std::optional<std::vector<QXContainer*>> getSelectChildren() const;
    bool isSelectedPos(int32_t pos) const;
    bool isSelectedChild(const QXContainer& child) const { return Holds(child) && isSelectedPos(child.getPos()); }
    void clearAllSelect();
    bool isMultiSelect() const { return mIsMultiSelected; }

    QXBehaviour* getBehaviour() const;
    std::shared_ptr<QXTable> getTable() const override;
    void setRes(std::string path) { mResPath = std::move(path); }

    virtual void onChildAdd(QXContainer& child);
    virtual void onChildRemove(QXContainer& child);
    virtual bool onAdd(QXContainer& parent);
    virtual void onRemove() { mParentContainer = nullptr; }
    virtual bool onSelected() { return true; }
    virtual void onUnSelected();
    virtual void onContainerFocus() {}
    virtual void onContainerLoseFocus() {}
    virtual void onInit(QXBehaviour& behaviour);
    virtual void onRemove(QXBehaviour& behaviour) {}
    virtual void onMessage(const LuaValues& arguments);

    void onLoadWorld(const std::string& world) override;
    void onEnterWorld(const std::string& world) override;
    void onLeaveWorld(const std::string& world) override;
    void onLanguageChange() override;
    void onUpdate(float seconds) override;
    void onLateUpdate(float seconds) override;
    void onFixedUpdate(float seconds) override;
    void onReceiveMsg(const IQXMessage& message) override;
    void onReset() override;
    void onDeleted() override;

    bool mIsMultiSelected = false;
    std::string mResPath;
    std::string mResName;

private:
    bool Holds(const QXContainer& child) const { return getChild(child.getPos()) == &child; }
    // Returns whether this container is `other` or one of its descendants. onAdd() uses this to refuse a parent that is
    // the container itself or one of its descendants. Otherwise getTable() and getBehaviour() could recurse endlessly.
    bool IsWithin(const QXContainer& other) const;
    std::shared_ptr<QXContainer>& MakeSlot(int32_t pos);
    void Unselect(int32_t pos);
    void CallUpdate(const std::shared_ptr<QXFunction>& function, float seconds) const;

    Ref<QXContainer> mParentContainer;
    Ref<QXBehaviour> mBehaviour;
    std::vector<std::shared_ptr<QXContainer>> mDatas;
    int32_t mPosInContainer = -1;
    int32_t mChildCount = 0;
    bool mIsSelected = false;
    std::vector<int32_t> mSelectChildIndexs;  // in order of selection
};

// The base class of systems, such as the script host.
class QXSystemBase : public QXContainer {
public:
    explicit QXSystemBase(std::string scriptName = {}) {
        mType |= QXChunkType::_ChunkType_SystemBase;
        mLuaScriptName = std::move(scriptName);
    }
};

}  // namespace hc
