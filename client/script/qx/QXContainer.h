// A script interface that is also a node of a tree: it has numbered slots for children, some of which may be selected,
// and may be bound to an object in the scene. It passes on to its script whatever the registry tells it. A container
// without a table or a behaviour answers with its parent's.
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

    // --- children, which it owns with whoever else holds them
    virtual bool addChild(QXContainer& child, int32_t pos);
    virtual int32_t addChild(QXContainer& child);  // into the first empty slot, which it answers; else -1
    virtual QXContainer* addSubContainer(int32_t pos);
    virtual QXContainer* getChild(int32_t pos) const;
    virtual int32_t getChildCount() const { return mChildCount; }
    virtual bool removeChild(QXContainer& child);
    virtual bool removeChild(int32_t pos);
    // The children go on believing in their old slots.
    virtual bool swapChild(int32_t a, int32_t b);
    virtual void clearChild();

    // --- as a child. `active` goes through the parent; without it only the value is stored.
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
    // Is it that one, or below it? A circle of parents would have no end.
    bool IsWithin(const QXContainer& other) const;
    std::shared_ptr<QXContainer>& MakeSlot(int32_t pos);
    void Unselect(int32_t pos);
    void CallEachFrame(const std::shared_ptr<QXFunction>& function, float seconds) const;

    Ref<QXContainer> mParentContainer;
    Ref<QXBehaviour> mBehaviour;
    std::vector<std::shared_ptr<QXContainer>> mDatas;
    int32_t mPosInContainer = -1;
    int32_t mChildCount = 0;
    bool mIsSelected = false;
    std::vector<int32_t> mSelectChildIndexs;  // in the order of selecting
};

// A container that is a system of its own.
class QXSystemBase : public QXContainer {
public:
    explicit QXSystemBase(std::string scriptName = {}) {
        mType |= QXChunkType::_ChunkType_SystemBase;
        mLuaScriptName = std::move(scriptName);
    }
};

}  // namespace hc
