/*
 * Plays a help desk on top of a list of tickets that is saved after each change. `initialise`
 * starts the connection, which tries again until there is a network; before that, `fetchRequests`
 * answers with none. The ids are not stored: a ticket's id is its place in the list, counted from
 * 1.
 */
#include "engine/device/help_desk.h"

#include "base/describe.h"
#include "engine/device/network.h"
#include "engine/device/outside.h"
#include "engine/loop/per_run.h"

namespace Engine {

namespace {

constexpr int CommentsWithAnswer = 2;

struct Ticket {
    std::string text;
    // The player's own text counts as seen from the start.
    int seenComments = 1;
};
BOOST_DESCRIBE_STRUCT(Ticket, (), (text, seenComments))

struct Tickets {
    std::vector<Ticket> tickets; // the first has the id 1
};
BOOST_DESCRIBE_STRUCT(Tickets, (), (tickets))

struct HelpDeskState {
    KeptByDevice<Tickets> kept{"help_desk.json"};
    HelpDesk::Status status = HelpDesk::Status::NotInitialised;
    HelpDesk::Fields hiddenFields;
    int fetches = 0;
};
PerRun<HelpDeskState> helpDesk;

} // namespace

// The status stays `Initialising` while this puts itself off again and again for want of a
// network.
static void connectHelpDesk() {
    if (Network::isReachable()) {
        helpDesk->status = HelpDesk::Status::Initialised;
    } else {
        Outside::answerLater(connectHelpDesk, 1);
    }
}

void HelpDesk::initialise() {
    // Also stops a call during `Initialising`, which would start a second chain of attempts.
    if (status() != Status::NotInitialised) return;
    helpDesk->status = Status::Initialising;
    Outside::answerLater(connectHelpDesk);
}

HelpDesk::Status HelpDesk::status() { return helpDesk->status; }

void HelpDesk::setHiddenFields(Fields fields) { helpDesk->hiddenFields = std::move(fields); }
const HelpDesk::Fields& HelpDesk::hiddenFields() { return helpDesk->hiddenFields; }

int HelpDesk::send(std::string text) {
    helpDesk->kept.tickets.push_back({std::move(text)});
    helpDesk->kept.save();
    // The size after the addition is the id of the new ticket. Removing or reordering tickets
    // would change the ids already given out.
    return int(helpDesk->kept.tickets.size());
}

void HelpDesk::fetchRequests(Base::Callback<void(const std::optional<std::vector<Request>>&)> answered) {
    ++helpDesk->fetches;
    Outside::answerLater([answered] {
        // Tested when the answer is due, not when it was asked for. No value means failure; a
        // player without tickets gets an empty list.
        if (status() != Status::Initialised || !Network::isReachable()) return answered(std::nullopt);
        std::vector<Request> requests;
        for (const Ticket& ticket : helpDesk->kept.tickets) {
            // The size before the addition gives 1 for the first ticket and 2 for the second,
            // matching `send`.
            requests.push_back({int(requests.size()) + 1, ticket.text, CommentsWithAnswer});
        }
        answered(requests);
    });
}

std::optional<int> HelpDesk::seenComments(int id) {
    const std::vector<Ticket>& tickets = helpDesk->kept.tickets;
    // With two tickets, 1 and 2 are known, while 0 and 3 give none.
    if (id < 1 || id > int(tickets.size())) return std::nullopt;
    return tickets[std::size_t(id - 1)].seenComments;
}

void HelpDesk::markAllSeen() {
    for (Ticket& ticket : helpDesk->kept.tickets) ticket.seenComments = CommentsWithAnswer;
    helpDesk->kept.save();
}

int HelpDesk::fetches() { return helpDesk->fetches; }

} // namespace Engine
