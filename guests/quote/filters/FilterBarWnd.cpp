/*
 * Lays the filter boxes out in a strip, writes each choice straight into the settings it holds by
 * reference and then tells the parent. GetBoxes is the one list of the boxes in use: creation,
 * fonts, colours and layout go through it. The broker box has only its entry for all brokers until
 * FillBrokerCombo brings the names.
 */
#include "quote/filters/FilterBarWnd.h"

#include "draw/ColorSet.h"
#include "resources/texts/Filters.h"
#include "ui/ControlColors.h"
#include "ui/DC.h"

namespace
{
constexpr int kOptions = 1;
constexpr int kBoxArrow = 32; // and the box's edges
constexpr TextId kDateNames[] = {text::AnyExpiry,
                                 text::WithinOneWeek,
                                 text::WithinTwoWeeks,
                                 text::WithinThreeWeeks,
                                 text::WithinThirtyDays,
                                 text::WithinSixtyDays,
                                 text::WithinNinetyDays};
constexpr TextId kSideNames[] = {text::CallsAndPuts, text::CallsOnly, text::PutsOnly};

// An index outside the box shows entry 0, which filters nothing. The caller's setting is not
// touched: a broker 99 in a box of 3 entries stays 99.
void Select(CComboBox& box, int choice) { box.SetCurSel(choice >= 0 && choice < box.GetCount() ? choice : 0); }

// The widest entry counts if it exceeds the least width: with a least of 70 and a longest text of
// 90 the box gets 90 + 32 = 122.
int GetWidth(const CComboBox& box, int least)
{
    for (int entry = 0; entry < box.GetCount(); ++entry)
        least = std::max(least, GetTextExtent(box.GetFont(), box.GetLBText(entry)).cx);
    return least + kBoxArrow;
}
} // namespace

CFilterBarWnd::CFilterBarWnd(CQuoteModeData::Filter& filter, const CColorSet& colors)
    : CQuoteStripWnd(colors), filter_(filter)
{
    On(kBrokers, CBN_SELENDOK, &CFilterBarWnd::OnBrokerChosen);
    On(kSides, CBN_SELENDOK, &CFilterBarWnd::OnSideChosen);
    On(kDates, CBN_SELENDOK, &CFilterBarWnd::OnDateChosen);
}

CFilterBarWnd::~CFilterBarWnd() = default;

std::vector<CFilterBarWnd::Box> CFilterBarWnd::GetBoxes()
{
    std::vector<Box> boxes = {{kBrokers, &brokers_, text::BrokerFilter, 100},
                              {kDates, &dates_, text::ExpiryFilter, 70}};
    // Goes between the other two. For other kinds of table sides_ is never created, so code for
    // all boxes must ask GetBoxes.
    if (filter_.showType == kOptions) boxes.insert(boxes.begin() + 1, {kSides, &sides_, text::CallPutFilter, 50});
    return boxes;
}

bool CFilterBarWnd::Create(CWnd& parent)
{
    return CWnd::Create({.parent = &parent, .id = kId.value, .style = WS_CHILD});
}

bool CFilterBarWnd::OnCreate()
{
    for (const Box& box : GetBoxes())
        if (!box.box->Create(*this, box.id.value)) return false;
    for (const TextId name : kDateNames)
        dates_.AddString(name);
    // Comes after the entries, because Select checks the index against their number.
    Select(dates_, filter_.contractDate);
    if (filter_.showType == kOptions) {
        for (const TextId name : kSideNames)
            sides_.AddString(name);
        Select(sides_, filter_.buySell);
    }
    FillBrokerCombo({});
    return true;
}

void CFilterBarWnd::FillBrokerCombo(const std::vector<CString>& names)
{
    brokers_.ResetContent();
    brokers_.AddString(text::AllBrokers);
    for (const CString& name : names)
        brokers_.AddString(name);
    // The saved index is applied to each new list, so a choice that had no entry yet shows as soon
    // as the list is long enough.
    Select(brokers_, filter_.broker);
    // Longer names may need a wider box.
    RecalcLayout();
}

// The others keep theirs: a broker whom the market has yet to name is no entry of his box.
void CFilterBarWnd::TakeChoice(const CComboBox& box, int& choice)
{
    if (box.GetCurSel() < 0) return;
    choice = box.GetCurSel();
    // The setting is written before this, since the parent reads it to build the new query.
    NotifyParent(FBN_CHANGED());
}

// --- How it looks

int CFilterBarWnd::GetBarHeight() const { return GetTextMetrics(GetFont()).height + 3 * kGap; }

void CFilterBarWnd::SetFonts(const CFont& font)
{
    SetFont(font);
    for (const Box& box : GetBoxes())
        box.box->SetFont(font);
    // The widths are measured with the fonts of the boxes, so all of them need the new one first.
    RecalcLayout();
}

void CFilterBarWnd::ApplyColours()
{
    for (const Box& box : GetBoxes())
        SetControlColors(*box.box, GetBoxColors());
    Invalidate();
}

void CFilterBarWnd::RecalcLayout()
{
    ClearPlaces();
    BeginRow(2, GetClientRect().bottom - 2);
    for (const Box& box : GetBoxes()) {
        AddCaption(box.caption);
        box.box->MoveWindow(TakeRoom(GetWidth(*box.box, box.least)));
    }
    AddColumnsLink();
}

void CFilterBarWnd::SetNote(const CString& note)
{
    // exchange hands back the old text, so an unchanged note causes no repaint.
    if (std::exchange(note_, note) != note) Invalidate();
}

void CFilterBarWnd::DrawRest(CDC& dc)
{
    // DT_NOPREFIX shows an ampersand in the note as it is.
    dc.DrawText(note_, free_, DT_LEFT | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
}
