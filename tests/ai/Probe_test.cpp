/*
 * Prints how a guarded ball holder is seen by the AI, and what he proposes when idle and when
 * positioning. It checks no values, so its output has to be read.
 */
#include <gtest/gtest.h>
#include "tests/ai/Court.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/players/PlayerStateMachine.h"
using namespace hc;
struct L : ILogger { bool enabled() const override {return true;} void Log(std::string_view) override {} void LogWarning(std::string_view m) override {printf("W %.*s\n",(int)m.size(),m.data());} void LogError(std::string_view m) override {printf("E %.*s\n",(int)m.size(),m.data());}};
TEST(Probe, P) {
    // Set before the match is built, so that warnings during its setup are printed too. The logger
    // is static and is taken out again at the end, so later tests don't print through it.
    static L l; Debug::set_logger(&l);
    Court c;
    for (Player* p : *c.match.m_homeTeam) printf("%s tgt %s pos %s mode %d\n", p->ToString().c_str(), p->m_defenseTarget? p->m_defenseTarget->ToString().c_str():"-", p->position().ToString().c_str(), (int)p->operMode());
    auto& pg = c.attacker(Court::Position::PT_PG);
    c.Place(pg, 0, 6); c.Place(c.defender(Court::Position::PT_PG), 0, 4.8);
    c.GiveBall(pg); c.LookAround();
    printf("area %d defended %d\n", (int)pg.area, pg.IsDefended());
    pg.m_bMovedWithBall = true;
    c.match.curGameUpdateID = 100;
    printf("idle: %s\n", c.TickOf(pg, AIStateType::eIdle).c_str());
    printf("pos: %s\n", c.TickOf(pg, AIStateType::ePositioning).c_str());
    Debug::set_logger(nullptr);
}
