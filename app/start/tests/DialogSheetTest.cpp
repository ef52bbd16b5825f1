#include "core/Resource.h"
#include "testing/Steps.h"

namespace
{
// Shows a template as it stands in the resources, whichever dialog uses it.
class PlainDialog : public CDialog
{
public:
    PlainDialog(const DialogTemplate& form, CWnd& owner) : CDialog(DialogId{form.id}, &owner) {}
    ~PlainDialog() override { DestroyWindow(); }
};

// A text that its control cuts off is read wrongly, and nobody sees it before a customer does.
TEST(Dialogs, AllOpenAndShowTheirWholeTexts)
{
    const HINSTANCE library = LoadLibrary(GetProgramFolder() + "/kyVersionTWCN.so");
    ASSERT_TRUE(SetResourceHandle(library));
    const auto& resources = *static_cast<const Resources*>(GetProcAddress(library, kResourcesExport));
    CWnd owner;
    owner.Create({.rect = {0, 0, 1200, 1000}});
    owner.ShowWindow(true);
    input::PictureSheet sheet;
    for (const DialogTemplate& form : resources.dialogs) {
        PlainDialog dialog(form, owner);
        ASSERT_TRUE(dialog.CreateModeless()) << form.id;
        input::Settle();
        EXPECT_EQ(input::FindCutTexts(dialog), std::vector<CString>{}) << "dialog " << form.id << " " << form.title;
        sheet.Add(dialog);
    }
    sheet.Save("dialogs");
    owner.DestroyWindow();
}
} // namespace
