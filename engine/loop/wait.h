#pragma once

#include "engine/loop/time.h"

#include <type_traits>

namespace Engine {

// What a routine can wait for. It is asked at once and then once a frame: what is ready costs no frame.
class Wait {
public:
    virtual ~Wait() = default;
    virtual bool keepWaiting() = 0;
};

// co_yield Engine::Until(condition);
// Name a lambda in the line before, unless it holds only pointers, references and numbers: GCC 12 destroys others
// twice.
template<class Condition> class Until final : public Wait {
public:
    explicit Until(const Condition& condition) : m_condition(condition) {}
    explicit Until(Condition&& condition) requires std::is_trivially_destructible_v<Condition>
        : m_condition(condition) {}
    bool keepWaiting() override { return !m_condition(); }

private:
    Condition m_condition;
};

class RealSeconds final : public Wait {
public:
    explicit RealSeconds(double seconds) : m_end(Time::real() + seconds) {}
    bool keepWaiting() override { return Time::real() < m_end; }

private:
    double m_end;
};

// These never end in the frame in which they begin.
struct NextFrame {};
struct EndOfFrame {}; // behind the drawing of this frame
struct Seconds {      // of scaled time
    explicit Seconds(double seconds) : end(Time::now() + seconds) {}
    double end;
};

} // namespace Engine
