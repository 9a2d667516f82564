/*
 * Shows sheets made from templates and handles their touches apart from the scene. `open` adds a
 * sheet to the end of a shared list and takes the input from the app; `step` gives the first touch
 * and the back key to the newest sheet only. `close` takes a sheet off the list, and the next run
 * of `step` to find the list empty gives the input back.
 */
#include "engine/device/system_sheet.h"

#include "engine/content/assets.h"
#include "engine/input/input.h"
#include "engine/interface/afterimage.h"
#include "engine/interface/canvas.h"
#include "engine/loop/per_run.h"
#include "engine/loop/wait.h"
#include "engine/sound/sound_events.h"
#include "engine/text/text.h"

#include <stdexcept>

namespace Engine {

static PerRun<std::vector<Ref<SystemSheet>>> openSheets; // the newest stands last

Ref<SystemSheet> SystemSheet::open(std::string_view name) {
    const auto original = Assets::get<SystemSheet>("/templates/system/" + std::string(name));
    if (!original) {
        Log::error("The device cannot show its " + std::string(name));
        return nullptr;
    }
    const Ref<SystemSheet> sheet = instantiate(original);
    sheet->setName(std::string(name));
    keep(sheet->object());
    // One above the newest, so that it is drawn over it: above a sheet with order 100 it gets 101.
    if (const Ref<SystemSheet> below = openSheets->empty() ? nullptr : openSheets->back()) {
        sheet->get<Canvas>()->setSortingOrder(below->get<Canvas>()->sortingOrder() + 1);
    }
    openSheets->push_back(sheet);
    // Set at once, without waiting for `step`, so that the app gets no input in the meantime.
    Input::setTakenBySystem(true);
    play(sheet->m_openSound);
    Engine::start(sheet, sheet->beSeen());
    return sheet;
}

Routine SystemSheet::beSeen() {
    co_yield NextFrame(); // the frame that opens it may take long, and shows it only at its end
    co_yield RealSeconds(SecondsUntilSeen);
    m_isSeen = true;
}

void SystemSheet::play(const std::string& sound) {
    if (const auto events = SoundEvents::current(); events && !sound.empty()) events->post({.event = sound});
}

void SystemSheet::close() {
    std::erase(*openSheets, Ref(this));
    // The afterimage is taken from the canvas, so this must come before `destroy`.
    Afterimage::leave(*get<Canvas>());
    destroy(object());
}

Ref<SceneObject> SystemSheet::part(std::string_view path) const {
    const Ref<Transform> child = transform()->child(path);
    if (!child) throw std::logic_error(name() + " has no " + std::string(path));
    return child->object();
}

void SystemSheet::setText(std::string_view path, std::string text) {
    const Ref<SceneObject> shown = part(path);
    shown->setActive(!text.empty());
    // The part may just have been hidden, so the search has to include inactive objects.
    shown->getInChildren<SdfText>(See::All)->setText(std::move(text));
}

void SystemSheet::setButton(std::string_view path, std::string label, std::function<void()> pressed) {
    setText(path, std::move(label));
    onPress(path, std::move(pressed));
}

void SystemSheet::onPress(std::string_view path, std::function<void()> pressed) {
    part(path)->get<Button>()->click.add([self = Ref(this), pressed = std::move(pressed)] {
        // Closes first, so that a sheet opened by `pressed` is stacked on what remains, not on
        // this one.
        self->close();
        pressed();
    });
}

void SystemSheet::update() {
    if (eachFrame) eachFrame();
}

Ref<Button> SystemSheet::buttonAt(Vector2 point) const {
    for (const Ref<Button>& button : getAllInChildren<Button>()) {
        const auto rect = as<UiRect>(button->transform());
        const auto local = rect->fromScreen(point);
        // Where buttons overlap, the first one found wins.
        if (local && rect->rect().contains(*local)) return button;
    }
    return nullptr;
}

void SystemSheet::hold(Ref<Button> button) {
    // The old button gets its size back first, so at most one is shrunk. Null only lets go.
    if (m_held) m_held->transform()->setLocalScale({1, 1, 1});
    m_held = button;
    if (m_held) m_held->transform()->setLocalScale({0.95f, 0.95f, 1});
}

void SystemSheet::step() {
    // Drops sheets that were destroyed without `close`.
    std::erase_if(*openSheets, [](const Ref<SystemSheet>& sheet) { return !sheet; });
    if (!openSheets->empty()) {
        SystemSheet& sheet = *openSheets->back();
        Ref<Button> pressed = Input::wentDownForSystem(Key::Back) ? sheet.m_backButton : nullptr;
        if (!Input::touchesForSystem().empty()) {
            const Touch& touch = Input::touchesForSystem().front();
            // Until the sheet has been seen no button is found, so a touch meant for what lay
            // beneath holds nothing and presses nothing when it ends.
            const Ref<Button> under = sheet.m_isSeen ? sheet.buttonAt(touch.position) : nullptr;
            if (touch.phase == TouchPhase::Ended && under && under == sheet.m_held) pressed = under;
            if (touch.phase == TouchPhase::Began) {
                sheet.hold(under);
                if (under) play(sheet.m_pressSound);
            }
            // Must follow the comparison with `m_held` above, or no touch would ever press.
            if (touch.isOver()) sheet.hold(nullptr);
        }
        // The press may close this sheet or open another, so the list is looked at afresh below.
        if (pressed) pressed->submit();
    }
    Input::setTakenBySystem(!openSheets->empty());
}

} // namespace Engine
