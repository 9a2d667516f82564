/*
 * Records the log of the running game in memory and in a file, and shows it in a scrolling list
 * with a popup for single entries. HandleLog receives each line once OnAwake has registered it,
 * which happens only in builds with cheats. ShowRows works out from the scroll position which
 * entries are in view and fills a small set of rows with them. ConsoleUI is the button: it takes a
 * picture of the screen before it opens the list, and drops it on closing.
 */
#include "client/devtools/logs/console.h"

#include "client/data/player.h"
#include "client/devtools/logs/log_text.h"
#include "client/framework/views/popup_host.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "core/board/config/level_configuration.h"
#include "engine/content/files.h"
#include "engine/device/screen.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"

#include <cmath>
#include <filesystem>
#include <stdexcept>

namespace Dunmere {

using Engine::Colour;
using Engine::Files;
using Engine::Folders;

static constexpr Colour ErrorRed{1, 0.33f, 0.3f}; // light enough for the dark panel

static Colour LogTypeColor(Engine::Log::Type type) {
    if (type == Engine::Log::Info) return {1, 1, 1};
    return type == Engine::Log::Warning ? Colour{1, 0.92f, 0.016f} : ErrorRed;
}

// The mark comes on top of the length: a longer text cut to 45 characters with " [...]" has 51.
static std::string Shortened(const std::string& text, size_t length, const char* mark) {
    const std::string_view first = FirstCharacters(text, length);
    return first.size() == text.size() ? text : std::string(first) + mark;
}

std::string Console::CACHE_PATH() { return Folders::persistent() + "/gamelog.txt"; }
std::string Console::PREVIOUS_SESSION_CACHE_PATH() { return Folders::persistent() + "/gamelog_previous_session.txt"; }
std::string Console::CACHE_PATH_TEMP() { return Folders::temporaryCache() + "/gamelog_to_send.txt"; }

std::string Console::GetLogString(const Log& log) {
    return Base::isoSeconds(log.timeStamp) + " [" + LogTypeName(log.type) + "]\n\n" + log.message + "\n\n" +
           log.stackTrace;
}

// Capture

void Console::OnAwake() {
    // The first console stays for the run. A later one removes the whole canvas it came with.
    if (*s_instance) return Engine::destroy(getInParents<Engine::Canvas>()->object());
    *s_instance = this;
    if (const BuildInfo* build = BuildInfo::Get(); !build || !build->cheats) return;
    Engine::Log::info("Starting log capture");
    m_scrollRect->valueChanged.add([this](Vector2) { ShowRows(); });
    m_cachePath = CACHE_PATH();
    // Moved away before the listener is added, since HandleLog appends to this path and would
    // otherwise continue the old session's file.
    m_hasPreviousSessionLog = Files::exists(m_cachePath) && Files::rename(m_cachePath, PREVIOUS_SESSION_CACHE_PATH());
    m_sendPreviousSessionLogButton->setActive(m_hasPreviousSessionLog);
    Engine::Log::addListener(Engine::Log::Listener::of<&Console::HandleLog>(this));
}

void Console::OnDestroy() {
    Engine::Log::removeListener(Engine::Log::Listener::of<&Console::HandleLog>(this));
    Behaviour::OnDestroy();
}

void Console::HandleLog(const Engine::Log::Line& line) {
    // Noted before the oldest entry goes, because KeepPlace has to know below whether the entries
    // have moved up by one.
    const bool isFull = m_logs.size() >= MAX_END_LOGS;
    if (isFull) m_logs.pop_front();
    m_logs.push_back({Engine::Time::local(), std::string(line.text), std::string(line.trace), line.type});
    // Opened for each line, so that the file is complete whenever the program dies.
    const bool isWritten = Files::append(m_cachePath, GetLogString(m_logs.back()) + "\n");
    if (m_show) {
        if (isFull) KeepPlace();
        ShowRows();
    } else if (line.type == Engine::Log::Error || line.type == Engine::Log::Assert) {
        // Marks the button only while the list is closed. SetShow takes the mark away when
        // somebody opens it.
        SetHasError(true);
    }
    // Thrown last, so that the entry is in memory and on show even if the file could not be
    // written.
    if (!isWritten) throw std::runtime_error("Cannot write " + m_cachePath);
}

void Console::SetHasError(bool hasError) {
    m_hasError = hasError;
    m_ui->SetError(hasError);
}

// The list

void Console::SetShow(bool show) {
    // Called before m_show is set, so lines logged by it are only stored, and BuildUI shows them
    // with the rest.
    if (show && !m_show) Kesmar::UI::PopupHost::PrintState();
    m_show = show;
    m_listUI->setActive(show);
    m_popup->setActive(false);
    m_panel->Clear();
    m_rows.clear();
    if (!show) return;
    BuildUI();
    SetHasError(false);
}

void Console::BuildUI() {
    m_element->object()->setActive(false);
    ShowRows(); // the list is as long as it will be
    m_scrollRect->setNormalisedPosition(Engine::Axis::Vertical, 0);
    // The position has changed, so the rows are filled again for the entries now in view.
    ShowRows();
    m_sendGameStateButton->setActive(bool(GameScene::Instance()));
    CaptureContext();
}

// Taken once at opening. Without a meta game the level number is 0, without a quest its id is 0.
// The level's file goes without folder and extension: "levels/saga/07.json" gives "07".
void Console::CaptureContext() {
    const auto player = Player::IsInstantiated() ? Player::Instance() : nullptr;
    const bool hasMetaGame = player && player->HasMetaGame();
    m_levelNumber = hasMetaGame ? player->CurrentLevelNumber() : 0;
    const auto quest = hasMetaGame ? player->GetMetaGame()->FirstActiveQuest() : nullptr;
    m_questId = quest ? quest->id : 0;
    const auto level = GameScene::Instance() ? GameScene::Instance()->GameStateManager() : nullptr;
    m_levelFile = level && level->Gamelogic() ? std::filesystem::path(level->LevelConfiguration().name).stem() : "None";
}

// Only what can be seen has rows, because hundreds would take longer than a frame. They are used again for other
// entries when the list moves.
void Console::ShowRows() {
    if (!m_show) return;
    const Ref<Engine::UiRect> list = m_scrollRect->content();
    const float height = m_element->size().y;
    list->setSize(Engine::Axis::Vertical, height * float(m_logs.size()));
    // With rows 20 high, a view of 300 and 130 hidden, the first row is entry 6 and 17 rows fit,
    // so entries 6 to 22 are shown. The limits matter when the list is pulled past an end: above
    // the top counts as 0, and beyond the last entry no rows are left.
    const float hidden = std::max(0.f, list->anchoredPosition().y); // above the view
    m_firstRow = std::min(size_t(hidden / height), m_logs.size());
    const size_t fitting = size_t(m_scrollRect->viewport()->size().y / height) + 2; // one may be cut at either end
    const size_t count = std::min(fitting, m_logs.size() - m_firstRow);
    while (m_rows.size() < count) AddUI();
    for (size_t i = 0; i < m_rows.size(); ++i) {
        // Rows that are not needed are only switched off, and wait for the next call.
        m_rows[i]->object()->setActive(i < count);
        if (i < count) FillRow(i);
    }
}

// The first entry has gone: what is being read stays where it is.
void Console::KeepPlace() {
    const Ref<Engine::UiRect> list = m_scrollRect->content();
    const Vector2 place = list->anchoredPosition();
    // One row less: 130 becomes 110 with rows 20 high, so entry 6, now entry 5, stays where it
    // was. At the top the place remains 0.
    list->setAnchoredPosition({place.x, std::max(0.f, place.y - m_element->size().y)});
}

void Console::AddUI() {
    const auto row = Engine::instantiate(m_element);
    m_panel->Add(row);
    row->get<Engine::Button>()->click.add(
        [this, index = m_rows.size()] { ClickedLog(Log(m_logs[m_firstRow + index])); });
    m_rows.push_back(row);
}

void Console::FillRow(size_t index) {
    const Log& log = m_logs[m_firstRow + index];
    // Placed by its index among all entries, downwards from the top: entry 7 lies at -140 with
    // rows 20 high.
    m_rows[index]->setAnchoredPosition({0, -m_element->size().y * float(m_firstRow + index)});
    const auto label = m_rows[index]->getInChildren<Engine::SdfText>(Engine::See::All);
    label->setColour(LogTypeColor(log.type));
    std::string text = Shortened(log.message, 45, " [...]");
    std::ranges::replace(text, '\n', ' '); // a row has one line
    label->setText(std::move(text));
}

void Console::ClickedLog(const Log& log) {
    // The list gives way to the popup until ClosePopup, and a further click does not replace the
    // entry shown.
    if (m_popup->isActive()) return;
    m_listUI->setActive(false);
    m_popup->setActive(true);
    SetPopupText(log);
}

void Console::SetPopupText(const Log& log) {
    std::string message;
    for (const char c : log.message) {
        message += c;
        if (c == ',') message += ' '; // so that JSON wraps
    }
    const auto label = m_popup->getInChildren<Engine::Text>();
    // The tag keeps the time white, while the rest takes the colour of the log type. The text is
    // cut after the spaces were added, so they count towards the length.
    label->setText("<color=#FFFFFFFF>" + Base::isoSeconds(log.timeStamp) + "</color>\n\n" +
                   Shortened(message, 10'000, "\n[truncated]") + "\n\n" + log.stackTrace);
    label->setColour(LogTypeColor(log.type));
    label->rect()->setAnchoredPosition({}); // from its first line
}

void Console::ClosePopup() {
    m_popup->setActive(false);
    m_listUI->setActive(true);
}

// The button

void ConsoleUI::Toggle() {
    if (!m_console->Show()) return void(Engine::start(this, CoOpen()));
    // The exchange leaves null behind, so GetScreenshot has nothing to read once the console is
    // closed.
    if (m_screenshot) Engine::destroy(std::exchange(m_screenshot, nullptr));
    m_console->SetShow(false);
    m_panel->setActive(false);
    m_buttonText->setText("DBG");
}

Engine::Routine ConsoleUI::CoOpen() {
    // By the end of the frame the picture is complete, and the console is not yet in it. The copy
    // therefore has to come before the panel is switched on.
    co_yield Engine::EndOfFrame();
    if (m_console->Show()) co_return; // pressed twice
    // Small, and left to the graphics until somebody wants it: to read it now would hold up the frame.
    constexpr int Height = 480;
    const Vector2 screen = Engine::Screen::size();
    // Keeps the shape of the screen: 1920 by 1080 becomes 853 by 480.
    const int width = int(std::lrint(screen.x / screen.y * Height));
    m_screenshot = Engine::makeAsset<Engine::RenderTexture>("Screenshot", width, Height);
    m_screenshot->copyScreen();
    m_panel->setActive(true);
    m_console->SetShow(true);
    m_buttonText->setText("X");
}

void ConsoleUI::SetError(bool hasError) {
    const auto image = m_buttonText->getInParents<Engine::Image>();
    if (!image) return; // what quitting systems log comes when the button has gone
    // Only the colour changes; the image keeps its own alpha.
    image->setColour((hasError ? Colour{1, 0, 0} : Colour{1, 1, 1}).withAlpha(image->colour().a));
}

// Copies the picture into a texture that can be encoded, and does so only when asked. Gives
// nullopt when there is no picture.
Console::Jpeg ConsoleUI::GetScreenshot() const {
    if (!m_screenshot) return std::nullopt;
    const auto picture = Engine::makeAsset<Engine::Texture>("Screenshot", m_screenshot->width(), m_screenshot->height(),
                                                            Engine::TextureFormat::Rgb24);
    Engine::destroy(picture); // at the end of the frame
    picture->copyFrom(m_screenshot, {{}, m_screenshot->size()});
    return picture->jpeg(60);
}

} // namespace Dunmere
