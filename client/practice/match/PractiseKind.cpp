/*
 * Holds a constant table that ties the id of a practice to two factory functions, one for its
 * behaviour and one for its AI, and searches it by id. Instantiations of two small templates give
 * the factories a common signature, so a row can store them as plain function pointers. Find
 * returns a pointer into this static table, which stays valid for the whole run and must not be
 * deleted.
 */
#include "client/practice/match/PractiseKind.h"

#include "base/Find.h"
#include "client/practice/drills/BallDrills.h"
#include "client/practice/drills/DrillBrains.h"
#include "client/practice/drills/DuelDrills.h"
#include "client/practice/drills/PractiseBehaviourSkillGuide.h"
#include "client/practice/match/GameMatch_Practise.h"
#include "client/practice/tutorial/AISystem_PractiseGuide.h"
#include "client/practice/tutorial/PractiseBehaviourRuleGuide.h"
#include "stage/objects/ComponentClass.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

template <class T>
PractiseBehaviour& Behaviour(SceneObject& object) {
    return object.AddComponent<T>();
}

// Hands the ownership of the new AI to the caller.
template <class T>
std::unique_ptr<AISystem> Brain(GameMatch& match, Player& player, AIStateType initialState) {
    return std::make_unique<T>(match, player, initialState, 0);
}

// AISystem_PractiseGuide serves two rows. Its states cast the practice's behaviour to
// PractiseBehaviourGuide, so a row with this brain needs a behaviour of that type.
constexpr PractiseKind kKinds[] = {
    {10001, "Move", 6, Behaviour<PractiseBehaviourMove>, nullptr},
    {10002, "Pass", 6, Behaviour<PractiseBehaviourPass>, Brain<AISystem_PractisePass>},
    {10003, "RuleGuide", 0, Behaviour<PractiseBehaviourRuleGuide>, Brain<AISystem_PractiseGuide>},
    {10004, "Shoot", 4, Behaviour<PractiseBehaviourShoot>, Brain<AISystem_PractiseShoot>},
    {10008, "LayupDunk", 4, Behaviour<PractiseBehaviourLayupDunk>, Brain<AISystem_PractiseLayupDunk>},
    {10009, "Block", 3, Behaviour<PractiseBehaviourBlock>, Brain<AISystem_PractiseBlock>},
    {10010, "Rebound", 3, Behaviour<PractiseBehaviourRebound>, Brain<AISystem_PractiseRebound>},
    {GameMatch_Practise::kTutorial, "Guide", 0, Behaviour<PractiseBehaviourGuide>, Brain<AISystem_PractiseGuide>},
    {GameMatch_Practise::kSkillGuide, "SkillGuide", 5, Behaviour<PractiseBehaviourSkillGuide>, nullptr},
};

}  // namespace

const PractiseKind* PractiseKind::Find(uint32_t practiseID) {
    return FindBy(kKinds, &PractiseKind::id, practiseID);
}

}  // namespace hc
