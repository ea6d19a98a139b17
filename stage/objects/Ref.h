// Handles stand in base, since not only scene objects have them.
#pragma once

#include "base/Ref.h"
