/*
 * Lets the customer compose his tool bars, and loads and stores the result in the settings. The
 * sheet has a page for each bar, and a page edits its own copy of it: every change goes into bar_
 * first, and ShowLists then brings both lists and the buttons in line with it. Nothing is stored
 * by the dialog itself; after OK the caller fetches the bars with GetBar and saves them.
 */
#include "bars/CustomizeToolBarSheet.h"

#include "core/Settings.h"
#include "resources/dialogs/Panes.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Frame.h"
#include "ui/DC.h"
#include "ui/SystemColors.h"

namespace
{
constexpr int kSeparator = 0;
constexpr int kNotOnCustomBars[] = {7060, 7086, 7087}; // pages that only the bar of common pages has

CSettingsKey GetKey(const CSettingsKey& window, int index) { return window.GetKey(Format("CustomBar%d", index)); }

// Shows commands as their buttons look.
class CCommandListBox : public CListBox
{
public:
    using CListBox::CListBox;

    void SetCommands(const std::vector<int>& commands, int selected)
    {
        // Equal commands leave the rows alone, so the list is not emptied and filled again when
        // only the selection moves.
        if (commands != commands_) {
            commands_ = commands;
            ResetContent();
            // The rows have no text of their own; the command is kept as item data, from which
            // DrawItem takes picture and name.
            for (const int command : commands)
                AddString({}, command);
        }
        // Removing the last of five rows asks for row 4 of the four that are left and selects row
        // 3. An empty list gives -1, which is no selection.
        SetCurSel(std::min(selected, GetCount() - 1));
    }
    const std::vector<int>& GetCommands() const { return commands_; }

protected:
    static constexpr int kPictureRoom = 22;

    int GetItemHeight(int) const override { return kPictureRoom; }

    void DrawItem(CDC& dc, const DrawnItem& item) override
    {
        const CommandId command{static_cast<int>(GetItemData(item.index))};
        const CBitmap picture(command);
        const CSize size = picture.GetSize();
        dc.FillSolidRect(item.rect, GetSysColor(item.isSelected ? COLOR_HIGHLIGHT : COLOR_WINDOW));
        // Painted after the ground of the row, so the highlight shows only behind the name and not
        // behind the picture.
        dc.FillSolidRect({0, 0, kPictureRoom, item.rect.bottom}, GetSysColor(COLOR_BTNFACE));
        dc.DrawBitmap({(kPictureRoom - size.cx) / 2, (item.rect.Height() - size.cy) / 2}, picture);

        constexpr int kIndent = 4;
        const CString name = command.value == kSeparator ? CString(text::Separator) : GetCommandName(command);
        dc.SetBkMode(TRANSPARENT);
        dc.SetTextColor(GetSysColor(item.isSelected ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT));
        const CRect room{kPictureRoom + kIndent, 0, item.rect.right, item.rect.bottom};
        dc.DrawText(name, room, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS);
    }

private:
    std::vector<int> commands_;
};
} // namespace

CustomBar CustomBar::Load(const CSettingsKey& window, int index)
{
    const CSettingsKey key = GetKey(window, index);
    CustomBar bar;
    for (const CString& stored : Split(key.GetText("Data"), ",")) {
        const int command = ToInt(stored);
        if (std::ranges::count(kNotOnCustomBars, command) > 0) continue;
        // A command may stand on a bar once, but separators may repeat: a stored "5,0,5,0" becomes
        // 5, 0, 0.
        if (command == kSeparator || std::ranges::count(bar.commands, command) == 0) bar.commands.push_back(command);
    }
    // The stored number may be anything, so only the two known values are taken over and others
    // leave the default, None.
    const auto texts = static_cast<CToolBar::Texts>(key.GetInt("TextOpt"));
    if (texts == CToolBar::Texts::Beside || texts == CToolBar::Texts::Below) bar.texts = texts;
    return bar;
}

bool CustomBar::Save(const CSettingsKey& window, int index) const
{
    std::vector<CString> stored;
    for (const int command : commands)
        stored.push_back(std::to_string(command));
    CSettingsKey key = GetKey(window, index);
    // If the commands can't be written, the text option isn't tried and the result is false.
    return key.Set("Data", Join(stored, ",")) && key.Set("TextOpt", static_cast<int>(texts));
}

class CCustomizeToolBarSheet::Page : public CDialog
{
    using Item = dialog::CustomBar;

public:
    Page(CWnd* sheet, std::vector<int> offered, CustomBar bar)
        : CDialog(Item::Id, sheet), offered_(std::move(offered)), bar_(std::move(bar))
    {
        On(Item::Add, &Page::Add);
        On(Item::Remove, &Page::Remove);
        On(Item::Up, [this] { Move(-1); });
        On(Item::Down, [this] { Move(1); });
        On(Item::Available, LBN_DBLCLK, &Page::OnDoubleClick);
        On(Item::Available, LBN_SELCHANGE, &Page::OnSelChange);
        On(Item::Chosen, LBN_SELCHANGE, &Page::OnSelChange);
    }

    const CustomBar& GetBar() const { return bar_; }

protected:
    void DoDataExchange(CDataExchange& dx) override
    {
        // The exchange works on an int, so the enum goes through a local one and is written back
        // whichever way the data went.
        int texts = static_cast<int>(bar_.texts);
        dx(Item::NoText, texts);
        bar_.texts = static_cast<CToolBar::Texts>(texts);
    }

    bool OnInitDialog() override
    {
        enum Picture { kRight = 0, kLeft = 1, kUp = 3, kDown = 4 };
        const CImageList pictures(bitmap::ListButtons);
        add_.SetBitmap(pictures.GetImage(kRight));
        remove_.SetBitmap(pictures.GetImage(kLeft));
        up_.SetBitmap(pictures.GetImage(kUp));
        down_.SetBitmap(pictures.GetImage(kDown));
        ShowLists(0);
        return true;
    }

private:
    // Available is what is offered and not on the bar; there is no end of separators.
    void ShowLists(int selected)
    {
        std::vector<int> available = offered_;
        std::erase_if(available, [this](int command) {
            return command != kSeparator && std::ranges::count(bar_.commands, command) > 0;
        });
        // The row number is kept, not the command. Once an added command has left this list, the
        // one after it moves up into the selection, and pressing Add repeatedly takes one after
        // the other.
        available_.SetCommands(available, std::max(available_.GetCurSel(), 0));
        chosen_.SetCommands(bar_.commands, selected);
        UpdateButtons();
    }

    void UpdateButtons()
    {
        const int row = chosen_.GetCurSel();
        const auto enable = [](CButton& button, bool isUseful, CButton& next) {
            // The focus has to leave before the button is disabled, since a disabled window that
            // keeps the focus gets no keys.
            if (!isUseful && button.HasFocus()) next.SetFocus();
            button.EnableWindow(isUseful);
        };
        enable(add_, available_.GetCurSel() >= 0, remove_);
        enable(remove_, row >= 0, add_);
        enable(up_, row > 0, add_);
        enable(down_, row >= 0 && row + 1 < chosen_.GetCount(), add_);
    }

    void Add()
    {
        // A double click gets here too, and that is not held back by a disabled button, so the
        // selection is tested again.
        if (available_.GetCurSel() < 0) return;
        // The new command goes below the selected one, or to the end if none is selected. It is
        // then selected itself, so the next one follows it.
        const int row = chosen_.GetCurSel() < 0 ? chosen_.GetCount() : chosen_.GetCurSel() + 1;
        bar_.commands.insert(bar_.commands.begin() + row, available_.GetCommands()[available_.GetCurSel()]);
        ShowLists(row);
    }

    void Remove()
    {
        // Needs a selected row, which holds because UpdateButtons disables the button without one.
        const int row = chosen_.GetCurSel();
        bar_.commands.erase(bar_.commands.begin() + row);
        ShowLists(row);
    }

    // Both rows must exist. UpdateButtons sees to that: up is enabled from the second row on, down
    // as far as the last but one.
    void Move(int by)
    {
        const int row = chosen_.GetCurSel();
        std::swap(bar_.commands[row], bar_.commands[row + by]);
        ShowLists(row + by);
    }

    void OnDoubleClick(int) { Add(); }
    void OnSelChange(int) { UpdateButtons(); }

    const std::vector<int> offered_;
    CustomBar bar_;

    CCommandListBox available_{this, Item::Available};
    CCommandListBox chosen_{this, Item::Chosen};
    CButton add_{this, Item::Add};
    CButton remove_{this, Item::Remove};
    CButton up_{this, Item::Up};
    CButton down_{this, Item::Down};
};

CCustomizeToolBarSheet::CCustomizeToolBarSheet(CWnd* owner, const std::vector<int>& offered,
                                               std::array<CustomBar, kCustomBarCount> bars)
    : CDialog(dialog::CustomizeBars::Id, owner), tabs_(this, dialog::CustomizeBars::Pages)
{
    // Each page takes its own copy of the offer and leaves out only what is on its own bar, so
    // both bars may have the same command.
    for (CustomBar& bar : bars)
        pages_.push_back(std::make_unique<Page>(this, offered, std::move(bar)));
}

// Defined here because the pages can be deleted only where Page is a complete type.
CCustomizeToolBarSheet::~CCustomizeToolBarSheet() = default;

const CustomBar& CCustomizeToolBarSheet::GetBar(int index) const { return pages_[index]->GetBar(); }

bool CCustomizeToolBarSheet::OnInitDialog()
{
    // A greater kCustomBarCount needs further titles here.
    constexpr TextId kTitles[kCustomBarCount] = {text::CustomBar1, text::CustomBar2};
    for (int index = 0; index < kCustomBarCount; ++index) {
        pages_[index]->CreateModeless();
        tabs_.InsertItem(kTitles[index], pages_[index].get());
    }
    return true;
}

void CCustomizeToolBarSheet::OnOK()
{
    // Stops at the first page whose controls can't be read, and the dialog then stays open.
    if (std::ranges::all_of(pages_, [](const auto& page) { return page->FromControls(); })) EndDialog(DialogResult::Ok);
}
