#pragma once

#include "client/common.h"
#include "client/framework/localization/localized_text.h"
#include "client/framework/views/ui_view.h"
#include "client/story/cutscene/speech_bubble.h"
#include "engine/timeline/timeline.h"

#include <memory>
#include <string>

namespace Highfold {

// What a speech bubble says for a while.
class SpeechBubbleClip final : public Engine::TimelineClip {
public:
    std::string Text; // its key in the group "DIALOGUES"
    float BubbleWidth = 250, BubbleHeight = 100;
    SpeechBubble::FlippingSide Side = SpeechBubble::FlippingSide::Adaptive;

    void Setup(SpeechBubble& bubble) const;
    static void Hide(SpeechBubble& bubble) { bubble.object()->setActive(false); }

private:
    BOOST_DESCRIBE_CLASS(SpeechBubbleClip, (Engine::TimelineClip), (Text, BubbleWidth, BubbleHeight, Side), (), ())
};

// A track of `SpeechBubbleClip`s for the bubble on its object, which is hidden between them.
class SpeechBubbleTrack final : public Engine::Track {
public:
    std::unique_ptr<Engine::Mixer> makeMixer() const override;

private:
    BOOST_DESCRIBE_CLASS(SpeechBubbleTrack, (Engine::Track), (), (), ())
};

// A line of text at the foot of a cutscene.
class Subtitle : public Kesmar::UI::UIView {
public:
    Ref<Kesmar::UI::LocalizedSdfText> Text() const { return m_text; }

private:
    Ref<Kesmar::UI::LocalizedSdfText> m_text;

    BOOST_DESCRIBE_CLASS(Subtitle, (Kesmar::UI::UIView), (), (), (m_text))
};

// What a subtitle says for a while.
class SubtitleClip final : public Engine::TimelineClip {
public:
    std::string Text; // its key in the group "DIALOGUES"

    void Setup(Subtitle& subtitle) const;
    static void Hide(Subtitle& subtitle) { subtitle.object()->setActive(false); }

private:
    BOOST_DESCRIBE_CLASS(SubtitleClip, (Engine::TimelineClip), (Text), (), ())
};

// A track of `SubtitleClip`s for the subtitle on its object, which is hidden between them.
class SubtitleTrack final : public Engine::Track {
public:
    std::unique_ptr<Engine::Mixer> makeMixer() const override;

private:
    BOOST_DESCRIBE_CLASS(SubtitleTrack, (Engine::Track), (), (), ())
};

} // namespace Highfold
