// Objects that stand in a screen's template for another template, and give way to a copy of it when they are created.
#pragma once

#include "stage/objects/SceneObject.h"

namespace hc {

class Placeholder : public Component {
public:
    Ref<SceneObject> templateObj;

    SceneObject* spawnedObj() const { return m_spawned.get(); }
    virtual void Replace() {}
    // The copy that takes the object's place, switched on or off as that was; the object itself if it is no
    // placeholder.
    static SceneObject* ReplaceObject(SceneObject* obj);

protected:
    // A copy with this object's name and place. This object is destroyed.
    SceneObject& Spawn();

private:
    Ref<SceneObject> m_spawned;
};

// Its copy is brought forward.
class SceneObjectPlaceholder : public Placeholder {
public:
    bool isReplaced = false;

    void Replace() override;

protected:
    void OnCreated() override { Replace(); }
};

// Its copy takes over its widget's rectangle, anchors and depth.
class WidgetPlaceholder : public Placeholder {
public:
    void Replace() override;

protected:
    void OnCreated() override {
        if (templateObj) Replace();
    }
};

}  // namespace hc
