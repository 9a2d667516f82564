/*
 * Passes content values on to the text component on the tag's object, as an argument, a key or a
 * formatted time. LocalizedArgumentTag alone remembers its key, and sets it again when
 * LocalizationChanged is fired, so that its argument follows the language. The same key serves
 * Marker and IsValid, which tell where the text is and whether it shows.
 */
#include "client/framework/views/text_tags.h"

#include "client/framework/localization/formatting.h"
#include "client/framework/localization/localized_text.h"
#include "client/framework/signals/kesmar_events.h"

using Kesmar::Signals;
using Kesmar::Value;
using Kesmar::KesmarEvents::LocalizationChanged;
using Kesmar::UI::LocalizedSdfText;
using Kesmar::UI::LocalizedText;
using Kesmar::UI::Localizer;

void LocalizedArgumentTag::OnAwake() { Signals::Register<LocalizationChanged, &LocalizedArgumentTag::Localize>(this); }

void LocalizedArgumentTag::Localize() {
    // SetContent writes to m_currentKey, so it is given a copy. Without a key there is nothing to
    // translate again.
    if (!m_currentKey.empty()) SetContent(std::string(m_currentKey));
}

void LocalizedArgumentTag::SetContent(const Value& key) {
    m_currentKey = key.ToText();
    // An empty key clears the argument and is not looked up.
    const Value shown = m_currentKey.empty() ? std::string() : Localizer::Localize(m_currentKey);
    if (const auto plain = get<LocalizedText>()) {
        plain->SetArgument(m_argumentName, shown);
    } else if (const auto text = get<LocalizedSdfText>()) {
        text->SetArgument(m_argumentName, shown);
    }
}

Kesmar::UI::LocalizedElementMarker LocalizedArgumentTag::Marker() const {
    const auto rect = get<Engine::UiRect>();
    // Two opposite corners are taken to the world, and the size is their difference: (2, 1) and
    // (5, 3) give a rectangle at (2, 1) of size (3, 2).
    const Engine::Vector2 min = rect->toWorld().point(rect->rect().min),
                          max = rect->toWorld().point(rect->rect().max());
    return {m_currentKey, Engine::Rect{min, max - min}};
}

bool LocalizedArgumentTag::IsValid() const {
    // Existence is asked first, since the other checks need the object.
    if (!exists() || !isActive() || Kesmar::UI::IsBlank(m_currentKey)) return false;
    const auto isShown = [](const auto& text) { return text && text->isActive(); };
    return isShown(get<LocalizedText>()) || isShown(get<LocalizedSdfText>());
}

void ArgumentTag::SetContent(const Value& value) {
    if (const auto plain = get<LocalizedText>()) {
        plain->SetArgument(m_argumentName, value);
    } else if (const auto text = get<LocalizedSdfText>()) {
        text->SetArgument(m_argumentName, m_valueIsKey ? Value(Localizer::Localize(value.ToText())) : value);
    }
}

namespace Dunmere {

void LocalizedLabelTag::SetContent(const Value& key) { get<LocalizedSdfText>()->setText(key.ToText()); }

void TimerTag::SetContent(const Value& time) {
    using Kesmar::Formatting;
    const auto span = time.As<Base::TimeSpan>();
    // LongSemicolon has no case of its own and takes the default. LongHMS and LongH_M_S call the
    // same function and differ only in its last argument. The clock icon counts only for the four
    // HMS formats.
    SetText([&] {
        switch (m_format) {
        case Format::ShortSemicolon:
            return Formatting::FormatCountdownShort(span);
        case Format::LongHMS:
            return Formatting::FormatCountdownHMS(span, m_showClockIcon, false);
        case Format::ShortHMS:
            return Formatting::FormatCountdownHMSShort(span, m_showClockIcon);
        case Format::MediumHMS:
            return Formatting::FormatCountdownHMSMedium(span, m_showClockIcon);
        case Format::LongH_M_S:
            return Formatting::FormatCountdownHMS(span, m_showClockIcon, true);
        default:
            return Formatting::FormatCountdown(span);
        }
    }());
}

} // namespace Dunmere
