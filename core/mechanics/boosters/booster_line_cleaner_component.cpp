/*
 * Clears a row, a column or both from a centre outwards, one cell further with each step. Combined
 * decides the shape and the centre: a second line cleaner makes a cross, a bomb widens both lines
 * to three. After the delay Step sets up the arms on its first pass, moves those of each line in
 * use and ends once each such line is blocked or off the board. The arms share m_hits and
 * m_activationStep, so StartActivation has to set the step back to 0 before a new run.
 * GetAffectedObjects lists whole lines at once, without the arms.
 */
#include "core/mechanics/boosters/booster_line_cleaner_component.h"

#include "core/board/config/static_configuration.h"
#include "core/board/control/grid_control.h"
#include "core/board/model/grid.h"
#include "core/board/model/layer_instance.h"
#include "core/board/model/tile_instance.h"
#include "core/board/runtime/primitive_hashtable.h"
#include "core/mechanics/terrain/carpet.h"
#include "core/rules/gamelogic.h"

#include <algorithm>

namespace Core::GameShared {

namespace {

// Reach used by GetAffectedObjects only; Step goes by the real size of the board.
constexpr int32_t AcrossTheBoard = 100;

// Where an arm stands: ahead of or behind the centre, on the line itself or on one beside it. Arms act in this order.
struct ArmPlace {
    int32_t along;
    int32_t beside;
};
// The order matters: a narrow line uses just the first two, and StepArms relies on 0 and 1, 2 and
// 4, 3 and 5 being opposite ends of the same line.
constexpr ArmPlace ArmPlaces[] = {{1, 0}, {-1, 0}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}};

// Nearest to the point first, then by id.
template<class T> void SortByDistance(GenericList<T*>& objects, const Point& from) {
    objects.Sort([&](const T* a, const T* b) {
        const int32_t distanceA = Point::ManhattanDistance(a->X(), a->Y(), from.x, from.y);
        const int32_t distanceB = Point::ManhattanDistance(b->X(), b->Y(), from.x, from.y);
        return distanceA != distanceB ? distanceA - distanceB : a->Id() - b->Id();
    });
}

// Nearest to the point first, then row by row.
void SortByDistance(GenericList<Cell*>& cells, const Point& from) {
    cells.Sort([&](const Cell* a, const Cell* b) {
        const int32_t distanceA = Point::ManhattanDistance(a->Position(), from);
        const int32_t distanceB = Point::ManhattanDistance(b->Position(), from);
        if (distanceA != distanceB) return distanceA - distanceB;
        // Seen from (4, 4), the four direct neighbours tie at distance 1 and come out as (4, 3),
        // (3, 4), (5, 4), (4, 5).
        return a->Y() != b->Y() ? a->Y() - b->Y() : a->X() - b->X();
    });
}

} // namespace

BoosterCombinations BoosterLineCleanerComponent::GetCombination() const {
    if (m_combination == CombinationType::Cross) return BoosterCombinations::LineClearDouble;
    return m_combination == CombinationType::Wide ? BoosterCombinations::LineClearBomb : BoosterCombinations::None;
}

void BoosterLineCleanerComponent::SetInstanceConfig(const CoreConfiguration& coreConfig,
                                                    const PrimitiveHashtable& config) {
    m_direction =
        config.GetBool("horizontal") ? BoosterActivationDirection::Horizontal : BoosterActivationDirection::Vertical;
    m_delay.SetConfig(coreConfig, config);
}

void BoosterLineCleanerComponent::Combined(Gamelogic* gamelogic, BoosterComponent* booster, bool isSelected) {
    BoosterComponent::Combined(gamelogic, booster, isSelected);
    // Both partners take the position of the selected one, so they agree on the centre.
    m_activationPoint = (isSelected ? m_parent : booster->Parent())->Position();
    const BoosterType other = booster->GetBoosterType();
    if (other == BoosterType::LineCleaner) {
        // The selected one clears both lines for the pair. This holds even when useBoosterCombos
        // is off, unlike the bomb case below.
        m_combination = isSelected ? CombinationType::Cross : CombinationType::Destroy;
    } else if (gamelogic->StaticConfiguration().useBoosterCombos) {
        m_combination = other == BoosterType::Bomb ? CombinationType::Wide : CombinationType::Destroy;
    }
}

bool BoosterLineCleanerComponent::WillRotateIfCombined(Gamelogic*, BoosterComponent* booster, bool isSelected) const {
    const bool isHorizontal = m_direction == BoosterActivationDirection::Horizontal;
    const bool sameColumn = m_parent->X() == booster->Parent()->X();
    const bool sameRow = m_parent->Y() == booster->Parent()->Y();
    // Beside a cross, a horizontal one at (2, 5) rotates if the cross is at (3, 5), but not if it
    // is at (2, 6).
    if (booster->GetBoosterType() == BoosterType::Cross) return isHorizontal ? !sameColumn : !sameRow;
    if (isSelected || booster->GetBoosterType() != BoosterType::LineCleaner) return false;
    // Only the unselected of two equal line cleaners turns, and only if they lie along their
    // common line: two horizontal ones at (2, 5) and (3, 5) do, at (2, 5) and (2, 6) do not.
    return booster->ActivationDirection() == m_direction && (isHorizontal ? sameRow : sameColumn);
}

void BoosterLineCleanerComponent::GetAffectedObjects(Gamelogic* gamelogic, AffectedObjects& affected) {
    if (m_combination == CombinationType::Destroy) return;
    const Point centre = Centre();
    const bool isWide = m_combination == CombinationType::Wide;
    if (ClearsRow()) {
        DamageHorizontal(centre.x, centre.y, AcrossTheBoard, gamelogic, affected);
        if (isWide) {
            DamageHorizontal(centre.x, centre.y - 1, AcrossTheBoard, gamelogic, affected);
            DamageHorizontal(centre.x, centre.y + 1, AcrossTheBoard, gamelogic, affected);
        }
    }
    if (ClearsColumn()) {
        DamageVertical(centre.x, centre.y, AcrossTheBoard, gamelogic, affected);
        if (isWide) {
            DamageVertical(centre.x - 1, centre.y, AcrossTheBoard, gamelogic, affected);
            DamageVertical(centre.x + 1, centre.y, AcrossTheBoard, gamelogic, affected);
        }
    }
    // Sorted from the booster's own position, which differs from the centre if the other booster
    // was the selected one.
    const Point position = m_parent->Position().value();
    SortByDistance(affected.tiles, position);
    SortByDistance(affected.layers, position);
    SortByDistance(affected.cells, position);
}

void BoosterLineCleanerComponent::Reset() {
    BoosterComponent::Reset();
    m_combination = CombinationType::None;
    m_activationPoint.reset();
    m_activationStep = 0;
    m_delay.Start();
}

void BoosterLineCleanerComponent::StartActivation(Gamelogic* gamelogic) {
    BoosterComponent::StartActivation(gamelogic);
    m_activationStep = 0;
}

bool BoosterLineCleanerComponent::EndActivation() {
    const bool activatesAgain = BoosterComponent::EndActivation();
    if (activatesAgain) m_delay.StartAgain();
    return activatesAgain;
}

bool BoosterLineCleanerComponent::Step(BoosterChainResolver* chainResolver) {
    if (m_delay.Wait()) return false;
    const Grid& grid = chainResolver->Gamelogic()->GridControl().Grid();
    if (m_activationStep == 0) StartArms(grid);
    if (ClearsRow()) StepArms(*chainResolver, m_horizontalArms, BoosterActivationDirection::Horizontal);
    if (ClearsColumn()) StepArms(*chainResolver, m_verticalArms, BoosterActivationDirection::Vertical);
    // Counted up before the check, so HasLeftBoard is asked about the distance of the next call.
    ++m_activationStep;

    const Point centre = Centre();
    const auto isOver = [&](const Arms& arms, int32_t origin, int32_t boardSize) {
        return AreBlocked(arms) || HasLeftBoard(origin, m_activationStep, boardSize);
    };
    if (ClearsRow() && !isOver(m_horizontalArms, centre.x, grid.Width())) return false;
    if (ClearsColumn() && !isOver(m_verticalArms, centre.y, grid.Height())) return false;
    // Without this a later activation would still start from the old point and not from where the
    // booster then stands.
    m_activationPoint.reset();
    return true;
}

bool BoosterLineCleanerComponent::ClearsRow() const {
    return m_direction == BoosterActivationDirection::Horizontal || m_combination == CombinationType::Cross ||
           m_combination == CombinationType::Wide;
}

bool BoosterLineCleanerComponent::ClearsColumn() const {
    return m_direction == BoosterActivationDirection::Vertical || m_combination == CombinationType::Cross ||
           m_combination == CombinationType::Wide;
}

Point BoosterLineCleanerComponent::Centre() const {
    return m_activationPoint ? *m_activationPoint : m_parent->Position().value();
}

// The outer lines of a wide booster also take up the carpet that lies beside the booster.
void BoosterLineCleanerComponent::StartArms(const Grid& grid) {
    m_hits.Clear();
    const LayerType own = m_spreadsCarpetType;
    const Point position = m_parent->Position().value();
    const auto start = [&](LineArm& arm, const Point& neighbor) {
        // The arms are kept between activations, so a block from the last run has to be lifted.
        arm.isBlocked = false;
        arm.carpetType = neighbor == position
                             ? own
                             : Carpet::GetCarpetSpreadPrecedence(own, Cell::GetCarpetType(grid.Get(neighbor)));
    };
    // Sets up all arms, even those a narrow line leaves idle. For a booster at (4, 4), arm 2 of
    // the row looks at the carpet on (4, 5), arm 2 of the column at (5, 4).
    for (size_t i = 0; i < m_horizontalArms.size(); ++i) {
        start(m_horizontalArms[i], position + Point(0, ArmPlaces[i].beside));
        start(m_verticalArms[i], position + Point(ArmPlaces[i].beside, 0));
    }
}

void BoosterLineCleanerComponent::StepArms(BoosterChainResolver& chainResolver, Arms& arms,
                                           BoosterActivationDirection direction) {
    const bool isHorizontal = direction == BoosterActivationDirection::Horizontal;
    const Point centre = Centre();
    for (int32_t i = 0; i < ArmsInUse(); ++i) {
        const auto [along, beside] = ArmPlaces[i];
        if (m_activationStep == 0 && along < 0) continue; // both ends start in the same cell
        // At step 3 around (4, 4), arm 5 has along -1 and beside -1: in a row it hits (1, 3), in a
        // column (3, 1).
        const int32_t distance = along * m_activationStep;
        m_spreadCarpetOrigin = arms[i].carpetOrigin;
        arms[i].Hit(*this, chainResolver, centre + (isHorizontal ? Point(distance, beside) : Point(beside, distance)),
                    direction, m_hits);
    }
    // What stops a column in its first cell stops it both ways. A row goes on to the left.
    if (m_activationStep == 0 && !isHorizontal) {
        // The backward arms skipped step 0 and could not notice the block themselves, so they copy
        // it from their opposite ends.
        arms[1].isBlocked = arms[0].isBlocked;
        arms[4].isBlocked = arms[2].isBlocked;
        arms[5].isBlocked = arms[3].isBlocked;
    }
}

int32_t BoosterLineCleanerComponent::ArmsInUse() const { return m_combination == CombinationType::Wide ? 6 : 2; }

bool BoosterLineCleanerComponent::AreBlocked(const Arms& arms) const {
    // Idle arms stay unblocked, so counting them would keep a narrow line from ever being reported
    // as blocked.
    return std::all_of(arms.begin(), arms.begin() + ArmsInUse(), [](const LineArm& arm) { return arm.isBlocked; });
}

} // namespace Core::GameShared
