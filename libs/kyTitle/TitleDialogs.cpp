/*
 * Lets the customer edit title sets in modal windows and stores what he changed. The windows work
 * on copies: the list window on a vector of sets, the edit window on a name, a cycle time and
 * columns kept as text, so Cancel simply drops them. Each of the manager's entry points takes a
 * snapshot before its window opens. After Ok it hands the snapshot and the edited sets to Change,
 * which merges them with the manager's present sets, stores the result and announces it, or puts
 * the former sets back when storing fails.
 */
#include "KYSProxy/KYSProxy.h"
#include "core/Merge.h"
#include "kyTitle/ShippedTitles.h"
#include "resources/dialogs/Lists.h"
#include "resources/texts/Lists.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Services.h"
#include "ui/Lists.h"
#include "ui/MessageBox.h"

namespace
{
constexpr int kNameGroup = 0;

// One set: its name, and its columns out of all quote fields.
class CEditTitleDlg : public CDialog
{
    using Item = dialog::EditTitleSet;

public:
    // Manager and titles are kept by reference and must outlive the window. The field list is
    // split into one text per column: "2,78/79" gives "2" and "78/79".
    CEditTitleDlg(CWnd* owner, const CKYTitleMgr& manager, const std::vector<CKYTitle>& titles, const CKYTitle& title)
        : CDialog(Item::Id, owner), manager_(manager), titles_(titles), id_(title.GetID()), name_(title.GetDispName()),
          cycleTime_(title.GetCycleTime()), columns_(Split(title.GetFieldList(), ","))
    {
        On(Item::Group, CBN_SELCHANGE, &CEditTitleDlg::ShowFields);
        On(Item::Fields, LBN_DBLCLK, &CEditTitleDlg::OnFieldDoubleClick);
        On(Item::Add, &CEditTitleDlg::Add).When([this] { return fields_.GetCurSel() >= 0; });
        // Stack and Delete use the selected row as an index without checking it; these conditions
        // rule out -1, which means no selection.
        On(Item::Stack, &CEditTitleDlg::Stack).When(&CEditTitleDlg::MayStack);
        On(Item::Delete, &CEditTitleDlg::Delete).When([this] { return shown_.GetCurSel() >= 0; });
        On(Item::Up, [this] { Move(-1); }).When([this] { return shown_.GetCurSel() > 0; });
        // With two columns, row 0 may go down (1 < 2) and row 1 may not (2 < 2).
        On(Item::Down, [this] { Move(1); }).When([this] {
            return shown_.GetCurSel() >= 0 && shown_.GetCurSel() + 1 < shown_.GetCount();
        });
        On(Item::Restore, &CEditTitleDlg::RestoreDefaults);
    }

    // Meant for use after Ok, when FromControls has filled name and cycle time. The id stays the
    // same, since merging goes by id.
    CKYTitle GetTitle() const { return {id_, name_, cycleTime_, Join(columns_, ",")}; }

protected:
    // Serves both directions: FromControls fills the members, ToControls the boxes. The cycle time
    // has a range of 1 to 600 seconds.
    void DoDataExchange(CDataExchange& dx) override
    {
        dx(Item::Name, name_);
        dx(Item::CycleTime, cycleTime_, {1, 600});
    }

    bool OnInitDialog() override
    {
        std::vector<CString> names;
        std::vector<int> groups;
        manager_.GetFieldGroupNames(names, groups);
        group_.AddString(text::SymbolName, kNameGroup);
        for (std::size_t place = 0; place < names.size(); ++place)
            group_.AddString(names[place], groups[place]);
        // Starts on the group behind the symbol names, or on these when there is no other. A group
        // must be selected before ShowFields, which reads its number from the selected row.
        group_.SetCurSel(std::min(1, group_.GetCount() - 1));
        GetDlgItem(Item::Restore)->ShowWindow(GetShippedTitle(id_).has_value());
        ShowFields();
        ShowColumns(0);
        return true;
    }

    // The window stays open until every check passes. Trimming comes first, so that a name of
    // blanks counts as empty and " A" as the same name as "A".
    void OnOK() override
    {
        if (!FromControls()) return;
        name_ = Trim(name_);
        if (name_.empty()) ShowMessage(this, text::WrongListName);
        else if (IsNameTaken()) ShowMessage(this, text::ListNameExists);
        else if (columns_.empty()) ShowMessage(this, text::NoColumns);
        else EndDialog(DialogResult::Ok);
    }

private:
    // He could not tell the two apart where he chooses one.
    bool IsNameTaken() const
    {
        // Leaves out the set itself, which may keep its name. Displayed names are compared, so the
        // id of an unnamed set counts as taken too.
        return std::ranges::any_of(
            titles_, [this](const CKYTitle& each) { return each.GetID() != id_ && each.GetDispName() == name_; });
    }

    void ShowFields()
    {
        std::vector<int> fields;
        manager_.GetFieldGroupContent(static_cast<int>(group_.GetItemData(group_.GetCurSel())), fields);
        fields_.ResetContent();
        // Each row carries its field number as data; GetChosenField reads that and not the name.
        for (const int field : fields)
            fields_.AddString(manager_.GetFieldName(field), field);
        fields_.SetCurSel(0);
    }

    // Rebuilds the list from columns_, so that row n always stands for columns_[n]. Whoever
    // changes columns_ must call it afterwards.
    void ShowColumns(int selected)
    {
        shown_.ResetContent();
        for (const CString& column : columns_) {
            std::vector<CString> names;
            for (const CString& field : Split(column, "/"))
                names.push_back(manager_.GetFieldName(ToInt(field)));
            shown_.AddString(Join(names, " / "));
        }
        // Deleting the last of three columns passes 2, and min(2, 1) selects the new last one.
        // Without columns it gives -1, no selection.
        shown_.SetCurSel(std::min(selected, static_cast<int>(columns_.size()) - 1));
    }

    CString GetChosenField() const { return std::to_string(fields_.GetItemData(fields_.GetCurSel())); }

    // Behind the selected column.
    void Add()
    {
        // Without a selection this is -1 + 1 = 0, so the first column can go into an empty list.
        const int place = shown_.GetCurSel() + 1;
        columns_.insert(columns_.begin() + place, GetChosenField());
        ShowColumns(place);
    }

    // Takes turns with what the selected column shows already.
    bool MayStack() const
    {
        if (shown_.GetCurSel() < 0 || fields_.GetCurSel() < 0) return false;
        const std::vector<CString> fields = Split(columns_[static_cast<std::size_t>(shown_.GetCurSel())], "/");
        // A column has room for three fields: "78/79" takes one more, but not 78 or 79 again.
        return fields.size() < KYTitleField().values.size() && std::ranges::count(fields, GetChosenField()) == 0;
    }
    void Stack()
    {
        const int row = shown_.GetCurSel();
        columns_[static_cast<std::size_t>(row)] += "/" + GetChosenField();
        ShowColumns(row);
    }

    void Delete()
    {
        const int row = shown_.GetCurSel();
        columns_.erase(columns_.begin() + row);
        ShowColumns(row);
    }

    void Move(int by)
    {
        // Up and Down are offered only where row + by is still a valid row; there is no check
        // here.
        const int row = shown_.GetCurSel();
        std::swap(columns_[row], columns_[row + by]);
        ShowColumns(row + by);
    }
    void OnFieldDoubleClick(int) { Add(); }

    void RestoreDefaults()
    {
        const std::optional<CKYTitle> shipped = GetShippedTitle(id_);
        if (!shipped) return;
        name_ = shipped->GetDispName();
        cycleTime_ = shipped->GetCycleTime();
        columns_ = Split(shipped->GetFieldList(), ",");
        // Name and cycle time must reach the boxes, or FromControls would bring back the old ones
        // at Ok. Nothing is stored before that.
        ToControls();
        ShowColumns(0);
    }

    const CKYTitleMgr& manager_;
    const std::vector<CKYTitle>& titles_;
    CString id_;
    CString name_;
    int cycleTime_;
    // One text per column, its fields joined by "/", in the order of the rows of shown_.
    std::vector<CString> columns_;

    CComboBox group_{this, Item::Group};
    CListBox fields_{this, Item::Fields};
    CListBox shown_{this, Item::Columns};
};

// All sets of the customer.
class CTitleSetsDlg : public CXTResizeDialog
{
    using Item = dialog::TitleSets;

public:
    CTitleSetsDlg(CWnd* owner, const CKYTitleMgr& manager)
        : CXTResizeDialog(Item::Id, owner), manager_(manager), titles_(manager.GetTitles())
    {
        On(Item::New, &CTitleSetsDlg::New);
        On(Item::Edit, &CTitleSetsDlg::Edit).When([this] { return shown_.GetCurSel() >= 0; });
        On(Item::Delete, &CTitleSetsDlg::Delete).When(&CTitleSetsDlg::MayDelete);
        On(Item::Titles, LBN_DBLCLK, &CTitleSetsDlg::OnDoubleClick);
    }

    const std::vector<CKYTitle>& GetTitles() const { return titles_; }

protected:
    bool OnInitDialog() override
    {
        SetResize(kWhole, {Item::Titles.value});
        SetResize(kTopRight, {Item::New.value, Item::Edit.value, Item::Delete.value});
        SetResize(kBottomRight, {Item::Ok.value, Item::Cancel.value});
        ShowTitles(0);
        return true;
    }

private:
    void ShowTitles(int selected)
    {
        shown_.ResetContent();
        for (const CKYTitle& title : titles_)
            shown_.AddString(title.GetDispName());
        shown_.SetCurSel(std::min(selected, static_cast<int>(titles_.size()) - 1));
    }

    // The sets that came with the program stay.
    bool MayDelete() const
    {
        const int row = shown_.GetCurSel();
        return row >= 0 && !titles_[static_cast<std::size_t>(row)].IsSystemTitle();
    }

    void New()
    {
        // The edit window reads titles_ by reference to find taken names, so the new set joins
        // them only after it has closed.
        CEditTitleDlg dialog(this, manager_, titles_, manager_.MakeTitle());
        if (dialog.DoModal() != DialogResult::Ok) return;
        titles_.push_back(dialog.GetTitle());
        ShowTitles(static_cast<int>(titles_.size()) - 1);
    }

    void Edit()
    {
        const int row = shown_.GetCurSel();
        // The reference stays valid because titles_ neither grows nor shrinks while the modal
        // window is open.
        CKYTitle& title = titles_[static_cast<std::size_t>(row)];
        CEditTitleDlg dialog(this, manager_, titles_, title);
        if (dialog.DoModal() != DialogResult::Ok) return;
        title = dialog.GetTitle();
        ShowTitles(row);
    }

    void Delete()
    {
        const int row = shown_.GetCurSel();
        // Removes it from the copy only. Change recognises the deletion by a set that is in the
        // snapshot but not among the edited ones.
        titles_.erase(titles_.begin() + row);
        ShowTitles(row);
    }

    void OnDoubleClick(int) { Edit(); }

    const CKYTitleMgr& manager_;
    std::vector<CKYTitle> titles_;

    CListBox shown_{this, Item::Titles};
};
} // namespace

bool CKYTitleMgr::DoTitleListUI(CWnd* owner)
{
    // Taken before the window opens, because the manager's sets may change while it is open; the
    // merge needs to know where the customer started.
    const std::vector<CKYTitle> before = GetTitles();
    CTitleSetsDlg dialog(owner, *this);
    if (dialog.DoModal() != DialogResult::Ok) return false;
    return Change(before, dialog.GetTitles());
}

bool CKYTitleMgr::DoTitleNewUI(CWnd* owner)
{
    const std::vector<CKYTitle> before = GetTitles();
    std::vector<CKYTitle> titles = before;
    CEditTitleDlg dialog(owner, *this, titles, MakeTitle());
    if (dialog.DoModal() != DialogResult::Ok) return false;
    titles.push_back(dialog.GetTitle());
    return Change(before, titles);
}

bool CKYTitleMgr::DoTitleEditUI(CWnd* owner, const CString& id)
{
    const std::vector<CKYTitle> before = GetTitles();
    std::vector<CKYTitle> titles = before;
    const auto title = std::ranges::find(titles, id, &CKYTitle::GetID);
    // An unknown id opens no window and counts as no change.
    if (title == titles.end()) return false;
    CEditTitleDlg dialog(owner, *this, titles, *title);
    if (dialog.DoModal() != DialogResult::Ok) return false;
    *title = dialog.GetTitle();
    return Change(before, titles);
}

// Told once, and only when something is new.
bool CKYTitleMgr::Change(const std::vector<CKYTitle>& before, const std::vector<CKYTitle>& edited)
{
    // Must come before the merge, so that GetTitles there includes what another program has stored
    // meanwhile.
    TakeOthersEdits();
    const std::vector<CKYTitle> titles = MergeEdits(before, edited, GetTitles(), &CKYTitle::GetID);
    // Ok without an edit ends here, with nothing written or announced.
    if (titles == GetTitles()) return false;
    // Starting from an empty list lets deleted sets disappear and the others follow in merged
    // order. The former pointers are kept for the way back.
    const auto former = std::exchange(titles_, {});
    for (const CKYTitle& title : titles)
        ReplaceTitle(title);
    if (!SaveTitleList()) {
        titles_ = former;
        ShowMessage(GetActiveWindow(), Format(text::NotSaved, CString(text::TitleListsFile)), MB_ICONSTOP);
        return false;
    }
    // Comes after saving, so that listeners find the new sets in place and never hear of a change
    // that was taken back.
    KYSCall(ProgramEvent::TitlesChanged);
    return true;
}
