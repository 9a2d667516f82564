/*
 * Runs each job on a thread of its own and keeps it in a list until finish, on a later call, finds
 * the thread ended and marks the job done. A failure stays in the job for whoever asks for the
 * result.
 */
#include "engine/loop/background.h"

#include "engine/loop/per_run.h"

#include <future>
#include <vector>

namespace Engine {

namespace {
// The order matters: members are destroyed from the last, so end waits for the thread before job,
// which the thread uses by bare pointer, is released.
struct Running {
    std::shared_ptr<Background::Job> job;
    std::future<void> end; // waits for the thread when it is destroyed
};
PerRun<std::vector<Running>> running;
} // namespace

void Background::begin(std::shared_ptr<Job> job) {
    std::future<void> end = std::async(std::launch::async, [job = job.get()] {
        try {
            job->work();
        } catch (...) {
            job->m_failure = std::current_exception();
        }
    });
    running->push_back({std::move(job), std::move(end)});
}

void Background::finish() {
    std::erase_if(*running, [&](Running& one) {
        if (!s_isWaitedFor && one.end.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
        one.end.wait();
        one.job->finish();
        return true;
    });
}

} // namespace Engine
