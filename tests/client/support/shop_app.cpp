/*
 * Plays the shop by touch, naming its parts by paths under the popup's transform. Taps inside the
 * shop go through touch, which first steps the game until the part is active, so calls can follow
 * one another without waits between them. The popup is looked up anew for each use instead of
 * being kept.
 */
#include "client/support/shop_app.h"

#include "client/scenes/scene_manager.h"
#include "client/world/hud/main_hud.h"
#include "client/world/world_scene.h"
#include "engine/device/store.h"

namespace Dunmere {

ShopApp::ShopApp(TestServer& server, GameOptions options) : SyncedApp(server, std::move(options)) {
    Engine::Store::setScript([](const auto&) { return Engine::Store::Scripted(); });
}

Ref<Highfold::Shop::ShopPopup> ShopApp::shop() { return Kesmar::UI::PopupHost::Get<Highfold::Shop::ShopPopup>(); }

bool ShopApp::shows(std::string_view path) {
    // A closed shop counts as a part that is not shown, so this can be polled before the popup
    // exists.
    const auto part = shop() ? shop()->transform()->child(path) : nullptr;
    return part && part->object()->isActive();
}

void ShopApp::untilShown(std::string_view path) {
    if (!runUntil(*this, [&] { return shows(path); })) throw std::runtime_error("No " + std::string(path) + " comes");
    run(0.4f);
}

void ShopApp::touch(std::string_view path) {
    untilShown(path);
    tapAt(*this, shop(), path);
}

void ShopApp::openShop() {
    tapAt(*this, Highfold::MainHud::Instance()->Coin(), "Body/Button");
    untilShown("Title");
}

void ShopApp::order(const std::string& product) { touch("Front/" + product + "/Buy"); }

void ShopApp::confirm() {
    touch("Success/Bought(Clone)/Confirm");
    ++confirmed;
    step();
}

void ShopApp::receive() {
    confirm();
    untilShown("Title");
}

void ShopApp::closeShop() {
    touch("Safe/Close");
    run(0.5f);
}

void ShopApp::land() {
    SceneManager::LoadScene<WorldScene>({}, {.showSpinner = false});
    step();
    untilSceneStands(*this);
    run(1);
    while (shows("Success")) receive();
    // After a receive the shop's title is showing, but when there was nothing to receive the shop
    // may not be open at all.
    if (shop()) closeShop();
}

} // namespace Dunmere
