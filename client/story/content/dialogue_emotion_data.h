#pragma once

#include "client/common.h"
#include "client/framework/support/field_markers.h"
#include "engine/content/asset.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Highfold {

// The portraits of one character, one for each face that the story asks of them.
class DialogueEmotionData : public Engine::DataAsset {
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
    struct EmotionConfig {
        CharacterEmotion emotion = CharacterEmotion::Natural_1;
        Ref<Engine::SceneObject> portrait; // a template
        std::string customName;
    };

    // Or none. The name counts only for `Custom`, in any case of letters.
    Ref<Engine::SceneObject> FindEmotionPortrait(CharacterEmotion emotion, std::string_view customName) const;

private:
    std::vector<EmotionConfig> m_emotions;

    BOOST_DESCRIBE_CLASS(DialogueEmotionData, (Engine::DataAsset), (), (), (m_emotions))
};
BOOST_DESCRIBE_ENUM(DialogueEmotionData::CharacterEmotion, Natural_1, Natural_2, Determined, Nervous, Surprised, Sad,
                    Angry, Excited, Curious, Custom, NoPortrait)
BOOST_DESCRIBE_STRUCT(DialogueEmotionData::EmotionConfig, (), (emotion, portrait, customName))

} // namespace Highfold

template<>
inline std::vector<Kesmar::FieldMarker> Kesmar::fieldMarkers<Highfold::DialogueEmotionData::EmotionConfig>() {
    return {{"customName", Highfold::CustomAttribute{"emotion"}}};
}
