/*
 * Lets timeline tracks drive speech bubbles and subtitles. Each track makes a TextMixer, which
 * keeps the track's clips of its own type and, when posed, lets the clip at the play head set up
 * the bound object or hides that object. A clip's Setup runs again on each such pose, so it must
 * bear repetition.
 */
#include "client/story/cutscene/text_tracks.h"

#include "client/story/content/dialogue_data.h"

#include <vector>

namespace Highfold {

namespace {

// Shows the first clip that lies around the play head.
template<class Clip, class Target> class TextMixer final : public Engine::Mixer {
public:
    explicit TextMixer(const Engine::Track& track) {
        for (const Ref<Engine::TimelineClip>& clip : track.clips) {
            if (const auto own = Engine::as<Clip>(clip)) m_clips.push_back(own);
        }
    }

    void pose(double time, const Ref<Engine::SceneObject>& bound) override {
        const auto target = bound->get<Target>();
        if (!target) return;
        for (const Ref<Clip>& clip : m_clips) {
            // Both ends are exclusive: a clip from 2 to 5 is not shown at exactly 2 or 5. Where
            // clips overlap, the earlier one in the track's list wins.
            if (clip->start < time && time < clip->end()) return clip->Setup(*target);
        }
        Clip::Hide(*target);
    }

private:
    std::vector<Ref<Clip>> m_clips;
};

} // namespace

// A clip is set up in every frame, and its words need looking up only once.
static void ShowWords(Kesmar::UI::LocalizedSdfText& label, const std::string& words) {
    const std::string key = DialogueData::DIALOGUES_LOC_GROUP + ("/" + words);
    if (label.LocalizationKey() != key) label.setText(key);
}

void SpeechBubbleClip::Setup(SpeechBubble& bubble) const {
    bubble.object()->setActive(true);
    ShowWords(*bubble.Text(), Text);
    bubble.SetSize(BubbleWidth, BubbleHeight);
    bubble.Side = Side;
    // Places the bubble at once with its new side, without waiting for its own late update.
    bubble.FollowTarget();
}

void SubtitleClip::Setup(Subtitle& subtitle) const {
    subtitle.object()->setActive(true);
    ShowWords(*subtitle.Text(), Text);
}

std::unique_ptr<Engine::Mixer> SpeechBubbleTrack::makeMixer() const {
    return std::make_unique<TextMixer<SpeechBubbleClip, SpeechBubble>>(*this);
}

std::unique_ptr<Engine::Mixer> SubtitleTrack::makeMixer() const {
    return std::make_unique<TextMixer<SubtitleClip, Subtitle>>(*this);
}

} // namespace Highfold
