/*
 * Keeps a tree of containers in numbered slots and passes registry events on to their scripts. A
 * filled slot shares ownership of its child, while the child refers back to its parent and stores
 * its slot number. The selection is a list of slot numbers, and each child also has a flag for it,
 * which the parent sets through setSelected() without `active`. Scripts that are called on the way
 * may change the tree, which is why children are held or checked again around such calls.
 */
#include "client/script/qx/QXContainer.h"

#include <algorithm>
#include <utility>

#include "base/Debug.h"
#include "client/script/qx/QXBehaviour.h"
#include "client/script/qx/QXConfig.h"

namespace hc {

QXContainer::QXContainer(QXBehaviour* behaviour) : QXContainer() {
    mBehaviour = behaviour;
}

// --- children

bool QXContainer::addChild(QXContainer& child, int32_t pos) {
    if (getChild(pos)) {
        Debug::LogErrorFormat("pos = {0} 已经存在数据 !!!", pos);
        return false;
    }
    if (pos < 0 || !child.onAdd(*this)) return false;
    // shared_from_this() throws if no shared_ptr owns the child. The script is told last, when
    // slot, position and count agree.
    MakeSlot(pos) = std::static_pointer_cast<QXContainer>(child.shared_from_this());
    child.setPos(pos, false);
    ++mChildCount;
    onChildAdd(child);
    return true;
}

int32_t QXContainer::addChild(QXContainer& child) {
    // Without an empty slot, find() gives the end, so the child is appended: {A, null, B} gives 1,
    // and {A, B} gives 2.
    const auto pos = static_cast<int32_t>(std::ranges::find(mDatas, nullptr) - mDatas.begin());
    return addChild(child, pos) ? pos : -1;
}

QXContainer* QXContainer::addSubContainer(int32_t pos) {
    if (getChild(pos)) {
        Debug::LogErrorFormat("{0} pos already has container", pos);
        return nullptr;
    }
    return addChild(*std::make_shared<QXContainer>(), pos) ? getChild(pos) : nullptr;
}

QXContainer* QXContainer::getChild(int32_t pos) const {
    return pos >= 0 && pos < std::ssize(mDatas) ? mDatas[static_cast<size_t>(pos)].get() : nullptr;
}

bool QXContainer::removeChild(QXContainer& child) {
    return Holds(child) && removeChild(child.getPos());
}

bool QXContainer::removeChild(int32_t pos) {
    if (!getChild(pos)) return false;
    // This copy keeps the child alive for the calls below, as the slot may hold the last
    // reference. Unselecting comes before the slot is emptied, because it finds the child through
    // its slot.
    const std::shared_ptr<QXContainer> child = MakeSlot(pos);
    unselectChild(pos);
    child->onRemove();
    // A script run by unselectChild() may have emptied the slot already, so the count only drops
    // if a child was still there.
    if (std::exchange(MakeSlot(pos), nullptr)) --mChildCount;
    onChildRemove(*child);
    return true;
}

bool QXContainer::swapChild(int32_t a, int32_t b) {
    if (a == b || std::min(a, b) < 0 || std::min(a, b) >= std::ssize(mDatas)) return false;
    // The larger slot is made first, since growing the vector within the swap could invalidate the
    // other reference. With 3 slots, swapping 1 and 5 grows them to 6, while swapping 4 and 5 is
    // refused.
    MakeSlot(std::max(a, b));
    std::swap(MakeSlot(a), MakeSlot(b));
    return true;
}

void QXContainer::clearChild() {
    std::vector<std::shared_ptr<QXContainer>> children(mDatas.size());
    children.swap(mDatas);  // emptied first, since a child's script may add others
    mChildCount = 0;
    mSelectChildIndexs.clear();
    for (const auto& child : children) {
        if (child) child->onRemove();
    }
}

// Grows the slots to include pos, which may be 0 to 99,999. The returned reference is invalid once
// a later call grows them again.
std::shared_ptr<QXContainer>& QXContainer::MakeSlot(int32_t pos) {
    constexpr int32_t kMostSlots = 100'000;
    if (pos < 0 || pos >= kMostSlots) throw RangeError(Format("{0} is no slot of a container.", pos));
    const auto index = static_cast<size_t>(pos);
    if (index >= mDatas.size()) mDatas.resize(index + 1);
    return mDatas[index];
}

bool QXContainer::IsWithin(const QXContainer& other) const {
    return this == &other || (mParentContainer && mParentContainer->IsWithin(other));
}

// --- position and selection in the parent

bool QXContainer::setPos(int32_t pos, bool active) {
    QXContainer* const parent = getContainer();
    // The target slot must be empty, so no other child is moved and left with a stale position.
    if (active && (!parent || parent->getChild(pos) || !parent->swapChild(mPosInContainer, pos))) return false;
    mPosInContainer = pos;
    return true;
}

void QXContainer::setSelected(bool selected, bool active) {
    QXContainer* const parent = getContainer();
    if (!active) {
        mIsSelected = selected;
    } else if (parent && selected && !mIsSelected) {
        parent->selectChild(*this);
    } else if (parent && mIsSelected && (!selected || parent->isMultiSelect())) {
        // In a multi-select parent, selecting a selected container again unselects it. In a
        // single-select parent, the same call does nothing.
        parent->unselectChild(*this);
    }
}

// --- the selection

bool QXContainer::selectChild(int32_t pos) {
    const Ref<QXContainer> child = getChild(pos);
    if (!child || !child->onSelected()) return false;
    if (!mIsMultiSelected && !mSelectChildIndexs.empty()) unselectChild(mSelectChildIndexs.front());
    // Unselecting runs the old child's script, which may delete the new child.
    if (!child) return false;
    if (!mIsMultiSelected) {
        // If several children were selected before mIsMultiSelected was cleared, only the first was unselected above.
        // The new child is put first, so that getSelectChild() returns it.
        std::erase(mSelectChildIndexs, pos);
        // With 1, 4 and 6 selected, selecting 6 gives {6, 4}.
        mSelectChildIndexs.insert(mSelectChildIndexs.begin(), pos);
    } else if (!isSelectedPos(pos)) {
        mSelectChildIndexs.push_back(pos);
    }
    child->setSelected(true, false);
    return true;
}

bool QXContainer::unselectChild(int32_t pos) {
    // The slot leaves the list before the script runs, so a nested call for it returns false
    // instead of recursing.
    if (std::erase(mSelectChildIndexs, pos) == 0) return false;
    Unselect(pos);
    return true;
}

void QXContainer::clearAllSelect() {
    // The list is emptied first, so scripts can change the selection during the loop.
    for (const int32_t pos : std::exchange(mSelectChildIndexs, {})) Unselect(pos);
}

void QXContainer::Unselect(int32_t pos) {
    if (!getChild(pos)) return;
    const std::shared_ptr<QXContainer> child = MakeSlot(pos);
    child->onUnSelected();
    child->setSelected(false, false);
}

QXContainer* QXContainer::getSelectChild() const {
    return mSelectChildIndexs.empty() ? nullptr : getChild(mSelectChildIndexs.front());
}

std::optional<std::vector<QXContainer*>> QXContainer::getSelectChildren() const {
    if (mSelectChildIndexs.empty()) return std::nullopt;
    std::vector<QXContainer*> children;
    for (const int32_t pos : mSelectChildIndexs) children.push_back(getChild(pos));
    return children;
}

bool QXContainer::isSelectedPos(int32_t pos) const {
    return std::ranges::find(mSelectChildIndexs, pos) != mSelectChildIndexs.end();
}

// --- inherited from the parent, if not set

QXBehaviour* QXContainer::getBehaviour() const {
    return mBehaviour || !mParentContainer ? mBehaviour.get() : mParentContainer->getBehaviour();
}

std::shared_ptr<QXTable> QXContainer::getTable() const {
    return mScriptTable || !mParentContainer ? mScriptTable : mParentContainer->getTable();
}

// --- events

bool QXContainer::onAdd(QXContainer& parent) {
    if (parent.IsWithin(*this)) return false;
    mParentContainer = parent;
    return true;
}

void QXContainer::onInit(QXBehaviour& behaviour) {
    mBehaviour = behaviour;
}

void QXContainer::onDeleted() {
    const std::shared_ptr<QXChunk> held = weak_from_this().lock();  // its parent may hold the last reference
    if (mParentContainer) mParentContainer->removeChild(*this);
    clearChild();
}

void QXContainer::onChildAdd(QXContainer& child) {
    Tell(QXConfig::_onChildChange_ref_, true, child);
}

void QXContainer::onChildRemove(QXContainer& child) {
    Tell(QXConfig::_onChildChange_ref_, false, child);
}

void QXContainer::onUnSelected() {
    Tell(QXConfig::_onSelectChange_ref_, false);
}

void QXContainer::onMessage(const LuaValues& arguments) {
    // The table goes first, as the script's `self`. Without a table of its own the container calls
    // nothing, since callMethod() doesn't use the parent's.
    LuaValues all = {getTableData()};
    all.insert(all.end(), arguments.begin(), arguments.end());
    callMethod(QXConfig::_onMessage_ref_, all);
}

void QXContainer::onLoadWorld(const std::string& world) {
    Tell(QXConfig::_onLoadWorld_, world);
}

void QXContainer::onEnterWorld(const std::string& world) {
    Tell(QXConfig::_onEnterWorld_ref_, world);
}

void QXContainer::onLeaveWorld(const std::string& world) {
    Tell(QXConfig::_onLeaveWorld_ref_, world);
}

void QXContainer::onLanguageChange() {
    Tell(QXConfig::_onLanguageChange_ref_);
}

void QXContainer::onReceiveMsg(const IQXMessage& message) {
    // The type comes from the message's own function, which gets the message as its `self`.
    Tell(QXConfig::_onReceoveMsg_ref_, FirstOf(message["getMsgType"].function().Call(message)), message);
}

void QXContainer::onReset() {
    Tell(QXConfig::_onReset_ref_);
}

void QXContainer::onUpdate(float seconds) {
    CallUpdate(mUpdateFunction, seconds);
}

void QXContainer::onLateUpdate(float seconds) {
    CallUpdate(mLateUpdateFunction, seconds);
}

void QXContainer::onFixedUpdate(float seconds) {
    CallUpdate(mFixedUpdateFunction, seconds);
}

void QXContainer::CallUpdate(const std::shared_ptr<QXFunction>& function, float seconds) const {
    // The functions were looked up in initScript(), which saves a search by name in every frame.
    if (function) callMethod(function.get(), {getTableData(), seconds});
}

}  // namespace hc
