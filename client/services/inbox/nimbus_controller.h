#pragma once

#include "client/common.h"
#include "client/framework/components/landing_loop.h"
#include "client/framework/components/mvc_concept.h"

#include <stdexcept>

// A feature that has its place in the landing loop, and nothing to show there.
namespace Highfold::NimbusSystem {

class INimbusModel : public Kesmar::MVCConcept::IModel {};
class INimbusView : public Kesmar::MVCConcept::IView {};
class INimbusController : public Kesmar::MVCConcept::IController<INimbusController, INimbusModel, INimbusView> {};

// Keeps the model and the view that announce themselves.
class NimbusControllerLogic : public Kesmar::MVCConcept::ControllerLogic<INimbusController, INimbusModel, INimbusView> {
};

// The feature's asset, which the landing loop passes over.
class NimbusController : public Kesmar::MVCConcept::Controller<NimbusControllerLogic>,
                         public INimbusController,
                         public ILandingItem {
public:
    Ref<INimbusModel> Model() const override { throw std::logic_error(NotImplemented); }
    Ref<INimbusView> View() const override { throw std::logic_error(NotImplemented); }

    void Init() override {}
    bool RequireSequence() const override { return false; }
    Engine::Routine LandingSequence() override { co_yield Engine::NextFrame(); }
    bool IsBlocking() const override { return false; }

private:
    static constexpr const char* NotImplemented = "The method or operation is not implemented.";

    BOOST_DESCRIBE_CLASS(NimbusController, (Kesmar::MVCConcept::Controller<>), (), (), ())
};

} // namespace Highfold::NimbusSystem
