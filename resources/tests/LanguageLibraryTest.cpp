#include "core/Resource.h"
#include "resources/Dialogs.h"
#include "resources/Texts.h"

namespace
{
TEST(LanguageLibrary, AnswersByIdOnceItIsSet)
{
    EXPECT_EQ(CString(text::ApplicationTitle), "");
    CString reason;
    EXPECT_FALSE(SetResourceHandle(LoadLibrary("/no/such/library.so", &reason)));
    EXPECT_NE(reason, "");

    ASSERT_TRUE(SetResourceHandle(LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so")));
    EXPECT_EQ(CString(text::ApplicationTitle), "ZelkOrvane控制台");
    EXPECT_EQ(LoadString(3), "");
}

TEST(LanguageLibrary, HoldsDialogsInPixelsWithTheirControlsInTabOrder)
{
    ASSERT_TRUE(SetResourceHandle(LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so")));
    const DialogTemplate* const login = FindResource(dialog::Login::Id);
    ASSERT_TRUE(login);
    EXPECT_EQ(login->size, (CSize{309, 333}));
    const auto isPassword = [](const ControlTemplate& control) { return control.id == dialog::Login::Password.value; };
    const auto password = std::ranges::find_if(login->controls, isPassword);
    ASSERT_NE(password, login->controls.end());
    EXPECT_TRUE(password->style.password);
    EXPECT_EQ(password->rect.Size(), (CSize{225, 21}));
    EXPECT_EQ(password[-1].text, "密码:");
    EXPECT_FALSE(FindResource(DialogId{1}));
}
} // namespace
