/*
 * Starts the engine, steps it frame by frame and shuts it down. The constructor takes the data
 * folder, sets the clock and registers the types; run then calls frame until the quit flag is set.
 * Time, clock, folders and the two flags are shared by the whole process, so each run sets them
 * anew. News from the window arrives within a frame, or between frames while the app is paused.
 */
#include "engine/app/app.h"

#include "engine/app/debug_break.h"
#include "engine/app/window.h"
#include "engine/content/files.h"
#include "engine/device/outside.h"
#include "engine/device/preferences.h"
#include "engine/device/screen.h"
#include "engine/device/system_sheet.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/scene/stage.h"
#include "engine/input/event_system.h"
#include "engine/input/input.h"
#include "engine/interface/canvas.h"
#include "engine/log/log.h"
#include "engine/loop/background.h"
#include "engine/loop/per_run.h"
#include "engine/loop/routines.h"
#include "engine/loop/time.h"
#include "engine/math/random.h"
#include "engine/motion/clip_component.h"
#include "engine/motion/tween.h"
#include "engine/objects/scenes.h"
#include "engine/objects/world.h"
#include "engine/sound/sound_events.h"
#include "engine/sound/speakers.h"
#include "engine/timeline/director.h"
#include "engine/web/web_request.h"

#include <chrono>
#include <random>
#include <stdexcept>
#include <thread>

namespace Engine {

static const auto programStart = std::chrono::steady_clock::now();

static bool isAskedToQuit = false;
static bool isAtDebugBreak = false;

void debugBreak() { isAtDebugBreak = true; }

// Runs before the clock is set and the world is made, so a second program that fails here has
// changed none of them. The folder must exist first, as the lock file lies in it.
static Base::Disk::Lock lockDataFolder(const AppOptions& options) {
    const std::string folder = Base::UserFolders::of(options.data).data;
    Base::Disk::makeFolders(folder);
    auto lock = Base::Disk::Lock::tryToTake(folder + "/game.lock");
    if (!lock) throw std::runtime_error("The game is already running.");
    return std::move(*lock);
}

App::App(AppOptions options)
    : m_options(std::move(options)), m_lock(lockDataFolder(m_options)), m_clockBefore(Base::setClock(m_options.clock)),
      m_world(std::make_unique<World>()) {
    Time::s_now = {};
    // The destructor leaves the quit flag set; without this, a second App in the same process
    // would leave run at once.
    isAskedToQuit = isAtDebugBreak = false;
    std::random_device system;
    Random::seed(std::uint64_t(system()) << 32 | system());
    if (m_options.drawing != Drawing::Off) {
        m_window = std::make_unique<Window>(m_options.drawing == Drawing::InMemory);
    }
    Outside::setReal(m_options.drawing == Drawing::Window);
    if (m_options.hasSound) m_speakers = std::make_unique<Speakers>();
    Background::s_isWaitedFor = m_options.waitsForBackground;
    Folders::set(m_options.content.empty() ? builtContent : m_options.content, Base::UserFolders::of(m_options.data));
    addTypes(engineTypes);
    for (const Types* types : m_options.types) addTypes(*types);
}

App::~App() {
    isAskedToQuit = true;
    m_world->tellQuit();
    Preferences::save();
    // Done by hand because members go only after this body, when the clock would already be set
    // back. Preferences are saved before, with whatever the quit hooks changed.
    m_world.reset();
    Base::setClock(m_clockBefore);
    Log::setLevel(Log::Info);
}

void App::frame(float seconds, double realSeconds) {
    World& world = *m_world;
    // While held, the frame returns before any time is added. Only window and input are stepped,
    // as otherwise P could not be noticed.
    if (isAtDebugBreak) {
        if (m_window) m_window->readNews(*this);
        Input::cancelTouches();
        Input::step();
        isAtDebugBreak = !Input::wentDown(Key::P);
        return;
    }

    TimeOfFrame& now = Time::s_now;
    now.frame += 1;
    now.unscaledDelta = seconds;
    now.delta = seconds * now.scale;
    now.scaled += now.delta;
    now.unscaled += seconds;
    now.real += realSeconds;
    // After a pause of 60 seconds in run, real grows by about 60, but audio only by the capped
    // third of a second.
    now.audio += std::exchange(m_wasPaused, false) ? double(seconds) : realSeconds; // it stood still during a pause

    if (m_window) m_window->readNews(*this);
    Log::tellFromOthers();
    Background::finish();
    WebRequest::step();
    Outside::step();
    Scenes::step();
    Input::step();
    SystemSheet::step();
    EventSystem::step();

    world.runStarts();
    world.runUpdates();
    Tweens::stepUnlessDone();
    Routines::step();
    ClipComponent::stepAll();
    Director::stepAll();
    ParticleSystem::step();
    // Objects made during the updates above get their start in this same frame.
    world.runStarts(); // before anything is drawn
    ClipComponent::stepNew();
    world.runLateUpdates();
    SoundEvents::step();
    world.destroyDoomed(); // nothing is drawn beside its successor
    Canvas::updateAll();
    Stage::current().draw();
    Routines::stepEndOfFrame();
    // Takes what was doomed since the first pass, such as by routines at the end of the frame.
    world.destroyDoomed();
    if (m_window) m_window->show();
}

void App::run() {
    using Clock = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;
    // Below three frames a second the game slows down instead of taking a big step: after 2
    // seconds, a frame still gets a third of one, while real time gets both.
    constexpr Seconds Longest(1 / 3.0);
    auto last = Clock::now();
    Time::s_now.real = Seconds(last - programStart).count(); // the player has waited since then
    while (!isAskedToQuit) {
        // Without a window there is no news to wait for, so the frames go on.
        if (m_isPaused && m_window) {
            m_window->waitForNews();
            m_window->readNews(*this);
            continue;
        }
        const auto begin = Clock::now();
        const Seconds passed = begin - last;
        last = begin;
        frame(float(std::min(passed, Longest).count()), passed.count());
        // Counted from the start of the frame, so its work is part of the interval: at 50 frames a
        // second, 5 ms of work leave 15 ms of sleep. A late frame does not sleep at all.
        std::this_thread::sleep_until(begin + Seconds(1.0 / Screen::frameRate));
    }
}

static PerRun<Event<>> lowMemoryEvent;
Event<>& App::lowMemory() { return *lowMemoryEvent; }

void App::quit() { isAskedToQuit = true; }
bool App::isQuitting() { return isAskedToQuit; }

void App::pause(bool paused) {
    if (paused) Input::cancelTouches(); // the device does not tell their end
    // Repeated news ends here, so sound and objects hear only of changes.
    if (std::exchange(m_isPaused, paused) == paused) return;
    m_wasPaused = true;
    if (m_speakers) m_speakers->pauseAll(paused);
    m_world->tellPaused(paused);
    // The system may end a paused app without the destructor ever running.
    if (paused) Preferences::save();
}
void App::focus(bool focused) { m_world->tellFocused(focused); }

} // namespace Engine
