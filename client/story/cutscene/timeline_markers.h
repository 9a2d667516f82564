#pragma once

#include "client/common.h"
#include "client/story/content/cutscene_action_data.h"
#include "client/story/content/dialogue_data.h"
#include "engine/timeline/tracks.h"

#include <string>

namespace Highfold {

// Where an action of the story begins on the root timeline.
class ActionMarker final : public Engine::Marker {
public:
    Ref<CutsceneActionData> Data() const { return m_cutsceneAction; }

private:
    Ref<CutsceneActionData> m_cutsceneAction;

    BOOST_DESCRIBE_CLASS(ActionMarker, (Engine::Marker), (), (), (m_cutsceneAction))
};

// Where a dialogue opens.
class DialogueSignalEmitter final : public Engine::SignalEmitter {
public:
    Ref<DialogueData> Data() const { return m_dialogueData; }

private:
    Ref<DialogueData> m_dialogueData;

    BOOST_DESCRIBE_CLASS(DialogueSignalEmitter, (Engine::SignalEmitter), (), (), (m_dialogueData))
};

// Where an item goes into the journal.
class JournalItemSignalEmitter final : public Engine::SignalEmitter {
public:
    Ref<JournalItemData> Data() const { return m_itemData; }

private:
    Ref<JournalItemData> m_itemData;

    BOOST_DESCRIBE_CLASS(JournalItemSignalEmitter, (Engine::SignalEmitter), (), (), (m_itemData))
};

// A signal track that says which emitters the controller finds on it. `Dialogue` has the journal's items too.
class CutsceneSignalTrack final : public Engine::SignalTrack {
public:
    enum class CutsceneTrackType : int { None = 0, EnfOfAction = 1, Dialogue = 2 };
    BOOST_DESCRIBE_NESTED_ENUM(CutsceneTrackType, None, EnfOfAction, Dialogue)

    CutsceneTrackType TrackType() const { return m_trackType; }

private:
    CutsceneTrackType m_trackType = CutsceneTrackType::None;

    BOOST_DESCRIBE_CLASS(CutsceneSignalTrack, (Engine::SignalTrack), (), (), (m_trackType))
};

// Sets a trigger of the animator on its track's object.
class TriggerAnimationMarker final : public Engine::Marker {
public:
    std::string trigger;

private:
    BOOST_DESCRIBE_CLASS(TriggerAnimationMarker, (Engine::Marker), (trigger), (), ())
};

// Sets the angle of the wheel on its track's object.
class SetAngleMarker final : public Engine::Marker {
public:
    float newAngle = 0;

private:
    BOOST_DESCRIBE_CLASS(SetAngleMarker, (Engine::Marker), (newAngle), (), ())
};

// Beside an animator or a wheel: does what those two markers say.
class TriggerAnimation final : public Engine::Component, public Engine::MarkerListener {
public:
    void markerPassed(Engine::Director& origin, Engine::Marker& marker) override;

private:
    BOOST_DESCRIBE_CLASS(TriggerAnimation, (Engine::Component), (), (), ())
};

} // namespace Highfold
