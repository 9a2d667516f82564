/*
 * Finds the text for a key in the table of the current locale, with English behind it, and sets up
 * the fonts that the locale needs. On waking it picks a locale from the device, loads the English
 * tables and those of the locale, and makes the locale active. A later change of language ends in
 * SetActiveLocalization too, which swaps table and fonts and then signals the texts to ask again.
 * Tables are held by shared pointer, so the active and the English pointer see what is merged in
 * later.
 */
#include "client/framework/localization/localizer.h"

#include "client/framework/platform/kesmar_config.h"
#include "client/framework/signals/kesmar_events.h"
#include "engine/content/files.h"
#include "engine/device/device.h"
#include "engine/math/random.h"

#include <algorithm>

namespace Kesmar::UI {

namespace Log = Engine::Log;

// Takes the first two parts only: "zh-Hant-TW" gives "zh" and "Hant". Without a hyphen the second
// code is empty, and ToString makes "en-" of "en", which does not match "en-EN".
Localizer::Locale::Locale(std::string_view id) {
    const std::size_t hyphen = id.find('-');
    languageCode = id.substr(0, hyphen);
    localeCode = hyphen == id.npos ? "" : id.substr(hyphen + 1, id.find('-', hyphen + 1) - hyphen - 1);
}

std::string Localizer::LocaleParameters::InsertArguments(const ContentTable& args) const {
    std::string text = translation;
    for (const auto& [name, value] : args.Entries()) {
        const std::string place = "{" + name + "}", shown = value.ToText();
        // The search goes on behind the inserted value, or a value that contains its own place
        // would be replaced for ever. Places without an argument stay as they are.
        for (std::size_t at = 0; (at = text.find(place, at)) != text.npos; at += shown.size()) {
            text.replace(at, place.size(), shown);
        }
    }
    return text;
}

// Life

void Localizer::OnAwake() {
    // The order matters: LoadLocalization asks the provider, LoadLocalizations needs the locale,
    // and it must record the fonts' own fallbacks before SetActiveLocalization adds to them.
    m_runtimeLocalizationProvider = get<IRuntimeLocalizationProvider>();
    m_assetBundleManager = get<ILocalizationAssetBundleManager>();
    m_currentLocale = DetectLocale();
    LoadLocalizations();
    SetActiveLocalization(m_currentLocale);
}

void Localizer::OnDestroy() {
    SetFallbackFonts({}); // the fonts live longer
    SingletonBehaviour::OnDestroy();
}

void Localizer::appPaused(bool isPaused) {
    if (!isPaused && DetectLocale() != m_currentLocale) RefreshLocalization();
}

// Which locale

std::string Localizer::DetectLocale() const {
    // "in" is the older code for Indonesian, which some systems still report. Apart from the two
    // cases below the country does not matter: "de" with "AT" gives "de-DE".
    static const std::map<std::string, const char*, std::less<>> locales = {
        {"de", "de-DE"}, {"en", "en-EN"}, {"es", "es-ES"}, {"fi", "fi-FI"}, {"fr", "fr-FR"}, {"id", "id-ID"},
        {"in", "id-ID"}, {"it", "it-IT"}, {"ja", "ja-JP"}, {"ko", "ko-KR"}, {"nl", "nl-NL"}, {"pl", "pl-PL"},
        {"pt", "pt-BR"}, {"ru", "ru-RU"}, {"sv", "sv-SE"}, {"tr", "tr-TR"}, {"zh", "zh-TW"},
    };
    const Engine::Device& device = Engine::device();
    Log::info("Found locale " + device.language + "-" + device.country);

    const auto found = locales.find(device.language);
    std::string id = found == locales.end() ? ENGLISH_LOCALE_ID : found->second;
    // Portuguese outside Brazil gets English: "pt" with "PT" becomes "pt-BR" by the table, then
    // "en-EN" here.
    if (id == "pt-BR" && device.country != "BR") id = ENGLISH_LOCALE_ID;
    if (id == "zh-TW" && device.country == "CN") id = "zh-CN";
    if (!FindData(id)) {
        Log::info("No localization for " + id + ", switching to " + ENGLISH_LOCALE_ID);
        id = ENGLISH_LOCALE_ID;
    }
    Log::info("Engine system language: " + device.languageName() + ", using game locale: " + id);
    return id;
}

std::vector<Localizer::Locale> Localizer::AvailableLocales() const {
    std::vector<Locale> locales;
    for (const LocalizationData& data : m_localizations) locales.push_back(data.locale);
    return locales;
}

const Localizer::LocalizationData* Localizer::FindData(std::string_view localeId) const {
    const auto found = std::ranges::find_if(
        m_localizations, [&](const LocalizationData& data) { return data.locale.ToString() == localeId; });
    return found == m_localizations.end() ? nullptr : &*found;
}

void Localizer::RefreshLocalization() {
    Log::info("Relocalize all texts");
    m_currentLocale = DetectLocale();
    SetActiveLocalization(m_currentLocale);
}

void Localizer::ChooseLocale(std::size_t index) {
    m_currentGameLocale = index;
    m_currentLocale = m_gameLocales[index];
    Log::info("Relocalize all texts: " + m_currentLocale);
    SetActiveLocalization(m_currentLocale);
}

void Localizer::NextLocale() {
    // Goes round: with three locales, 2 leads to (2 + 1) % 3 = 0. An empty list would mean a
    // division by zero.
    if (!m_gameLocales.empty()) ChooseLocale((m_currentGameLocale + 1) % m_gameLocales.size());
}

void Localizer::SetLocale(std::string_view localeId) {
    const auto found = std::ranges::find(m_gameLocales, localeId);
    if (found == m_gameLocales.end()) return Log::warning("There is no locale " + std::string(localeId));
    ChooseLocale(std::size_t(found - m_gameLocales.begin()));
}

void Localizer::SetActiveLocalization(std::string localeId) {
    const LocalizationData* data = FindData(localeId);
    if (!m_loadedLocalizations.contains(localeId)) LoadTables(localeId);
    const auto loaded = m_loadedLocalizations.find(localeId);
    // There are three outcomes. A table is held and becomes active; or the locale is listed but
    // has no readable table, so none is active and lookups log an error; or the locale is unknown,
    // and English takes over with its table and its bundle.
    if (loaded != m_loadedLocalizations.end()) {
        m_activeLocalization = loaded->second;
    } else if (data) {
        m_activeLocalization = nullptr; // its tables cannot be read
    } else {
        m_activeLocalization = m_englishLocalization;
        data = FindData(ENGLISH_LOCALE_ID);
    }

    // The fonts are set before the signal, so that texts which localise themselves in response
    // already find the letters of the new locale.
    const auto bundle = data ? LoadAssetBundle(data->assetBundle) : nullptr;
    SetFallbackFonts(bundle ? bundle->FallbackFonts() : Fonts());
    Signals::Fire<KesmarEvents::LocalizationChanged>();
}

// Tables

std::vector<const Localizer::LocalizationData*> Localizer::AllLocalizations() const {
    std::vector<const LocalizationData*> all;
    for (const auto* list : {&m_externalLocalizations, &m_localizations, &m_additionalLocalizations}) {
        for (const LocalizationData& data : *list) all.push_back(&data);
    }
    return all;
}

void Localizer::LoadLocalizations() {
    m_loadedLocalizations.clear();
    LoadTables(ENGLISH_LOCALE_ID);
    if (m_currentLocale != ENGLISH_LOCALE_ID) LoadTables(m_currentLocale);
    // Recorded once only, because at a later call the base fonts may already carry the fallbacks
    // of a locale.
    if (m_defaultFallbackFonts) return;
    m_defaultFallbackFonts.emplace();
    for (const auto& font : m_baseFonts) m_defaultFallbackFonts->push_back(font->fallbacks());
}

void Localizer::LoadTables(std::string_view localeId) {
    for (const LocalizationData* data : AllLocalizations()) {
        if (data->locale.ToString() != localeId) continue;
        const Loaded loaded = LoadLocalization(*data);
        if (!loaded) continue;
        // A record that fails to load was skipped above, but one that comes without a locale id,
        // as a record with no table file does, ends the loading with an exception.
        if (loaded->localeId.empty()) throw std::runtime_error(data->id + " is missing info");
        // The first table becomes the entry and later ones are merged into that same object, so
        // pointers taken to it earlier stay current.
        Loaded& held = m_loadedLocalizations[loaded->localeId];
        if (!held) {
            held = loaded;
        } else if (held->localization && loaded->localization) {
            held->localization->Merge(std::move(*loaded->localization));
        }
        if (loaded->localeId == ENGLISH_LOCALE_ID) m_englishLocalization = held;
    }
}

static std::string ReadResource(const std::string& name) {
    const auto text = Engine::Resources::text(name);
    // Thrown as a JsonError so that the handlers in LoadLocalization take a missing text as well.
    if (!text) throw Base::JsonError("there is no such text");
    return *text;
}

Localizer::Loaded Localizer::LoadLocalization(const LocalizationData& data) const {
    const std::string locale = data.locale.ToString();
    Log::info("Loading localization: " + locale + " (" + data.id + ")");
    // An enabled provider has the last word, even with a null result; only an exception from it
    // leads on to the files.
    if (m_runtimeLocalizationProvider && m_runtimeLocalizationProvider->IsEnabled()) {
        try {
            return m_runtimeLocalizationProvider->LoadLocalization(data.locale);
        } catch (const std::exception& error) {
            Log::error("Failed to load localization with provider: " + locale + "\n" + error.what());
        }
    }

    const auto loaded = std::make_shared<LoadedLocalization>();
    if (!data.localizationFile.empty()) {
        try {
            loaded->localization.emplace(ReadResource(data.localizationFile));
        } catch (const Base::JsonError& error) {
            Log::error("Failed to load localization: " + data.localizationFile + "\n" + error.what());
            return nullptr;
        }
        loaded->localeId = locale;
        loaded->dataId = data.id;
    }
    if (!data.localizationMetaFile.empty()) {
        // A failure here is only logged: the texts still serve without their parameters.
        try {
            loaded->localizationMeta.emplace(ReadResource(data.localizationMetaFile));
        } catch (const Base::JsonError& error) {
            Log::error("Failed to load localization meta: " + data.localizationMetaFile + "\n" + error.what());
        }
    }
    return loaded;
}

void Localizer::LoadExternalLocalization(const std::string& filePath) {
    Log::info("Loading external localization: " + filePath);
    try {
        const auto text = Engine::Files::read(filePath);
        if (!text) throw std::runtime_error("The file cannot be read");
        LoadExternalLocalization(Localization(*text));
    } catch (const std::exception& error) {
        Log::error("Failed to load external localization: " + filePath + "\n" + error.what());
    }
}

void Localizer::LoadExternalLocalization(Localization table) {
    const std::string localeId = table.localeId.empty() ? ENGLISH_LOCALE_ID : table.localeId;
    if (!m_loadedLocalizations.contains(localeId)) LoadTables(localeId); // or they would be missing later
    Loaded& held = m_loadedLocalizations[localeId];
    if (!held) {
        held = std::make_shared<LoadedLocalization>();
        held->localeId = localeId;
    }
    if (held->localization) {
        held->localization->Merge(std::move(table));
    } else {
        held->localization = std::move(table);
    }
    // Texts on the screen hold a copy of their translation, so merging alone does not change them;
    // this sends the signal. It also activates the table for a locale that had none.
    if (localeId == m_currentLocale) SetActiveLocalization(localeId);
}

// Texts

static std::string FormatNotFound(std::string_view key) {
    return *KesmarConfig::cheats ? "{" + std::string(key) + "}" : std::string();
}

Localizer::LocaleParameters Localizer::Resolve(const Loaded& loaded, std::string_view key) const {
    if (!loaded) {
        Log::error("Localization error: no localization is active");
        return {FormatNotFound(key)};
    }
    const std::string* text = loaded->localization ? loaded->localization->GetString(key) : nullptr;
    if (text && !IsBlank(*text)) {
        const auto& meta = loaded->localizationMeta;
        return {*text, meta ? meta->GetStringParameters(key) : LocalizationMeta::Parameters(), true};
    }
    if (!IsBlank(key)) {
        Log::warning("LOCALIZATION KEY MISSING OR EMPTY: " + std::string(key));
        // The check of the locale id ends the recursion: the English entry carries "en-EN", so a
        // key that is missing there too falls through to the last line after one step.
        if (loaded->localeId != ENGLISH_LOCALE_ID && m_englishLocalization && m_useEnglishAsFallback) {
            return Resolve(m_englishLocalization, key);
        }
    }
    return {FormatNotFound(key), {}, text != nullptr};
}

Localizer::LocaleParameters Localizer::GetLocalization(std::string_view key) {
    const auto localizer = Instance();
    return localizer ? localizer->Resolve(key) : LocaleParameters{"{" + std::string(key) + "}"};
}

static const Localization* TableOf(const Localizer::Loaded& loaded) {
    return loaded && loaded->localization ? &*loaded->localization : nullptr;
}

bool Localizer::HasLocalization(std::string_view key) {
    const Localization* table = TableOf(Instance()->m_activeLocalization);
    const std::string* text = table ? table->GetString(key) : nullptr;
    return text && !text->empty();
}

bool Localizer::HasGroup(std::string_view path) {
    const Localization* table = TableOf(Instance()->m_activeLocalization);
    return table && table->FindGroup(path);
}

std::optional<std::string> Localizer::GetRandomChildKey(std::string_view path) {
    const Localization* table = TableOf(Instance()->m_activeLocalization);
    const Localization::Group* group = table ? table->FindGroup(path) : nullptr;
    if (!group || group->members.empty()) return {};
    // The index must stay below the size: with three members, 3 would lead past the last.
    const int index = Engine::Random::range(0, int(group->members.size()));
    return std::string(path) + "/" + std::next(group->members.begin(), index)->first;
}

// Fonts

void Localizer::SetFallbackFonts(const Fonts& fonts) {
    if (!m_defaultFallbackFonts) return;
    for (std::size_t i = 0; i < m_baseFonts.size(); ++i) {
        // Starts from the recorded list each time, so the fonts of the former locale drop out: A
        // with B added, then with C, ends as A and C. Entry i belongs to base font i, so
        // m_baseFonts must keep its size and order.
        Fonts all = (*m_defaultFallbackFonts)[i];
        all.insert(all.end(), fonts.begin(), fonts.end());
        m_baseFonts[i]->setFallbacks(std::move(all));
    }
}

Engine::Ref<LocalizationBundle> Localizer::LoadAssetBundle(const std::string& bundleName) {
    if (!m_assetBundleManager) return nullptr;
    // The name counts only while a bundle is held. After a failed load it is out of date, and the
    // next call tries again.
    if (m_loadedAssetBundle && bundleName == m_loadedAssetBundleName) return m_loadedAssetBundle;
    if (m_loadedAssetBundle) {
        Log::info("Unloading localization asset bundle: " + m_loadedAssetBundleName);
        // One bundle is held at a time, so the old one goes first, even when the new name is
        // blank.
        m_assetBundleManager->UnloadAssetBundle(m_loadedAssetBundleName);
        m_loadedAssetBundle = nullptr;
    }
    if (IsBlank(bundleName)) return nullptr;
    Log::info("Loading localization asset bundle: " + bundleName);
    m_loadedAssetBundle = m_assetBundleManager->LoadAssetBundle(bundleName);
    if (m_loadedAssetBundle) {
        m_loadedAssetBundleName = bundleName;
    } else {
        Log::error("Localization asset bundle loading failed: " + bundleName);
    }
    return m_loadedAssetBundle;
}

} // namespace Kesmar::UI
