/*
 * Fills the handler's table of actions: its Init adds the scripts to its own object, and each
 * script enters its operations there by event name.
 */
#include "client/framework/audio/audio_script.h"

#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/audio/music_handler.h"

#include <stdexcept>

void AudioScriptHandler::Init() {
    object()->add<MusicHandler>()->Init(this);
    object()->add<UIAudioHandler>()->Init(this);
}

void AudioScript::Init(Engine::Ref<AudioScriptHandler> handler) {
    // Has to come before MapActions, which reaches the table through this handler.
    m_audioScriptHandler = handler;
    MapActions();
}

void AudioScript::Enter(std::string name, AudioScriptHandler::Action action) {
    // try_emplace keeps an existing action, so a second one under the same name throws instead of
    // replacing it.
    const auto [entry, isNew] = MappedActions().try_emplace(std::move(name), std::move(action));
    if (!isNew) throw std::logic_error("There is already an action for " + entry->first);
}

void UIAudioHandler::OnButtonClick(const ButtonAudioEventArgs& args) {
    using Sound = Dunmere::BasicButton::ButtonSound;
    // Boosters say themselves whether they were chosen.
    if (args.SourceSceneObject && args.SourceSceneObject->name() == "PreGameBoosterView(Clone)") return;
    const auto audio = AudioWrappers::Core::AudioWrapper::Instance();
    if (args.ButtonSound == Sound::DefaultClick) audio->PostEvent("SFX/UI/Select");
    if (args.ButtonSound == Sound::BackClick) audio->PostEvent("SFX/UI/Back");
}
