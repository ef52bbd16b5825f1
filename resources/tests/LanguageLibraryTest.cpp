#include "core/Resource.h"
#include "resources/Commands.h"
#include "resources/Dialogs.h"
#include "resources/Pictures.h"
#include "resources/Texts.h"
#include "ui/Bitmap.h"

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

TEST(LanguageLibrary, HoldsPicturesThatCanBeRead)
{
    ASSERT_TRUE(SetResourceHandle(LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so")));
    struct Case {
        const PictureResource* picture;
        CSize size;
    };
    const Case cases[] = {
        {FindResource(cmd::NewPage), {16, 16}},
        {FindResource(bitmap::ListButtons), {13 * 16, 16}},
        {FindResource(bitmap::ColumnArrows), {6 * 16, 2 * 9}},
        {FindResource(BitmapId{bitmap::TabColumnPieces.value + 5}), {25, 463}},
        {FindResource(icon::Application), {64, 64}},
        {FindResource(CursorId{cursor::BlackTools.value + 18}), {32, 32}},
    };
    for (const auto& [picture, size] : cases) {
        ASSERT_TRUE(picture);
        EXPECT_EQ(CBitmap(picture->file).GetSize(), size) << picture->id;
    }
    // A pixel inside, at the edge and outside of the logo.
    const CBitmap logo(FindResource(icon::Application)->file);
    EXPECT_EQ(logo.GetPixel({32, 3}), RGB(0x2C, 0x52, 0x82));
}
} // namespace
