/*
 * Runs the choice of a kind and the pages of its settings as steps of one dialog. step_ is -1 for
 * the list of kinds and otherwise an index into the pages of the kind chosen there. All sheets are
 * made in the constructor, because the dialog must be large enough for any of them before its
 * window exists. Leaving a step goes through ApplyStep, and a page that refuses keeps the dialog
 * where it is. The results gather in tab_.
 */
#include "panes/WizardPropertySheet.h"

#include "panes/ModePropertySheet.h"
#include "panes/PaneKinds.h"
#include "resources/dialogs/Panes.h"
#include "resources/pictures/Wizard.h"
#include "resources/texts/Panes.h"
#include "ui/Bitmap.h"
#include "ui/FirstFocus.h"

namespace
{
using Item = dialog::PaneWizard;
using Choice = dialog::PaneKindChoice;

constexpr ControlId<CWnd> kKindPage{Choice::Id.value};

// Works only while the summaries have consecutive numbers in the order of the kinds, with the one
// for quotes as the anchor.
CString GetKindSummary(int kind) { return LoadString(text::QuotePaneSummary.value - pane::Quote + kind); }
} // namespace

CPaneKindPage::CPaneKindPage(int kind) : CDialog(Choice::Id), kind_(kind), kinds_(this, Choice::Kinds)
{
    const std::vector<int> offered = GetOfferedPaneKinds();
    if (!IsPaneKindOffered(kind)) kind_ = offered.empty() ? pane::None : offered.front();
    On(Choice::Kinds, LBN_SELCHANGE, &CPaneKindPage::OnSelChange);
    On(Choice::Kinds, LBN_DBLCLK, &CPaneKindPage::OnDoubleClick);
}

bool CPaneKindPage::OnInitDialog()
{
    int chosen = 0;
    for (const int kind : GetOfferedPaneKinds()) {
        // The count before the string is added serves as its row. If no kind matches, row 0 stays
        // chosen.
        if (kind == kind_) chosen = kinds_.GetCount();
        kinds_.AddString(GetPaneKindName(kind), kind);
    }
    kinds_.SetCurSel(chosen);
    ShowKind();
    return true;
}

// The list takes the height that the largest of all pages needs.
void CPaneKindPage::OnSize(CSize size)
{
    CWnd* const list = GetDlgItem(Choice::Kinds);
    // A size can arrive before the controls exist.
    if (!list) return;
    const CPoint place = ScreenToClient(list->ClientToScreen({}));
    const CSize former = list->GetWindowRect().Size();
    // The list grows down to the page's end but never shrinks: from 10 with height 200, a page of
    // 300 gives the end 300, and a page of 150 leaves it at 210.
    list->MoveWindow({place.x, place.y, place.x + former.cx, std::max<int>(size.cy, place.y + former.cy)});
}

void CPaneKindPage::ShowKind()
{
    GetDlgItem(Choice::Picture)->SetBitmap(CImageList(bitmap::PaneLooks).GetImage(kind_ - pane::Tick));
    GetDlgItem(Choice::Summary)->SetWindowText(GetKindSummary(kind_));
}

void CPaneKindPage::OnSelChange(int row)
{
    if (row < 0) return;
    kind_ = static_cast<int>(kinds_.GetItemData(row));
    ShowKind();
    // Kinds differ in their number of pages, so the wizard must set its Next button anew.
    NotifyParent(WZN_KINDCHANGED());
}

CWizardPropertySheet::CWizardPropertySheet(CWnd* owner, const CPaneDescriptor& tab)
    : CWizardPropertySheet(owner, tab, tab.mode)
{
    // The other constructor leaves step_ at 0, the first page; here the list comes first.
    step_ = kKindStep;
}

CWizardPropertySheet::CWizardPropertySheet(CWnd* owner, const CPaneDescriptor& tab, int kind)
    : CDialog(Item::Id, owner), tab_(tab), kindPage_(kind)
{
    using Me = CWizardPropertySheet;
    On(Item::Back, [this] { Go(-1); });
    On(Item::Next, [this] { Go(1); });
    On(kKindPage, WZN_KINDCHANGED, &Me::UpdateButtons);
    On(kKindPage, WZN_KINDCHOSEN, &Me::Proceed);

    CSize largest;
    for (const int offered : GetOfferedPaneKinds()) {
        auto sheet = MakeSettingsSheet(offered);
        // A kind without a sheet can still be chosen. It has no pages, so the wizard can be
        // finished right at the list.
        if (!sheet) continue;
        const CSize size = sheet->GetPageSize();
        // Width and height are taken separately: 300 by 200 and 250 by 260 give 300 by 260.
        largest = {std::max(largest.cx, size.cx), std::max(largest.cy, size.cy)};
        sheets_.emplace(offered, std::move(sheet));
    }
    template_ = stretched_.Make(Item::Id, Item::Area.value, largest, Item::Back.value);
}

CWizardPropertySheet::~CWizardPropertySheet() = default;

const std::vector<CModePropertyPage*>& CWizardPropertySheet::GetPages() const
{
    // The result is a reference, so the empty list has to outlive the call.
    static const std::vector<CModePropertyPage*> none;
    const auto found = sheets_.find(kindPage_.GetKind());
    return found == sheets_.end() ? none : found->second->GetPages();
}

bool CWizardPropertySheet::OnInitDialog()
{
    kindPage_.SetOwner(this);
    // The kind is None when the program offers no kinds at all; then there is nothing to choose.
    if (kindPage_.GetKind() == pane::None || !kindPage_.CreateModeless()) {
        EndDialog(DialogResult::Cancel);
        return false;
    }
    const CWnd& area = *GetDlgItem(Item::Area);
    const CRect place = area.GetClientRect().Offset(ScreenToClient(area.ClientToScreen({})));
    kindPage_.MoveWindow(place);
    // A kind that was given but has no pages starts at the list, since page 0 would not exist.
    ShowStep(GetPages().empty() ? kKindStep : step_);
    // False tells the dialog that the focus is set already, which ShowStep has done.
    return false;
}

// The list has nothing to apply, and the test keeps -1 from being used as an index.
bool CWizardPropertySheet::ApplyStep() { return step_ == kKindStep || GetPages()[step_]->ApplyChanges(); }

void CWizardPropertySheet::Go(int steps)
{
    if (ApplyStep()) ShowStep(step_ + steps);
}

void CWizardPropertySheet::ShowStep(int step)
{
    // Hiding the pages of the present kind is enough: the kind changes only at the list, and they
    // were hidden when that came up.
    for (CModePropertyPage* const page : GetPages())
        page->ShowWindow(false);
    step_ = step;
    kindPage_.ShowWindow(step == kKindStep);
    CString title(template_->title);
    if (step == kKindStep) {
        kindPage_.GetDlgItem(Choice::Kinds)->SetFocus();
    } else {
        CModePropertyPage& page = *GetPages()[step];
        page.Show(*GetDlgItem(Item::Area), *tab_.NeedModeData(kindPage_.GetKind()));
        const CString name = page.GetTitle();
        // The title loses its access key: "Grid(&G)" becomes "Grid". Where there is no "(&", the
        // whole name stays.
        title = Format(text::WizardStep, GetPaneKindName(kindPage_.GetKind()), name.substr(0, name.find("(&")));
    }
    SetWindowText(title);
    UpdateButtons();
    // A single page gets the focus in its first control. With several, or if none takes it, the
    // button that leads on gets it.
    if (step == kKindStep || (GetPages().size() == 1 && FocusFirstControl(*GetPages()[0]))) return;
    GetDlgItem(HasNextStep() ? Item::Next : Item::Finish)->SetFocus();
}

void CWizardPropertySheet::UpdateButtons()
{
    GetDlgItem(Item::Back)->EnableWindow(step_ != kKindStep);
    // With three pages, Next works at -1, 0 and 1 but not at 2.
    GetDlgItem(Item::Next)->EnableWindow(HasNextStep());
}

void CWizardPropertySheet::Proceed()
{
    if (HasNextStep()) Go(1);
    else OnOK();
}

bool CWizardPropertySheet::OnEnter()
{
    Proceed();
    return true;
}

void CWizardPropertySheet::OnOK()
{
    // Go has applied the pages that were left before, so only the present one remains.
    if (ApplyStep()) EndDialog(DialogResult::Ok);
}
