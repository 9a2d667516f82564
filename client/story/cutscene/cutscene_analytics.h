#pragma once

#include "base/date.h"
#include "client/common.h"
#include "engine/loop/per_run.h"

#include <cstdint>
#include <vector>

namespace Highfold {
class DialogueData;
}

// Measures how the dialogues of an action are read: for each line its words, its characters and how long it showed.
// The numbers are sent when the action ends.
class CutsceneAnalytics {
public:
    using Dialogues = std::vector<Ref<Highfold::DialogueData>>;

    static void Init(); // listens from now on; again it does nothing
    static int GetLineCount(const Dialogues& collection);

private:
    struct State {
        std::vector<float> s_durations; // seconds
        std::vector<std::int32_t> s_characterCount, s_wordCount;
        int s_dialogueCount = 0; // of lines
        bool s_init = false;
        Base::Date s_current; // since when the line shows
        bool s_running = false;
        int s_chapterId = -1; // the action's id
    };

    static void StartPlaying(int id, const Dialogues& dialogues);
    static void StartDialogue(Ref<Highfold::DialogueData> dialogueData, int line);
    static void Next();
    static void End();
    static void Send();
    static void Clear();

    static Engine::PerRun<State> state;
};
