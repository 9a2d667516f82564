#pragma once

#include "base/describe.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Highfold {

// The portraits of one character.
// TODO(first version): it is no asset yet, and only names the emotions.
class DialogueEmotionData {
public:
    enum class CharacterEmotion : std::int32_t {
        Natural_1 = 0,
        Natural_2 = 1,
        Determined = 2,
        Nervous = 3,
        Surprised = 4,
        Sad = 5,
        Angry = 6,
        Excited = 7,
        Curious = 8,
        Custom = 99,
        NoPortrait = 100,
    };
};
BOOST_DESCRIBE_ENUM(DialogueEmotionData::CharacterEmotion, Natural_1, Natural_2, Determined, Nervous, Surprised, Sad,
                    Angry, Excited, Curious, Custom, NoPortrait)

// A dialogue of the story.
// TODO(first version): it is no asset yet, and has only the records of a delivered file.
class DialogueData {
public:
    enum class CharacterSide : std::int32_t { Left = 0, Right = 1 };
    enum class CharacterNameStyle : std::int32_t { Visible = 0, Hidden = 1, Alias = 2, CustomAlias = 3 };
    using CharacterEmotion = DialogueEmotionData::CharacterEmotion;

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
    };
    struct Dialogue {
        std::vector<DialogueLine> lines;
    };
};
BOOST_DESCRIBE_ENUM(DialogueData::CharacterSide, Left, Right)
BOOST_DESCRIBE_ENUM(DialogueData::CharacterNameStyle, Visible, Hidden, Alias, CustomAlias)
BOOST_DESCRIBE_STRUCT(DialogueData::DialogueLine, (),
                      (text, character, nameStyle, characterSide, emotion, customEmotion, secondCharacter,
                       secondCharacterEmotion, secondCharacterCustomEmotion, referenceImageName, featuredImageName))
BOOST_DESCRIBE_STRUCT(DialogueData::Dialogue, (), (lines))

} // namespace Highfold
