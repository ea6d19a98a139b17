// HC_FOR_EACH(macro, first, a, b, c) expands to macro(first, a) macro(first, b) macro(first, c), for up to a few
// hundred arguments. It is mainly for name tables and class descriptions.
#pragma once

#define HC_PARENS ()
#define HC_EXPAND(...) HC_EXPAND3(HC_EXPAND3(HC_EXPAND3(HC_EXPAND3(__VA_ARGS__))))
#define HC_EXPAND3(...) HC_EXPAND2(HC_EXPAND2(HC_EXPAND2(HC_EXPAND2(__VA_ARGS__))))
#define HC_EXPAND2(...) HC_EXPAND1(HC_EXPAND1(HC_EXPAND1(HC_EXPAND1(__VA_ARGS__))))
#define HC_EXPAND1(...) HC_EXPAND0(HC_EXPAND0(HC_EXPAND0(HC_EXPAND0(__VA_ARGS__))))
#define HC_EXPAND0(...) __VA_ARGS__
#define HC_FOR_EACH(macro, first, ...) __VA_OPT__(HC_EXPAND(HC_FOR_EACH_STEP(macro, first, __VA_ARGS__)))
#define HC_FOR_EACH_STEP(macro, first, a, ...) \
    macro(first, a) __VA_OPT__(HC_FOR_EACH_AGAIN HC_PARENS(macro, first, __VA_ARGS__))
#define HC_FOR_EACH_AGAIN() HC_FOR_EACH_STEP
