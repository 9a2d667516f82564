/*
 * Fills the controls of the automation HUD, answers them, and writes screenshots for a run. The
 * handlers mostly just store a choice in members that the run shares, such as the current config,
 * the speed and the pause flag. `FillControls` must come first: it brings controls and members
 * into step and starts the repeated statistics. Pausing also lifts the blocker, so that a person
 * can use the game meanwhile. A screenshot hides the controls and holds a lock until its routine
 * has ended.
 */
#include "client/data/player.h"
#include "client/devtools/automation/tessik_automation_hud.h"
#include "client/framework/graphics/screenshot.h"
#include "client/framework/localization/formatting.h"
#include "client/framework/tasks/coroutine_extensions.h"
#include "client/framework/tasks/game_time_manager.h"
#include "client/level/flows/game_flow.h"
#include "client/level/flows/quest_level_flow.h"
#include "client/level/game_scene.h"
#include "client/world/world_scene.h"
#include "engine/content/files.h"
#include "engine/device/device.h"
#include "engine/device/heap.h"
#include "engine/drawing/assets/texture.h"
#include "engine/interface/dropdown.h"
#include "engine/interface/image.h"
#include "engine/interface/toggle.h"
#include "engine/loop/at_end.h"

#include <cstdio>
#include <filesystem>

// What the automation HUD shows, and what a developer can set on it.

namespace Dunmere {

using Kesmar::Formatting;

// `m_moreVisible` begins as true, so the one `ToggleMore` here folds the extra part away.
// `SetSpeed(0)` marks the first speed and takes over its value. Both frame rate clocks start at
// the same moment, before the first statistics.
void TessikAutomationHUD::FillControls() {
    std::vector<std::string> names = {"[Select]"};
    for (const Config& config : m_configs) names.push_back(config.name);
    m_dropdown->setOptions(std::move(names));
    m_toggle->setOn(true);
    m_sendLogToggle->setOn(true);
    SetSpeed(0);
    ToggleMore();
    UpdateInfo();
    m_frameCountStartTime = m_avgFrameCountStartTime = Engine::Time::real();
    Kesmar::InvokeRepeatingRealtime(
        object(), [this] { UpdateStats(); }, 0, 1);
}

void TessikAutomationHUD::ConfigChanged(int index) {
    // Entry 0 is "[Select]" and means no config; entry 3 picks `m_configs[2]`. The pointer leads
    // into the vector, so `m_configs` must not grow or shrink while a config is chosen.
    m_currentConfig = index > 0 && index <= int(m_configs.size()) ? &m_configs[size_t(index - 1)] : nullptr;
    m_dropdown->setIndexQuietly(index);
    if (BlockEvents() && Player::Instance()->HasMetaGame())
        Player::Instance()->GetMetaGame()->SetupEvents(nullptr, false);
}

void TessikAutomationHUD::SetSpeed(int index) {
    if (index < 0 || index >= int(m_speedItems.size())) return;
    const SpeedItem& chosen = m_speedItems[size_t(index)];
    // Comparing addresses marks one item even when two items have the same speed.
    for (const SpeedItem& item : m_speedItems) item.selectedImage->setEnabled(&item == &chosen);
    m_speed = chosen.speed;
    UpdateSpeed();
}

// The clock is only changed while a level scene exists. A speed chosen elsewhere stays in
// `m_speed` and needs another call once a level is there.
void TessikAutomationHUD::UpdateSpeed() {
    if (GameScene::Instance()) GameTimeManager::DefaultClock()->SetTimeScale(float(m_speed));
}

void TessikAutomationHUD::TogglePaused() {
    m_isPaused = !m_isPaused;
    SetTagContent("pauseText", m_isPaused ? "Resume" : "Pause");
    // The blocker is the opposite of the pause: a paused run leaves the game to the person at the
    // device.
    m_blocker->setActive(!m_isPaused);
    if (!m_isPaused) m_isSendingLog = false;
}

void TessikAutomationHUD::ToggleMore() {
    m_moreVisible = !m_moreVisible;
    SetTagContent("moreVisible", m_moreVisible);
}

void TessikAutomationHUD::SetMetaGameOperationValidationEnabled(bool enabled) {
    m_validateMetaGameOperationsToggle->setOn(enabled);
}

void TessikAutomationHUD::ToggleMetaGameOperationValidation(bool enabled) {
    m_validateMetaGameOperations = enabled;
    DropShadowCopy(); // it may have missed operations
}

// In a level the text is the level's file name without its folders, otherwise the player's level
// and first active quest, with 0 for no quest. Without a meta game the text is emptied, so nothing
// old stays.
void TessikAutomationHUD::UpdateInfo() {
    const auto player = Player::Instance();
    std::string text;
    if (GameScene::Instance()) {
        text = "Level: " + std::filesystem::path(LevelName()).filename().string();
    } else if (player->HasMetaGame()) {
        const auto quest = player->GetMetaGame()->FirstActiveQuest();
        text = "Level " + std::to_string(player->CurrentLevelNumber()) + ", Quest " +
               std::to_string(quest ? quest->id : 0);
    }
    SetTagContent("infoText", text);
}

void TessikAutomationHUD::UpdateStats() {
    const double now = Engine::Time::real();
    // Frames divided by seconds: 30 frames in half a second give 60. With no time passed it gives
    // 0 instead of dividing by zero.
    const auto rate = [now](std::int64_t frames, double since) {
        return Formatting::FormatOneDecimal(now > since ? float(double(frames) / (now - since)) : 0);
    };
    const std::string fps = "FPS: " + rate(m_frameCount, m_frameCountStartTime) +
                            "\nAvg: " + rate(m_frameCountAvg, m_avgFrameCountStartTime);
    // Only the short count starts again; the average runs on from `FillControls`. This comes
    // before the return below, so that hidden statistics still close their interval and the first
    // rate after unfolding is a current one.
    m_frameCount = 0;
    m_frameCountStartTime = now;
    if (!m_moreVisible) return;

    const auto megabytes = [](std::int64_t bytes) { return Formatting::FormatOneDecimal(float(bytes) / (1 << 20)); };
    SetTagContent("runTimeText", "Run time: " + Formatting::FormatCountdown(m_timeElapsed * Base::Second));
    SetTagContent("fpsText", fps);
    SetTagContent("memoryText", "Heap:\t" + megabytes(Engine::heapMemory().used) + "\nTotal:\t" +
                                    megabytes(Engine::Device::usedMemory()) + "\nGPU:\t" +
                                    megabytes(Engine::Texture::gpuMemory()));
}

void TessikAutomationHUD::TakeScreenshot(TessikScreenshotType type, float delay, int number) {
    const auto isDue = [due = Engine::Time::now() + double(delay)] { return Engine::Time::now() >= due; };
    TakeScreenshot(type, isDue, number);
}

Engine::Routine TessikAutomationHUD::CoTakeScreenshot(TessikScreenshotType type, std::function<bool()> delayFunc,
                                                      int number) {
    // Pictures may overlap. Each adds a lock, and only the end of the last one brings the controls
    // back, so none of them catches the controls of another.
    m_screenshotLocks += 1;
    m_uiRoot->setActive(false);
    const Engine::AtEnd unlock = [this] {
        if (--m_screenshotLocks == 0 && m_uiRoot) m_uiRoot->setActive(true);
    };
    while (delayFunc && !delayFunc()) co_yield Engine::NextFrame();

    const auto player = Player::Instance();
    const auto world = type == TessikScreenshotType::WorldScene ? WorldScene::GameFlow() : nullptr;
    const auto group = world ? world->GetLevelFlow<QuestGroupFlow>() : nullptr;
    // In the world scene the running quest group names the quest; otherwise it is the one from
    // `SetActiveQuest`.
    const int questId = group ? group->GetQuest().id : m_activeQuestId;
    const Quest* quest = player->MasterConfig()->progressionConfig.TryFindQuest(questId);
    // The comparison relies on the order of the enum's numbers: `LevelComplete` and all larger
    // ones count as after the level, where the player's level number is taken one lower. With
    // level 12, chapter 3, quest 45, `LevelComplete` and number 1 the name is
    // "/0011_03_00045_40_01.jpg".
    const bool isAfterLevel = type >= TessikScreenshotType::LevelComplete && quest && quest->LevelCount() > 0;
    char name[80];
    std::snprintf(name, sizeof name, "/%04d_%02d_%05d_%02d_%02d.jpg",
                  player->CurrentLevelNumber() - (isAfterLevel ? 1 : 0), player->CurrentChapterId(), questId, int(type),
                  number);
    const std::string folder = Engine::Folders::persistent() + "/TessikScreenshots";
    Engine::Files::makeFolders(folder);
    const std::string path = folder + name;
    co_yield Screenshot::CoTakeScreenshot(path, false, false);
    co_yield Engine::NextFrame();
    co_yield Engine::NextFrame();
}

} // namespace Dunmere
