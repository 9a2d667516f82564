#include "client/support/newcomer.h"

#include "client/data/configuration/game_data.h"
#include "client/data/player.h"
#include "client/level/game_scene.h"
#include "client/level/game_state_manager.h"
#include "client/level_ui/popups/out_of_energy_popup.h"
#include "client/online/startup/player_login_system.h"
#include "client/playback/game_action_handler.h"
#include "client/scenes/scene_manager.h"
#include "client/story/cutscene/typewriter.h"
#include "client/support/career_app.h"
#include "client/support/pupil.h"
#include "client/support/story_reader.h"
#include "client/world/level_tutorials/ftue.h"
#include "client/world/rewards/reward_popup.h"
#include "client/world/world_scene.h"
#include "core/board/config/consumable_type.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/rules/bot/tessik.h"
#include "engine/device/dialogs.h"
#include "engine/device/screen.h"
#include "engine/interface/button.h"
#include "engine/web/web_request.h"

#include <algorithm>
#include <filesystem>
#include <gtest/gtest.h>
#include <utility>

namespace Dunmere {

using Kesmar::UI::PopupHost;

static bool isBetweenScenes() { return SceneManager::Instance()->IsChangingScene(); }
static bool isLoggedIn() { return PlayerLoginSystem::HasFinished() && Player::Instance()->HasMetaGame(); }

static Ref<GameStateManager> runningGame() {
    const auto scene = GameScene::Instance();
    return scene && scene->GameStateManager()->Gamelogic() ? scene->GameStateManager() : nullptr;
}

static bool isUnderGuide() {
    const auto popup = PopupHost::TopmostPopup();
    return !popup || Engine::as<LevelStartPopup>(popup) || Engine::as<LevelCompletedPopup>(popup);
}

Newcomer::Newcomer(GameOptions options) : m_options(std::move(options)) {
    m_options.isTaught = m_options.hasStory = true;
    m_options.acceptsTerms = false;
    const std::string save = std::exchange(m_options.data, m_folder.path() + "/0");
    if (!save.empty()) std::filesystem::copy(save, m_options.data, std::filesystem::copy_options::recursive);
    start();
}

void Newcomer::start() {
    m_app.emplace(m_options);
    m_ear = {};
    m_runBegan = Base::now();
    for (int frame = 0; frame < 60 * 120 && !isLoggedIn(); ++frame) {
        app().step();
        if (Engine::Dialogs::isOpen() || !PopupHost::Empty()) Newcomer::follow();
    }
    if (!isLoggedIn()) throw std::runtime_error("The player login does not finish after " + m_trail);
}

void Newcomer::restart(Ending ending, double secondsLater) {
    namespace fs = std::filesystem;
    m_options.secondsLater += double((Base::now() - m_runBegan).whole(Base::Second)) + secondsLater;
    if (ending == Ending::Killed) { // neither the disk nor the server gets what quitting would write
        const std::string left = std::exchange(m_options.data, m_folder.path() + "/" + std::to_string(++m_runs));
        fs::copy(left, m_options.data, fs::copy_options::recursive);
        Engine::WebRequest::setServer([](const Engine::WebRequest&) { return std::optional<Engine::WebAnswer>(); });
        m_app.reset();
        fs::remove_all(left);
    }
    m_app.reset();
    m_trail += ending == Ending::Killed ? " | killed" : " | quit";
    start();
}

void Newcomer::playToLevel(int goal, const AtNewStep& atNewStep) {
    m_goal = goal;
    playUntil([&] { return level() >= goal && isAtBoard() && !FTUE::IsRunning(); }, atNewStep);
}

void Newcomer::playUntil(const std::function<bool()>& isDone, const AtNewStep& atNewStep) {
    for (int looks = 0, reached = 0; !testing::Test::HasFatalFailure(); ++looks) {
        if (Engine::App::isQuitting()) restart(Ending::Quit);
        ASSERT_LT(looks, m_patience) << "No way on after " << m_trail;
        if (!isLoggedIn()) { // the session begins anew
            look();
            continue;
        }
        if (std::exchange(reached, level()) != level()) looks = 0;
        if (isDone()) return;

        note();
        SCOPED_TRACE(m_trail);
        if (m_steps.insert(describeStep()).second && atNewStep) {
            atNewStep();
        } else {
            look();
        }
    }
}

void Newcomer::look() {
    follow();
    for (int frame = 0; frame < m_framesALook; ++frame) app().step(0.25f / float(m_framesALook));
    m_ear.listen();
}

int Newcomer::level() { return Player::Instance()->CurrentLevelNumber(); }

bool Newcomer::isAtBoard() {
    const auto game = runningGame();
    if (!game || isBetweenScenes() || !PopupHost::Empty() || FTUE::IsBlocking() || app().isOver()) return false;
    const auto scene = GameScene::Instance();
    return !scene->GameActionHandler()->IsBusy() && !scene->IsInputLocked() && game->IsTurnEnded();
}

void Newcomer::note() {
    const std::string step = describeStep();
    if (!m_trail.ends_with(step)) m_trail = m_trail.substr(m_trail.size() > 600 ? 100 : 0) + " | " + step;
}

std::string Newcomer::describeStep() {
    if (!isLoggedIn()) return "login";
    std::string step = "level " + std::to_string(level());
    if (isBetweenScenes()) return step + " loading";
    step += WorldScene::Instance() ? " world" : runningGame() ? " board" : splashOffersPlay() ? " title" : "";
    if (runningGame() && !app().isOver()) step += " move " + std::to_string(std::min(app().engine().MovesMade(), 3));
    if (StoryReader::isPlaying()) step += " story " + StoryReader::line().substr(0, StoryReader::line().find(':'));
    for (const auto& popup : PopupHost::Instance()->GetAllOpen()) {
        if (popup) step += " " + std::string(popup->type().shortName);
    }
    for (const auto& typed : Engine::findAll<Typewriter>()) {
        if (const auto text = typed->get<Kesmar::UI::LocalizedSdfText>()) step += " " + text->LocalizationKey();
    }
    return Engine::find("FingerTip") ? step + " finger" : step;
}

void Newcomer::follow() {
    if (Engine::Dialogs::isOpen()) return app().tapOn("Dialog/Panel/Buttons/Confirm");
    if (isBetweenScenes()) return;
    if (splashOffersPlay() && PopupHost::Empty()) return app().tap(onScreen(app().find("Cover/Front/Play")));
    if (StoryReader(app()).answer()) return;
    if (const auto tip = Engine::find("FingerTip"); tip && isUnderGuide()) return app().tap(onScreen(tip));
    if (!FTUE::IsHidden() && followLesson(app())) return;
    if (const auto popup = PopupHost::TopmostPopup()) return answer(popup);
    if (isAtBoard()) return actOnBoard();
    if (Engine::find("Guide face")) return app().tap(Engine::Screen::size() * 0.5f);
    if (WorldScene::Instance()) actInWorld();
}

void Newcomer::answer(Ref<Kesmar::UI::Popup> popup) {
    if (Engine::as<LevelStartPopup>(popup)) return tapAt(app(), popup, "Panel/Play");
    if (const auto offer = Engine::as<OutOfMovesPopup>(popup)) {
        const bool canPay = WorldApp::held(ConsumableType::Coins) >= offer->Product()->price->amount;
        return tapAt(app(), popup, canPay ? "Panel/Buy" : "Panel/GiveUp");
    }
    if (popup->transform()->child("Panel/GoOn")) return tapAt(app(), popup, "Panel/GoOn"); // lessons hold the back key
    if (Engine::as<LevelCompletedPopup>(popup)) {
        for (const char* next : {"Stage/Next", "Stage/NextAfterEnd"}) {
            if (below(popup, next)->isActive() && goesStraightOn()) return tapAt(app(), popup, next);
        }
        return app().tap(Engine::Screen::size() * 0.5f);
    }
    if (const auto gift = Engine::as<Highfold::RewardPopup>(popup))
        return app().tap(onScreen(gift->ClaimButton()->object()));
    if (Engine::as<Highfold::OutOfEnergyPopup>(popup)) app().passTime(3600);
    app().key(Engine::Key::Back);
}

bool Newcomer::goesStraightOn() { return level() == m_goal - 1; }

void Newcomer::actInWorld() {
    for (const char* path : {"HUD/Safe/Play/Body/Button", "HUD/Safe/PlayAfterEnd/Body/Button"}) {
        const auto play = app().find(path);
        if (play && play->isActive() && play->get<Engine::Button>()->isInteractable()) return app().tap(onScreen(play));
    }
}

void Newcomer::actOnBoard() {
    const bool isForced = runningGame()->ForcedMove().has_value();
    EXPECT_TRUE(!isForced || FTUE::IsRunning() || FTUE::Instance()->IsSkipping())
        << "Nobody says why only one move counts";
    if (isForced) return make(app().engine().GetSuggestedMove(true).value());
    // The hints do not look at the goals, and whoever follows them alone loses now and then.
    make(std::ranges::max(scoredMoves(), {}, &ScoredMove::first).second);
}

static const Core::GameShared::TessikConfiguration& greedyBot() {
    const auto data = Data::GameData::Get();
    for (int i = 0; i < int(data->tessikConfigs.size()); ++i) {
        if (const auto& bot = data->GetTessikConfiguration(i); bot.name == "greedy") return bot.configuration;
    }
    throw std::runtime_error("There is no greedy bot");
}

std::vector<Newcomer::ScoredMove> Newcomer::scoredMoves() {
    using namespace Core::GameShared;
    const TessikConfiguration& bot = greedyBot();
    Gamelogic& engine = app().engine();
    GridControl& board = engine.GridControl();
    const int yMin = engine.IsSlidingGrid() ? board.VisibleGridMinY() : 0;
    const int yMax = engine.IsSlidingGrid() ? board.VisibleGridMaxY() : board.Grid().Height() - 1;

    MatchFinder matches(&board.Grid());
    MoveFinder finder(&board.Grid(), &matches);
    MoveScorer scorer(engine, bot);
    matches.SetVerticalRange(yMin, yMax);
    finder.SetVerticalRange(yMin, yMax);
    scorer.Update(yMin, yMax);
    GenericList<std::shared_ptr<const MoveFinder::Move>> moves;
    finder.FindAvailableMoves(moves, 1000);

    std::vector<ScoredMove> scored;
    for (const auto& move : moves) {
        if (move->isBoosterMove && move->source != move->target && !bot.canSwapTriggerBoosters) continue;
        ScoredMove& entry = scored.emplace_back(scorer.GetMoveScore(*move), Move());
        entry.second.source = {move->source->X(), move->source->Y()};
        entry.second.target = {move->target->X(), move->target->Y()};
    }
    if (scored.empty()) throw std::runtime_error("The board has no move after " + trail());
    return scored;
}

void Newcomer::make(const Move& move) {
    const Vector2 from = app().on(move.source), to = app().on(move.target);
    if (move.source == move.target) { // a power-up takes one tap, a booster two
        app().tap(to);
        if (move.powerUp == PowerUpType::None) app().tap(to);
        return;
    }
    app().press(from);
    app().step();
    app().move(to);
    app().step();
    app().release();
}

} // namespace Dunmere
