/*
 * Sets up the game and its server in one process, and relies on the order of its members. The
 * folder comes first because the app and the server both keep their files in it, then the app, the
 * settings, the responder and the listener. The constructor's body runs last, when the listener
 * has an address to give to the game, and only then loads the first scene.
 */
#pragma once

#include "client/online/backend/server_settings.h"
#include "client/type_table.h"
#include "engine/app/app.h"
#include "engine/content/files.h"
#include "engine/device/dialogs.h"
#include "engine/objects/scenes.h"
#include "server/listener.h"
#include "server/responder.h"
#include "support/test_folder.h"

// The game on its way through the title screen, with a server that it talks to over the network.
class ServedApp {
public:
    ServedApp() {
        Dunmere::ServerSettings::UseLocalServer(m_listener.Address());
        Engine::Dialogs::setScript([](const Engine::Dialog&) { return Engine::Dialog::Answer::Confirm; });
        Engine::Scenes::load("Splash");
    }

private:
    const TestFolder m_folder;

public:
    Engine::App app{{.types = clientTypes, .data = m_folder.path()}};

private:
    const Base::Settings::Backend m_settings = Dunmere::ServerSettings::Of(BuildInfo::Environment::Local);
    Server::Responder m_responder{{.stateFolder = m_folder.path(),
                                   .deliveredFolder = Engine::Folders::content() + "/../delivered",
                                   .dataFolder = Engine::Folders::content() + "/server",
                                   .clientId = m_settings.clientId,
                                   .clientSecret = m_settings.clientSecret}};
    // Declared last and so destroyed first: it holds on to nothing that is already gone, as the
    // responder outlives it.
    const Server::Listener m_listener{m_responder, 0};
};
