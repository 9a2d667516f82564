/*
 * Picks a character's portrait for an emotion; the first matching entry wins, and a miss gives
 * null without a log.
 */
#include "client/story/content/dialogue_emotion_data.h"

#include "base/text.h"

namespace Highfold {

Ref<Engine::SceneObject> DialogueEmotionData::FindEmotionPortrait(CharacterEmotion emotion,
                                                                  std::string_view customName) const {
    if (emotion == CharacterEmotion::NoPortrait) return nullptr;
    // `Custom` with an empty name is compared by emotion instead, and so gives the first entry
    // marked `Custom`.
    const bool isByName = emotion == CharacterEmotion::Custom && !customName.empty();
    for (const EmotionConfig& entry : m_emotions) {
        if (isByName ? Base::equalIgnoringCase(entry.customName, customName) : entry.emotion == emotion)
            return entry.portrait;
    }
    return nullptr;
}

} // namespace Highfold
