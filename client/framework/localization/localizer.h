#pragma once

#include "client/framework/components/singleton_behaviour.h"
#include "client/framework/localization/localization.h"
#include "client/framework/localization/localization_tools.h"
#include "client/framework/support/value.h"
#include "engine/text/font.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Kesmar::UI {

class ILocalizationAssetBundleManager;
class IRuntimeLocalizationProvider;
class LocalizationBundle;

// All texts that the player reads, by key: `Localizer::Localize("ENERGY/full")`. It takes the language of the device,
// and English for what that one lacks.
class Localizer : public SingletonBehaviour<Localizer, SingletonScopeGame> {
public:
    static constexpr const char* ENGLISH_LOCALE_ID = "en-EN";
    using LQATrackerConfig = UI::LQATrackerConfig;

    // A language and a country: "pt-BR".
    struct Locale {
        std::string languageCode = "en";
        std::string localeCode = "EN";
        std::vector<std::string> aliases;

        Locale() = default;
        explicit Locale(std::string_view id);
        std::string ToString() const { return languageCode + "-" + localeCode; }
        bool operator==(const Locale& other) const {
            return languageCode == other.languageCode && localeCode == other.localeCode;
        }
    };

    // Where the table of a locale lies. Files are texts in the resources.
    struct LocalizationData {
        std::string id;
        Locale locale;
        std::string localizationFile;
        std::string localizationMetaFile;
        std::string assetBundle; // with its fonts
        std::string lqaTrackerSheet;
        GridlyTools::LocaleConfig gridlyConfig;
    };

    struct LoadedLocalization {
        std::string dataId;
        std::string localeId;
        std::optional<Localization> localization;
        std::optional<LocalizationMeta> localizationMeta;
    };
    using Loaded = std::shared_ptr<LoadedLocalization>;

    struct LocaleParameters {
        std::string translation;
        LocalizationMeta::Parameters parameters;
        bool found = false;

        // Puts values in the places of their names: "{count} of {all}".
        std::string InsertArguments(const ContentTable& args) const;
    };

    static LocaleParameters GetLocalization(std::string_view key);
    static std::string Localize(std::string_view key) { return GetLocalization(key).translation; }
    static std::string Localize(std::string_view key, const ContentTable& args) {
        return GetLocalization(key).InsertArguments(args);
    }
    static bool HasLocalization(std::string_view key); // not counting English as fallback
    static bool HasGroup(std::string_view path);
    static std::optional<std::string> GetRandomChildKey(std::string_view path);
    static Engine::Ref<Engine::Font> GetDefaultFont() { return Instance()->m_defaultFont; }

    const std::string& CurrentLocale() const { return m_currentLocale; }
    const std::vector<std::string>& Locales() const { return m_gameLocales; }
    std::vector<Locale> AvailableLocales() const;
    std::vector<const LocalizationData*> AllLocalizations() const;
    LocaleParameters Resolve(std::string_view key) const { return Resolve(m_activeLocalization, key); }

    // Texts that were delivered. They replace those of the same key at once.
    void LoadExternalLocalization(const std::string& filePath);
    void LoadExternalLocalization(Localization table);

    void SetLocale(std::string_view localeId);
    void NextLocale();
    void RefreshLocalization(); // takes the device's language again

    void OnAwake() override;
    void OnDestroy() override;
    void appPaused(bool isPaused) override;

private:
    using Fonts = std::vector<Engine::Ref<Engine::Font>>;

    std::string DetectLocale() const;
    void LoadLocalizations();
    void LoadTables(std::string_view localeId); // that ship, the later ones over the earlier
    Loaded LoadLocalization(const LocalizationData& data) const;
    const LocalizationData* FindData(std::string_view localeId) const; // in the main list
    void SetActiveLocalization(std::string localeId);
    void ChooseLocale(std::size_t index);
    LocaleParameters Resolve(const Loaded& loaded, std::string_view key) const;
    void SetFallbackFonts(const Fonts& fonts);
    Engine::Ref<LocalizationBundle> LoadAssetBundle(const std::string& bundleName);

    Engine::Ref<Engine::Font> m_defaultFont;
    std::vector<LocalizationData> m_externalLocalizations;
    std::vector<LocalizationData> m_localizations; // says which locales there are
    std::vector<LocalizationData> m_additionalLocalizations;
    Fonts m_baseFonts; // that get the letters of a locale as fallbacks
    LQATrackerConfig m_lqaTrackerConfig;
    GridlyTools::ViewConfig m_gridlyConfig;
    std::map<std::string, Loaded, std::less<>> m_loadedLocalizations;
    std::optional<std::vector<Fonts>> m_defaultFallbackFonts; // of the base fonts, as they were at first
    Loaded m_activeLocalization;
    Loaded m_englishLocalization;
    std::string m_loadedAssetBundleName;
    Engine::Ref<LocalizationBundle> m_loadedAssetBundle;
    std::string m_currentLocale;
    std::vector<std::string> m_gameLocales; // that can be chosen by hand
    std::size_t m_currentGameLocale = 0;
    bool m_useEnglishAsFallback = true;
    Engine::Ref<IRuntimeLocalizationProvider> m_runtimeLocalizationProvider;
    Engine::Ref<ILocalizationAssetBundleManager> m_assetBundleManager;

    BOOST_DESCRIBE_CLASS(Localizer, (Behaviour), (), (),
                         (m_defaultFont, m_externalLocalizations, m_localizations, m_additionalLocalizations,
                          m_baseFonts, m_lqaTrackerConfig, m_gridlyConfig, m_gameLocales, m_useEnglishAsFallback))
};
BOOST_DESCRIBE_STRUCT(Localizer::Locale, (), (languageCode, localeCode, aliases))
BOOST_DESCRIBE_STRUCT(Localizer::LocalizationData, (),
                      (id, locale, localizationFile, localizationMetaFile, assetBundle, lqaTrackerSheet, gridlyConfig))

// The fonts that a locale brings.
class LocalizationBundle : public Engine::DataAsset {
public:
    const std::vector<Engine::Ref<Engine::Font>>& FallbackFonts() const { return m_fallbackFonts; }

private:
    std::vector<Engine::Ref<Engine::Font>> m_fallbackFonts;

    BOOST_DESCRIBE_CLASS(LocalizationBundle, (Engine::DataAsset), (), (), (m_fallbackFonts))
};

// Components beside the localiser may take over where tables and fonts come from.
class IRuntimeLocalizationProvider {
public:
    virtual ~IRuntimeLocalizationProvider() = default;
    virtual bool IsEnabled() const = 0;
    virtual Localizer::Loaded LoadLocalization(const Localizer::Locale& locale) = 0;
};
// Loads and unloads the bundle with a locale's fonts in place of the localiser.
class ILocalizationAssetBundleManager {
public:
    virtual ~ILocalizationAssetBundleManager() = default;
    virtual Engine::Ref<LocalizationBundle> LoadAssetBundle(const std::string& bundleName) = 0;
    virtual void UnloadAssetBundle(const std::string& bundleName) = 0;
};

} // namespace Kesmar::UI

template<> struct std::hash<Kesmar::UI::Localizer::Locale> {
    std::size_t operator()(const Kesmar::UI::Localizer::Locale& locale) const {
        return std::hash<std::string>()(locale.languageCode) * 397 ^ std::hash<std::string>()(locale.localeCode);
    }
};
