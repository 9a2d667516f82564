/*
 * Runs the game on a private copy of its content, with a backend that answers only when the test
 * says so. The content is written to a temporary folder, shipped and delivered, and then a bundle
 * manager is built with the scripted backend beside it. What the game asks for waits in a queue,
 * and each deliver() or fail() answers the oldest request; delivered bytes reach the game as paths
 * of files in the cache. An answer therefore needs a request that has already been made.
 */
#include "client/support/bundle_app.h"

#include "client/data/bundles/asset_bundle_downloader.h"
#include "client/data/bundles/asset_bundle_manager.h"
#include "client/data/bundles/asset_bundle_policy.h"
#include "client/data/shipping/shipment.h"
#include "client/type_table.h"
#include "engine/content/files.h"

#include <filesystem>
#include <unistd.h>

namespace Dunmere {

using Engine::Files;
using Kesmar::AssetBundleManager;

static std::string download(const std::string& name, std::string_view bytes) {
    const std::string path = Engine::Folders::temporaryCache() + "/" + name;
    Files::write(path, bytes);
    return path;
}

void ScriptedVelcor::logIn() {
    m_isLoggedIn = true;
    m_onLogin.fire();
}

// at() throws on an empty queue, so a test that answers a request nobody made fails at once. The
// request leaves the queue before its callback runs, and one made inside the callback simply joins
// the end.
ScriptedVelcor::Request ScriptedVelcor::take() {
    const Request oldest = requests.at(0);
    requests.pop_front();
    return oldest;
}

// All files of the request are in the cache before the one call that reports them.
void ScriptedVelcor::deliver() {
    const Request request = take();
    Kesmar::AssetPaths paths;
    for (const std::string& name : request.names) {
        paths[name] = download(name, Files::read(BundleContent::delivered() + "/" + name).value());
    }
    request.succeed(paths);
}

void ScriptedVelcor::deliver(const std::string& bytes) {
    const Request request = take();
    Kesmar::AssetPaths paths;
    for (const std::string& name : request.names) paths[name] = download(name, bytes);
    request.succeed(paths);
}

// Both lists of the callback get every name of the request, so it fails as a whole.
void ScriptedVelcor::fail() {
    const Request request = take();
    request.fail(request.names, request.names, "ErrorOther", "No route");
}

// The process id keeps test programs that run side by side apart: process 4711 works in
// bundle-test-4711/content, with the delivered files next to it.
std::string BundleContent::folder() {
    return std::filesystem::temp_directory_path() / ("bundle-test-" + std::to_string(::getpid())) / "content";
}

// Write only below bundles, resources or streaming. The other folders are links, and a write
// through them would change the built content itself.
void BundleContent::write(const std::string& name, std::string_view bytes) {
    const std::filesystem::path path = folder() + "/" + name;
    std::filesystem::create_directories(path.parent_path());
    Files::write(path, bytes);
}

BundleContent::BundleContent() {
    namespace fs = std::filesystem;
    fs::create_directories(folder());
    for (const fs::path& part : fs::directory_iterator(Engine::builtContent)) {
        const fs::path name = part.filename();
        // These two are real copies and can be changed. The rest is linked, which spares copying
        // it, and the game's bundles are left out to make room for the small ones below.
        if (name == "resources" || name == "streaming") {
            fs::copy(part, folder() / name, fs::copy_options::recursive);
        } else if (name != "bundles") {
            fs::create_symlink(part, folder() / name);
        }
    }
    const std::string picture = Files::read(std::string(Engine::builtContent) + "/art/icons/Coins.png").value();
    write("bundles/props/art/Crate.png", picture);
    write("bundles/cutscene_Pier/Sky.png", picture);
    // The three sprites come from the scene's own bundle, from another bundle, and from content
    // outside the bundles.
    write("bundles/cutscene_Pier/Pier.scene.json", R"({"objects": [
        {"name": "Sky", "components": [{"type": "Engine.SpriteRenderer", "sprite": "/bundles/cutscene_Pier/Sky"}]},
        {"name": "Crate", "components": [{"type": "Engine.SpriteRenderer", "sprite": "/bundles/props/art/Crate"}]},
        {"name": "Star", "components": [{"type": "Engine.SpriteRenderer", "sprite": "/art/icons/Stars"}]}]})");
    write("bundles/cutscenes_data/Pier.asset.json", R"({"type": "Dunmere.Data.LocationData", "m_id": "LOC_Pier"})");
}

// Removes the parent, so the delivered files go as well. Links are removed without touching what
// they point to.
BundleContent::~BundleContent() { std::filesystem::remove_all(std::filesystem::path(folder()).parent_path()); }

// BundleContent is the first base, so the folder is filled before TestApp opens it and is removed
// only after TestApp has ended.
BundleApp::BundleApp(Engine::Drawing drawing)
    : TestApp({.types = clientTypes, .content = BundleContent::folder(), .drawing = drawing}) {
    const Shipment shipment;
    shipment.Ship();
    shipment.Deliver(delivered());
    restartManager();
}

void BundleApp::restartManager() {
    // The constructor's call finds no backend yet and has nothing to take down.
    if (velcor) {
        AssetBundleManager::Instance()->DebugUnloadAllBundles();
        AssetBundleManager::Instance()->DestroySingleton();
        step();
    }
    const auto object = Engine::make("AssetBundleManager");
    // Switched off until all its components are on it, so the manager does not come to life
    // without its backend.
    object->setActive(false);
    Engine::keep(object);
    object->add<AssetBundleManager>();
    object->add<Kesmar::AssetBundleDownloader>();
    object->add<AssetBundlePolicy>();
    velcor = object->add<ScriptedVelcor>();
    object->setActive(true);
}

// The login has to make the game ask for the new version at once: deliver() answers the oldest
// request and throws if there is none.
void BundleApp::updateProps() {
    write("bundles/props/Anchor.asset.json", R"({"type": "Dunmere.Data.LocationData"})");
    Shipment().Deliver(delivered());
    velcor->logIn();
    velcor->deliver();
}

} // namespace Dunmere
