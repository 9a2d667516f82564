/*
 * Counts the matches and boosters of a move and shows a text if there were enough of them. OnAwake
 * prepares one inactive effect for each configured chain length, and GamelogicInitialized
 * subscribes to the events of the current engine. OnEvent then counts from MoveStarted to
 * MoveEnded and calls ShowComboVisuals, which picks a text and switches the prepared effect on.
 * Events are ignored until m_endTutorial is set, by OnStart or by the signal.
 */
#include "client/level_ui/hud/combo_visuals.h"

#include "client/framework/audio/audio_wrapper.h"
#include "client/framework/signals/ingame_events.h"
#include "client/framework/signals/tutorial_events.h"
#include "client/level/game_state_manager.h"
#include "client/world/level_tutorials/ftue.h"
#include "core/rules/gamelogic.h"
#include "engine/loop/time.h"

#include <algorithm>

void MatchableComboVisual::Show(const std::string& localizedText) {
    // A second timer is never started while the first one runs, so the older timer cannot cut a
    // newer text short.
    if (object()->isActiveSelf()) return;
    m_comboText->setText(localizedText);
    object()->setActive(true);
    Engine::start(this, HideLater());
    AudioWrappers::Core::AudioWrapper::Post("SFX/UI/ExplosionSmallMagic");
}

Engine::Routine MatchableComboVisual::HideLater() {
    co_yield Engine::Seconds(m_effectDuration);
    object()->setActive(false);
}

void ComboVisuals::OnAwake() {
    Signals::Register<Dunmere::GameEvents::Ingame::GamelogicInitialized, &ComboVisuals::GamelogicInitialized>(this);
    m_random = Core::GameShared::GameRandom(int(Engine::Time::real()));
    auto& all = m_comboDetails->ComboDetail;
    for (auto& details : all) {
        // This lives in the data object behind m_comboDetails and may hold a value from earlier
        // use; -1 means that no text was picked yet.
        details.LastRandom = -1;
        m_maxComboCount = std::max(m_maxComboCount, details.ComboCount);
        const auto effect = Engine::instantiate(details.EffectBlueprint, m_comboParent);
        effect->setActive(false);
        m_comboPool[details.ComboCount] = effect;
    }
    // The first entry is taken as the shortest chain, so the list has to begin with it. The
    // longest is searched for above and may stand anywhere.
    if (!all.empty()) m_minComboCount = all.front().ComboCount;
}

void ComboVisuals::OnStart() {
    m_endTutorial = !Dunmere::FTUE::CurrentLevelHasTutorial();
    if (!m_endTutorial) {
        Signals::Register<Dunmere::GameEvents::Tutorial::EndOfTutorial, &ComboVisuals::EndOfTutorial>(this);
    }
}

void ComboVisuals::OnDestroy() {
    m_subscriptions.clear();
    Behaviour::OnDestroy();
}

void ComboVisuals::EndOfTutorial() {
    m_endTutorial = true;
    Signals::Unregister<Dunmere::GameEvents::Tutorial::EndOfTutorial, &ComboVisuals::EndOfTutorial>(this);
}

// A level that begins anew has a new engine.
void ComboVisuals::GamelogicInitialized(Ref<Dunmere::GameStateManager> manager) {
    using enum EventManager::EventType;
    m_manager = manager;
    // The subscriptions to the former engine go first, or its events would be counted too.
    m_subscriptions.clear();
    for (const auto type : {MoveEnded, MoveStarted, MatchCollected, BoosterTriggered}) {
        m_subscriptions.push_back(manager->Gamelogic()->EventManager().Subscribe(type, this));
    }
}

void ComboVisuals::OnEvent(const EventManager::Event& event) {
    using Core::GameShared::MatchType;
    using Type = EventManager::EventType;
    if (!m_manager || !m_endTutorial) return;
    // A move that decides the level gets no praise, because its MoveEnded is dropped here as well.
    if (m_manager->Gamelogic()->IsLevelFailed() || m_manager->Gamelogic()->IsLevelCompleted()) return;

    switch (event.Type) {
    case Type::MoveStarted:
        m_comboCount = 0;
        break;
    case Type::BoosterTriggered:
        ++m_comboCount;
        break;
    case Type::MatchCollected: {
        const MatchType type = event.Get<const Core::GameShared::MatchFinder::Match*>()->Type();
        if (type != MatchType::None && type != MatchType::BoosterTrigger) ++m_comboCount; // a booster tells of itself
        break;
    }
    case Type::MoveEnded:
        if (m_comboCount >= m_minComboCount) ShowComboVisuals(m_comboCount);
        m_comboCount = 0;
        break;
    default:
        break;
    }
}

void ComboVisuals::ShowComboVisuals(int counter) {
    // Longer chains count as the longest one configured: with lengths 3, 4 and 6, a chain of 8
    // shows the text for 6. A chain of 5 finds no entry and shows nothing.
    const int count = std::min(counter, m_maxComboCount);
    auto& all = m_comboDetails->ComboDetail;
    const auto details = std::ranges::find(all, count, &Highfold::ComboVisualData::ComboDetails::ComboCount);
    if (details == all.end() || details->ComboTexts.empty()) return;

    const int texts = int(details->ComboTexts.size());
    GenericList<int32_t> excluded;
    if (details->LastRandom >= 0) excluded.Add(details->LastRandom);
    // The last text is excluded, so none comes twice in a row: with three texts and a last index
    // of 1, the choice is between 0 and 2. A single text is taken directly, since excluding it
    // would leave nothing to draw from.
    details->LastRandom = texts > 1 ? m_random.GetRandomWithExclusion(0, texts, excluded) : 0;
    // The entry was found in the list from which OnAwake filled the pool, so at() has an effect
    // for this length.
    if (const auto visual = m_comboPool.at(count)->get<MatchableComboVisual>()) {
        visual->Show(details->ComboTexts[std::size_t(details->LastRandom)].Value);
    }
}
