/*
 * Holds the look of one theme as a data asset and hands it out through `IEventSkin`. Pictures are
 * returned as they are stored, while texts are stored as localization keys and go through
 * `Translate` at each call. The theme ties a skin to its events: the controller compares it with
 * the theme of an event to choose the skin.
 */
#pragma once

#include "client/framework/localization/localization_key.h"
#include "client/services/events/event_interfaces.h"
#include "engine/content/asset.h"

namespace Highfold::Events {

// The pictures and texts of one theme.
class EventSkin : public Engine::DataAsset, public IEventSkin {
public:
    // Compared exactly with an event's theme, and also part of the keys that `TextKey` builds, so
    // a change here affects both.
    std::string EventTheme() const override { return m_eventTheme; }
    void SetSkin(std::string theme) { m_eventTheme = std::move(theme); }

    Ref<Engine::Sprite> Token() const override { return m_token; }
    std::string TokenId() const override { return m_tokenId; }
    Ref<Engine::Sprite> Background() const override { return m_background; }
    Ref<Engine::Sprite> Banner() const override { return m_banner; }
    Ref<Engine::Sprite> PopupBackground() const override { return m_popupBg; }
    Ref<Engine::Sprite> GrandPrizeBanner() const override { return m_grandPrizeBanner; }
    Ref<Engine::Sprite> Mascot() const override { return m_mascot; }
    // Not covered by `Validate`, so a caller must expect none and use `Mascot` instead.
    Ref<Engine::SceneObject> MascotObject() const override { return m_mascotObj; }
    Ref<Engine::Sprite> Badge() const override { return m_badgeImg; }
    Ref<Engine::Sprite> BadgeBackground() const override { return m_bgImg; }
    Ref<Engine::Sprite> TimerImg() const override { return m_timerBg; }
    Ref<Engine::Sprite> HangingBackground() const override { return m_hangingBg; }

    // This and the texts below return the translated words, not the key, and nothing is cached
    // here.
    std::string Title() const override { return Translate(m_title); }
    std::string TokenName() const override { return Translate(m_tokenText); }
    std::string InfoText() const override { return Translate(m_infoText); }
    // The "{0}" is still in the result; the caller puts the points in.
    std::string GuidanceText() const override { return Translate(m_guidanceText); }
    std::string BasicRewardText() const override { return Translate(m_basicRewardTxt); }
    std::string FinalRewardText() const override { return Translate(m_finalRewardTxt); }

    std::string Validate() const override;
    void ValidateSkin() const; // into the log

private:
    static std::string Translate(const LocalizationKey& key);

    std::string m_eventTheme, m_tokenId;
    Ref<Engine::SceneObject> m_mascotObj;
    Ref<Engine::Sprite> m_token, m_mascot, m_background, m_banner, m_popupBg, m_grandPrizeBanner;
    Ref<Engine::Sprite> m_badgeImg, m_timerBg, m_bgImg, m_hangingBg;
    // Keys, not words: `Validate` looks at the key's value and so does not notice a key that lacks
    // a translation.
    LocalizationKey m_title, m_tokenText, m_infoText, m_guidanceText, m_basicRewardTxt, m_finalRewardTxt;

    // Reflection sees only the members named here, so a new field has to be added to the list as
    // well.
    BOOST_DESCRIBE_CLASS(EventSkin, (Engine::DataAsset), (), (),
                         (m_eventTheme, m_token, m_mascotObj, m_mascot, m_background, m_banner, m_popupBg,
                          m_grandPrizeBanner, m_tokenId, m_title, m_tokenText, m_infoText, m_guidanceText,
                          m_basicRewardTxt, m_finalRewardTxt, m_badgeImg, m_timerBg, m_bgImg, m_hangingBg))
};

} // namespace Highfold::Events
