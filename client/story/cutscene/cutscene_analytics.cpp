/*
 * Measures how long the dialogue lines of an action are on screen, and reports this with their
 * counts of words and characters. `Init` connects the methods to the cutscene signals.
 * `StartPlaying` counts the texts in advance, `StartDialogue` starts the clock, `Next` and `End`
 * close a line, and `Send` reports and clears. They share one state, so only one action is
 * followed at a time.
 */
#include "client/story/cutscene/cutscene_analytics.h"

#include "base/clock.h"
#include "base/text.h"
#include "client/framework/localization/localizer.h"
#include "client/framework/signals/cutscene_events.h"
#include "client/services/analytics/analytics.h"
#include "client/story/content/dialogue_data.h"

#include <algorithm>
#include <cstdlib>
#include <string_view>
#include <utility>

Engine::PerRun<CutsceneAnalytics::State> CutsceneAnalytics::state;

void CutsceneAnalytics::Init() {
    namespace Cutscene = Dunmere::GameEvents::Cutscene;
    // A repeated call stops here; otherwise each signal would be handled twice.
    if (std::exchange(state->s_init, true)) return;
    Signals::Register<Cutscene::CutsceneReady>(StartPlaying);
    Signals::Register<Cutscene::ShowDialogue>(StartDialogue);
    Signals::Register<Cutscene::NextDialogue>(Next);
    Signals::Register<Cutscene::EndDialogue>(End);
    Signals::Register<Cutscene::EndOfAction>(Send);
}

// Counting

static std::u32string ReadableText(std::string text) {
    for (std::size_t open = 0; (open = text.find('<', open)) != std::string::npos;) {
        const std::size_t close = text.find('>', open);
        if (close == std::string::npos) break;
        if (close > open + 1) {
            text.erase(open, close + 1 - open);
        } else {
            open = close;
        }
    }
    constexpr std::string_view Blanks = " \t\r\n";
    text.erase(0, text.find_first_not_of(Blanks));
    // For a text of nothing but blanks the search finds no position, and adding 1 to that wraps
    // around to 0, so the result is empty.
    text.erase(text.find_last_not_of(Blanks) + 1);
    return Base::codePoints(text);
}

static int CountWords(std::u32string_view text) {
    int words = 0;
    bool isInWord = false;
    for (const char32_t character : text) {
        const bool wasInWord = std::exchange(isInWord, character != ' ' && character != '\r' && character != '\n');
        // Counts only the step from a separator into a word, so several blanks in a row do not add
        // words.
        if (isInWord && !wasInWord) ++words;
    }
    return words;
}

// In the units of UTF-16, as the reports have them.
static int CountCharacters(std::u32string_view text) {
    // "Hi, you." gives 5, as the comma, the full stop and the blank are left out. A character
    // beyond 0xffff counts as 2.
    int units = 0;
    for (const char32_t character : text) {
        if (std::u32string_view(U"@,.;' ").find(character) == text.npos) units += character > 0xffff ? 2 : 1;
    }
    return units;
}

int CutsceneAnalytics::GetLineCount(const Dialogues& collection) {
    int count = 0;
    for (const auto& dialogue : collection) count += int(dialogue->Dialugue().lines.size());
    return count;
}

void CutsceneAnalytics::StartPlaying(int id, const Dialogues& dialogues) {
    Clear(); // an action whose scene was left has never ended
    state->s_chapterId = id;
    state->s_dialogueCount = GetLineCount(dialogues);
    for (const auto& dialogue : dialogues) {
        for (const auto& line : dialogue->Dialugue().lines) {
            // A line without text still adds a 0 to both lists, which keeps one entry for each
            // line.
            const std::u32string text =
                ReadableText(line.HasText() ? Kesmar::UI::Localizer::Localize(line.TextLocKey()) : "");
            state->s_wordCount.push_back(CountWords(text));
            state->s_characterCount.push_back(CountCharacters(text));
        }
    }
    state->s_current = Base::now();
}

// Timing

void CutsceneAnalytics::StartDialogue(Ref<Highfold::DialogueData>, int) {
    state->s_current = Base::now();
    state->s_running = true;
}

// Whole minutes are not counted. A line that showed for less than a tenth adds its time to the next.
void CutsceneAnalytics::Next() {
    if (!state->s_running) return;
    // After 2.34 seconds this is 23, stored as 2.3. After 61.5 seconds it is 615 % 600 = 15,
    // stored as 1.5.
    const std::int64_t tenths = std::abs((Base::now() - state->s_current).whole(100 * Base::Millisecond) % 600);
    if (tenths == 0) return;
    state->s_durations.push_back(float(tenths) / 10);
    state->s_current = Base::now();
}

void CutsceneAnalytics::End() {
    // The last line has to be closed before the flag is cleared, because `Next` does nothing once
    // it is false.
    Next();
    state->s_running = false;
}

void CutsceneAnalytics::Send() {
    State& now = *state;
    // The list is only ever lengthened: with 5 lines and 3 durations, two zeros are added, and
    // surplus durations are kept.
    now.s_durations.resize(std::max(now.s_durations.size(), std::size_t(now.s_dialogueCount))); // 0 for the unseen
    Dunmere::Analytics::LogDialogues(now.s_chapterId, now.s_durations, now.s_wordCount, now.s_characterCount);
    Clear();
}

void CutsceneAnalytics::Clear() {
    state->s_durations.clear();
    state->s_wordCount.clear();
    state->s_characterCount.clear();
    state->s_dialogueCount = 0;
    state->s_running = false;
}
