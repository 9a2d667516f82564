#pragma once

#include "engine/content/asset.h"
#include "engine/content/field_kinds.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class FontFace;

// Letters. From a file that names a font file, or from the device.
class Font final : public Asset {
public:
    Font();
    ~Font() override;

    static Ref<Font> standard(); // the file "standard" in `content/text/`
    static Ref<Font> ofSystem(); // the plain one of the device; where there is none, the standard one

    // Where to look for letters that this font does not have, first one first.
    const std::vector<Ref<Font>>& fallbacks() const { return m_fallbacks; }
    void setFallbacks(std::vector<Ref<Font>> fallbacks) { m_fallbacks = std::move(fallbacks); }

    FontFace* face() const; // null, after an error in the log, when the file is no font

private:
    std::string m_file; // beside its own file, or of the device
    std::vector<Ref<Font>> m_fallbacks;
    mutable std::unique_ptr<FontFace> m_face; // opened when it is used first
    mutable bool m_isOpened = false;

    BOOST_DESCRIBE_CLASS(Font, (Asset), (), (), (m_file, m_fallbacks))
};

} // namespace Engine
