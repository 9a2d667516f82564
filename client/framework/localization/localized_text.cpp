/*
 * Shows the translation of a key and renews it when the language changes. Both classes localise
 * themselves on waking and then register the same Localize for the LocalizationChanged signal. The
 * plain class leaves the key in its base and keeps the translation beside it; the other keeps the
 * key and hands its base the finished text.
 */
#include "client/framework/localization/localized_text.h"

#include "client/framework/signals/kesmar_events.h"

#include <algorithm>

namespace Kesmar::UI {

using KesmarEvents::LocalizationChanged;

// Changes only names that the list already has. Of duplicates it takes the first, as ToTable does,
// so the value changed is the one that shows.
static bool Set(std::vector<LocalizedArgument>& arguments, std::string_view name, const Value& value) {
    const auto found = std::ranges::find(arguments, name, &LocalizedArgument::name);
    if (found == arguments.end()) {
        Engine::Log::error("LocalizedText: Invalid argument name: " + std::string(name));
        return false;
    }
    found->value = value.ToText();
    return true;
}

static ContentTable ToTable(const std::vector<LocalizedArgument>& arguments) {
    ContentTable table;
    for (const auto& [name, value] : arguments) {
        if (table.Find(name)) {
            Engine::Log::warning("Duplicate argument name: " + name);
        } else {
            table[name] = value;
        }
    }
    return table;
}

void LocalizedText::wake() {
    Localize();
    Text::wake();
    Signals::Register<LocalizationChanged, &LocalizedText::Localize>(this);
}

void LocalizedText::setText(std::string key) {
    if (key == Text::text()) return;
    const bool isCleared = key.empty();
    Text::setText(std::move(key));
    // An empty key is not looked up, since with cheats on it could show as "{}".
    if (isCleared) {
        m_LocalizedText.clear();
    } else {
        Localize();
    }
}

void LocalizedText::Localize() {
    m_LocalizedText = GetLocalization().InsertArguments(GetArguments());
    textChanged();
}

void LocalizedText::SetArgument(std::string_view name, const Value& value) { Set(m_Arguments, name, value); }
ContentTable LocalizedText::GetArguments() const { return ToTable(m_Arguments); }

void LocalizedSdfText::wake() {
    Localize();
    SdfText::wake();
    setTouchTarget(false);
    Signals::Register<LocalizationChanged, &LocalizedSdfText::Localize>(this);
}

void LocalizedSdfText::setText(std::string key) {
    if (key == m_key) return;
    m_key = std::move(key);
    if (m_key.empty()) {
        SdfText::setText({});
    } else {
        Localize();
    }
}

void LocalizedSdfText::Localize() {
    std::string text = GetLocalization().InsertArguments(GetArguments());
    SdfText::setText(m_keyWordColors ? m_keyWordColors->Colorize(std::move(text)) : std::move(text));
}

void LocalizedSdfText::SetArgument(std::string_view name, const Value& value) {
    // An unknown name has changed nothing, so the text is not built again.
    if (Set(m_arguments, name, value)) Localize();
}
ContentTable LocalizedSdfText::GetArguments() const { return ToTable(m_arguments); }

} // namespace Kesmar::UI
