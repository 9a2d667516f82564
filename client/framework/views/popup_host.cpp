/*
 * Makes popups from blueprints and keeps the visible ones in m_visiblePopups, the topmost last.
 * ShowPopup takes the sorting from those below, puts the new one on the stack, runs its Init and
 * lets CoSetSorting give it the host's layer and order. When it closes, Popup calls PopupClosed,
 * which gives the sorting back to the one that is then on top. The static queries go through
 * Stack, which needs an instance of the host.
 */
#include "client/framework/views/popup_host.h"

#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/kesmar_events.h"
#include "client/framework/support/scene_object_extensions.h"
#include "client/framework/support/transform_extensions.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/views/spinner_popup.h"
#include "engine/drawing/scene/camera.h"
#include "engine/input/event_system.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"

#include <algorithm>

namespace Kesmar::UI {

using Engine::Canvas;
using Engine::Ref;

// Drops destroyed popups on each call, then hands out the live list and not a copy. A call can
// therefore shift its elements, which matters to code that is still walking through it.
std::vector<Ref<Popup>>& PopupHost::Stack() {
    auto& stack = Instance()->m_visiblePopups;
    std::erase_if(stack, [](const Ref<Popup>& popup) { return !popup; });
    return stack;
}

bool PopupHost::IsOpen(const Engine::Class& type) {
    return std::ranges::any_of(Stack(), [&](const Ref<Popup>& popup) { return popup->type() == type; });
}

bool PopupHost::Blocking() {
    return std::ranges::any_of(Stack(), [](const Ref<Popup>& popup) { return popup->Blocking(); });
}

void PopupHost::OnAwake() {
    m_transform = Engine::as<Engine::UiRect>(transform());
    transform()->moveLast();
}

Ref<Popup> PopupHost::ShowPopup(const Engine::Class& type, ContentTable content, bool parentIntoStack) {
    // Compares the exact type, so a blueprint of a derived class does not count. Empty entries are
    // skipped here; Validate is what throws on them.
    const auto blueprint = std::ranges::find_if(
        m_popupBlueprints, [&](const Ref<Popup>& popup) { return popup && popup->type() == type; });
    if (blueprint == m_popupBlueprints.end()) {
        Engine::Log::error("No popup blueprint defined for: " + std::string(type.shortName));
        return nullptr;
    }
    // Done only once a blueprint is found, so a failed call leaves the visible popups as they
    // were.
    for (const Ref<Popup>& popup : Stack()) {
        if (popup->canvas && popup->canvas->sortingLayer() != CriticalLayer) popup->canvas->setOwnSorting(false);
    }

    const Ref<Popup> popup = Engine::instantiate(*blueprint);
    popup->canvas = popup->get<Canvas>();
    // A tooltip may go without a canvas, so later steps ask for IsTooltip before they use it.
    if (!popup->IsTooltip() && !popup->canvas) {
        popup->canvas = popup->object()->add<Canvas>();
        popup->object()->add<Engine::Raycaster>();
    }
    if (parentIntoStack) {
        SetUIParent(Engine::as<Engine::UiRect>(popup->transform()), m_transform, true);
        // Comes before Init, so that a popup which the content shows during Init lands above this
        // one and not below it.
        m_visiblePopups.push_back(popup);
    }
    // Init may destroy the popup and still asks exists() afterwards, so the object has to outlast
    // the call.
    const Engine::KeepAlive<Popup> kept = popup;
    popup->Init(this, std::move(content));
    if (!popup) return nullptr; // its content has closed all popups

    // Asked after Init, because the content may have moved the canvas to CriticalLayer, and then
    // the host leaves its sorting alone.
    if (!popup->IsTooltip() && popup->canvas->sortingLayer() != CriticalLayer) {
        RunCoroutine(popup->object(), CoSetSorting(popup->canvas));
    }
    // A popup that has closed itself during Init makes no sound either, but the signal below still
    // goes out.
    if (!popup->IsDisappearing() && !Engine::as<Dunmere::SpinnerPopup>(popup)) { // a wait comes and goes in silence
        if (const auto audio = AudioWrappers::Core::AudioWrapper::Instance()) audio->PostEvent("SFX/UI/PopupOpen");
    }
    Signals::Fire<KesmarEvents::PopupOpened>(popup);
    return popup;
}

// Until the sorting holds, since a popup may still set its own while it appears.
Task PopupHost::CoSetSorting(Ref<Canvas> canvas) {
    while (!canvas->hasOwnSorting() || canvas->sortingLayer() != m_sorting.layer) {
        // Looked up on each round, since another popup may have come on top in the meantime. With
        // A and B on the stack, A is covered and B is not. A popup outside the stack is not found
        // and counts as uncovered.
        const auto place = std::ranges::find(m_visiblePopups, canvas,
                                             [](const Ref<Popup>& popup) { return popup ? popup->canvas : nullptr; });
        const bool isCovered = place != m_visiblePopups.end() && place + 1 != m_visiblePopups.end();
        canvas->setOwnSorting(true);
        canvas->setSortingLayer(m_sorting.layer);
        canvas->setSortingOrder(m_sorting.order);
        if (isCovered) { // it keeps layer and order for when it is the topmost
            canvas->setOwnSorting(false);
            co_return;
        }
        co_yield nullptr;
    }
}

void PopupHost::PopupClosed(Ref<Popup> popup) {
    auto& stack = Stack();
    std::erase(stack, popup);
    // Switching it on is enough, because layer and order were kept. With A below B, closing B
    // leaves A at the back, and A sorts for itself again. This also holds after a popup that was
    // never on the stack: nothing is erased, and the topmost gets back what ShowPopup took.
    if (!stack.empty() && stack.back()->canvas) stack.back()->canvas->setOwnSorting(true);
    Signals::Fire<KesmarEvents::PopupClosed>(popup);
}

void PopupHost::CloseAll() {
    // Walks a copy, as the list may change while popups are destroyed, and one may already be gone
    // when its turn comes.
    const std::vector<Ref<Popup>> popups = Stack();
    for (const Ref<Popup>& popup : popups) {
        if (popup) Engine::destroyNow(popup->object());
    }
    Stack().clear();
}

void PopupHost::SetCamera(Ref<Engine::Camera> camera) {
    if (const auto canvas = getInParents<Canvas>()) canvas->root()->setCamera(camera);
}

Ref<Engine::Camera> PopupHost::Camera() const {
    const auto canvas = getInParents<Canvas>();
    return canvas ? canvas->root()->camera() : nullptr;
}

void PopupHost::ResetCamera() {
    const auto tagged = Engine::findTagged("UICamera");
    const auto camera = tagged ? tagged->get<Engine::Camera>() : Engine::Camera::main();
    // Where no camera is found, the present one stays.
    if (camera) SetCamera(camera);
}

void PopupHost::Validate() const {
    if (std::ranges::find(m_popupBlueprints, Ref<Popup>()) != m_popupBlueprints.end()) {
        throw std::runtime_error("Null popup in PopupHost");
    }
}

void PopupHost::PrintVisiblePopups() {
    Engine::Log::info("PrintVisiblePopups()");
    for (const Ref<Popup>& popup : Stack()) {
        Engine::Log::info("PrintVisiblePopups() popup.name == " + popup->name());
    }
}

void PopupHost::PrintPopupNames() {
    std::string names;
    for (const Ref<Popup>& popup : Instance()->m_popupBlueprints) names += popup->name() + "\n";
    Engine::Log::info(names);
}

static std::string NameOf(const Ref<Engine::Component>& component) { return component ? component->name() : ""; }

// For each enabled button in a popup, casts at its position and lists the hits in order up to the
// button's own. It is clickable if its own hit comes first; if it comes third, the two before it
// are what lies in the way. A disabled button is not cast for, so it has no hits and is not
// clickable.
void PopupHost::PrintState() {
    const auto text = [](const Value& value) { return value.ToText(); };
    std::string state = "Popups:\n";
    for (const Ref<Popup>& popup : Stack()) {
        state += popup->name() + " - appearing: " + text(popup->IsAppearing()) +
                 ", disappearing: " + text(popup->IsDisappearing()) + ", active: " + text(popup->object()->isActive()) +
                 "\n";
    }
    state += "\nUI Buttons:\n";
    for (const auto& button : Engine::findAll<Engine::Button>()) {
        const auto popup = button->getInParents<Popup>();
        if (!popup) continue;
        std::vector<Ref<Engine::SceneObject>> hits;
        if (button->enabled()) {
            const auto canvas = button->getInParents<Canvas>();
            const auto camera = canvas ? canvas->touchCamera() : nullptr;
            const Engine::Vector3 position = button->transform()->position();
            // Without a touch camera the position is used as a screen position as it is.
            hits = Engine::EventSystem::cast(camera ? camera->worldToScreen(position) : position);
        }
        // Looks upwards from the hit, so a label or picture inside the button counts as the
        // button.
        const auto isOwn = [&](const auto& hit) { return hit->template getInParents<Engine::Button>() == button; };
        state += button->name() + " - Popup: " + popup->name() +
                 ", clickable: " + text(!hits.empty() && isOwn(hits.front())) +
                 ", enabled: " + text(button->enabled()) + ", interactable: " + text(button->isInteractable()) + "\n";
        for (const auto& hit : hits) {
            state += "  - Raycast hit: " + hit->name() +
                     ", selectable: " + NameOf(hit->getInParents<Engine::Button>()) +
                     ", popup: " + NameOf(hit->getInParents<Popup>()) + "\n";
            if (isOwn(hit)) break;
        }
    }
    Engine::Log::info(state);
}

} // namespace Kesmar::UI
