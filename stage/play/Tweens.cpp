/*
 * Finds, at each call, the component that holds the animated value, and reads or writes it there.
 * Begin() uses Get() for the start value, and Show() passes each mixed value to Set(), so both
 * must choose the same component. An alpha without a panel goes through the whole colour.
 */
#include "stage/play/Tweens.h"

#include "base/Errors.h"
#include "stage/render/MeshRenderer.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

const Name kColour("_Color");

template <class T>
T& Need(const SceneObject& object) {
    T* const component = object.GetComponent<T>();
    if (!component) throw MissingError(Format("{0} has no component that this tween can animate.", object));
    return *component;
}

}  // namespace

float TweenAlpha::Get(const SceneObject& object) {
    if (const Panel* const panel = object.GetComponent<Panel>()) return panel->alpha();
    return TweenColour::Get(object).a;
}

void TweenAlpha::Set(SceneObject& object, float value) {
    if (Panel* const panel = object.GetComponent<Panel>()) {
        panel->set_alpha(value);
        return;
    }
    // Reads the colour first, so that red, green and blue keep their values.
    Colour colour = TweenColour::Get(object);
    colour.a = value;
    TweenColour::Set(object, colour);
}

Colour TweenColour::Get(const SceneObject& object) {
    if (const Widget* const widget = object.GetComponent<Widget>()) return widget->colour();
    const Renderer& renderer = Need<Renderer>(object);
    const Vector4* const colour = renderer.material ? renderer.material->FindValue(kColour) : nullptr;
    // A missing material or slot gives the default colour instead of an error.
    return colour ? Colour{colour->x, colour->y, colour->z, colour->w} : Colour();
}

void TweenColour::Set(SceneObject& object, const Colour& value) {
    if (Widget* const widget = object.GetComponent<Widget>()) {
        widget->set_colour(value);
    } else {
        Need<Renderer>(object).OwnMaterial().SetValue(kColour, {value.r, value.g, value.b, value.a});
    }
}

float TweenWidth::Get(const SceneObject& object) {
    return static_cast<float>(Need<Widget>(object).width());
}

void TweenWidth::Set(SceneObject& object, float value) {
    // Rounds to the nearest whole number: 99.6 becomes 100, where a plain cast would give 99.
    Need<Widget>(object).set_width(static_cast<int>(std::lround(value)));
}

}  // namespace hc
