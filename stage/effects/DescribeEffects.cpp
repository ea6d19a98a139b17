/*
 * Registers particle systems, paths and trigger boxes under text names, with the members and
 * functions that can be reached by those names. The rendering and play descriptions are requested
 * first, then the components here add theirs.
 */
#include "stage/effects/DescribeEffects.h"

#include "stage/effects/ParticleSystem.h"
#include "stage/effects/Path.h"
#include "stage/effects/TriggerBox.h"
#include "stage/objects/Describe.h"
#include "stage/play/DescribePlay.h"
#include "stage/render/Assets.h"
#include "stage/render/DescribeRendering.h"

namespace hc {

void DescribeEffects() {
    static bool isDone = false;
    // The flag is set before the work starts, so a second call returns at once, even one made from
    // within the calls below.
    if (std::exchange(isDone, true)) return;
    DescribeRendering();
    DescribePlay();

    // Text such as the example in ParticleSystem.h uses these strings, not the C++ names, so
    // changing one makes existing text miss the member. A new member has to be added here before
    // it is known by name.
    DescribeComponent<ParticleSystem, Renderer>("ParticleSystem")
        .Member<&ParticleSystem::playsWhenEnabled>("playsWhenEnabled")
        .Member<&ParticleSystem::loops>("loops")
        .Member<&ParticleSystem::delay>("delay")
        .Member<&ParticleSystem::duration>("duration")
        .Member<&ParticleSystem::rate>("rate")
        .Member<&ParticleSystem::burst>("burst")
        .Member<&ParticleSystem::most>("most")
        .Member<&ParticleSystem::lifetime>("lifetime")
        .Member<&ParticleSystem::startSize>("startSize")
        .Member<&ParticleSystem::startSpeed>("startSpeed")
        .Member<&ParticleSystem::startRotation>("startRotation")
        .Member<&ParticleSystem::spin>("spin")
        .Member<&ParticleSystem::area>("area")
        .Member<&ParticleSystem::spread>("spread")
        .Member<&ParticleSystem::startColour>("startColour")
        .Member<&ParticleSystem::otherColour>("otherColour")
        .Member<&ParticleSystem::gravity>("gravity")
        .Member<&ParticleSystem::drag>("drag")
        .Member<&ParticleSystem::sizeOverLife>("sizeOverLife")
        .Member<&ParticleSystem::alphaOverLife>("alphaOverLife")
        .Member<&ParticleSystem::aspect>("aspect")
        .Member<&ParticleSystem::tiles>("tiles")
        .Member<&ParticleSystem::isStreak>("isStreak")
        .Member<&ParticleSystem::lengthScale>("lengthScale")
        .Member<&ParticleSystem::velocityScale>("velocityScale")
        .Member<&ParticleSystem::movesWithObject>("movesWithObject")
        .Member<&ParticleSystem::scalesWithObject>("scalesWithObject")
        .Function<&ParticleSystem::Play>("Play")
        .Function<&ParticleSystem::Stop>("Stop");

    // `nodes` is written as points separated by semicolons: see TypeText in Path.cpp.
    DescribeComponent<Path>("Path").Member<&Path::nodes>("nodes");
    // Lists only what TweenPath adds to its base class Tween, so `duration`, for example, isn't
    // here.
    DescribeComponent<TweenPath, Tween>("TweenPath")
        .Member<&TweenPath::nodes>("nodes")
        .Member<&TweenPath::lookAt>("lookAt")
        .Member<&TweenPath::lookTime>("lookTime")
        .Member<&TweenPath::looksAhead>("looksAhead");
    DescribeComponent<TriggerBox>("TriggerBox");
}

}  // namespace hc
