#pragma once

#include "client/common.h"
#include "client/framework/tasks/coroutine.h"
#include "client/framework/views/ui_view.h"
#include "engine/loop/per_run.h"

#include <memory>
#include <string>

namespace Engine {
class RawImage;
}
namespace Kesmar {
class BlurRawImage;
}

namespace Dunmere {

// What quests ask of the story before and after their levels. The story itself plays through its actions, so this only
// tells whether a quest has a tutorial: it shows nothing, and its tasks are none.
class CutsceneHandler : public Kesmar::UI::UIView {
public:
    enum class CutsceneType : int { QuestIntro = 0, QuestOutro = 1 };
    struct ObjectLinks {
        Ref<Engine::RawImage> normalBackground, blurredBackground;
        Ref<Kesmar::BlurRawImage> textureBlurring;
    };

    static Ref<CutsceneHandler> Instance() { return *s_instance; } // that of the world, or none
    static std::string GetPlayerCharacterId(const Quest&) { return "CHR_Player"; }

    void OnAwake() override;
    bool IsBlurringReady() const;
    // `lockObject`: for whom it happens
    void ShowBlurredBackground(Ref<Engine::Object> /*lockObject*/) {}
    Running PlayQuestCutscene(CutsceneType type, const Quest& quest, bool fadeBackground, bool showHud, bool& hasFTUE,
                              Ref<Engine::Object> lockObject);
    Running Hide(Ref<Engine::Object> /*lockObject*/, bool /*showHud*/) { return nullptr; }

private:
    ObjectLinks m_objectLinks;

    static inline Engine::PerRun<Ref<CutsceneHandler>> s_instance;

    BOOST_DESCRIBE_CLASS(CutsceneHandler, (Kesmar::UI::UIView), (), (), (m_objectLinks))
};
BOOST_DESCRIBE_STRUCT(CutsceneHandler::ObjectLinks, (), (normalBackground, blurredBackground, textureBlurring))

} // namespace Dunmere
