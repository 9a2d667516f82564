#pragma once

#include "client/framework/localization/localizer.h"
#include "engine/text/text.h"

#include <string>
#include <vector>

namespace Kesmar::UI {

// The values for the names in a text, as a file gives them.
struct LocalizedArgument {
    std::string name, value;
};
BOOST_DESCRIBE_STRUCT(LocalizedArgument, (), (name, value))

// Colours words of a localised text.
class TextColors : public Engine::DataAsset {
public:
    virtual std::string Colorize(std::string text) const = 0;

private:
    BOOST_DESCRIBE_CLASS(TextColors, (Engine::DataAsset), (), (), ())
};

// A plain text that shows the translation of a key and follows the language. In files its text is the key.
class LocalizedText : public Engine::Text {
public:
    using Argument = LocalizedArgument;

    const std::string& text() const override { return m_LocalizedText; }
    void setText(std::string key) override;

    void Localize();
    void SetArgument(std::string_view name, const Value& value); // shows with the next localisation
    ContentTable GetArguments() const;
    Localizer::LocaleParameters GetLocalization() const { return Localizer::GetLocalization(Text::text()); }

    void wake() override;

private:
    std::vector<Argument> m_Arguments;
    std::string m_LocalizedText;

    BOOST_DESCRIBE_CLASS(LocalizedText, (Engine::Text), (), (), (m_Arguments))
};

// The localised kind of `SdfText`. A text set directly is shown until the language changes.
class LocalizedSdfText : public Engine::SdfText {
public:
    using Argument = LocalizedArgument;

    const std::string& LocalizationKey() const { return m_key; }
    const std::string& text() const { return SdfText::text(); }
    void setText(std::string key);

    void Localize();
    void SetArgument(std::string_view name, const Value& value); // shows at once
    ContentTable GetArguments() const;
    Localizer::LocaleParameters GetLocalization() const { return Localizer::GetLocalization(m_key); }

    void wake() override;

private:
    std::string m_key;
    Engine::Ref<TextColors> m_keyWordColors;
    std::vector<Argument> m_arguments;

    BOOST_DESCRIBE_CLASS(LocalizedSdfText, (Engine::SdfText), (), (), (m_key, m_keyWordColors, m_arguments))
};

} // namespace Kesmar::UI
