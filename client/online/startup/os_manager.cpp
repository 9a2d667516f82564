/*
 * Sets the log level, the frame rate, the sleep timeout, multi-touch and the volumes, and frees
 * memory when the system runs short. OnAwake registers for the low memory event and sets the
 * device up, and appPaused does the setup again on return. The memory figures are logged both
 * before and after the freeing, so the two can be compared.
 */
#include "client/online/startup/os_manager.h"

#include "base/text.h"
#include "client/framework/audio/audio_utils.h"
#include "client/framework/localization/formatting.h"
#include "client/framework/platform/build_info.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "engine/app/app.h"
#include "engine/device/device.h"
#include "engine/device/heap.h"
#include "engine/device/screen.h"
#include "engine/input/input.h"

#include <utility>

namespace Dunmere {

using Base::toText;

static std::string Mebibytes(std::int64_t bytes) {
    // One mebibyte is 1 << 20 = 1048576 bytes, so 1572864 bytes give 1.5.
    return Kesmar::Formatting::FormatOneDecimal(float(bytes) / (1 << 20));
}

// No garbage is collected here, and the graphics driver does not tell what it holds: those figures are 0.
void OSManager::LogMemoryUsage() {
    const Engine::Device& device = Engine::device();
    const Engine::HeapMemory heap = Engine::heapMemory();
    Engine::Log::info("Heap used: " + Mebibytes(heap.used) + ", heap size: " + Mebibytes(heap.size) +
                      ", collected memory: " + Mebibytes(0));
    // The device's own totals are printed as they come, without the conversion that the byte
    // counts go through. The heap size serves as the reserved figure.
    Engine::Log::info("Profiler total memory: " + Mebibytes(Engine::Device::usedMemory()) + "/" +
                      toText(device.systemMemory) + ", reserved: " + Mebibytes(heap.size));
    Engine::Log::info("Profiler total GPU memory: " + Mebibytes(0) + "/" + toText(device.graphicsMemory));
}

void OSManager::OnAwake() {
    // A missing BuildInfo counts as a build without cheats. The level is set first, so that it
    // already holds for what the rest of the start logs.
    if (const BuildInfo* build = BuildInfo::Get(); !build || !build->cheats) Engine::Log::setLevel(Engine::Log::Error);
    SingletonBehaviour::OnAwake();
    Engine::App::lowMemory().add(Base::Callback<void()>::of<&OSManager::OnLowMemory>(this));
    SetUpDevice();
}

void OSManager::SetUpDevice() {
    // AudioUtils is looked up when the call runs, not when it is queued.
    const auto updateVolumes = [] { AudioUtils::Instance()->UpdateVolumes(); };
    Kesmar::Invoke(object(), updateVolumes, 0);
    Engine::Screen::frameRate = 60;
    Engine::Screen::sleepTimeout = 180;
    // At the first start the field still has its default, so multi-touch is on.
    Engine::Input::setMultiTouch(m_wasMultiTouchEnabled);
    const Engine::Rect area = Engine::Screen::safeArea();
    Engine::Log::info("Screen safe area: (x:" + toText(area.min.x) + ", y:" + toText(area.min.y) +
                      ", width:" + toText(area.size.x) + ", height:" + toText(area.size.y) + ")");
}

void OSManager::appPaused(bool paused) {
    Engine::Log::info(paused ? "OnApplicationPause: True" : "OnApplicationPause: False");
    m_wasMultiTouchEnabled = Engine::Input::isMultiTouch();
    // Going into the pause changes no device setting; the setup runs on the way back.
    if (!paused) SetUpDevice();
}

// A singleton hears of the end twice: at the quit, and when it is destroyed.
void OSManager::OnShutdown() {
    if (!std::exchange(m_hasQuit, true)) Engine::Log::info("OnApplicationQuit");
}

void OSManager::OnLowMemory() {
    Engine::Log::warning("Low memory!");
    LogMemoryUsage();
    Engine::Log::info("Collecting garbage");
    // The heap is trimmed before the unused assets are unloaded, so the second log shows the
    // effect of both steps together.
    Engine::trimHeap(); // the nearest thing to it
    Engine::Log::info("Unloading unused assets");
    Engine::Resources::unloadUnused();
    LogMemoryUsage();
}

} // namespace Dunmere
