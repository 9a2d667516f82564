#include "base/pack/digest.h"
