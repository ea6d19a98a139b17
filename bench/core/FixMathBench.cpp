// Measures the maths of the match: fixed-point numbers, vectors, rotations and random numbers. Each operation needs the
// previous result, so the processor can't execute several in parallel. All benchmarks of a type use the same operands.
#include <benchmark/benchmark.h>

#include <array>

#include "matchcore/fixmath/Quaternion.h"
#include "matchcore/fixmath/Random.h"

namespace IM {
namespace {

// The count is a constant power of two, so the `% kOperands` in Run can be done as a bit mask. A
// real division would weigh on the shortest operations.
constexpr size_t kOperands = 1024;

// The operands start at 1, so NumberDivide never divides by zero. The fixed seed gives the same
// operands in each run.
std::array<Number, kOperands> Numbers() {
    std::array<Number, kOperands> numbers;
    Random random(1);
    for (Number& n : numbers) n = random.Range(Number::FromInt(1), Number::FromInt(20));
    return numbers;
}

// The braces evaluate the three draws from left to right, so x, y and z come from the generator in
// a fixed order.
std::array<Vector3, kOperands> Vectors() {
    std::array<Vector3, kOperands> vectors;
    Random random(1);
    const auto draw = [&] { return random.Range(Number::FromInt(-12), Number::FromInt(12)); };
    for (Vector3& v : vectors) v = {draw(), draw(), draw()};
    return vectors;
}

// Feeds each result into the next step, which forms the chain of dependent operations. The step is
// a template parameter, so it can be inlined and no call is measured.
template <class Operand, class Result, class Step>
void Run(benchmark::State& state, const std::array<Operand, kOperands>& operands, Result result, Step step) {
    size_t i = 0;
    for (auto _ : state) {
        // Starts again at the first operand after 1024 steps.
        result = step(result, operands[i++ % kOperands]);
        benchmark::DoNotOptimize(result);
    }
}

#define NUMBER_BENCH(name, ...)                                                             \
    void name(benchmark::State& state) {                                                    \
        Run(state, Numbers(), Number::one, [](Number a, Number b) { return __VA_ARGS__; }); \
    }                                                                                       \
    BENCHMARK(name)

NUMBER_BENCH(NumberAdd, a + b);
NUMBER_BENCH(NumberMultiply, a* b);
NUMBER_BENCH(NumberDivide, a / b);
// Only the lowest bit of the previous result goes into the argument. If a.raw is 7, the cosine is
// taken of b plus one raw unit. So the steps stay chained, but the argument stays close to the
// operand.
NUMBER_BENCH(MathCos, Math::Cos(b + Number::Raw(a.raw & 1)));
NUMBER_BENCH(MathAtan2, Math::Atan2(a + b, b));
NUMBER_BENCH(MathSqrtNumber, Math::Sqrt(b + Number::Raw(a.raw & 1)));
NUMBER_BENCH(MathSqrt32, Number::Raw(Math::Sqrt(b.raw * 50000 + (a.raw & 1))));
// The product is computed from left to right, so int64_t{b.raw} makes both multiplications 64 bits
// wide. The factor 5,000,000,000 alone wouldn't fit into 32 bits.
NUMBER_BENCH(MathSqrt64, Number::Raw(Math::Sqrt(int64_t{b.raw} * 5000000 * 1000 + (a.raw & 1))));

// The expression is variadic because commas within braces separate macro arguments, as in
// QuaternionTurnsVector.
#define VECTOR_BENCH(name, ...)                                                                       \
    void name(benchmark::State& state) {                                                              \
        Run(state, Vectors(), Vector3::one, [](Vector3 a, const Vector3& b) { return __VA_ARGS__; }); \
    }                                                                                                 \
    BENCHMARK(name)

// Computed once, before the benchmarks run, so QuaternionTurnsVector measures only the use of the
// rotation.
const Quaternion kTurn = Quaternion::Euler(Number(), Number::FromInt(30), Number());

VECTOR_BENCH(VectorAdd, a + b);
VECTOR_BENCH(VectorNormalize, (b + a).normalized());
VECTOR_BENCH(VectorCross, Vector3::Cross(a, b).normalized());
// The angle becomes the x of the next `a`, so the next angle can't be computed before this one is
// known.
VECTOR_BENCH(VectorFromToAngle, (Vector3{Vector3::FromToAngle(b + a, Vector3::forward), a.y, a.z} / Math::CIRCLE));
VECTOR_BENCH(QuaternionTurnsVector, kTurn* b + Vector3{Number::Raw(a.x.raw & 1), a.y, a.z} / Math::CIRCLE);

// Needs no operands, since each draw already depends on the state that the previous draw left in
// the generator.
void RandomInt(benchmark::State& state) {
    Random random(1);
    for (auto _ : state) benchmark::DoNotOptimize(random.RandomInt());
}
BENCHMARK(RandomInt);

void RandomRange(benchmark::State& state) {
    Random random(1);
    for (auto _ : state) benchmark::DoNotOptimize(random.Range(0, 100));
}
BENCHMARK(RandomRange);

}  // namespace
}  // namespace IM
