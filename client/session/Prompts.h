// The popups with which the session tells of an end, or of a lost line. They stand in front of what a match shows.
#pragma once

#include <functional>

#include "client/ui/Popups.h"

namespace hc::Prompts {

constexpr int kOverMatch = 10000;
constexpr int kOverAll = 20000;

// For a button that doesn't care which object was clicked.
ClickHandler Clicked(std::function<void()> action);
// Leads to the login screen.
ClickHandler ToLogin();
// The popup's object, at that depth; none for none.
SceneObject* Raise(LuaComponent* popup, int depth);
// A box of its own, which no later message takes over: above all screens, loading ones too, and across scenes. None
// after an error.
SceneObject* ShowOverAll(std::string_view message, ClickHandler onOKClick = {}, ClickHandler onCancelClick = {},
                         ButtonLabel okLabel = {});

}  // namespace hc::Prompts
