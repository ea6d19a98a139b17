// Components that a clip's events, or a button, call by name, and that hand the call on: to code, to scripts, or to an
// animator.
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

    // `key` is what it is removed by; of several with one key, only the last can be.
    void AddResp(RespDel response, SceneObject* key);
    void RemoveResp(SceneObject* key);
    void SetResp(std::function<void()> callback, SceneObject* key) { onFinished = std::move(callback); }

    // The events.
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

// Switches its object's animator off when a clip says that it is over, and on again when the object comes back.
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

    // Templates call it "操作".
    void Operate();
};

}  // namespace hc
