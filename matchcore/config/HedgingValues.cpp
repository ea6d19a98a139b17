/*
 * Looks up the engine's contest values by their XML names and stores them as fields, so that a
 * match needs no search in the document. The small structs each know which branch of the document
 * their numbers come from, and the main constructor supplies the element names.
 */
#include "matchcore/config/HedgingValues.h"

#include "matchcore/config/HedgingConfig.h"

namespace hc {

// GetRatio() searches below the element "ratio", so the name "ShootNear" here means another
// element than the one of the curve shootNear.
HedgingValues::Ratio::Ratio(const HedgingConfig& table, std::string_view function)
    : multiply(table.GetRatio("multiply", function)), add(table.GetRatio("add", function)) {}

// For "dunk" this reads the children "jumpFactor" and "dunkFactor" of the element "dunk". With
// multiply 0.02, rate 0.5, add 1, jumpMultiply 0.01 and jumpRate 0.5, an attribute of 100 and a
// jump of 80 reach 1 + 0.4 + 1 = 2.4.
HedgingValues::Reach::Reach(const HedgingConfig& table, std::string_view skill)
    : jumpMultiply(table.GetSkillNodeAttribute(skill, "jumpFactor", "multiply"))
    , jumpRate(table.GetSkillNodeAttribute(skill, "jumpFactor", "rate")) {
    const std::string node = std::string(skill) + "Factor";
    add = table.GetSkillNodeAttribute(skill, node, "add");
    multiply = table.GetSkillNodeAttribute(skill, node, "multiply");
    rate = table.GetSkillNodeAttribute(skill, node, "rate");
}

// The order of the two names must match the arguments of Calc(); both are strings, so the compiler
// won't notice a swap. With the rates 0.75 and 0.25, the values 80 and 40 mix to 60 + 10 = 70.
HedgingValues::Mix::Mix(const HedgingConfig& table, std::string_view contest, std::string_view mainRate,
                        std::string_view sideRate)
    : main(table.GetSkillNodeAttribute("HedgeFactor", contest, mainRate))
    , side(table.GetSkillNodeAttribute("HedgeFactor", contest, sideRate)) {}

// The strings are keys into the XML file and must match its spelling, "corss_over_defen" included.
// A name that isn't found doesn't stop the construction: the getter logs it and the field becomes
// 0. The fields are initialised in the order of their declaration in the header, and none depends
// on another.
HedgingValues::HedgingValues(const HedgingConfig& table)
    : collide(table, "Collide")
    , crossOverToCollide(table, "CrossOverToCollide")
    , crossOver(table, "CrossOver")
    , pickAndRoll(table, "PickAndRoll")
    , backToBack(table, "BackToBack")
    , steal(table, "Steal")
    , pass(table, "Pass")
    , alleyoop(table, "Alleyoop")
    , boxout(table, "Boxout")
    , boxoutFalldown(table, "BoxoutFalldown")
    , boxoutTurnRound(table, "BoxoutTurnRound")
    , shootNear(table, "ShootNear")
    , shootMiddle(table, "ShootMiddle")
    , shootFar(table, "ShootFar")
    , layupNear(table, "LayupNear")
    , layupMiddle(table, "LayupMiddle")
    , dunkNear(table, "DunkNear")
    , dunkMiddle(table, "DunkMiddle")
    , shootHitFallDown(table, "ShootHitFallDown")
    , yellowDisturbFactor(table.GetAttribute("factor", "YellowDisturbFactor"))
    , greenDisturbFactor(table.GetAttribute("factor", "GreenDisturbFactor"))
    , blockShootNear(table, "BlockShootNear")
    , blockShootMiddle(table, "BlockShootMiddle")
    , blockShootFar(table, "BlockShootFar")
    , blockShootSpec(table, "BlockShootSpec")
    , blockLayupNear(table, "BlockLayupNear")
    , blockLayupMiddle(table, "BlockLayupMiddle")
    , blockLayupSpec(table, "BlockLayupSpec")
    , blockDunkNear(table, "BlockDunkNear")
    , blockDunkMiddle(table, "BlockDunkMiddle")
    , blockDunkSpec(table, "BlockDunkSpec")
    , shootNearRatio(table, "ShootNear")
    , shootMiddleRatio(table, "ShootMiddle")
    , shootFarRatio(table, "ShootFar")
    , layupNearRatio(table, "LayupNear")
    , layupMiddleRatio(table, "LayupMiddle")
    , dunkNearRatio(table, "DunkNear")
    , dunkMiddleRatio(table, "DunkMiddle")
    , disturb(table, "disturb", "disturbrate", "strengthrate")
    , antiDisturb(table, "anti_disturb", "anti_disturbrate", "strengthrate")
    , block(table, "block", "blockrate", "jumprate")
    , antiBlock(table, "anti_block", "anti_disturbrate", "jumprate")
    , crossOverDefense(table, "corss_over_defen", "disturbrate", "stealrate")
    , layupDistance(table, "layup")
    , dunkDistance(table, "dunk")
    , blockDistance(table, "block")
    , reboundDistance(table, "reboundD")
    , reboundHeight(table, "reboundH")
    , reboundMin(table.GetAttribute("factor", "ReboundMin"))
    , rushFactor(table.GetAttribute("factor", "RushFactor")) {}

}  // namespace hc
