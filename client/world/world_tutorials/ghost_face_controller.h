#pragma once

#include "client/common.h"
#include "client/framework/localization/localized_text.h"
#include "engine/interface/image.h"
#include "engine/loop/routine.h"

#include <string>

namespace Highfold {
class SpeechBubble;
}

namespace Highfold::FTUE {

// What the steps of a tutorial do with the guide. Whoever asks for a sequence runs it. Positions are in the world.
class IGhostFace {
public:
    virtual ~IGhostFace() = default;
    virtual Engine::Routine StartGhostSequence() = 0;
    virtual Engine::Routine MoveGhostSequence(Vector3 position) = 0; // fades out and in again, without its bubble
    virtual Engine::Routine HideGhostSequence() = 0;
    virtual Engine::Routine DisplayTextSequence(std::string text) = 0; // a localisation key
    virtual void SetPosition(Vector3 position) = 0;
};

// The guide: a face with a speech bubble.
class GhostFaceController : public Engine::Component, public IGhostFace {
public:
    Engine::Routine StartGhostSequence() override;
    Engine::Routine MoveGhostSequence(Vector3 position) override;
    Engine::Routine HideGhostSequence() override;
    Engine::Routine DisplayTextSequence(std::string text) override;
    void SetPosition(Vector3 position) override;

    void SetText(const std::string& key);
    void SetAlpha(float value);

private:
    Engine::Routine FadeIn(float seconds);
    Engine::Routine FadeOut(float seconds);

    Ref<Engine::Image> m_image;
    Ref<SpeechBubble> m_bubble;
    bool m_typescriptStyle = false; // the letters come one by one

    BOOST_DESCRIBE_CLASS(GhostFaceController, (Engine::Component), (), (), (m_image, m_bubble, m_typescriptStyle))
};

// A bubble that keeps the text of its template.
class FTUEBubble : public Engine::Component {
public:
    void SetText(const std::string&) {}

private:
    Ref<Kesmar::UI::LocalizedSdfText> m_bubbltText;

    BOOST_DESCRIBE_CLASS(FTUEBubble, (Engine::Component), (), (), (m_bubbltText))
};

} // namespace Highfold::FTUE
