/*
 * Checks that values set as a view's content reach the components beside its tags. The fixture
 * starts a fresh app with its own instance of the View template; set() hands the view a table with
 * one entry, and at() fetches the component whose state is then read back. What an earlier value
 * did to a component can outlast the next set(), so the steps within a test depend on their order.
 * The last test does without the fixture and looks at a shared asset.
 */
#include "client/framework/views/content_tags.h"
#include "client/framework/views/graphic_tags.h"
#include "client/framework/views/ui_view.h"
#include "client/support/small_components.h"
#include "client/type_table.h"
#include "engine/content/assets.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/text/text.h"
#include "support/test_app.h"

#include <gtest/gtest.h>

using namespace Kesmar;

namespace {
struct ContentTags : ::testing::Test {
    Engine::TestApp app{{.types = {&frameworkTypes}, .content = "tests/client/content"}};
    Engine::Ref<UI::UIView> view =
        Engine::instantiate(Engine::Assets::get<Engine::SceneObject>("/templates/View"))->get<UI::UIView>();

    template<class T> Engine::Ref<T> at(const char* path) { return view->transform()->child(path)->get<T>(); }
    void set(const char* name, Value value) { view->SetContent(ContentTable{{name, std::move(value)}}); }
};
} // namespace

TEST_F(ContentTags, DriveWhatStandsBesideThem) {
    set("text", 7);
    EXPECT_EQ(at<Engine::SdfText>("Text")->text(), "No. 7");
    set("text", {});
    EXPECT_EQ(at<Engine::SdfText>("Text")->text(), "null");

    const auto image = at<Engine::Image>("Image");
    set("alpha", 0.5f);
    EXPECT_NEAR(image->colour().a, 0.25f, 0.01f); // times its own
    set("on", true);
    EXPECT_EQ(image->colour(), (Engine::Colour{1, 0, 0, 1}));
    set("on", {});
    // An empty value counts as off, just as false would.
    EXPECT_EQ(image->colour(), (Engine::Colour{0, 0, 1, 1}));
    set("fill", 0.3f);
    EXPECT_EQ(image->fillAmount(), 0.3f);
    const auto material = Engine::makeAsset<Engine::Material>("glow");
    set("material", material);
    EXPECT_EQ(image->material(), material);
    set("shine", 3);
    // The number lands in the very material handed in, as the local handle shows. A material that
    // comes with a template is treated otherwise, see ShaderTags below.
    EXPECT_EQ(material->number("_Shine"), 3);
    set("material", "none");
    EXPECT_FALSE(image->material());
    set("shines", true);
    EXPECT_EQ(image->material(), Engine::Assets::get<Engine::Material>("/templates/shine"));
    set("shines", false);
    EXPECT_FALSE(image->material());

    const auto bar = at<Engine::UiRect>("Bar");
    // The full width is 200 and the share is held between 0 and 1: 0.5 gives 100, 1.5 stops at 200
    // and -0.2 at 0. The height of 20 is untouched.
    for (const auto& [share, width] : {std::pair(0.5f, 100.f), {1.5f, 200.f}, {-0.2f, 0.f}}) {
        set("progress", share);
        EXPECT_EQ(bar->size(), Engine::Vector2(width, 20));
    }
    set("place", Engine::Vector2(3, 4));
    EXPECT_EQ(bar->anchoredPosition(), Engine::Vector2(3, 4));
    const auto frame = at<Engine::UiRect>("Frame");
    set("size", Engine::Vector2(50, 20));
    set("scale", Engine::Vector3(2, 3, 1));
    EXPECT_EQ(frame->size(), Engine::Vector2(50, 20));
    EXPECT_EQ(frame->localScale(), Engine::Vector3(2, 3, 1));

    const auto button = at<Engine::Button>("Button");
    set("locked", true);
    EXPECT_FALSE(button->isInteractable());
    // The failed conversion comes out of SetContent itself, so the caller has to expect it.
    EXPECT_THROW(set("progress", "much"), InvalidCast);
}

TEST_F(ContentTags, BelongToTheViewThatFoundThem) {
    const auto hidden = view->transform()->child("Hidden")->object();
    set("visible", false);
    EXPECT_FALSE(at<Engine::Button>("Button")->object()->isActive());
    set("visible", true); // it can show itself again
    EXPECT_TRUE(at<Engine::Button>("Button")->object()->isActive());

    // Hidden starts inactive and its tag is not counted. ReloadTags after switching it on brings
    // the second one in.
    EXPECT_EQ(view->FindTags("text")->size(), 1);
    hidden->setActive(true);
    view->ReloadTags();
    EXPECT_EQ(view->FindTags("text")->size(), 2);
    // An unknown or empty name gives a null result, not an empty list, so test it before use.
    EXPECT_FALSE(view->FindTags("none") || view->FindTag("none") || view->FindTag(""));

    set("text", "a");
    view->AddContent("text", "b");
    EXPECT_EQ(view->GetContent<std::string>("text"), "b");
    // AddContent changes the stored value without telling the tags: the table says b, the label
    // still a.
    EXPECT_EQ(at<Engine::SdfText>("Hidden")->text(), "a");
    EXPECT_THROW(view->GetContentValue("text", 1), InvalidCast);
    view->SetContent({});
    // The fallback is for a missing entry. A present one of the wrong kind throws, as two lines
    // above.
    EXPECT_EQ(view->GetContentValue("text", 1), 1);
    EXPECT_EQ(at<Engine::SdfText>("Hidden")->text(), "a");

    int sum = 0;
    view->AddContent("OnConfirm", [&](int a, int b) { sum = a + b; });
    view->RunCallback("OnConfirm", 3, 4);
    // A callback that nobody has set is passed over quietly.
    view->RunCallback("OnCancel");
    EXPECT_EQ(sum, 7);
}

TEST(ShaderTags, ChangeACopyOfTheMaterial) {
    const SmallComponents small;
    const auto original = Engine::Assets::get<Engine::Material>("/templates/shine");
    small.at("Shine")->get<Kesmar::UI::UIView>()->SetContent(Kesmar::ContentTable{{"shine", 3}});
    EXPECT_EQ(small.at("Shine")->get<Engine::Image>()->material()->number("_Shine"), 3);
    EXPECT_EQ(original->number("_Shine"), 0); // others wear it too
}
