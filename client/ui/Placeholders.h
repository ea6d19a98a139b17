// Placeholders in a screen's template. Each refers to another template, and is replaced by a copy of it when the
// screen is created.
#pragma once

#include "stage/objects/SceneObject.h"

namespace hc {

class Placeholder : public Component {
public:
    Ref<SceneObject> templateObj;

    SceneObject* spawnedObj() const { return m_spawned.get(); }
    virtual void Replace() {}
    // If `obj` is a placeholder, replaces it by a copy of its template. Returns the copy, which is active only if `obj`
    // was. Returns any other `obj` unchanged.
    static SceneObject* ReplaceObject(SceneObject* obj);

protected:
    // Creates the copy, with this object's name and transform. Destroys this object.
    SceneObject& Spawn();

private:
    Ref<SceneObject> m_spawned;
};

// A placeholder for any object. Its copy is brought to the front.
class SceneObjectPlaceholder : public Placeholder {
public:
    bool isReplaced = false;

    void Replace() override;

protected:
    void OnCreated() override { Replace(); }
};

// A placeholder for a widget. Its copy gets the widget's rectangle, anchors and depth.
class WidgetPlaceholder : public Placeholder {
public:
    void Replace() override;

protected:
    void OnCreated() override {
        if (templateObj) Replace();
    }
};

}  // namespace hc
