#pragma once

#include "client/framework/localization/localized_element.h"
#include "client/framework/views/content_tag.h"

#include <string>

// Shows a translated text in the place of a name in the localised text on its object.
class LocalizedArgumentTag : public Kesmar::UI::ContentTag, public Kesmar::UI::ILocalizedElement {
public:
    void OnAwake() override;
    void SetContent(const Kesmar::Value& key) override;

    std::string Key() const override { return m_currentKey; }
    Kesmar::UI::LocalizedElementMarker Marker() const override; // in the world
    bool IsValid() const;                                       // whether it is visible

private:
    void Localize();

    std::string m_argumentName;
    std::string m_currentKey;

    BOOST_DESCRIBE_CLASS(LocalizedArgumentTag, (Kesmar::UI::ContentTag), (), (), (m_argumentName))
};

// Shows a value in the place of a name in the localised text on its object.
class ArgumentTag : public Kesmar::UI::ContentTag {
public:
    void SetContent(const Kesmar::Value& value) override;

private:
    std::string m_argumentName;
    bool m_valueIsKey = false; // the value is a localisation key, not the text itself

    BOOST_DESCRIBE_CLASS(ArgumentTag, (Kesmar::UI::ContentTag), (), (), (m_argumentName, m_valueIsKey))
};

namespace Dunmere {

// Gives the localised text on its object its key.
class LocalizedLabelTag : public Kesmar::UI::ContentTag {
public:
    void SetContent(const Kesmar::Value& key) override;

private:
    BOOST_DESCRIBE_CLASS(LocalizedLabelTag, (Kesmar::UI::ContentTag), (), (), ())
};

// Shows how much time is left.
class TimerTag : public Kesmar::UI::ContentTag {
public:
    enum class Format : int {
        LongSemicolon = 0,
        ShortSemicolon = 1,
        LongHMS = 2,
        ShortHMS = 3,
        MediumHMS = 4,
        LongH_M_S = 5
    };

    void SetContent(const Kesmar::Value& time) override;

private:
    Format m_format = Format::ShortHMS;
    bool m_showClockIcon = false;

    BOOST_DESCRIBE_CLASS(TimerTag, (Kesmar::UI::ContentTag), (), (), (m_format, m_showClockIcon))
};
BOOST_DESCRIBE_ENUM(TimerTag::Format, LongSemicolon, ShortSemicolon, LongHMS, ShortHMS, MediumHMS, LongH_M_S)

} // namespace Dunmere
