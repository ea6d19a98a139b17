#include "client/script/LuaComponent.h"

#include "base/Clock.h"
#include "base/Debug.h"
#include "client/common/CosmeticRandom.h"
#include "client/script/AnimatorShade.h"
#include "client/script/qx/QXConfig.h"
#include "client/script/qx/QXContainer.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/ClipPlayer.h"

namespace hc {

namespace {

// The number of components so far, which makes their names unique. The names also contain the time and a random number,
// but two components that are created in the same tick could get the same number.
struct ComponentCounter : Singleton<ComponentCounter> {
    uint32_t count = 0;
};

}  // namespace

LuaTable LuaComponent::table() const {
    return mContainerSys ? mContainerSys->getTableData() : LuaTable();
}

LuaFunction LuaComponent::FindFunction(std::string_view name) const {
    return Get(name).function();
}

void LuaComponent::OnCreated() {
    mContainerSys = std::make_shared<QXContainer>();
    unique_name = Format("Custom/{0}_{1}_{2}_{3}", scriptFile, Clock::Ticks(),
                         CosmeticRandom::Instance().Range(1, 9999), ++ComponentCounter::Instance().count);
    mContainerSys->Register(unique_name);
    LoadScript();
    Set("transform", transform());
    Set("gameObject", object());
    Set("luaComponent", this);
    initContainer(mContainerSys);
    QXBehaviour::OnCreated();
}

void LuaComponent::LoadScript() {
    if (scriptFile.empty()) return;
    if (!scriptFile.ends_with(".lua")) scriptFile += ".lua";
    mContainerSys->initScript("Custom/" + scriptFile);
}

void LuaComponent::OnStarted() {
    QXBehaviour::OnStarted();
    Set("started", true);
}

void LuaComponent::OnEnabled() {
    QXBehaviour::OnEnabled();
    PlayBirthClip();
    OnFinish();
}

void LuaComponent::PlayBirthClip() {
    ClipPlayer* const player = object().GetComponent<ClipPlayer>();
    const std::string clip = ReplaceAll(object().name, "(Clone)", "") + "_Born";
    if (!player || !player->HasClip(clip)) return;
    player->Stop();
    player->PlayFromStart(clip);
}

// Unregisters the component's container even if the script fails in OnDestroy. Otherwise the container would still call
// the script in every frame.
void LuaComponent::OnDestroyed() {
    try {
        QXBehaviour::OnDestroyed();
    } catch (const std::exception&) {
        mContainerSys->unregister();
        throw;
    }
    mContainerSys->unregister();
}

void LuaComponent::OnClose() {
    CallMethod(QXConfig::_OnClose);
}

void LuaComponent::OnFinish() {
    CommonFunction::SetAnimatorShade(false);
}

bool LuaComponent::AnimClose() {
    Debug::LogError("已注释, 以后需要重新实现");
    return false;
}

}  // namespace hc
