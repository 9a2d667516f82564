/*
 * Runs the engine frame by frame at the test's command and turns leftovers into failures. Loading,
 * running and tapping wait by calling step() until their condition holds. TestLog is the first
 * member of TestApp and so is destroyed last: it still hears what is logged while the engine
 * quits, then fails the test for lines that nobody expected.
 */
#include "support/test_app.h"

#include "engine/device/screen.h"
#include "engine/input/event_system.h"
#include "engine/input/screen_point.h"
#include "engine/interface/canvas.h"
#include "engine/loop/time.h"
#include "engine/math/random.h"
#include "engine/objects/world.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace Engine {

TestLog::TestLog() { Log::addListener(Log::Listener::of<&TestLog::add>(this)); }

TestLog::~TestLog() {
    Log::removeListener(Log::Listener::of<&TestLog::add>(this));
    for (const Line& line : m_lines) {
        if (!line.isExpected) ADD_FAILURE() << "In the log: " << line.text << "\n  from " << line.trace;
    }
}

// The game goes on without a text or a sound, but a test does not.
static bool tellsOfMissingContent(std::string_view warning) {
    return warning.starts_with("LOCALIZATION KEY MISSING") || warning.starts_with("There is no sound event");
}

// Information and most warnings count as expected from the start; missing texts and sounds and the
// graver types must be asked about. The strings are copied because the lines are kept until the
// end.
void TestLog::add(const Log::Line& line) {
    const bool isHarmless = line.type == Log::Info || (line.type == Log::Warning && !tellsOfMissingContent(line.text));
    m_lines.push_back({line.type, std::string(line.text), std::string(line.trace), isHarmless});
}

// Goes on after the first match, so one question covers all lines of that type that contain the
// text.
bool TestLog::has(Log::Type type, std::string_view text) {
    bool isFound = false;
    for (Line& line : m_lines) {
        if (line.type == type && line.text.find(text) != line.text.npos) isFound = line.isExpected = true;
    }
    return isFound;
}

std::vector<std::string> TestLog::texts(Log::Type type) {
    std::vector<std::string> texts;
    for (Line& line : m_lines) {
        if (line.type != type) continue;
        line.isExpected = true;
        texts.push_back(line.text);
    }
    return texts;
}

TestApp::TestApp(AppOptions options) : m_objectsBefore(Object::count()) {
    // With Time::real() at 2 and 60 passed by passTime, the clock reads 10:01:02 UTC. The function
    // keeps `this`, so it needs this TestApp to stay where it is.
    options.clock = [this] {
        return Base::Date::of(2024, 3, 5, 10).asUtc() + (Time::real() + m_passed) * Base::Second;
    };
    // The process id keeps apart tests that run at the same time.
    m_folder = std::filesystem::temp_directory_path() / ("engine-test-" + std::to_string(::getpid()));
    // A folder that the caller names is used instead and outlives this object, as the destructor
    // removes only m_folder. A second run can thus continue on the same data.
    if (options.data.empty()) options.data = m_folder;
    options.waitsForBackground = true;
    Screen::set({1334, 750});
    m_app = std::make_unique<App>(std::move(options));
    // Seeded after the App is made, so that numbers drawn while it starts do not shift those of
    // the test.
    Random::seed(1);
}

TestApp::~TestApp() {
    // The App has to go before the objects are counted and the folder is removed. After an earlier
    // quit() this does nothing.
    quit();
    EXPECT_EQ(Object::count(), m_objectsBefore) << "Objects are left over";
    std::filesystem::remove_all(m_folder);
}

void TestApp::load(std::string_view scene, LoadMode mode) {
    const auto load = Scenes::load(scene, mode);
    // ASSERT leaves only this method; the test itself goes on.
    ASSERT_TRUE(load) << "There is no scene " << scene;
    while (!load->isDone()) step();
}

Ref<Texture> TestApp::picture() {
    const auto picture = makeAsset<Texture>("screen", Screen::width(), Screen::height(), TextureFormat::Rgb24);
    picture->copyFrom(nullptr, {{}, Screen::size()});
    return picture;
}

void TestApp::step(float seconds) {
    World::current().destroyDoomed(); // what the test has destroyed since the last frame
    m_app->frame(seconds);
}

void TestApp::run(float seconds) {
    // The small allowance absorbs rounding: 30 frames of 1/60 s may add up to slightly less than
    // 0.5, and run(0.5f) would then take a 31st.
    const double end = Time::real() + double(seconds) - 1e-4;
    while (Time::real() < end) step();
}

// The object must lie within a Canvas. Without a touch camera its world point is already in
// pixels.
static Vector2 onScreen(const SceneObject& object, Vector2 place) {
    const Vector3 point = object.transform()->toWorld().point(place);
    const Ref<Camera> camera = object.getInParents<Canvas>()->touchCamera();
    return Vector2(camera ? camera->worldToScreen(point) : point);
}

void TestApp::tapHastily(Vector2 point) {
    press(point);
    // Press and release get a frame each, so the engine sees the finger down before it is lifted.
    step();
    release();
    step();
}

// What has just opened still grows, and is aimed at anew when it takes presses.
void TestApp::tap(Vector2 point) {
    const std::vector<Ref<SceneObject>> hits = EventSystem::cast(point);
    if (!hits.empty() && !EventSystem::takesPresses(hits.front())) {
        const Ref<SceneObject> target = hits.front();
        const Ref<Camera> camera = target->getInParents<Canvas>()->touchCamera();
        // Kept in the target's own coordinates, because the pixel moves as the target grows. At
        // half scale, 10 pixels from its origin is 20 units, and at full scale the tap lands 20
        // pixels away. If the target vanishes while waiting, the first point is used.
        const Vector2 place = fromScreen(point, camera.get(), *target->transform()).value();
        while (target && !EventSystem::takesPresses(target)) step();
        if (target) point = onScreen(*target, place);
    }
    tapHastily(point);
}

void TestApp::tapOn(std::string_view path) {
    const Ref<SceneObject> object = find(path);
    ASSERT_TRUE(object && object->isActive()) << "Nothing shows at " << path;
    Canvas::updateAll();
    tap(onScreen(*object, as<UiRect>(object->transform())->rect().centre()));
    step();
}

// For "HUD/Panel/Close" it looks among objects without a parent for "HUD", then asks that one for
// "Panel/Close". A root of the right name without such a child does not end the search, so another
// of the same name can still match. The result is null when none does.
Ref<SceneObject> TestApp::find(std::string_view path) {
    const std::string_view first = path.substr(0, path.find('/'));
    Ref<SceneObject> found;
    World::current().visit(See::All, [&](SceneObject& object) {
        if (object.transform()->parent() || object.name() != first) return false;
        const Ref<Transform> child =
            first.size() == path.size() ? object.transform() : object.transform()->child(path.substr(first.size() + 1));
        if (child) found = child->object();
        return bool(found);
    });
    return found;
}

} // namespace Engine
