/*
 * Checks a value that can hold nothing, text, flags, numbers, enums, objects, shared pointers or
 * actions. As asks for the kind exactly as stored, while ToText, ToNumber and ToFlag convert.
 * ContentTable, a list of named values, builds on it.
 */
#include "client/framework/support/value.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using Kesmar::ContentTable;
using Kesmar::InvalidCast;
using Kesmar::Value;

enum class Mood { Calm, Tense };
BOOST_DESCRIBE_ENUM(Mood, Calm, Tense)

TEST(Values, HaveATextAndKeepTheirKind) {
    // An enum gives the name described for it; Mood(9) has none and falls back to its number.
    const std::pair<Value, const char*> cases[] = {
        {{}, ""},      {"text", "text"},       {true, "True"}, {7, "7"}, {std::int64_t(1) << 40, "1099511627776"},
        {0.5f, "0.5"}, {Mood::Tense, "Tense"}, {Mood(9), "9"},
    };
    for (const auto& [value, text] : cases) EXPECT_EQ(value.ToText(), text);

    EXPECT_EQ(Value(7).As<int>(), 7);
    // As does not convert, not even from int to float; ToNumber does, but it does not read numbers
    // from text.
    EXPECT_THROW(Value(7).As<float>(), InvalidCast);
    EXPECT_THROW(Value().As<int>(), InvalidCast);
    EXPECT_EQ(Value(7).ToNumber(), 7.f);
    EXPECT_THROW(Value("7").ToNumber(), InvalidCast);
    EXPECT_EQ(Value(Mood::Tense).As<Mood>(), Mood::Tense);
    EXPECT_EQ(*Value(std::make_shared<int>(3)).As<std::shared_ptr<int>>(), 3);
    EXPECT_THROW(Value(std::make_shared<int>(3)).As<std::shared_ptr<float>>(), InvalidCast);
    // Nothing and zero count as false and other numbers as true; text must be a known word, or it
    // throws.
    EXPECT_TRUE(Value("true").ToFlag() && Value(2).ToFlag() && !Value().ToFlag() && !Value(0.f).ToFlag());
    EXPECT_THROW(Value("maybe").ToFlag(), InvalidCast);
}

TEST(Values, CanBeObjectsAndActions) {
    Engine::TestApp app;
    const auto object = Engine::make("object");
    EXPECT_EQ(Value(object).As<Engine::Ref<Engine::SceneObject>>(), object);
    // Nothing reads as a null reference, whereas As<int> on it throws.
    EXPECT_FALSE(Value().As<Engine::Ref<Engine::SceneObject>>());
    EXPECT_THROW(Value(object).As<Engine::Ref<Engine::Transform>>(), InvalidCast);

    std::string told;
    const Value none = [&] { told += "none "; };
    const Value one = [&](int number) { told += std::to_string(number) + " "; };
    const Value two = [&](std::string text, Engine::Ref<Engine::SceneObject> target) { told += text + target->name(); };
    none.Run();
    one.Run(5);
    two.Run("an ", object);
    EXPECT_EQ(told, "none 5 an object");
    // Arguments are checked against the action's parameters when it runs, so a wrong kind shows up
    // as InvalidCast here and not while compiling.
    EXPECT_THROW(one.Run("text"), InvalidCast);
    EXPECT_THROW(Value("text").Run(), InvalidCast);
    // Running nothing is allowed and does nothing; running a text is an error.
    Value().Run();
}

TEST(Values, TablesKeepTheirOrder) {
    ContentTable table{{"title", "A"}, {"count", 3}};
    table["flag"] = true;
    // Setting a name that is already there replaces its value and keeps its place, so title still
    // comes first.
    table["title"] = "B";
    std::string text;
    for (const auto& [name, value] : table.Entries()) text += name + "=" + value.ToText() + " ";
    EXPECT_EQ(text, "title=B count=3 flag=True ");
    EXPECT_FALSE(table.Find("missing"));
}

TEST(Values, WhatIsEmptyIsNothing) {
    EXPECT_TRUE(Value(std::function<void()>()).IsNone());
    EXPECT_TRUE(Value(Engine::Ref<Engine::SceneObject>()).IsNone());
    EXPECT_TRUE(Value(std::shared_ptr<int>()).IsNone());
    // A raw pointer would turn into a bool by the rules of the language, so it must not be
    // accepted.
    static_assert(!std::is_constructible_v<Value, Engine::SceneObject*>);
}
