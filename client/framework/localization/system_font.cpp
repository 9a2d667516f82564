#include "client/framework/localization/system_font.h"

#include <algorithm>

namespace Kesmar {

void FallbackFontText::wake() {
    Text::wake();
    m_preferredFont = style().font;
}

void FallbackFontText::setText(std::string text) {
    // In UTF-8 every letter from U+0180 on begins with a byte from C6 on, and no other byte is that large.
    const bool isForeign = std::ranges::any_of(text, [](char byte) { return std::uint8_t(byte) >= 0xc6; });
    setFont(isForeign ? Engine::Font::ofSystem() : m_preferredFont);
    Text::setText(std::move(text));
}

} // namespace Kesmar
