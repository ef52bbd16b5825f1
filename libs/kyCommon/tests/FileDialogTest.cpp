/*
 * Drives a save dialog through its OK button while it is open: without a name, with a wildcard,
 * with a folder selected, and at last with a name. The steps run in order, and each builds on what
 * the one before has left in the dialog.
 */
#include "kyCommon/FileDialog.h"
#include "core/File.h"
#include "core/Resource.h"
#include "core/testing/TestFolder.h"
#include "resources/dialogs/Files.h"
#include "resources/texts/Files.h"
#include "testing/Steps.h"

namespace
{
TEST(FileDialog, EachPressOfItsButtonLeadsOnOrSaysWhatItLacks)
{
    using Item = dialog::ChooseFile;
    // The dialog and the expected reason are resources, so their library is loaded first.
    ASSERT_TRUE(SetResourceHandle(LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so")));
    const CTestFolder home;
    ASSERT_TRUE(CreateDirectory(home.GetPath() + "/2026"));
    CFileDialog dialog({.purpose = CFileDialog::Purpose::Save, .folder = home.GetPath()}, nullptr);
    const auto press = [&dialog] { input::Click(*dialog.GetDlgItem(Item::Ok), {5, 5}); };
    const auto expectReason = [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(text::FileNeedsName)); };
    input::Run(dialog,
               {press,
                expectReason,
                [&] {
                    input::Type("*");
                    press();
                },
                expectReason,
                [&] {
                    input::PressKey(VK_DELETE);
                    // Row 0 is the folder made above. With no name typed, OK goes into it and the
                    // dialog stays open.
                    dialog.GetDlgItem(Item::Files)->SetCurSel(0);
                    press();
                    EXPECT_TRUE(dialog.GetDlgItem(Item::Folder)->GetWindowText().ends_with("/2026"));
                    dialog.GetDlgItem(Item::Name)->SetFocus();
                    input::Type("orders");
                    press();
                }});
    // The options have no filter, so there is no kind whose extension the name could get.
    EXPECT_TRUE(dialog.GetPathName().ends_with("/2026/orders")) << dialog.GetPathName();
}
} // namespace
