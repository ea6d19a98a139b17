/*
 * Builds the reflection entries through which templates and scripts reach the classes.
 * DescribeScript() runs one function for each group: first the lower layers, then the chunks and
 * behaviours, then LuaComponent. Along this path, each behaviour is described after the class that
 * it names as its base. LuaBinder later hands the registered classes to a Lua state.
 */
#include "client/script/DescribeScript.h"

#include "client/script/LuaComponent.h"
#include "client/script/LuaConfigMgr.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXUIBehaviour.h"
#include "stage/objects/Describe.h"
#include "stage/play/Tweens.h"
#include "stage/touch/EventListener.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/CentreOnChild.h"
#include "stage/widgets/Input.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/ProgressBar.h"
#include "stage/widgets/ScrollView.h"
#include "stage/widgets/WrapContent.h"

namespace hc {

namespace {

void DescribeBehaviours() {
    DescribeComponent<QXComponentBehaviour>("QXComponentBehaviour");
    // initContainer is registered twice: without an argument, and after ForScripts() with a
    // container that the caller supplies. getComponent is a second name for EngineComponent.
    DescribeComponent<QXBehaviour, QXComponentBehaviour>("QXBehaviour")
        .HC_FUNCTIONS(QXBehaviour, setColliderEnable, setActive, onColiders)
        .Function("initContainer", [](QXBehaviour& behaviour) { behaviour.initContainer(); })
        .ForScripts()
        .Function("initContainer",
                  [](QXBehaviour& behaviour, QXContainer& container) {
                      // Shares the ownership that already exists instead of starting a second
                      // count, which would delete the container twice. The container must
                      // therefore already belong to a shared_ptr, as in LuaComponent::OnCreated();
                      // otherwise shared_from_this() throws.
                      behaviour.initContainer(std::static_pointer_cast<QXContainer>(container.shared_from_this()));
                  })
        .HC_FUNCTIONS(QXBehaviour, getContainer, getObject, getTransform, EngineComponent, getResObject,
                      onAttachToContainer, onContainerFocus, onContainerLoseFocus)
        .Function<&QXBehaviour::EngineComponent>("getComponent");
    DescribeComponent<QXEventBehaviour, QXBehaviour>("QXEventBehaviour");
    DescribeComponent<QXUIBehaviour, QXBehaviour>("QXUIBehaviour")
        .HC_MEMBERS(QXUIBehaviour, mWrapContent, mPanels, mButtons, mTriggers_, mProgressBar, mTweenPosition,
                    mTweenAlpha, mTweenScale, mTweenRotation, mCenterOnChild, mUIInput, mScroll)
        .HC_FUNCTIONS(QXUIBehaviour, setPanelLayer, attachToNode);
}

// Get and Set are registered by name and also as "[]" and "[]=", so both ways run the same code.
void DescribeLuaComponent() {
    DescribeComponent<LuaComponent, QXBehaviour>("LuaComponent")
        .HC_MEMBERS(LuaComponent, scriptFile, m_ResPath)
        .HC_FUNCTIONS(LuaComponent, OnClose, OnFinish)
        .ForScripts()
        .HC_MEMBERS(LuaComponent, unique_name, tableName)
        .HC_GETTERS(LuaComponent, table)
        .HC_FUNCTIONS(LuaComponent, Get, Set, getTableData, SetResPath, AnimClose)
        .Function<&LuaComponent::Get>("[]")
        .Function<&LuaComponent::Set>("[]=")
        .Function("callFunc",
                  [](LuaComponent& component, std::string_view name, const LuaValues& arguments) {
                      // Looks the function up at each call, and passes on just the given
                      // arguments. A function that expects its table as the first argument must
                      // get it from the caller.
                      return component.Get(name).function().CallWith(arguments);
                  })
        .Function("AddClick", [](LuaComponent&, SceneObject*, const LuaFunction&) {})
        .Function("RemoveClick", [](LuaComponent&, SceneObject*) {})
        .Function("ClearClick", [](LuaComponent&) {});
}

}  // namespace

// Run this before LuaBinder binds a Lua state. A class that is described later stays unknown to
// that state until BindTheRest() runs for it again.
void DescribeScript() {
    DescribeStageForScripts();
    DescribeScheduler();
    DescribeSchema();
    DescribeMatchTables();
    DescribeRosterTables();
    DescribeTuningTables();
    DescribeChunks();
    DescribeBehaviours();
    DescribeLuaComponent();
    DescribeConfigCalls();
    ClassInfo::DescribeNamespace("Util").Function<&Util::ClearMemory>("ClearMemory");
}

}  // namespace hc
