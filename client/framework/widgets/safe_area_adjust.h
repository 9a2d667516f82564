#pragma once

#include "client/framework/components/behaviour.h"
#include "engine/device/screen.h"

namespace Kesmar::UI {

// On the template "SafeAreaProvider", if there is one: says what the device would, to try out other screens.
class ISafeAreaProvider {
public:
    virtual ~ISafeAreaProvider() = default;
    virtual void Init() = 0;
    virtual Engine::Rect SafeArea() const = 0; // in pixels
};

// Keeps its rectangle within the part of the screen that no notch or corner covers.
class SafeAreaAdjust : public Behaviour {
public:
    static constexpr const char* SafeAreaProviderResource = "SafeAreaProvider";
    static constexpr bool IsIPhoneX = false;
    static constexpr bool IsAndroid = true;

    void Adjust();

    void OnAwake() override;
    void OnStart() override;
    void OnLateUpdate() override;
    void rectChanged() override { Adjust(); }

private:
    bool m_isAdjusting = false;
    Engine::Ref<ISafeAreaProvider> m_safeAreaProvider;
    Engine::Orientation m_orientation{};

    BOOST_DESCRIBE_CLASS(SafeAreaAdjust, (Behaviour), (), (), ())
};

} // namespace Kesmar::UI
