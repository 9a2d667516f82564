/*
 * Holds one dialogue as a list of lines, which name their texts, characters and pictures by string
 * keys. The asset carries the bundled lines, and a remote dialogue can be set over them at run
 * time; the choice between the two is made at each call of Dialugue(). The Boost.Describe lists
 * make fields and enumerators known by name to generic code, so a new field must be added there as
 * well.
 */
#pragma once

#include "client/story/content/dialogue_emotion_data.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Highfold {

// A dialogue of the story, known by the name of its asset. Lines that the backend delivers go before those that ship.
class DialogueData : public Engine::DataAsset {
public:
    // The explicit numbers keep each value the same when the names are reordered.
    enum class CharacterSide : std::int32_t { Left = 0, Right = 1 };
    enum class CharacterNameStyle : std::int32_t { Visible = 0, Hidden = 1, Alias = 2, CustomAlias = 3 };
    using CharacterEmotion = DialogueEmotionData::CharacterEmotion;

    static constexpr const char* CHARACTERS_LOC_GROUP = "CHARACTERS";
    static constexpr const char* SPECIAL_CHARACTERS_LOC_GROUP = "SPECIAL";
    static constexpr const char* DIALOGUES_LOC_GROUP = "DIALOGUES";
    static constexpr const char* CUSTOM_ALIASES_GROUP = "CUSTOM_ALIASES";
    // A whole key, built from the first two groups above, so it must change along with them.
    static constexpr const char* ALIAS_CHARACTER_KEY = "CHARACTERS/SPECIAL/alias";

    // An empty string means that the line has no such part, which is what the Has methods test.
    struct DialogueLine {
        std::string text; // its key in the group "DIALOGUES"
        std::string character;
        CharacterNameStyle nameStyle = CharacterNameStyle::Visible;
        CharacterSide characterSide = CharacterSide::Left;
        CharacterEmotion emotion = CharacterEmotion::Natural_1;
        std::string customEmotion;
        std::string secondCharacter; // who stands opposite
        CharacterEmotion secondCharacterEmotion = CharacterEmotion::Natural_1;
        std::string secondCharacterCustomEmotion;
        std::string referenceImageName, featuredImageName;

        bool HasText() const { return !text.empty(); }
        bool HasCharacter() const { return !character.empty(); }
        bool HasSecondCharacter() const { return !secondCharacter.empty(); }
        bool HasReferenceImage() const { return !referenceImageName.empty(); }
        bool HasFeaturedImage() const { return !featuredImageName.empty(); }
        // The brackets join "/" and the name into a std::string first, since two C strings cannot
        // be added. An empty character still gives "CHARACTERS/", so ask HasCharacter() before.
        std::string CharacterLocKey() const { return CHARACTERS_LOC_GROUP + ("/" + character); }
        std::string TextLocKey() const { return DIALOGUES_LOC_GROUP + ("/" + text); }
        void SetTextLocKey(std::string_view key); // with its group or without
    };
    struct Dialogue {
        std::vector<DialogueLine> lines;

        DialogueLine& GetOrCreateLine(int index); // throws std::out_of_range below 0
        std::string GetHash() const;
    };

    // The reference points into this asset, and SetRemoteDialogue() can end the life of what it
    // refers to, so do not hold it across that call.
    const Dialogue& Dialugue() const; // the lines to show
    const Dialogue& BundledDialugue() const { return m_dialugue; }
    const std::optional<Dialogue>& RemoteDialogue() const { return m_remoteDialogue; }
    // Passing std::nullopt brings the bundled lines back.
    void SetRemoteDialogue(std::optional<Dialogue> dialogue) { m_remoteDialogue = std::move(dialogue); }

private:
    Dialogue m_dialugue; // spelt as the assets store it
    std::optional<Dialogue> m_remoteDialogue;

    // m_remoteDialogue is not listed, so code that goes by this description sees the bundled lines
    // alone.
    BOOST_DESCRIBE_CLASS(DialogueData, (Engine::DataAsset), (), (), (m_dialugue))
};
// These macros belong at namespace scope, so the nested types are described after the class, by
// their qualified names.
BOOST_DESCRIBE_ENUM(DialogueData::CharacterSide, Left, Right)
BOOST_DESCRIBE_ENUM(DialogueData::CharacterNameStyle, Visible, Hidden, Alias, CustomAlias)
BOOST_DESCRIBE_STRUCT(DialogueData::DialogueLine, (),
                      (text, character, nameStyle, characterSide, emotion, customEmotion, secondCharacter,
                       secondCharacterEmotion, secondCharacterCustomEmotion, referenceImageName, featuredImageName))
BOOST_DESCRIBE_STRUCT(DialogueData::Dialogue, (), (lines))

} // namespace Highfold

// A full specialisation is an ordinary function, so it needs `inline` to stand in a header that
// several source files include.
template<> inline std::vector<Kesmar::FieldMarker> Kesmar::fieldMarkers<Highfold::DialogueData::DialogueLine>() {
    using namespace Highfold;
    // The strings repeat member names, which the compiler does not check: rename a member and its
    // string here together. The custom emotions also name the two sibling fields that they go
    // with.
    return {{"text", DialogueTextKeyAttribute()},
            {"character", CharacterKeyAttribute()},
            {"customEmotion", CustomEmotionAttribute{"emotion", "character"}},
            {"secondCharacter", CharacterKeyAttribute()},
            {"secondCharacterCustomEmotion", CustomEmotionAttribute{"secondCharacterEmotion", "secondCharacter"}},
            {"referenceImageName", ReferenceImageAttribute()},
            {"featuredImageName", FeaturedImageAttribute()}};
}
