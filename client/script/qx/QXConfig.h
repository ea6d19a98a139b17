// The names of the functions that the framework calls in a script, and the framework's settings. A comment behind a
// name lists the function's arguments; `self` is the script's table. Of the settings, the client only reads the first
// two switches and two chunk names.
#pragma once

#include <cstdint>
#include <string_view>

#include "base/Singleton.h"

namespace hc {

struct QXConfig : Singleton<QXConfig> {
    using Text = std::string_view;

    // --- callbacks
    static constexpr Text _awake_ref_ = "Awake";
    static constexpr Text _start_ref_ = "Start";
    static constexpr Text _update_ref_ = "Update";          // (self, seconds)
    static constexpr Text _lateUpdate_ref_ = "lateUpdate";  // (self, seconds)
    static constexpr Text _onDestroy_ref_ = "OnDestroy";
    static constexpr Text _onEnable_ref_ = "OnEnable";
    static constexpr Text _onDisable_ref_ = "OnDisable";
    static constexpr Text _FixedUpdate = "FixedUpdate";  // (self, seconds)
    static constexpr Text _OnClose = "OnClose";
    static constexpr Text _onColliders_ref_ = "onButtons";                    // (self, hit object)
    static constexpr Text _onDragStart_ref_ = "onDragStart";                  // (self, dragged object)
    static constexpr Text _onDrag_ref_ = "onDrag";                            // (self, dragged object, drag delta)
    static constexpr Text _onDragOver_ref_ = "onDragOver";                    // (self, touched object, dragged object)
    static constexpr Text _onDragEnd_ref_ = "onDragEnd";                      // (self, dragged object, touched object)
    static constexpr Text _onSliderValueChange_ref_ = "onSliderValueChange";  // (self, value)
    static constexpr Text _onMessage_ref_ = "onMessage";                      // (self, arguments...)
    static constexpr Text _onLoadWorld_ = "onLoadWorld";                      // (self, world name)
    static constexpr Text _onEnterWorld_ref_ = "onEnterWorld";                // (self, world name)
    static constexpr Text _onLeaveWorld_ref_ = "onLeaveWorld";                // (self, world name)
    static constexpr Text _onLanguageChange_ref_ = "onLanguageChange";
    static constexpr Text _onAttachToContainer_ref_ = "onAttachToContainer";  // (self, parent behaviour)
    static constexpr Text _onSelectChange_ref_ = "onSelectChange";            // (self, false)
    static constexpr Text _onChildChange_ref_ = "onChildChange";              // (self, true if added, child)
    static constexpr Text _onReset_ref_ = "onReset";
    static constexpr Text _onInit_ref_ = "onInit";
    static constexpr Text _onReceoveMsg_ref_ = "onReceiveMsg";            // (self, message's type, message)
    static constexpr Text _onBehaviourUpdate_ref_ = "onBehaviourUpdate";  // (self, frame seconds)
    static constexpr Text _onInitializeItem_ref_ =
        "onInitializeItem";                             // (self, item, wrap index, real index, item's parent)
    static constexpr Text _onPress_ref_ = "onPress";    // (self, pressed object, hit object)
    static constexpr Text _onRelese_ref_ = "onRelese";  // (self, hit object)
    static constexpr Text _onFinish_TweenScale_ = "onFinishTweenScale";  // (self, tweened object)
    static constexpr Text _onFinish_TweenPos_ = "onFinishTweenPos";      // (self, tweened object)
    static constexpr Text _onFinish_TweenAlpha_ = "onFinishTweenAlpha";  // (self, tweened object)
    static constexpr Text _onFinish_TweenRot_ = "onFinishTweenRot";      // (self, tweened object)
    static constexpr Text _onCenterCallback_ref_ = "onCenterCallback";   // (self, centred object, its parent)
    static constexpr Text _onCenterSpringFinished_ref_ = "onCenterSpringFinished";
    static constexpr Text _onUIInput_ref = "onInputChange";
    static constexpr Text _ScrollStoppedMoving_ref_ = "onScrollStoppedMoving";

    // --- functions that the client never calls
    static constexpr Text _onRegister_ref_ = "onRegister";
    static constexpr Text _onFoucsChange_ref_ = "onFocusChange";
    static constexpr Text _onSoket_ref_ = "onSoket";
    static constexpr Text _languageGetLabel_ref_ = "getLabel";
    static constexpr Text _onUIOpen_ref_ = "onUIOpen";
    static constexpr Text _onUIClose_ref_ = "onUIClose";
    static constexpr Text _onRefrush_ref_ = "onRefrush";

    // --- switches
    bool isDebug = false;
    bool isDebugLua = false;
    bool isDebugAssets = true;
    bool isDebugNetWork = false;
    bool isDebugNetWorkInDeep = false;
    bool isDebugSound = false;
    bool _ASSETS_UNLOAD_FALSE_WHEN_LOADED_ = false;
    bool _ASSETS_NEED_CLEAR_INVALID_WHEN_WORLDCHANGE = true;
    bool _WORLD_ADDRES_LOAD_TOGETHER_ = false;
    bool _WORLD_ADDRES_IGNORE_ = false;

    // --- numbers
    static constexpr int32_t _MAXPLAYERSHOWCOUNT = 10;
    static constexpr int32_t UI_WIDGET_NORMAL = 100;
    static constexpr int32_t UI_INCREASE_LEN = 10;
    static constexpr int32_t UI_TOPDEPTH = 99999;
    static constexpr int32_t UI_GLOBALCOLLIDERDEPTH = 999998;
    static constexpr int32_t UI_WORLDMANAGERDEPTH = 999999;
    static constexpr float _ASSETSLIFETIME = 30;  // seconds

    // --- names and folders
    static constexpr Text _GLOBALLUATABLE = "Game";
    static constexpr Text _LANGUAGENAME = "cn";
    static constexpr Text _SYSTEMSERCHINGPATH = "system/";
    static constexpr Text _UISERCHINGPATH = "ui/";
    static constexpr Text _WORLDSERCHINGPATH = "world/";
    static constexpr Text _UIPREFABDIR = "Assets/Resources/GUI/Prefabs";
    static constexpr Text _SDCARDASSETSNAME = "packageFile.pck";
    static constexpr Text JaveClassName = "cn.com.nolt.QXAndroidSDK";
    static constexpr Text JaveUtilityClassName = "cn.com.nolt.QXAndroidUtility";
    static constexpr Text _ASSETSROOTDIR = "";
    static constexpr Text _ASSETSPATCHDIR = "";
    static constexpr Text _BUTTON_SOUND_ = "";

    // --- chunks
    static constexpr Text CHUNK_CLIENT = "Client";
    static constexpr Text CHUNK_SOUND = "QXSound";
    static constexpr Text CHUNK_WORLDMANAGER = "WorldManager";
    static constexpr Text CHUNK_UIMANAGER = "UIManager";
    static constexpr Text CHUNK_SDKMANAGER = "SDKManager";
    static constexpr Text CHUNK_ASSETSMANAGER = "AssetsManager";
    static constexpr Text CHUNK_PLAYERMANAGER = "PlayerManager";
    static constexpr Text CHUNK_PLAYER = "Player";
    static constexpr Text CHUNK_LANGUAGE = "Language";
    static constexpr Text CHUNK_CHECK = "Check";
    static constexpr Text CHUNK_ACTION = "ActionManager";
    static constexpr Text CHUNK_THREAD = "CHUNK_THREAD";
    static constexpr Text CHUNK_INTERFACE_LUA = "CHUNK_INTERFACE_LUA";
};

}  // namespace hc
