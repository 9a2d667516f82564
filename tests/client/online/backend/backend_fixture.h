/*
 * Puts a test server, a stepped app and a client session together, so that a test starts an
 * operation, lets simulated time pass and compares a single string with what the callbacks told
 * meanwhile. Services built by make() work on the current session. The callbacks write through
 * tell(), and outcome() pumps, hands over the text and empties it, so a check sees only what came
 * after the previous one.
 */
#pragma once

#include "base/fields.h"
#include "client/online/backend/server_settings.h"
#include "client/online/backend/session.h"
#include "client/support/test_server.h"
#include "client/type_table.h"
#include "support/test_app.h"

#include <gtest/gtest.h>
#include <memory>
#include <string>
#include <utility>

// The backend's client against the real server, pumped by the test. Callbacks write down how their request has ended.
class BackendFixture : public testing::Test {
protected:
    BackendFixture() {
        server.connect();
        session = newSession();
    }

    static std::shared_ptr<Velcor::Session> newSession() {
        const auto backend = Dunmere::ServerSettings::Of(BuildInfo::Environment::Local);
        return std::make_shared<Velcor::Session>(
            Velcor::IdentitySessionParameters{backend.serverUrl, backend.clientId, "1.2.3", backend.clientSecret});
    }
    // ASSERT_EQ needs a void function, and a failure leaves only this one: a constructor that
    // calls it runs on.
    void logIn() {
        session->RegisterPlayer(done(), failed());
        ASSERT_EQ(outcome(), "done");
    }
    // Takes the session of this moment, so a test that replaces session decides whose services it
    // makes next.
    template<class Service, class... Arguments> std::shared_ptr<Service> make(Arguments... arguments) {
        return std::make_shared<Service>(session, arguments...);
    }

    void pump(float seconds = 1) {
        for (float passed = 0; passed < seconds; passed += 0.1f) {
            app.step(0.1f);
            // Raised around Update alone, so tell() catches a callback that fires inside the call
            // that began the operation.
            m_isPumping = true;
            Velcor::Application::Update();
            m_isPumping = false;
        }
    }
    // All that the callbacks have told until that time has passed.
    std::string outcome(float seconds = 1) {
        pump(seconds);
        return std::exchange(m_told, "");
    }
    void tell(std::string_view text) {
        EXPECT_TRUE(m_isPumping) << text;
        m_told += (m_told.empty() ? "" : ", ") + std::string(text);
    }

    // Callbacks for any operation. A failure tells the names of its codes and its message.
    struct Teller {
        // With a failure, an enum and "Parse error" give "ErrorOther: Parse error"; arguments of
        // other types are passed over.
        BackendFixture* test;
        bool isFailure;
        template<class... Arguments> void operator()(const Arguments&... arguments) const {
            std::string text;
            const auto add = [&]<class T>([[maybe_unused]] const T& argument) {
                if constexpr (std::is_enum_v<T>) text += Base::enumName(argument);
                if constexpr (std::is_same_v<T, std::string>) text += ": " + argument;
            };
            (add(arguments), ...);
            (void)add;
            test->tell(isFailure ? text : "done");
        }
    };
    Teller done() { return {this, false}; }
    Teller failed() { return {this, true}; }
    // The result is held by reference and must outlive the operation.
    template<class T> auto into(T& result) {
        return [this, &result](const T& value) {
            result = value;
            tell("done");
        };
    }

    TestServer server;
    Engine::TestApp app{{.types = clientTypes}};
    std::shared_ptr<Velcor::Session> session;

private:
    std::string m_told;
    bool m_isPumping = false;
};
