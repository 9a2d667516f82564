#pragma once

#include "engine/loop/async_op.h"

#include <exception>
#include <functional>
#include <type_traits>
#include <utility>

namespace Engine {

// Work on another thread, on data of its own:
//   auto blurred = Engine::Background::run([pixels = copy] { return blur(pixels); });
//   co_yield blurred;
//   use(blurred->result());
class Background {
public:
    class Job;
    template<class Result> class Work;

    template<class Function> static auto run(Function work) {
        using Result = std::invoke_result_t<Function&>;
        auto made = std::make_shared<Work<Result>>(std::move(work));
        begin(made);
        return made;
    }

    // In tests each frame waits for all work that has begun before it.
    static bool isWaitedFor() { return s_isWaitedFor; }

private:
    friend class App;

    static void begin(std::shared_ptr<Job> job);
    static void finish(); // at the beginning of each frame

    static inline bool s_isWaitedFor = false;
};

class Background::Job : public AsyncOp {
protected:
    friend class Background;
    virtual void work() = 0;
    std::exception_ptr m_failure;
};

template<class Result> class Background::Work final : public Job {
public:
    explicit Work(std::function<Result()> function) : m_function(std::move(function)) {}

    // Throws what the work threw. Ask when it is done.
    Result& result() {
        if (m_failure) std::rethrow_exception(m_failure);
        return m_result;
    }

private:
    void work() override { m_result = m_function(); }

    std::function<Result()> m_function;
    Result m_result{};
};

} // namespace Engine
