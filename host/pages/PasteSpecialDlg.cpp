#include "pages/PasteSpecialDlg.h"

#include "resources/dialogs/Pages.h"

CPasteSpecialDlg::CPasteSpecialDlg(CWnd* owner) : CDialog(dialog::PasteSpecial::Id, owner) {}

void CPasteSpecialDlg::DoDataExchange(CDataExchange& dx) { dx(dialog::PasteSpecial::InsertAll, choice_); }
