/*
 * Checks how a Localizer is filled, asked and switched, and how texts, fonts and views follow it.
 * The fixture makes the device German before a Localizer exists, since the first one made takes
 * its language from there. After that read() merges JSON tables into it, while SetLocale,
 * NextLocale or a pause of the app can change the language. LocalizationChanged tells the others,
 * and the fixture counts it in changes.
 */
#include "client/framework/localization/localized_text.h"
#include "client/framework/platform/kesmar_config.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/framework/views/text_tags.h"
#include "client/framework/views/ui_view.h"
#include "client/type_table.h"
#include "engine/content/assets.h"
#include "engine/device/device.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;
using Engine::Log::Error;
using Engine::Log::Warning;
using UI::LocalizedSdfText;
using UI::LocalizedText;
using UI::Localizer;

namespace {
struct Localizers : ::testing::Test {
    Engine::TestApp app{{.types = {&frameworkTypes}, .content = "tests/client/content"}};
    int changes = 0;

    Localizers() {
        *KesmarConfig::cheats = true;
        Engine::device().language = "de";
        // Registered before there is a Localizer, so that the signal it sends while waking is
        // counted too.
        Signals::Register<KesmarEvents::LocalizationChanged>([this] { ++changes; });
    }
    void read(const char* text) { Localizer::Instance()->LoadExternalLocalization(UI::Localization(text)); }
};
} // namespace

TEST_F(Localizers, MergeTheirTables) {
    // A text that wakes first makes the localiser, which tells everybody while it wakes itself.
    const auto text = Engine::make<Engine::UiRect>("text")->add<LocalizedSdfText>();
    text->setText("ENERGY/full");
    EXPECT_EQ(text->text(), "Voll");
    EXPECT_EQ(changes, 1);

    // A key missing in German falls back to English, as only does; one found nowhere comes back in
    // braces, and so does the name of a group. title/old gives the text of old, although title is
    // a text and no group. A doubled slash is not reduced to one.
    const std::pair<const char*, const char*> cases[] = {
        {"title", "Titel"},
        {"old", "Alt"},
        {"only", "English"},
        {"none", "{none}"},
        {"ENERGY", "{ENERGY}"},
        {"title/old", "Alt"},
        {"ENERGY/more/b", "{ENERGY/more/b}"},
        {"ENERGY//full", "{ENERGY//full}"},
    };
    for (const auto& [key, translation] : cases) EXPECT_EQ(Localizer::Localize(key), translation);
    // This is the first warning because the keys asked before it have German texts; the order of
    // the cases matters here.
    EXPECT_EQ(app.log().texts(Warning).front(), "LOCALIZATION KEY MISSING OR EMPTY: only");
    EXPECT_EQ(Localizer::GetLocalization("title").parameters.characterSizeFactor, 0.5f);
    // HasLocalization does not count the English fallback: only has a text through Localize but is
    // not found here.
    EXPECT_TRUE(Localizer::HasLocalization("ENERGY/more/b") && !Localizer::HasLocalization("only"));
    EXPECT_TRUE(Localizer::HasGroup("ENERGY/more") && Localizer::HasGroup(" ") && !Localizer::HasGroup("title"));
    // The result is a full key, not just the last part. The child is random, so the 12 characters
    // of the group's path are compared.
    EXPECT_EQ(Localizer::GetRandomChildKey("ENERGY/more")->substr(0, 12), "ENERGY/more/");
    EXPECT_FALSE(Localizer::GetRandomChildKey("none"));
    // One value after the other, also in what was put in before.
    EXPECT_EQ(Localizer::Localize("ENERGY/left", {{"count", "{all}"}, {"all", 5}}), "5 von 5");

    // The table is merged into the German one: full gets a new text, and more turns from a group
    // into a text. Its former children are then found in English alone.
    read(R"({ "localeId": "de-DE", "strings": { "ENERGY": { "full": "Randvoll", "more": "weg" } } })");
    EXPECT_EQ(text->text(), "Randvoll");
    EXPECT_EQ(Localizer::Localize("ENERGY/more"), "weg");
    EXPECT_EQ(Localizer::Localize("ENERGY/more/a"), "A"); // in English
    read(R"({ "strings": { "only": "Only" } })");
    EXPECT_EQ(Localizer::Localize("only"), "Only");
    // It was 1 before the two reads, so one of them sent the signal and the other did not.
    EXPECT_EQ(changes, 2);
    // A no-break space and an ideographic space count as empty, so the text falls back to the one
    // read just before.
    read(R"({ "localeId": "de-DE", "strings": { "only": "\u00a0\u3000" } })");
    EXPECT_EQ(Localizer::Localize("only"), "Only");
    EXPECT_THROW(read("[]"), Base::JsonError);
    // A string is taken as the path of a file. One that cannot be loaded is logged, whereas JSON
    // of the wrong shape throws.
    Localizer::Instance()->LoadExternalLocalization(std::string("/none"));
    EXPECT_TRUE(app.log().has(Error, "Failed to load external localization: /none"));
    EXPECT_TRUE(app.log().has(Warning, "LOCALIZATION KEY MISSING OR EMPTY: ENERGY/more/a"));
    EXPECT_TRUE(app.log().has(Warning, "LOCALIZATION KEY MISSING OR EMPTY: only"));
}

TEST_F(Localizers, ChangeTheLanguage) {
    // Made while the device is still German, which is the first of the three changes counted
    // below; going to English and back to German are the others.
    const auto localizer = Localizer::Instance();
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"en", "US", "en-EN"}, {"ja", "JP", "en-EN"}, {"", "", "en-EN"}, {"de", "AT", "de-DE"}};
    for (const auto& [language, country, locale] : cases) {
        Engine::device().language = language;
        Engine::device().country = country;
        // Coming back from a pause makes the Localizer look at the device again. The language
        // alone decides: Austria gets de-DE, and an unknown or empty language gets en-EN.
        app.pause();
        app.pause(false);
        EXPECT_EQ(localizer->CurrentLocale(), locale);
    }
    EXPECT_EQ(changes, 3); // two of them changed nothing

    localizer->SetLocale("en-EN");
    EXPECT_EQ(Localizer::Localize("title"), "Title");
    localizer->SetLocale("xx-XX");
    EXPECT_TRUE(app.log().has(Warning, "There is no locale xx-XX"));
    // The unknown locale left en-EN in place, so the next one is German.
    localizer->NextLocale();
    EXPECT_EQ(Localizer::Localize("title"), "Titel");
    localizer->NextLocale();
    EXPECT_TRUE(app.log().has(Error, "Failed to load localization: texts/broken"));
    // With a table that failed to load there is no English fallback either, though English has
    // this key.
    EXPECT_EQ(Localizer::Localize("title"), "{title}");
    EXPECT_TRUE(app.log().has(Error, "Localization error: "));
}

TEST_F(Localizers, HaveAllTablesOfALanguageThatComesLater) {
    Engine::device().language = "en";
    read(R"({ "localeId": "de-DE", "strings": { "title": "Neu" } })"); // delivered to somebody who played in German
    Localizer::Instance()->SetLocale("de-DE");
    // The first two texts come from the game's own German table, the last from the delivered one.
    // Had the delivered table passed for the whole language, old and full would be missing.
    EXPECT_EQ(Localizer::Localize("old") + Localizer::Localize("ENERGY/full") + Localizer::Localize("title"),
              "AltVollNeu");
}

// Where a locale's fonts lie, when it has any.
struct FontBundles : Engine::Component, UI::ILocalizationAssetBundleManager {
    Engine::Ref<UI::LocalizationBundle> LoadAssetBundle(const std::string& name) override {
        return Engine::Assets::get<UI::LocalizationBundle>("/data/" + name);
    }
    void UnloadAssetBundle(const std::string& name) override { unloaded += name; }
    // Names are appended, so a second unloading would show as well.
    std::string unloaded;

    BOOST_DESCRIBE_CLASS(FontBundles, (Engine::Component), (), (), ())
};

TEST_F(Localizers, BringTheFontsOfALanguage) {
    const Engine::Types types = {Engine::type<FontBundles>()};
    // Has to come before the template is read: the FontBundles asked for below is not added here,
    // so the template must be able to make one.
    Engine::addTypes(types);
    const auto localizer =
        Engine::instantiate(Engine::Assets::get<Engine::SceneObject>("/templates/FontLocalizer"))->get<Localizer>();
    const auto letters = Engine::Assets::get<Engine::Font>("/data/Letters");
    const auto fallbacks = [&] {
        std::string names;
        for (const auto& font : letters->fallbacks()) names += font->name() + " ";
        return names;
    };
    EXPECT_EQ(fallbacks(), "Signs Umlauts ");
    localizer->SetLocale("en-EN");
    // Umlauts came with the German bundle and leaves with it, while Signs stays in both languages.
    EXPECT_EQ(fallbacks(), "Signs ");
    EXPECT_EQ(localizer->get<FontBundles>()->unloaded, "GermanFonts");
}

TEST_F(Localizers, KeepTextsUpToDate) {
    const auto view = Engine::instantiate(Engine::Resources::blueprint("Texts"))->get<UI::UIView>();
    const auto plain = view->transform()->child("Plain")->get<LocalizedText>();
    const auto sdf = view->transform()->child("Sdf")->get<LocalizedSdfText>();
    EXPECT_EQ(plain->text() + ", " + sdf->text(), "1 von 9, 1 von 9");
    view->SetContent(ContentTable{{"count", 3}, {"all", "title"}});
    // An argument that is itself a key is translated, so title becomes Titel in the second text.
    EXPECT_EQ(plain->text() + ", " + sdf->text(), "1 von 9, 3 von Titel");
    Localizer::Instance()->SetLocale("en-EN");
    // The language change builds both texts again, including the translated argument. The 3 shows
    // in the plain text only now; its 9 stays.
    EXPECT_EQ(plain->text() + ", " + sdf->text(), "3 of 9, 3 of Title");

    plain->setText("title");
    sdf->setText("title");
    EXPECT_EQ(plain->text() + sdf->text(), "TitleTitle");
    // An empty key gives an empty text, not a pair of braces.
    plain->setText("");
    sdf->setText("");
    EXPECT_EQ(plain->text() + sdf->text(), "");
    sdf->SetArgument("none", 1);
    EXPECT_TRUE(app.log().has(Error, "LocalizedText: Invalid argument name: none"));

    view->SetContent(ContentTable{{"time", 90 * Base::Minute}});
    // A time span is cut to its largest unit, so 90 minutes show as 1h.
    EXPECT_EQ(view->transform()->child("Time")->get<Engine::SdfText>()->text(), "1h");
}
