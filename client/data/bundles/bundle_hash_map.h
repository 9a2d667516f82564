#pragma once

#include "base/ordered_map.h"

#include <string>

namespace Kesmar {

using BundleHashMap = Base::OrderedMap<std::string>; // the hash of each bundle

} // namespace Kesmar
