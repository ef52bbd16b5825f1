/*
 * Fills the labels of the dialog from kEdition as it opens. Title and labels hold their own
 * patterns, which are read, formatted and written back to the same control, so a second pass would
 * find the filled text instead of the pattern.
 */
#include "program/AboutDlg.h"

#include "edition/Edition.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Frame.h"
#include "ui/Bitmap.h"

bool CAboutDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    SetWindowText(Format(GetWindowText(), kEdition.application));
    GetDlgItem(Item::Icon)->SetBitmap(CBitmap(icon::Application));
    FillIn(Item::Names, kEdition.company, kEdition.application);
    FillIn(Item::Version, kEdition.version, kEdition.executable);
    FillIn(Item::Company, kEdition.maker, kEdition.product);
    GetDlgItem(Item::Disclaimer)->SetWindowText(text::Disclaimer);
    return true;
}

// The label's own text is the pattern.
void CAboutDlg::FillIn(ControlId<CStatic> label, std::string_view first, std::string_view second)
{
    CStatic& control = *GetDlgItem(label);
    control.SetWindowText(Format(control.GetWindowText(), first, second));
}
