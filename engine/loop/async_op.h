#pragma once

#include "engine/loop/wait.h"

#include <memory>

namespace Engine {

// Something that the engine does over several frames. It changes only at the beginning of a frame.
class AsyncOp : public Wait {
public:
    bool isDone() const { return m_done; }
    virtual float progress() const { return m_done ? 1.f : 0.f; }
    bool keepWaiting() override { return !m_done; }

protected:
    void finish() { m_done = true; }

private:
    bool m_done = false;
};

} // namespace Engine
