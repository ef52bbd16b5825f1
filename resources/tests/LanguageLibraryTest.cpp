/*
 * Checks the built language library from outside: which source answers a lookup, what the library
 * exports, and whether its dialogs, pictures and files can be used. The simplified library must
 * lie in the program's folder and the traditional one must be absent. The choice made by
 * SetResourceHandle outlasts a single lookup, so the tests that use FindResource or open dialogs
 * set the library first. The last two tests open real windows and let them settle before they look
 * at them.
 */
#include "core/Resource.h"
#include "edition/Language.h"
#include "resources/Version.h"
#include "resources/commands/Pages.h"
#include "resources/data/Files.h"
#include "resources/dialogs/Alerts.h"
#include "resources/dialogs/Login.h"
#include "resources/dialogs/OrderEntry.h"
#include "resources/dialogs/Pages.h"
#include "resources/dialogs/Panes.h"
#include "resources/dialogs/QuickTrade.h"
#include "resources/pictures/Cursors.h"
#include "resources/pictures/Strips.h"
#include "resources/pictures/Tabs.h"
#include "resources/texts/Frame.h"
#include "testing/Steps.h"
#include "ui/Bitmap.h"
#include "ui/Dialog.h"

namespace
{
// Text 3 is not in the language library, but the title is in both. So the one shows that linked
// resources fill gaps, the other that the library goes before them.
constexpr TextResource kOtherTexts[] = {{3, "three"}, {text::ApplicationTitle.value, "other"}};
constexpr Resources kOthers{.texts = kOtherTexts};

// The first test of the program: later ones have a library.
TEST(LanguageLibrary, AnswersFirstThenOtherLibrariesAndTheProgramOnlyWithoutOne)
{
    // No library is set yet: the program's own texts answer, and they include a region but no
    // title.
    EXPECT_EQ(CString(text::Region), "CN");
    EXPECT_EQ(CString(text::ApplicationTitle), "");
    CString reason;
    EXPECT_FALSE(SetResourceHandle(LoadLibrary("/no/such/library.so", &reason)));
    EXPECT_NE(reason, "");

    const LinkResources link(kOthers);
    EXPECT_EQ(CString(text::ApplicationTitle), "other");
    // The traditional library is not installed: the simplified one serves every choice.
    for (const int language : {1, 2, 0, 5})
        EXPECT_EQ(LoadLanguageLibrary(language), "CN");
    // The same lookup gave "other" a moment ago. Now the library answers first, the linked texts
    // still supply 3, and the program's own Region is no longer found. Only the low 16 bits of an
    // id count, so 0x10003 is 3 again.
    EXPECT_EQ(CString(text::ApplicationTitle), "ZelkOrvane控制台");
    EXPECT_EQ(LoadString(3), "three");
    EXPECT_EQ(LoadString(0x10003), "three");
    EXPECT_EQ(CString(text::Region), "");
}

TEST(LanguageLibrary, ExportsItsOwnResources)
{
    const HINSTANCE library = LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so");
// The name serves twice, as the string to look up and, through decltype, as the type of the
// function pointer, so a call is checked against the declared signature.
#define EXPORTED(name) reinterpret_cast<decltype(&name)>(GetProcAddress(library, #name))
    EXPECT_EQ(EXPORTED(GetVersionInstance)(), library);
    EXPECT_EQ(EXPORTED(VersionGetDDETopicType)(), 0xFFFFu);
    EXPECT_EQ(EXPORTED(VersionGetRes)(0x12345u), 0x2345u);
    EXPECT_EQ(EXPORTED(VersionLoadString)(57344u), "ZelkOrvane控制台");
    // The library has no text 3; that one belongs to kOtherTexts above.
    EXPECT_EQ(EXPORTED(VersionLoadString)(3u), "");
    EXPECT_TRUE(EXPORTED(VersionLoadFileRes)(146u).ends_with("</colorset>\n"));
    EXPECT_EQ(EXPORTED(VersionLoadFileRes)(141u), "");
    EXPECT_TRUE(EXPORTED(VersionLoadIcon)(2u));
    EXPECT_FALSE(EXPORTED(VersionLoadImage)(2u));
#undef EXPORTED
}

TEST(LanguageLibrary, HoldsDialogsInPixelsWithTheirControlsInTabOrder)
{
    ASSERT_TRUE(SetResourceHandle(LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so")));
    const DialogTemplate* const login = FindResource(dialog::Login::Id);
    ASSERT_TRUE(login);
    EXPECT_EQ(login->size, (CSize{309, 333}));
    const auto isPassword = [](const ControlTemplate& control) { return control.id == dialog::Login::Password.value; };
    const auto password = std::ranges::find_if(login->controls, isPassword);
    // This has to stop the test, since the lines below follow the iterator.
    ASSERT_NE(password, login->controls.end());
    EXPECT_TRUE(password->style.password);
    EXPECT_EQ(password->rect.Size(), (CSize{225, 21}));
    // The label must stand directly before its field in the list of controls, so the order is
    // checked along with the text.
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
    // Strips are measured as a whole: thirteen pictures of 16 make a width of 208. An id plus an
    // offset reaches a later member of a run, so + 5 is the sixth piece.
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
        // The size comes from the decoded picture, so a damaged file fails here even if its record
        // is found.
        EXPECT_EQ(CBitmap(picture->file).GetSize(), size) << picture->id;
    }
    // A pixel inside, at the edge and outside of the logo.
    const CBitmap logo(FindResource(icon::Application)->file);
    EXPECT_EQ(logo.GetPixel({32, 3}), RGB(0x2C, 0x52, 0x82));
}

TEST(LanguageLibrary, HoldsFilesByTypeAndNumberOrByName)
{
    ASSERT_TRUE(SetResourceHandle(LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so")));
    const FileResource* const colors = FindResource(file::ColorSchemes);
    ASSERT_TRUE(colors);
    EXPECT_NE(colors->content.find(
                  "<Colorset style=\"5\">\n<color ID=\"0\" Name=\"Background\" R=\"241\" G=\"242\" B=\"242\"/>"),
              std::string_view::npos);
    EXPECT_TRUE(FindResource(FileId{"kyroBruxAP.xml"}));
    // The number exists, but under another type: both together make the key.
    EXPECT_FALSE(FindResource(FileId{"FILE", file::ColorSchemes.number}));
}

// The window layer knows every control, and none cuts its text off. What a customer sees is left as one picture: look
// at it after a change.
TEST(LanguageLibrary, HoldsDialogsThatCanBeShown)
{
    const HINSTANCE library = LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so");
    ASSERT_TRUE(SetResourceHandle(library));
    // This export is an object and not a function: the address is that of the library's Resources,
    // which lets the test walk through all dialogs without knowing their ids.
    const auto& resources = *static_cast<const Resources*>(GetProcAddress(library, kResourcesExport));
    input::PictureSheet sheet;
    for (const DialogTemplate& dialog : resources.dialogs) {
        // A child dialog needs a parent window, and the windows here are made without one.
        if (dialog.style.child) continue;
        CDialog window(DialogId{dialog.id});
        ASSERT_TRUE(window.CreateModeless()) << dialog.id;
        window.ShowWindow(true);
        for (const ControlTemplate& control : dialog.controls) {
            // Neither kind is looked up: an id of 0 names no single control, and a placeholder is
            // left out by its kind.
            if (control.id == 0 || control.kind == ControlKind::Placeholder) continue;
            const CWnd* const item = window.CWnd::GetDlgItem(control.id);
            ASSERT_TRUE(item) << dialog.id << ' ' << control.id;
            // The two must be opposites: a control is visible exactly when its template does not
            // hide it. This holds only after the dialog itself is shown.
            EXPECT_NE(item->IsWindowVisible(), control.style.hidden) << dialog.id << ' ' << control.id;
        }
        input::Settle();
        EXPECT_EQ(input::FindCutTexts(window), std::vector<CString>{}) << dialog.id;
        // The picture is taken while the window still exists, so this comes before DestroyWindow.
        sheet.Add(window);
        window.DestroyWindow();
    }
    sheet.Save("dialogs");
}

// It would make a syllable of "38.5". Where a name may stand for a code, he writes it after a click.
TEST(LanguageLibrary, HoldsFieldsThatLetAnInputMethodInForWordsAlone)
{
    ASSERT_TRUE(SetResourceHandle(LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so")));
    struct Field {
        DialogId dialog;
        ControlId<CEdit> edit;
        // What is expected when the field merely has the focus, and below, after a click into it.
        // Both are false unless a row says otherwise, as for passwords and numbers; the symbol
        // fields change with the click, and the name in Rename lets it in from the start.
        bool letsIn = false;
        bool letsInOnceClicked = false;
    };
    const Field fields[] = {
        {dialog::AlertSetup::Id, dialog::AlertSetup::Value},
        {dialog::AlertSetup::Id, dialog::AlertSetup::Symbol, false, true},
        {dialog::EditSymbols::Id, dialog::EditSymbols::Typed, false, true},
        {dialog::Login::Id, dialog::Login::Account},
        {dialog::Login::Id, dialog::Login::Password},
        {dialog::OrderDefaultsPage::Id, dialog::OrderDefaultsPage::Lots},
        {dialog::QuickGeneral5::Id, dialog::QuickGeneral5::Volume1},
        {dialog::SafeStocksPage::Id, dialog::SafeStocksPage::Above},
        {dialog::Rename::Id, dialog::Rename::Name, true, true},
    };
    CWnd owner;
    owner.Create({.rect = {0, 0, 600, 400}, .style = WS_POPUP | WS_VISIBLE});
    for (const auto& [id, field, letsIn, letsInOnceClicked] : fields) {
        CDialog dialog(id, &owner);
        ASSERT_TRUE(dialog.CreateModeless());
        CEdit& edit = *dialog.GetDlgItem(field);
        // The dialog is brought to the front before its field gets the focus, and the first check
        // comes before the click, which would change the answer for the symbol fields.
        edit.GetTopLevel()->SetForegroundWindow();
        edit.SetFocus();
        input::Settle();
        EXPECT_EQ(input::TakesInputMethod(), letsIn) << id.value << ' ' << field.value;
        input::Click(edit, {5, 5});
        EXPECT_EQ(input::TakesInputMethod(), letsInOnceClicked) << id.value << ' ' << field.value;
        // Each dialog goes before the next one opens, so that no earlier field can still hold the
        // focus; the owner they share goes last.
        dialog.DestroyWindow();
    }
    owner.DestroyWindow();
}
} // namespace
