#pragma once

#include "client/framework/behaviour.h"

namespace Dunmere {

class IQuestListView {
public:
    virtual ~IQuestListView() = default;
};

} // namespace Dunmere

namespace Highfold {

// The quests on the map. None are shown yet.
class QuestListView : public Kesmar::Behaviour, public Dunmere::IQuestListView {
    BOOST_DESCRIBE_CLASS(QuestListView, (Kesmar::Behaviour), (), (), ())
};

} // namespace Highfold
