/*
 * Edits the settings of a quote table on several pages. Each page copies what it shows out of the
 * settings in ReadFrom and puts it back in WriteTo; in between, the handlers only adjust controls,
 * such as enabling boxes or showing font samples. The pages write to one settings object and touch
 * different parts of it, except for the group lock: the content page stores it and the groups page
 * may clear it, so the groups must be written after the content.
 */
#include "quote/QuoteSettingsSheet.h"

#include "draw/Fonts.h"
#include "model/Rotation.h"
#include "quote/QuoteModeData.h"
#include "resources/dialogs/Quotes.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Symbols.h"
#include "symbols/StockMgr.h"

namespace
{
const RuntimeClass<CQuoteSettingsSheet> record;

using Content = dialog::QuoteContentPage;
using Layout = dialog::QuoteLayoutPage;
using Groups = dialog::QuoteGroupsPage;
using Fonts = dialog::QuoteFontPage;

// The cast is not checked: these pages may be given nothing but the settings of a quote table.
const CQuoteModeData& AsQuote(const CModeData& settings) { return static_cast<const CQuoteModeData&>(settings); }
CQuoteModeData& AsQuote(CModeData& settings) { return static_cast<CQuoteModeData&>(settings); }

// Ties a check box to the flag it edits. ReadFrom and WriteTo of the layout page both walk the
// table below, so a new flag needs just one more entry there.
struct Switch {
    ControlId<CButton> box;
    bool CQuoteModeData::*flag;
};
constexpr Switch kSwitches[] = {
    {Layout::Cycle, &CQuoteModeData::cycleMode},
    {Layout::ShowTitle, &CQuoteModeData::showTitle},
    {Layout::ShowHeader, &CQuoteModeData::showHeader},
    {Layout::ShowSubTitle, &CQuoteModeData::showSubTitle},
    {Layout::ShowTriangles, &CQuoteModeData::showUpDownSymbol},
    {Layout::ShowStates, &CQuoteModeData::showSuttle},
    {Layout::BkCue, &CQuoteModeData::bkCue},
};
} // namespace

CQuoteSettingsSheet::CQuoteSettingsSheet() : CModePropertySheet(pane::Quote)
{
    AddPage(content_);
    AddPage(layout_);
    AddPage(groups_);
    AddPage(fonts_);
    // The signals page appears only if at least one of the alert markets has such lists.
    if (std::ranges::any_of(kAlertMarkets, HasAlertLists)) AddPage(signals_);
}

// --- List and columns

CQuoteContentPage::CQuoteContentPage()
    : CModePropertyPage(Content::Id), categories_(this, Content::Category), lists_(this, Content::List),
      titles_(*this, Content::Title, Content::Fields)
{
    using Me = CQuoteContentPage;
    On(Content::Category, CBN_SELCHANGE, &Me::OnCategoryChanged);
    On(Content::Title, CBN_SELCHANGE, &Me::OnTitleChanged);
    On(Content::NewTitle, [this] { titles_.NewTitle(); });
    On(Content::EditTitle, [this] { titles_.EditTitle(); });
}

CQuoteContentPage::~CQuoteContentPage() = default;

void CQuoteContentPage::DoDataExchange(CDataExchange& dx)
{
    dx(Content::LockSymbol, lockSymbol_);
    dx(Content::LockGroup, lockGroup_);
}

void CQuoteContentPage::ReadFrom(const CModeData& settings)
{
    const CQuoteModeData& table = AsQuote(settings);
    picker_.SelectListID(pane::Quote, table.GetListID());
    titles_.FillTitles(table.titleListID);
    lockSymbol_ = table.IsSymbolLocked();
    lockGroup_ = table.lockGroup;
    // A table that finds its list by itself leaves nothing to choose here, so the list boxes and
    // both locks are greyed; the title can still be changed.
    const bool choosesList = !table.FindsItsList();
    categories_.EnableWindow(choosesList);
    lists_.EnableWindow(choosesList);
    for (const auto box : {Content::LockSymbol, Content::LockGroup})
        GetDlgItem(box)->EnableWindow(choosesList);
}

// A list that the boxes do not offer, such as symbols from a link, stays until he chooses another.
void CQuoteContentPage::WriteTo(CModeData& settings)
{
    CQuoteModeData& table = AsQuote(settings);
    const std::optional<CListID> list = picker_.GetSelection();
    // Comparing first keeps SetListID and SetGroups from running when the same list is still
    // selected.
    if (list && *list != *table.GetListID()) {
        table.SetListID(*list);
        table.SetGroups(table.GetGroups());
    }
    // Without a chosen title the table keeps the one it had.
    if (const CString title = titles_.GetTitleID(); !title.empty()) table.titleListID = title;
    table.lockSymbol = lockSymbol_;
    table.lockGroup = lockGroup_;
}

// --- Grids and looks

CQuoteLayoutPage::CQuoteLayoutPage() : CModePropertyPage(Layout::Id)
{
    // Both boxes decide whether other controls make sense, so a click on either has to refresh
    // them.
    On(Layout::Cycle, &CQuoteLayoutPage::EnableControls);
    On(Layout::ShowSubTitle, &CQuoteLayoutPage::EnableControls);
}

void CQuoteLayoutPage::DoDataExchange(CDataExchange& dx)
{
    dx(Layout::Columns, columns_, {1, CQuoteModeData::kMostGrids});
    dx(Layout::Rows, rows_, {1, CQuoteModeData::kMostGrids});
    // While rotation is off its time is greyed and is not read on saving, so a value out of range
    // there cannot hold up the sheet. cycleTime_ then keeps what ReadFrom stored, and WriteTo puts
    // it back.
    if (!dx.IsSaving() || GetDlgItem(Layout::Cycle)->GetCheck())
        dx(Layout::CycleTime, cycleTime_, {rotation::kShortest, rotation::kLongest});
    // The number of the chosen radio button: 0 sorts all symbols together, 1 sorts within
    // sections.
    dx(Layout::SortAll, sortScope_);
}

void CQuoteLayoutPage::ReadFrom(const CModeData& settings)
{
    const CQuoteModeData& table = AsQuote(settings);
    columns_ = table.GetColumn();
    rows_ = table.GetRow();
    cycleTime_ = table.GetCycleTime();
    sortScope_ = table.partialSort ? 1 : 0;
    hasSections_ = table.subTitleCnt > 0;
    for (const Switch& each : kSwitches)
        GetDlgItem(each.box)->SetCheck(table.*each.flag);
    // Must come after the loop, because it reads the boxes that were just set.
    EnableControls();
}

void CQuoteLayoutPage::WriteTo(CModeData& settings)
{
    CQuoteModeData& table = AsQuote(settings);
    table.SetColumn(columns_);
    table.SetRow(rows_);
    table.SetCycleTime(cycleTime_);
    table.partialSort = sortScope_ == 1;
    for (const Switch& each : kSwitches)
        table.*each.flag = GetDlgItem(each.box)->GetCheck();
}

void CQuoteLayoutPage::EnableControls()
{
    // The scope of sorting matters only if the list has sections and their headings are shown;
    // otherwise both choices are greyed.
    const bool showsSections = hasSections_ && GetDlgItem(Layout::ShowSubTitle)->GetCheck();
    GetDlgItem(Layout::SortAll)->EnableWindow(showsSections);
    GetDlgItem(Layout::SortSections)->EnableWindow(showsSections);
    GetDlgItem(Layout::CycleTime)->EnableWindow(GetDlgItem(Layout::Cycle)->GetCheck());
}

// --- Categories

CQuoteGroupsPage::CQuoteGroupsPage() : CModePropertyPage(Groups::Id), box_(this, Groups::Groups) {}
CQuoteGroupsPage::~CQuoteGroupsPage() = default;

// Fills the box and groups_ side by side: row i of the box stands for groups_[i], which WriteTo
// relies on. Both are cleared together, so the page can be read again, and the rows must stay in
// the order in which they were added.
void CQuoteGroupsPage::ReadFrom(const CModeData& settings)
{
    const std::vector<ListGroup> selected = AsQuote(settings).GetGroups();
    const auto add = [&](const CString& name, const ListGroup& group) {
        box_.SetCheck(box_.AddString(name), std::ranges::find(selected, group) != selected.end());
        groups_.push_back(group);
    };
    box_.ResetContent();
    groups_.clear();
    add(text::MyLists, {kListUser, {}});
    add(text::MyHoldings, {kListHoldings, {}});
    const CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    for (const int kind : {kListGroup, kListSpecial, kListExtraGroup}) {
        GroupInfo group;
        // The manager tells the number of groups only by failing at the first index past the end.
        for (int index = 0; lists.GetGroupInfo(GetGroupTypeOfList(kind), {}, index, group); ++index)
            add(group.name, {kind, group.key});
    }
}

// Those that stay keep their order, and so do those that the market does not tell at this moment.
void CQuoteGroupsPage::WriteTo(CModeData& settings)
{
    CQuoteModeData& table = AsQuote(settings);
    const std::vector<ListGroup> before = table.GetGroups();
    // Starts from the old choice and not from the ticked rows, which preserves order and unlisted
    // groups. If C, A, Z were chosen, Z is not listed, and now A and B are ticked but C is not,
    // the result is A, Z, B.
    std::vector<ListGroup> selected = before;
    for (int row = 0; row < std::ssize(groups_); ++row) {
        if (!box_.GetCheck(row)) std::erase(selected, groups_[row]);
        else if (std::ranges::find(selected, groups_[row]) == selected.end()) selected.push_back(groups_[row]);
    }
    // With an unchanged choice the lock stays as the content page stored it.
    if (selected == before) return;
    table.SetGroups(std::move(selected));
    if (table.GetGroups().size() > 1) table.lockGroup = false; // or he could not switch among them
}

// --- Fonts

CQuoteFontPage::CQuoteFontPage()
    : CModePropertyPage(Fonts::Id), sizes_(this, Fonts::Size), textFaces_(this, Fonts::TextFace),
      digitFaces_(this, Fonts::DigitFace)
{
    // A change in any of the three boxes redraws both samples, as the size applies to both fonts.
    for (const auto box : {Fonts::Size, Fonts::TextFace, Fonts::DigitFace})
        On(box, CBN_SELCHANGE, &CQuoteFontPage::ShowSamples);
}

CQuoteFontPage::~CQuoteFontPage() = default;

// The boxes need their entries before ReadFrom can select among them.
void CQuoteFontPage::InitControls()
{
    sizes_.Fill();
    textFaces_.Fill();
    digitFaces_.Fill();
}

void CQuoteFontPage::ReadFrom(const CModeData& settings)
{
    sizes_.SelectSize(settings.fontSize);
    // The stored face names count only while useDefaultFaces is off.
    textFaces_.SelectFace(settings.useDefaultFaces ? CString() : settings.textFont);
    digitFaces_.SelectFace(settings.useDefaultFaces ? CString() : settings.digitFont);
    // Selecting an entry from code sends no CBN_SELCHANGE, so the samples have to be brought up to
    // date here.
    ShowSamples();
}

void CQuoteFontPage::WriteTo(CModeData& settings)
{
    settings.fontSize = sizes_.GetSelectedSize();
    settings.textFont = textFaces_.GetFace();
    settings.digitFont = digitFaces_.GetFace();
    // Without this, ReadFrom would pass over the two faces just stored.
    settings.useDefaultFaces = false;
}

// Reads the boxes and not the settings, so the samples show a choice before it is stored.
void CQuoteFontPage::ShowSamples()
{
    CModeFontSet fonts;
    fonts.SetFontSize(sizes_.GetSelectedSize());
    fonts.SetFontFaces(textFaces_.GetFace(), digitFaces_.GetFace());
    GetDlgItem(Fonts::TextSample)->SetFont(fonts.GetFont(FontKind::Text).GetFont());
    GetDlgItem(Fonts::DigitSample)->SetFont(fonts.GetFont(FontKind::Digits).GetFont());
}
