#pragma once

#include "client/framework/tasks/coroutine.h"
#include "client/framework/views/ui_view.h"
#include "engine/loop/per_run.h"

#include <memory>
#include <string>

namespace Core::GameShared {
struct Quest;
}
namespace Engine {
class RawImage;
}
namespace Kesmar {
class BlurRawImage;
}

namespace Dunmere {

// What quests show of the story before and after their levels. They have no scenes of their own: the tasks are none.
class CutsceneHandler : public Kesmar::UI::UIView {
public:
    using Quest = Core::GameShared::Quest;
    using Running = std::shared_ptr<Kesmar::Coroutine>;

    enum class CutsceneType : int { QuestIntro = 0, QuestOutro = 1 };
    struct ObjectLinks {
        Engine::Ref<Engine::RawImage> normalBackground, blurredBackground;
        Engine::Ref<Kesmar::BlurRawImage> textureBlurring;
    };

    static Engine::Ref<CutsceneHandler> Instance() { return *s_instance; } // that of the world, or none
    static std::string GetPlayerCharacterId(const Quest&) { return "CHR_Player"; }

    void OnAwake() override;
    bool IsBlurringReady() const;
    // `lockObject`: for whom it happens
    void ShowBlurredBackground(Engine::Ref<Engine::Object> /*lockObject*/) {}
    Running PlayQuestCutscene(CutsceneType type, const Quest& quest, bool fadeBackground, bool showHud, bool& hasFTUE,
                              Engine::Ref<Engine::Object> lockObject);
    Running Hide(Engine::Ref<Engine::Object> /*lockObject*/, bool /*showHud*/) { return nullptr; }

private:
    ObjectLinks m_objectLinks;

    static inline Engine::PerRun<Engine::Ref<CutsceneHandler>> s_instance;

    BOOST_DESCRIBE_CLASS(CutsceneHandler, (Kesmar::UI::UIView), (), (), (m_objectLinks))
};
BOOST_DESCRIBE_STRUCT(CutsceneHandler::ObjectLinks, (), (normalBackground, blurredBackground, textureBlurring))

} // namespace Dunmere
