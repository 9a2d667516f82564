/*
 * Gathers the engine's type records for seven audio classes in one constant table.
 */
#include "client/type_table.h"

#include "client/framework/audio/audio_mixer_wrapper.h"
#include "client/framework/audio/audio_script.h"
#include "client/framework/audio/audio_utils.h"
#include "client/framework/audio/middleware_audio_wrapper.h"
#include "client/framework/audio/middleware_event_automator.h"
#include "client/framework/audio/music_handler.h"

// A const object at namespace scope is local to its source file unless an earlier declaration says
// extern, so others reach it only through one.
const Engine::Types frameworkAudioTypes = {
    Engine::type<AudioMixerWrapper>(), Engine::type<AudioScriptHandler>(),     Engine::type<AudioToggle>(),
    Engine::type<AudioUtils>(),        Engine::type<MiddlewareAudioWrapper>(), Engine::type<MiddlewareEventAutomator>(),
    Engine::type<MusicContext>(),
};
