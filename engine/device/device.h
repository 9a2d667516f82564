#pragma once

#include <cstdint>
#include <string>

namespace Engine {

enum class Platform : int { OSXPlayer = 1, WindowsPlayer = 2, IPhonePlayer = 8, Android = 11 };
enum class Graphics : int { OpenGLES2, OpenGLES3 };

// What the program may know about the device that it runs on.
struct Device {
    Platform platform = Platform::Android; // content is made for it alone, so a desktop counts as one too
    Graphics graphics = Graphics::OpenGLES3;
    std::string version; // of the app
    std::string appId = "com.highfold.match3";
    std::string language, country; // "en", "US"; empty when the device does not say it
    std::string model, operatingSystem;
    int systemMemory = 0, graphicsMemory = 0; // MiB
    bool isDevelopment = false;

    std::string languageName() const; // "English"
    static std::int64_t usedMemory(); // by this program, in bytes
};

// The facts of this run. A test may change them.
Device& device();

} // namespace Engine
