/*
 * Counts lines and makes digests, whose readable forms all pass through `ToString`.
 */
#include "client/framework/support/string_utils.h"

#include "base/pack/crypto.h"

#include <algorithm>

namespace Kesmar {

// What follows the last line break counts as a line, so an empty text has 1 and "a\nb\n" has 3.
int StringUtils::CountLines(std::string_view text) { return int(std::ranges::count(text, '\n')) + 1; }
std::string StringUtils::MD5(std::string_view bytes) { return ToString(Base::Pack::md5(bytes)); }
std::string StringUtils::SHA256(std::string_view bytes) { return ToString(SHA256Bytes(bytes)); }
std::string StringUtils::SHA256Bytes(std::string_view bytes) { return Base::Pack::sha256(bytes); }
std::string StringUtils::ToString(std::string_view bytes) { return Base::Pack::hex(bytes); }

} // namespace Kesmar
