/*
 * Adds only uncertain outcomes to the expected sum: a rate of 0.3 with value 2 adds 0.6.
 */
#include "matchcore/terms/PseudoRandom.h"

#include "matchcore/terms/Debugger.h"

namespace hc {

bool PseudoRandom::AdjustRate(IM::Number& rate, IM::Number value) {
    Debugger::Instance().AppendMessage("Rate before:{0}", rate);
    if (rate <= IM::Number::zero || rate >= IM::Number::one) return false;
    expectSum += rate * value;
    return true;
}

}  // namespace hc
