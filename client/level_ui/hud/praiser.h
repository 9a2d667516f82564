#pragma once

#include "client/common.h"
#include "client/framework/components/singleton_behaviour.h"
#include "client/framework/tasks/coroutine.h"
#include "engine/interface/ui_rect.h"
#include "engine/objects/event.h"

#include <vector>

namespace Dunmere {

// A word across the board that springs in, stays for a while and goes.
class Praise : public Kesmar::Behaviour {
public:
    Engine::Event<> PraiseCompleted;
    void CallOnComplete() { PraiseCompleted.fire(); } // for the clips of its template

    virtual Task CoShow(float seconds);

private:
    void Fade(float from, float to, float seconds, Ease ease) const;

    Ref<Engine::UiRect> m_root;                      // springs
    std::vector<Ref<Engine::UiRect>> m_fadeElements; // fade, with all below them
    float m_fadeAmount = 1;                          // how much they show

    BOOST_DESCRIBE_CLASS(Praise, (Kesmar::Behaviour), (CallOnComplete), (), (m_root, m_fadeElements, m_fadeAmount))
};

// Shows one praise at a time; others wait for their turn.
class Praiser : public Kesmar::SingletonBehaviour<Praiser, Kesmar::SingletonScopeScene> {
public:
    enum class PraiseType : int {
        None = 0,
        MovesRefilled = 1,
        ObjectivesCompleted = 2,
        TournamentEnded = 3,
        LevelCompleted = 4,
        WarnSagaLevelEnd = 5,
        WarnTournamentEnd = 6,
        BigWin = 7,
        Reshuffle = 8,
        CardCooldownStarted = 9,
        GridCleared = 10,
        CardCooldownEnded = 11,
        RankUp = 12,
    };
    struct PraiseConfig {
        PraiseType type = PraiseType::None;
        Ref<Praise> blueprint;
    };

    void OnAwake() override;

    Task CoShow(PraiseType type, float seconds); // nothing for a type without a template

    bool IsPraising() const { return m_isPraising; }
    bool IsCompleted() const { return m_isCompleted; }
    void SetIsCompleted(bool isCompleted) { m_isCompleted = isCompleted; }
    PraiseType CurrentPraiseType() const { return m_currentPraiseType; }

private:
    void OnPraiseCompleted() { m_isCompleted = true; }

    std::vector<PraiseConfig> m_praiseConfigs;
    bool m_isPraising = false;
    bool m_isCompleted = false;
    PraiseType m_currentPraiseType = PraiseType::None;

    BOOST_DESCRIBE_CLASS(Praiser, (Kesmar::Behaviour), (), (), (m_praiseConfigs))
};
BOOST_DESCRIBE_ENUM(Praiser::PraiseType, None, MovesRefilled, ObjectivesCompleted, TournamentEnded, LevelCompleted,
                    WarnSagaLevelEnd, WarnTournamentEnd, BigWin, Reshuffle, CardCooldownStarted, GridCleared,
                    CardCooldownEnded, RankUp)
BOOST_DESCRIBE_STRUCT(Praiser::PraiseConfig, (), (type, blueprint))

} // namespace Dunmere
