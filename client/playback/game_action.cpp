/*
 * Builds the tree of actions and plays each node once: first its children, then its end, then it
 * goes back to its pool. A null Running means that nothing is left to wait for, so an action
 * without children or end takes no coroutine.
 */
#include "client/playback/game_action.h"

#include "client/framework/tasks/co.h"
#include "client/playback/game_action_handler.h"

#include <algorithm>
#include <stdexcept>

namespace Dunmere {

// Does not take the child out of an earlier parent. Call RemoveChild there first, or both parents
// will run it.
void IGameAction::AddChild(IGameAction& action) {
    m_children.push_back(&action);
    action.m_parent = this;
}

void IGameAction::RemoveChild(IGameAction& action) {
    const auto found = std::find(m_children.begin(), m_children.end(), &action);
    if (found != m_children.end()) m_children.erase(found);
}

void IGameAction::Dispose() {
    // The handler is needed before Item::Dispose gives the object back. The action stays in its
    // parent's list, so a parent in the middle of its loop keeps its index.
    m_handler->m_leasedActions.erase(this);
    m_parent = nullptr;
    m_children.clear();
    Item::Dispose();
}

GridView& IGameAction::Board() const { return *m_handler->GridView(); }

Running IGameAction::PlayOnce(bool callDispose) {
    if (std::exchange(m_hasRun, true)) {
        throw std::logic_error("Trying to run game action multiple times: " + std::string(Name()));
    }
    if (!m_children.empty() || CallEnd()) return Start(CoRun(callDispose));
    if (callDispose) Dispose();
    return nullptr;
}

// Unlike PlayOnce, this neither checks for a second run nor calls End.
Running IGameAction::RunChildrenAndDispose() {
    if (!m_children.empty()) return Start(CoRunChildren(true));
    Dispose();
    return nullptr;
}

Task IGameAction::CoRun(bool callDispose) {
    // Passes false because End still needs the action; it is disposed after that.
    if (!m_children.empty()) co_yield Co::WaitOrContinue(Start(CoRunChildren(false)));
    co_yield Co::WaitOrContinue(End());
    if (callDispose) Dispose();
}

Task IGameAction::CoRunChildren(bool disposeAfterDone) {
    std::vector<Running> running;
    for (std::size_t i = 0; i < m_children.size(); ++i) { // a child may take others out
        Running child = m_children[i]->Run();
        if (!child || child->IsFinished()) continue;
        // Children of 1, 2 and 3 seconds take 6 seconds in sequence, but 3 when all start in this
        // loop and are waited for below.
        if (ChildOrder() == GameActionChildOrder::Sequential) {
            co_yield child;
        } else {
            running.push_back(std::move(child));
        }
    }
    if (!running.empty()) co_yield Co::Wait(running);
    if (disposeAfterDone) Dispose();
}

Running IGameAction::Start(Task task) const {
    return RunGameGridCoroutine(m_handler->GridView()->object(), std::move(task));
}

static Task CoWaitCoroutines(std::vector<Running> running) { co_yield Co::Wait(running); }

Running IGameAction::WaitForAll(std::vector<Running> running) const {
    // Null and finished ones are dropped first, so that a list with nothing left to wait for
    // starts no coroutine.
    std::erase_if(running, [](const Running& task) { return !task || task->IsFinished(); });
    return running.empty() ? nullptr : Start(CoWaitCoroutines(std::move(running)));
}

} // namespace Dunmere
