// Components whose functions are called by name, from a clip's events or a button. They pass the call on to code, to
// scripts, or to an animator.
#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/EnumNames.h"
#include "stage/objects/Component.h"

namespace hc {

class Animator;

class UIFinishEvent : public Component {
public:
    std::function<void()> onFinish;
    void OnFinish();
};

class AnimationResp : public Component {
public:
    using RespDel = std::function<void(const std::string& text)>;

    // Adds a callback for OnResp(). `key` identifies the callback for RemoveResp(). If several callbacks have the same
    // key, only the last one can be removed.
    void AddResp(RespDel response, SceneObject* key);
    void RemoveResp(SceneObject* key);
    // Sets the callback for _OnResp(). `key` has no effect.
    void SetResp(std::function<void()> callback, SceneObject* key) { onFinished = std::move(callback); }

    // Called by a clip's events.
    void OnResp(const std::string& text);
    void _OnResp();

    std::function<void()> onFinished;

private:
    struct Response {
        int number;
        RespDel call;
    };

    std::vector<Response> respDel;
    std::unordered_map<Ref<SceneObject>, int> cache;
    int m_lastNumber = 0;
};

// Disables its object's animator when a clip calls OnFinish, and enables it when the object is enabled the next time.
class AnimatorAutoDisable : public Component {
public:
    void OnFinish();

protected:
    void OnCreated() override;
    void OnEnabled() override;

private:
    Routine DisableAtEndOfFrame();

    Ref<Animator> animator;
    bool animatorDisabledByFinish = false;
    bool initialEnabled = false;
};

enum class AnimatorContrlType { Switch_Bool, Open_Bool, Close_Bool, Setting_Int, Def_Int, Trigger };
HC_ENUM_NAMES(AnimatorContrlType, Switch_Bool, Open_Bool, Close_Bool, Setting_Int, Def_Int, Trigger)

// Changes one parameter of an animator.
class AnimatorContrl : public Component {
public:
    Ref<Animator> mAnimator;
    std::string mParamName;
    AnimatorContrlType mType = AnimatorContrlType::Switch_Bool;
    int iValue = 0;

    // XML templates can call this function by the name "操作", under which it is registered for reflection.
    void Operate();
};

}  // namespace hc
