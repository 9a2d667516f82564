#pragma once

#include "client/common.h"
#include "client/story/cutscene/cutscene_controller.h"
#include "client/story/cutscene/typewriter.h"

namespace Highfold {

// Holds the cutscene while its text is typed. A typewriter types once, so it serves one line.
class DialogueBubble final : public Engine::Component {
public:
    void enable() override {
        m_cutscene->Pause();
        m_textAnimation->OnFinished.add(Listener());
    }
    void disable() override {
        if (m_textAnimation) m_textAnimation->OnFinished.remove(Listener());
    }

private:
    Dunmere::Typewriter::FinishedDelegate Listener() {
        return Dunmere::Typewriter::FinishedDelegate::of<&DialogueBubble::HandleFinished>(this);
    }
    void HandleFinished() {
        m_textAnimation->OnFinished.remove(Listener());
        m_cutscene->Resume();
    }

    Ref<Dunmere::Typewriter> m_textAnimation;
    Ref<CutsceneController> m_cutscene;

    BOOST_DESCRIBE_CLASS(DialogueBubble, (Engine::Component), (), (), (m_textAnimation, m_cutscene))
};

} // namespace Highfold
