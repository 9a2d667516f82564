#pragma once

#include "client/framework/signals/signals.h"
#include "engine/content/asset.h"

#include <memory>
#include <stdexcept>
#include <typeinfo>

// A feature of its own: a controller asset makes the logic, and the logic gets to know the feature's model and view by
// their signals. C, M and V are the interfaces by which they know each other.
namespace Kesmar::MVCConcept {

// The data of a feature. It announces itself with `ModelCreated`.
class IModel {
public:
    virtual ~IModel() = default;
};
// What shows a feature. It announces itself with `ViewCreated`.
class IView {
public:
    virtual ~IView() = default;
};

template<class M> struct ModelCreated : Signal<void(Engine::Ref<M>)> {};
template<class V> struct ViewCreated : Signal<void(Engine::Ref<V>)> {};

// Without parameters, what every controller can do; with them, the way to the feature's model and view.
template<class...> class IController;
template<> class IController<> {
public:
    virtual ~IController() = default;
    virtual void InitController() = 0;
};
template<class C, class M, class V> class IController<C, M, V> {
public:
    virtual ~IController() = default;
    virtual Engine::Ref<M> Model() const = 0;
    virtual Engine::Ref<V> View() const = 0;
};

// The logic of a feature as its controller sees it.
template<class...> class IControllerLogic;
template<> class IControllerLogic<> {
public:
    virtual ~IControllerLogic() = default;
};
template<class C, class M, class V> class IControllerLogic<C, M, V> {
public:
    virtual ~IControllerLogic() = default;
    virtual void InitWithController(Engine::Ref<C> controller) = 0;
};

// The asset that stands for a feature. It makes and owns the logic, if it names one.
template<class Logic = void> class Controller;
template<> class Controller<void> : public Engine::DataAsset, public IController<> {
public:
    void InitController() override {}

private:
    BOOST_DESCRIBE_CLASS(Controller, (Engine::DataAsset), (), (), ())
};

// What a feature does. It lives as long as its controller asset.
template<class...> class ControllerLogic;
template<> class ControllerLogic<> {
public:
    virtual ~ControllerLogic() = default;
    virtual void Init(Engine::Ref<Controller<>> controller) = 0;
};

template<class Logic> class Controller : public Controller<> {
public:
    void InitController() override {
        if (m_logic) return;
        m_logic = std::make_unique<Logic>();
        m_logic->Init(this);
    }

protected:
    std::unique_ptr<Logic> m_logic;

private:
    BOOST_DESCRIBE_CLASS(Controller, (Controller<>), (), (), ())
};

// A logic that knows its controller as a C.
template<class C> class ControllerLogic<C> : public ControllerLogic<> {
public:
    void Init(Engine::Ref<Controller<>> controller) override {
        m_controller = Engine::as<C>(controller);
        if (controller && !m_controller) throw std::bad_cast();
    }

protected:
    Engine::Ref<C> m_controller;
};

// A logic that also keeps the model and the view that announced themselves last.
template<class C, class M, class V> class ControllerLogic<C, M, V> : public ControllerLogic<C> {
public:
    ControllerLogic() {
        Signals::Register<ModelCreated<M>, &ControllerLogic::RegisterModel>(this);
        Signals::Register<ViewCreated<V>, &ControllerLogic::RegisterView>(this);
    }
    ~ControllerLogic() override {
        Signals::Unregister<ModelCreated<M>, &ControllerLogic::RegisterModel>(this);
        Signals::Unregister<ViewCreated<V>, &ControllerLogic::RegisterView>(this);
    }

    Engine::Ref<M> Model() const { return m_model; }
    Engine::Ref<V> View() const { return m_view; }

private:
    void RegisterModel(Engine::Ref<M> model) {
        Engine::Log::info("[ControllerLogic] Register model");
        if (!model) throw std::runtime_error("Missing IEventModel Object");
        m_model = model;
    }
    void RegisterView(Engine::Ref<V> view) {
        Engine::Log::info("[ControllerLogic] Register view");
        if (!view) throw std::runtime_error("Missing IEventView Object");
        m_view = view;
    }

    Engine::Ref<M> m_model;
    Engine::Ref<V> m_view;
};

} // namespace Kesmar::MVCConcept
