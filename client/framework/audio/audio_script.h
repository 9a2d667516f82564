#pragma once

#include "client/framework/audio/audio_event_args.h"
#include "client/framework/support/value.h"
#include "engine/objects/scene_object.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

// Holds what the audio scripts do when an event of their own comes, instead of a sound.
class AudioScriptHandler : public Engine::Component {
public:
    using Action = std::function<void(const Kesmar::Value& args)>;
    using Actions = std::map<std::string, Action, std::less<>>;

    void Init(); // adds every script to this object
    Actions& MappedActions() { return m_mappedActions; }

private:
    Actions m_mappedActions;

    BOOST_DESCRIBE_CLASS(AudioScriptHandler, (Engine::Component), (), (), ())
};

// Base of components that answer audio events with code. Each enters its actions in the handler, by event name.
class AudioScript : public Engine::Component {
public:
    void Init(Engine::Ref<AudioScriptHandler> handler);

protected:
    virtual void MapActions() = 0;
    AudioScriptHandler::Actions& MappedActions() const { return m_audioScriptHandler->MappedActions(); }

    // What an operation of this script does with arguments of class T. Throws when the name is taken.
    template<class Script, class T>
    void MapAction(void (Script::*operation)(const T&), std::string name = std::string(Base::shortTypeName<T>()));

private:
    void Enter(std::string name, AudioScriptHandler::Action action);

    Engine::Ref<AudioScriptHandler> m_audioScriptHandler;

    BOOST_DESCRIBE_CLASS(AudioScript, (Engine::Component), (), (), ())
};

template<class Script, class T> void AudioScript::MapAction(void (Script::*operation)(const T&), std::string name) {
    const Engine::Ref<Script> script = static_cast<Script*>(this);
    Enter(std::move(name), [script, operation](const Kesmar::Value& args) {
        const auto given = std::dynamic_pointer_cast<T>(args.As<std::shared_ptr<AudioEventArgs>>());
        if (!given) throw Kesmar::InvalidCast("Arguments are no " + std::string(Base::shortTypeName<T>()));
        ((*script).*operation)(*given);
    });
}

// The sounds of buttons.
class UIAudioHandler : public AudioScript {
public:
    void OnButtonClick(const ButtonAudioEventArgs& args);

protected:
    void MapActions() override { MapAction(&UIAudioHandler::OnButtonClick, "ButtonAudioEvent"); }

private:
    BOOST_DESCRIBE_CLASS(UIAudioHandler, (AudioScript), (), (), ())
};
