/*
 * Checks how a controller asset makes its logic and how that logic learns of its model.
 * InitController makes the logic, the ModelCreated signal hands it the model, and destroying the
 * controller must end its listening.
 */
#include "client/framework/components/data_assets.h"
#include "client/framework/components/mvc_concept.h"
#include "client/framework/platform/request_base.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar::MVCConcept;

namespace {

class IInboxModel : public IModel {};
class IInboxView : public IView {};
class IInboxController {
public:
    virtual ~IInboxController() = default;
};

class InboxLogic : public ControllerLogic<IInboxController, IInboxModel, IInboxView> {
public:
    static inline int made = 0;
    InboxLogic() { ++made; }
    bool KnowsController() const { return bool(m_controller); }
};

class InboxController : public Controller<InboxLogic>, public IInboxController {
public:
    // Dereferences m_logic unchecked, so InitController must have run before.
    const InboxLogic& Logic() const { return *m_logic; }
};

class Player : public Engine::Component, public IInboxModel {};

} // namespace

TEST(Controllers, MakeTheirLogicOnceAndItFindsTheModel) {
    Engine::TestApp app;
    // The counter is static and outlives a test, so it is set back before anything is counted.
    InboxLogic::made = 0;
    const auto controller = Engine::makeAsset<InboxController>("Inbox");
    controller->InitController();
    controller->InitController();
    EXPECT_EQ(InboxLogic::made, 1);
    EXPECT_TRUE(controller->Logic().KnowsController());

    const auto player = Engine::make("player")->add<Player>();
    Kesmar::Signals::Fire<ModelCreated<IInboxModel>>(player);
    EXPECT_EQ(controller->Logic().Model(), player);
    // A null model ends as an exception in the log, not in the caller, and leaves the earlier
    // model in place.
    Kesmar::Signals::Fire<ModelCreated<IInboxModel>>(nullptr);
    EXPECT_EQ(controller->Logic().Model(), player);
    EXPECT_TRUE(app.log().has(Engine::Log::Exception, "Missing IEventModel Object"));

    Engine::destroyNow(controller);
    app.log().clear();
    Kesmar::Signals::Fire<ModelCreated<IInboxModel>>(nullptr); // its logic would throw
}
