#pragma once

#include "client/framework/tasks/time_manager.h"

namespace Kesmar {

// What a task waits for. The runner updates it once a frame on the task's clock until it is finished.
class Yield {
public:
    virtual ~Yield() = default;

    virtual bool IsFinished() const { return m_isFinished; } // once it is, it stays so
    // Whether a task that hands it over goes on in the same frame.
    virtual bool IsContinue() const { return IsFinished(); }
    virtual void Update(Managers::Clock& clock) = 0;

protected:
    bool m_isFinished = false;
};

} // namespace Kesmar
