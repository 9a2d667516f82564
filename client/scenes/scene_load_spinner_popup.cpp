#include "client/scenes/scene_load_spinner_popup.h"

#include "client/data/player.h"
#include "client/framework/support/transform_extensions.h"
#include "client/framework/tasks/co.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/time_manager.h"
#include "client/framework/views/popup_host.h"
#include "core/meta/config/master_configuration.h"
#include "engine/input/event_system.h"
#include "engine/math/random.h"

#include <algorithm>

namespace Dunmere {

using Kesmar::UI::PopupHost;

static void SetEventSystemActive(bool active) {
    if (const auto events = Engine::EventSystem::current()) events->object()->setActive(active);
}

Ref<SceneLoadSpinnerPopup> SceneLoadSpinnerPopup::ShowBefore(std::string_view sceneName) {
    const auto spinner = PopupHost::Instantiate<SceneLoadSpinnerPopup>("Loading scene...");
    if (!spinner) return nullptr;
    Engine::keep(spinner->object());
    spinner->Initialize(sceneName);
    return spinner;
}

void SceneLoadSpinnerPopup::AllowTouches() { SetEventSystemActive(true); }

void SceneLoadSpinnerPopup::Adopt(Ref<Popup> popup) {
    const auto spinner = Engine::find<SceneLoadSpinnerPopup>();
    if (!popup || !spinner) return;

    const Ref<Engine::UiRect> rect = Engine::as<Engine::UiRect>(popup->transform());
    rect->setParent(spinner->transform(), Engine::Keep::Local);
    rect->setLocalScale({1, 1, 1});
    Kesmar::FillParent(rect);
    const int layer = spinner->object()->layer();
    popup->object()->setLayer(layer);
    for (int i = 0; i < rect->childCount(); ++i) rect->child(i)->object()->setLayer(layer);
    AllowTouches();
}

void SceneLoadSpinnerPopup::Initialize(std::string_view sceneName) {
    const bool showsMaren = Player::Instance()->MasterConfig()->economyConfig.showMarenExpression;
    const bool isBeforeLevel = sceneName == "Game";
    m_character->object()->setActive(showsMaren && isBeforeLevel);
    m_hint->object()->setActive(showsMaren && isBeforeLevel);
    m_hint->setSprite(m_hints.at(std::size_t(Engine::Random::range(0, int(m_hints.size())))));
    m_background->get<Engine::Image>()->setColour(showsMaren ? Engine::Colour() : Engine::Colour{0, 0, 0});
}

void SceneLoadSpinnerPopup::OnAwake() {
    SpinnerPopup::OnAwake();
    SetEventSystemActive(false);
    // The canvas follows the camera, so the camera must not follow the canvas.
    m_camera->transform()->setParent(nullptr, Engine::Keep::Local);
    Engine::keep(m_camera->object());
}

void SceneLoadSpinnerPopup::OnStart() {
    Kesmar::ForceRefreshLayout(Engine::as<Engine::UiRect>(transform()));
    object()->setActive(false);
    const auto activate = [self = object()] {
        if (self) self->setActive(true);
    };
    Kesmar::Invoke(PopupHost::Instance()->object(), activate, 0);
}

// Here, so that the screen takes touches again however the popup ends.
void SceneLoadSpinnerPopup::OnDestroy() {
    if (PopupHost::IsInstantiated() && PopupHost::Instance()->Camera() == m_camera)
        PopupHost::Instance()->ResetCamera();
    DestroyObject(m_camera);
    SetEventSystemActive(true);
    SpinnerPopup::OnDestroy();
}

// Sorting holds only within one camera. So the popups borrow this one while a critical popup must lie above the loading
// screen, and while they have none: then they would all lie above it.
void SceneLoadSpinnerPopup::lateUpdate() {
    PlaceCharacter();
    const auto host = PopupHost::Instance();
    const bool mustShow = std::ranges::any_of(host->GetAllOpen(), [this](const Ref<Popup>& popup) {
        return popup.get() == this ||
               (popup && popup->canvas && popup->canvas->sortingLayer() == PopupHost::CriticalLayer);
    });
    if (mustShow || !host->Camera()) {
        host->SetCamera(m_camera);
    } else if (host->Camera() == m_camera) {
        host->ResetCamera();
    }
}

// Half faded, her layers would show through each other. She comes and goes beside the screen while the others fade.
void SceneLoadSpinnerPopup::PlaceCharacter() {
    const Vector2 anchor(m_scenery->alpha / 2, 0);
    Engine::as<Engine::UiRect>(m_character->transform())->setAnchors(anchor, anchor);
}

Tween SceneLoadSpinnerPopup::Fade(float from, float to) {
    Engine::Tweens::cancelAll(m_scenery->object());
    m_scenery->alpha = from;
    return Tween::alpha(m_scenery, to, 0.25f)
        .ease(Ease::InOutSine)
        .on(Kesmar::Managers::TimeManager::Instance()->DefaultClock());
}

Task SceneLoadSpinnerPopup::CoAppear() {
    co_yield Co::Wait(Fade(0, 1));
    if (!exists() || IsDisappearing()) co_return;
    m_camera->clears = true;
    co_yield nullptr;
    OnAppeared();
}

Task SceneLoadSpinnerPopup::CoDisappear() {
    co_yield nullptr; // the new scene's first frames are its longest
    co_yield nullptr;
    m_camera->clears = false;
    co_yield nullptr;
    co_yield Co::Wait(Fade(1, 0));
    OnDisappeared();
}

} // namespace Dunmere
