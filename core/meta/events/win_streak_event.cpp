/*
 * Counts wins in a row and turns them into reward tiers with boosters. The counters live in a
 * WinStreakProgress, which is packed into one integer for the saved state and unpacked again
 * whenever a configuration is set. Starting a level joins the event if needed; completing or
 * failing it moves the counters and sends them off as an operation. A level left unfinished in an
 * earlier session is counted as failed when the event is first configured.
 */
#include "core/meta/events/win_streak_event.h"

#include "base/fields.h"
#include "core/board/runtime/bounded_math.h"
#include "core/board/runtime/portable_compatibility.h"
#include "core/meta/meta_game.h"
#include "core/meta/meta_game_exception.h"
#include "core/meta/meta_game_host.h"
#include "core/meta/operations/event_level_operations.h"

#include <algorithm>
#include <bit>

namespace Core::GameShared {

using StreakProgress = WinStreakEvent::WinStreakProgress;

bool WinStreakEvent::Data::Validate() const { return Schedule::Validate() && !streakLevels.IsEmpty(); }
std::string WinStreakEvent::Data::Serialize() const { return Base::toJson(*this); }

EventFilter<WinStreakEvent> WinStreakEvent::Filters::IsActive(int32_t currentLevelNumber) {
    // The threshold itself is not enough: with 30, level 30 is refused and level 31 accepted.
    return [=](const WinStreakEvent& event) { return event.LevelThreshold() < currentLevelNumber; };
}

// Progress. Packed, the streak stands in the lowest bits, then the progress, then the record.

static constexpr int32_t ProgressShift = 11;
// The progress has the 9 bits from 11 to 19, so MAX_PROGRESS must fit in them, and MAX_STREAK in
// the 11 below.
static constexpr int32_t RecordShift = 20;

StreakProgress::WinStreakProgress(int32_t packed, const GenericList<WinStreakLevel>& levels)
    : m_streakLevelConfig(levels) {
    for (const WinStreakLevel& level : levels) m_tiers.Add(level.requiredWinStreak);
    Unpack(packed);
}

int32_t StreakProgress::Pack() const {
    // Streak 3, progress 5 and record 4 give 3 + 5 * 2048 + 4 * 1048576 = 4204547. Saved states
    // hold this layout, so changing a shift or a mask changes what they mean.
    return (m_streak & MAX_STREAK) | (m_progress & MAX_PROGRESS) << ProgressShift |
           (m_record & MAX_RECORD) << RecordShift;
}

void StreakProgress::Unpack(int32_t packed) {
    m_streak = packed & MAX_STREAK;
    m_progress = packed >> ProgressShift & MAX_PROGRESS;
    m_record = packed >> RecordShift & MAX_RECORD;
}

StreakProgress& StreakProgress::operator++() {
    // Each counter stops at its maximum instead of wrapping to zero under the mask in Pack(). The
    // record follows the streak, so the streak has to be raised first.
    m_streak = std::min(m_streak + 1, MAX_STREAK);
    m_progress = std::min(m_progress + 1, MAX_PROGRESS);
    m_record = std::max(m_record, m_streak);
    return *this;
}

StreakProgress& StreakProgress::operator--() {
    // The record stays. With tiers of 1, 1, 2, 2 and 3 wins, a progress of 5 has completed three
    // tiers and falls back to WinsBefore(2) = 2.
    m_streak = 0;
    // The tier that was being played is lost, and the one before it.
    if (m_progress > 0) m_progress = WinsBefore(RewardLevel() - 1);
    return *this;
}

int32_t StreakProgress::WinsBefore(int32_t tier) const {
    // Adds up the wins of the tiers before this one; zero or a negative tier, which a loss in the
    // first tier produces, gives 0.
    int32_t wins = 0;
    for (int32_t i = 0; i < tier; ++i) wins = BoundedSum(wins, m_tiers[i]);
    return wins;
}

int32_t StreakProgress::RewardLevelFor(int32_t progress) const {
    // The result is the number of completed tiers. For tiers of 1, 1, 2, 2 and 3 the totals are 1,
    // 2, 4, 6 and 9, so 5 wins give 3, and 9 or more give 5.
    int32_t tier = 0;
    while (tier < m_tiers.Count() && progress >= WinsBefore(tier + 1)) ++tier;
    return tier;
}

int32_t StreakProgress::ProgressInCurrentRewardLevel() const {
    const int32_t tier = RewardLevel();
    // In that example a progress of 5 stands at 5 - 4 = 1 of the 2 wins that the fourth tier asks
    // for. Once the tiers are used up, both numbers are 0.
    return tier < m_tiers.Count() ? m_progress - WinsBefore(tier) : 0;
}

int32_t StreakProgress::RequiredForNextRewardLevel() const {
    const int32_t tier = RewardLevel();
    return tier < m_tiers.Count() ? m_tiers[tier] : 0;
}

GenericList<PreGameBooster> StreakProgress::Boosters() const {
    GenericList<PreGameBooster> boosters;
    const int32_t completed = RewardLevel();
    // Without a completed tier there is no entry at completed - 1. Otherwise the last completed
    // tier alone counts; boosters of earlier ones are not added.
    if (completed == 0) return boosters;
    GameRandom random(m_progress); // the same boosters for as long as the progress stays
    // The id is copied because a direction may be appended to it, and the configuration must stay
    // as delivered.
    for (std::string id : m_streakLevelConfig[completed - 1].boosters) {
        if (id == "PreGameBoosterRocket") id += random.Range(0, 100) < 50 ? "Horizontal" : "Vertical";
        boosters.Add({id, PreGameBooster::Source::Reward});
    }
    return boosters;
}

// The position of the highest set bit: 0 needs 0 bits, 5 needs 3.
int32_t StreakProgress::BitsUsed(uint32_t value) { return std::bit_width(value); }

// The event

void WinStreakEvent::SetConfig(std::shared_ptr<const Event> config) {
    // m_data comes first, as State() finds the saved state through the id in the configuration.
    // The progress must exist before CheckRageQuit, which may count a loss on it.
    m_data = std::dynamic_pointer_cast<const Data>(std::move(config));
    if (!m_data) return;
    const auto state = State();
    m_progress.emplace(state ? state->progress : 0, m_data->streakLevels);
    CheckRageQuit();
}

void WinStreakEvent::CheckRageQuit() {
    // Checked once for each object, and not during a level, so that a delivery arriving in
    // mid-play does not cost the player the streak.
    if (m_isRageQuitChecked || m_isPlayingLevel) return;
    m_isRageQuitChecked = true;
    const auto& session = m_metaGame.State().LevelSession;
    // Without progress there is nothing to lose, and a session that began no later than the event
    // is not held against the player.
    if (Progress() <= 0 || !session || session->startTime <= StartTime()) return;
    const auto state = State();
    if (state && state->playing) OnLevelFailed(nullptr);
}

int32_t WinStreakEvent::LevelThreshold() const {
    return m_forcedLevelThreshold > 0 ? m_forcedLevelThreshold : Required(m_data, "event configuration").levelThreshold;
}

int32_t WinStreakEvent::Progress() const { return m_progress ? m_progress->Progress() : 0; }
int32_t WinStreakEvent::Streak() const { return m_progress ? m_progress->Streak() : 0; }
int32_t WinStreakEvent::StreakRecord() const { return m_progress ? m_progress->Record() : 0; }
int32_t WinStreakEvent::TotalNumberOfStreakLevels() const {
    return m_progress ? m_progress->TotalNumberOfStreakLevels() : 0;
}
int32_t WinStreakEvent::RewardLevel() const { return m_progress ? m_progress->RewardLevel() : 0; }
int32_t WinStreakEvent::ProgressInCurrentRewardLevel() const {
    return m_progress ? m_progress->ProgressInCurrentRewardLevel() : 0;
}
int32_t WinStreakEvent::RequiredForNextRewardLevel() const {
    return m_progress ? m_progress->RequiredForNextRewardLevel() : 0;
}
int32_t WinStreakEvent::GetRewardLevelForProgress(int32_t progress) const {
    return m_progress ? m_progress->RewardLevelFor(progress) : 0;
}
GenericList<int32_t> WinStreakEvent::Tiers() const { return m_progress ? m_progress->Tiers() : GenericList<int32_t>(); }
GenericList<PreGameBooster> WinStreakEvent::Boosters() const {
    return m_progress ? m_progress->Boosters() : GenericList<PreGameBooster>();
}

// Joining comes before the level start is reported, so that a first level already belongs to a
// joined event.
void WinStreakEvent::OnLevelStarted(const GameStats*) {
    m_isPlayingLevel = true;
    TryJoinEvent();
    m_metaGame.OperationManager().Apply<GameEventLevelStartOperation>(Id());
}

void WinStreakEvent::OnLevelCompleted(const GameStats*) {
    // value() throws if no configuration was ever set, so the event must be configured before a
    // level ends.
    ++m_progress.value();
    SendProgress();
}

void WinStreakEvent::OnLevelFailed(const GameStats*) {
    --m_progress.value();
    SendProgress();
}

void WinStreakEvent::SendProgress() {
    // With the level over, a later delivery may run the rage-quit check if it is still due.
    m_isPlayingLevel = false;
    m_metaGame.OperationManager().Apply<WinStreakProgressOperation>(Id(), m_progress->Pack());
}

WinStreakEvent::Data WinStreakEvent::Mock(const TimeProvider& serverTime) {
    Data data;
    data.id = "mockedWinStreak";
    data.type = TYPE_STR;
    data.start = PortableCompatibility::TimeStampFromDateTime(serverTime.Now());
    data.end = PortableCompatibility::TimeStampFromDateTime(serverTime.Now() + 5 * Base::Hour);
    data.levelThreshold = 30;
    for (const int32_t wins : {1, 1, 2, 2, 3}) {
        // Counted before the tier is added, so the numbers run from 1 to 5.
        const int32_t tier = data.streakLevels.Count() + 1;
        data.streakLevels.Add({wins, {"PreGameBoosterStreakPack" + std::to_string(tier)}});
    }
    return data;
}

} // namespace Core::GameShared
