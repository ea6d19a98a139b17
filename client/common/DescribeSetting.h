// For descriptions of singletons whose members scripts use as if there were no object: GlobalConst.GOLD_ID.
#pragma once

#include "base/ClassInfo.h"

// A field, to read and to write; and a getter.
#define HC_SETTING(type, name)                       \
    .Property(                                       \
        #name, [] { return type::Instance().name; }, \
        [](decltype(type::name) value) { type::Instance().name = value; })
#define HC_ANSWER(type, name) .Property(#name, [] { return type::Instance().name(); })
