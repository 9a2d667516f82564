#pragma once

#include "base/clock.h"
#include "engine/app/app.h"
#include "engine/drawing/assets/texture.h"
#include "engine/input/input.h"
#include "engine/log/log.h"
#include "engine/objects/scenes.h"
#include "engine/objects/transform.h"
#include "support/drawn.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// What was logged since the beginning, and which errors a test has asked about.
class TestLog {
public:
    TestLog();
    ~TestLog(); // fails the test for each error, assertion and exception that it did not ask about

    // Whether a line of that type contains the text.
    bool has(Log::Type type, std::string_view text);
    std::vector<std::string> texts(Log::Type type); // asks about them all
    void clear() { m_lines.clear(); }

private:
    struct Line {
        Log::Type type;
        std::string text, trace;
        bool isExpected;
    };
    void add(const Log::Line& line);
    std::vector<Line> m_lines;
};

// The engine in a test: no window, no sound, a fixed date and a fixed seed. Nothing waits for real time. At its end the
// engine quits, and the test fails when objects are left over or an error was logged that it did not ask about.
class TestApp {
public:
    explicit TestApp(AppOptions options = {});
    explicit TestApp(Drawing drawing) : TestApp(AppOptions{.drawing = drawing}) {}
    ~TestApp();

    void load(std::string_view scene, LoadMode mode = LoadMode::Single); // and steps until it is there
    void step(float seconds = 1 / 60.f);                                 // exactly one frame
    void run(float seconds);                                             // frames of 1/60 s until that much has passed
    void passTime(double seconds) { m_passed += seconds; }               // on the wall clock alone
    void pause(bool paused = true) { m_app->pause(paused); }
    void focus(bool focused) { m_app->focus(focused); }
    void lowMemory() { App::lowMemory().fire(); }
    void quit() { m_app.reset(); }

    std::vector<Drawn> drawn() { return listDrawn(); } // also without drawing
    Ref<Texture> picture();                            // the screen after the last frame

    // Fingers at points of the screen. What they do shows in the next step.
    void press(Vector2 point, int finger = 0) { Input::press(finger, point); }
    void move(Vector2 point, int finger = 0) { Input::move(finger, point); }
    void release(int finger = 0) { Input::release(finger); }
    void tapHastily(Vector2 point); // and two steps
    void tap(Vector2 point);        // the same; in a popup that opens, once that has been seen
    void key(Key key) { Input::press(key); }
    void type(std::string text) { Input::type(std::move(text)); }
    void tapOn(std::string_view path); // the middle of an object in a canvas, and a third step for what answers later

    TestLog& log() { return m_log; }
    template<class T> Ref<T> find() { return Engine::find<T>(); }
    Ref<SceneObject> find(std::string_view path); // "HUD/Panel/Close", active or not

private:
    TestLog m_log;
    const int m_objectsBefore;
    double m_passed = 0;
    std::string m_folder;
    std::unique_ptr<App> m_app;
};

} // namespace Engine
