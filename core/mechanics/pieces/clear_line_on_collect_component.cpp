/*
 * Sends up to four arms out from a piece, one cell further in each step, until the range, the
 * blocked arms or the edges of the board end them. Configuration or a tile descriptor chooses the
 * direction before play. StartActivation rewinds the distance, and Step then has to be called
 * until it answers true. In damage mode a surviving piece queues itself in OnDamaged, and the
 * PreGameplayMove event resets it for another activation; otherwise the piece is collected after
 * its activation.
 */
#include "core/mechanics/pieces/clear_line_on_collect_component.h"

#include "core/board/config/tile_descriptor.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/board/runtime/primitive_hashtable.h"
#include "core/rules/gamelogic.h"
#include "core/rules/grid_action_handler.h"

namespace Core::GameShared {

static constexpr const char* EFFECT_RANGE_CONFIG_KEY = "effectRange";
static constexpr const char* EFFECT_DIRECTION_CONFIG_KEY = "effectDirection";
static constexpr const char* ACTIVATE_ON_DAMAGE_CONFIG_KEY = "activateOnDamage";

using Direction = EffectDirection;

// With None stored, neither RunsHorizontally nor RunsVertically would hold, so Step would end at
// once without hitting a cell.
void ClearLineOnCollectComponent::SetEffectDirection(Direction direction) {
    m_effectDirection = direction == Direction::None ? Direction::Up : direction;
}

void ClearLineOnCollectComponent::SetInstanceConfig(const CoreConfiguration&, const PrimitiveHashtable& config) {
    if (config.Has(EFFECT_DIRECTION_CONFIG_KEY)) {
        SetEffectDirection(
            PortableCompatibility::StringToEnum<Direction>(config.GetString(EFFECT_DIRECTION_CONFIG_KEY)));
    }
    // Without this key the range stays negative, and Step skips its range test.
    if (config.Has(EFFECT_RANGE_CONFIG_KEY)) m_effectRange = config.GetCount(EFFECT_RANGE_CONFIG_KEY);
    if (config.Has(ACTIVATE_ON_DAMAGE_CONFIG_KEY))
        m_shouldActivateOnDamage = config.GetBool(ACTIVATE_ON_DAMAGE_CONFIG_KEY);
    if (config.Has("activationDelay")) m_delay = ActivationDelay(config.GetSteps("activationDelay"));
}

void ClearLineOnCollectComponent::SetGroupedTileType(const GroupedTileType& descriptor) {
    // None leaves the direction as it is; passing it on would turn the arms upwards.
    if (descriptor.effectDirection != Direction::None) SetEffectDirection(descriptor.effectDirection);
}

void ClearLineOnCollectComponent::Init(GridObjectInstance* parent, Gamelogic* gamelogic) {
    BoosterComponent::Init(parent, gamelogic);
    if (gamelogic) gamelogic->EventManager().RegisterEventCallback(GameEventType::PreGameplayMove, this);
}

// Mirrors Init: the listener is taken out under the same condition, before the base is disposed,
// so that no event reaches a disposed component.
void ClearLineOnCollectComponent::Dispose(Gamelogic* gamelogic) {
    if (gamelogic) gamelogic->EventManager().UnregisterEventCallback(GameEventType::PreGameplayMove, this);
    BoosterComponent::Dispose(gamelogic);
}

// In damage mode only a destroyed piece is collected, so one that survives stays on the board and
// can fire again.
bool ClearLineOnCollectComponent::ShouldCollectAfterActivation() const {
    return !m_shouldActivateOnDamage || m_parent->IsDestroyed();
}

// Queues the piece only if it outlives the hit. EndAction closes the action that BoosterCharged
// reports, so the two belong together.
void ClearLineOnCollectComponent::OnDamaged(Gamelogic* gamelogic) {
    if (!m_shouldActivateOnDamage || m_parent->IsDestroyed()) return;
    gamelogic->GridControl().QueueBooster(this);
    gamelogic->GridActionHandler().BoosterCharged(m_parent->Id());
    gamelogic->GridActionHandler().EndAction();
}

// A piece that is still there can fire once in every move.
void ClearLineOnCollectComponent::OnEvent(const GameEventManager::Event&) {
    // The order of the tests matters: the parent is checked for null before it is asked whether it
    // is destroyed.
    if (!m_parent || !m_shouldActivateOnDamage || m_parent->IsDestroyed() || !m_isTriggered) return;
    m_parent->temporarilyIndestructible = false;
    Reset();
}

void ClearLineOnCollectComponent::Reset() {
    BoosterComponent::Reset();
    m_activationStep = 0;
    m_delay.Start();
}

void ClearLineOnCollectComponent::StartActivation(Gamelogic* gamelogic) {
    BoosterComponent::StartActivation(gamelogic);
    m_activationStep = 0;
}

// Each call handles one distance for all the arms that run; a call made during the delay hits
// nothing and leaves the distance alone. True means that the activation is over.
bool ClearLineOnCollectComponent::Step(BoosterChainResolver* chainResolver) {
    if (m_delay.Wait()) return false;
    const Point position = m_parent->Position().value();
    // All four arms start as copies of one fresh arm, so nothing that blocked them in an earlier
    // activation remains. The hits are cleared once here and then shared by the arms.
    if (m_activationStep == 0) {
        m_hits.Clear();
        LineArm arm{.carpetType = m_spreadsCarpetType};
        if (SpreadsCarpet()) arm.carpetOrigin = position;
        m_right = m_left = m_up = m_down = arm;
    }

    const int32_t distance = m_activationStep;
    const auto hit = [&](LineArm& arm, int32_t dx, int32_t dy) {
        const auto direction = dx != 0 ? BoosterActivationDirection::Horizontal : BoosterActivationDirection::Vertical;
        arm.Hit(*this, *chainResolver, position + Point(dx * distance, dy * distance), direction, m_hits);
    };
    // Two arms of one line share the first cell: the right and the upper one hit it.
    const bool hasLeft = RunsHorizontally() && m_effectDirection != Direction::Right;
    const bool hasDown = RunsVertically() && m_effectDirection != Direction::Up;
    if (hasLeft && distance > 0) hit(m_left, -1, 0);
    if (RunsHorizontally() && m_effectDirection != Direction::Left) hit(m_right, 1, 0);
    if (RunsVertically() && m_effectDirection != Direction::Down) {
        hit(m_up, 0, 1);
        if (distance == 0) m_down.isBlocked = m_up.isBlocked;
    }
    if (hasDown && distance > 0) hit(m_down, 0, -1);

    ++m_activationStep;
    // The counter has already moved on, so the range itself is still hit: with a range of 2 the
    // distances 0, 1 and 2 are handled, and the third call ends with 3 > 2.
    if (m_effectRange >= 0 && m_activationStep > m_effectRange) return true;
    // Both edge tests get the distance of the next step, not the one just hit.
    const Grid& grid = chainResolver->Gamelogic()->GridControl().Grid();
    const bool isRowOver =
        (m_right.isBlocked && m_left.isBlocked) || HasLeftBoard(position.x, m_activationStep, grid.Width());
    const bool isColumnOver =
        (m_up.isBlocked && m_down.isBlocked) || HasLeftBoard(position.y, m_activationStep, grid.Height());
    // A line that does not run counts as finished. With Both, a finished row still has to wait for
    // its column, and the other way round.
    return (!RunsHorizontally() || isRowOver) && (!RunsVertically() || isColumnOver);
}

bool ClearLineOnCollectComponent::RunsHorizontally() const {
    return m_effectDirection == Direction::Left || m_effectDirection == Direction::Right ||
           m_effectDirection == Direction::Horizontal || m_effectDirection == Direction::Both;
}

bool ClearLineOnCollectComponent::RunsVertically() const {
    return m_effectDirection == Direction::Up || m_effectDirection == Direction::Down ||
           m_effectDirection == Direction::Vertical || m_effectDirection == Direction::Both;
}

} // namespace Core::GameShared
