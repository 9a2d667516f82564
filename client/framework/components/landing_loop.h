#pragma once

#include "base/callback.h"
#include "engine/loop/routine.h"

#include <vector>

// Something that may want to be seen when the player comes to the world map: a component or a data asset.
class ILandingItem {
public:
    virtual ~ILandingItem() = default;
    virtual void Init() = 0;
    virtual bool RequireSequence() const = 0; // whether it has something to show now
    virtual Engine::Routine LandingSequence() = 0;
    virtual bool IsBlocking() const = 0; // after its sequence nothing else is shown
};

// Tells when the player has come.
class LandingLoopConnectionBase : public Engine::Component {
public:
    using Callback = Base::Callback<void()>;
    virtual void Register(Callback callback) = 0;
    virtual void Unregister(Callback callback) = 0;

private:
    BOOST_DESCRIBE_CLASS(LandingLoopConnectionBase, (Engine::Component), (), (), ())
};

// Shows the landing items one after another, each time the player comes.
class LandingLoop : public Engine::Component {
public:
    void RunLoop();
    Engine::Routine RunLoopSequence();

    void start() override;
    void destroyed() override;

private:
    static Engine::Ref<ILandingItem> ConvertItem(const Engine::Ref<Engine::Object>& entry);

    Engine::Ref<LandingLoopConnectionBase> m_connector;
    std::vector<Engine::Ref<Engine::Object>> m_landingList; // items, or objects that have one

    BOOST_DESCRIBE_CLASS(LandingLoop, (Engine::Component), (), (), (m_connector, m_landingList))
};
