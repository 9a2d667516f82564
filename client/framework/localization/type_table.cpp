/*
 * Gathers the components and data assets of localisation that can be created into one table of
 * types for the engine; the abstract TextColors is not among them.
 */
#include "client/type_table.h"

#include "client/framework/localization/localized_element.h"
#include "client/framework/localization/localized_text.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/localization/system_font.h"

const Engine::Types frameworkLocalizationTypes = {
    Engine::type<Kesmar::FallbackFontText>(),       Engine::type<Kesmar::SystemFont>(),
    Engine::type<Kesmar::UI::LocalizationBundle>(), Engine::type<Kesmar::UI::LocalizationScreenshots>(),
    Engine::type<Kesmar::UI::LocalizedSdfText>(),   Engine::type<Kesmar::UI::LocalizedText>(),
    Engine::type<Kesmar::UI::Localizer>(),
};
