/*
 * Gives the time in whole units and the language of a locale.
 */
#include "server/exchange.h"

#include "base/clock.h"
#include "base/text.h"

namespace Server {

std::int64_t NowInMilliseconds() { return (Base::now() - Base::Epoch).whole(Base::Millisecond); }
std::int64_t NowInSeconds() { return (Base::now() - Base::Epoch).whole(Base::Second); }

// Without a separator, substr gets npos and keeps the whole locale.
std::string LanguageOf(const std::string& locale) { return Base::lower(locale.substr(0, locale.find_first_of("-_"))); }

} // namespace Server
