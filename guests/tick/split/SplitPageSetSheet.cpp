/*
 * Edits the settings of a split page on a copy. The handlers for the list and the number of
 * symbols change edited_ at once, while the contents of the rows and the fonts are read from their
 * controls only in OnOK. There edited_ replaces parameters_, which is what the caller asks for;
 * until then parameters_ also serves to tell what has changed.
 */
#include "tick/split/SplitPageSetSheet.h"

#include "draw/Fonts.h"
#include "quote/ListChoices.h"
#include "resources/dialogs/Split.h"
#include "resources/pictures/Split.h"
#include "resources/texts/Split.h"
#include "symbols/StockMgr.h"
#include "tick/pane/ViewKinds.h"
#include "ui/Bitmap.h"

namespace
{
using Item = dialog::SplitPage;

// The ids have to follow each other in the order of SplitParameters::kCounts, as a button's offset
// is its index there.
constexpr CommandRange kCountButtons{Item::Two.value, Item::Nine.value};

void FillContents(CComboBox& box, int selected)
{
    for (const int content : SplitParameters::kContents)
        box.AddString(GetViewName(content), content);
    // A content not on offer gives -1 and leaves the box without a selection, which TakeContent
    // then respects.
    box.SetCurSel(box.FindItemData(selected));
}

// A content that the box does not offer stays until he chooses another one.
void TakeContent(const CComboBox& box, int& content)
{
    if (box.GetCurSel() >= 0) content = static_cast<int>(box.GetItemData(box.GetCurSel()));
}
} // namespace

CSplitPageSetSheet::CSplitPageSetSheet(CWnd* owner, SplitParameters parameters)
    : CDialog(Item::Id, owner), parameters_(std::move(parameters)), edited_(parameters_),
      firstRow_(this, Item::FirstRow), secondRow_(this, Item::SecondRow), sizes_(this, Item::FontSize),
      textFaces_(this, Item::TextFace), digitFaces_(this, Item::DigitFace)
{
    On(Item::ChooseList, &CSplitPageSetSheet::OnChooseList);
    On(kCountButtons, &CSplitPageSetSheet::SelectCount);
}

CSplitPageSetSheet::~CSplitPageSetSheet() = default;

bool CSplitPageSetSheet::OnInitDialog()
{
    const bool isSpecial = edited_.IsSpecial();
    SetWindowText(isSpecial ? text::SpecialSplitPageSettings : text::SplitPageSettings);
    const CImageList pictures(bitmap::SymbolCounts);
    for (int place = 0; place < pictures.GetImageCount(); ++place) {
        CButton& button = *GetDlgItem(ControlId<CButton>{kCountButtons.first + place});
        button.SetBitmap(pictures.GetImage(place));
        button.EnableWindow(!isSpecial);
        // Ticks the button and also enables or disables the second row.
        if (SplitParameters::kCounts[place] == edited_.symbolCount) SelectCount(place);
    }
    FillContents(firstRow_, edited_.subChart1);
    FillContents(secondRow_, edited_.subChart2);
    firstRow_.EnableWindow(!isSpecial);
    sizes_.Fill();
    sizes_.SelectSize(edited_.fontSize);
    textFaces_.Fill();
    textFaces_.SelectFace(edited_.textFontFace);
    digitFaces_.Fill();
    digitFaces_.SelectFace(edited_.digitFontFace);
    ShowList();
    return true;
}

void CSplitPageSetSheet::ShowList()
{
    CListID list(kListDefault, {});
    list.FromString(edited_.watchListID);
    // Resolved on a local copy, so edited_ keeps the id as it was stored.
    GetStockMgr()->ResolveListID(list);
    GetDlgItem(Item::List)->SetWindowText(GetListName(*GetStockMgr()->GetSymbolListMgr(), list));
}

void CSplitPageSetSheet::OnChooseList()
{
    CListID list;
    list.FromString(edited_.watchListID);
    const WndPtr<CSplitPageSetSheet> self(this);
    // The dialog can be gone once the selection returns, so self is tested before edited_ is
    // written.
    if (!GetStockMgr()->GetSymbolListMgr()->DoSelectUI(this, list) || !self) return;
    edited_.watchListID = list.ToString();
    ShowList();
}

void CSplitPageSetSheet::SelectCount(int place)
{
    constexpr int kMostWithSecondRow = 3;
    edited_.symbolCount = SplitParameters::kCounts[place];
    for (int other = 0; other < std::ssize(SplitParameters::kCounts); ++other)
        GetDlgItem(ControlId<CButton>{kCountButtons.first + other})->SetCheck(other == place);
    // Three symbols still leave the second row open to choice, four do not.
    secondRow_.EnableWindow(edited_.symbolCount <= kMostWithSecondRow);
}

void CSplitPageSetSheet::OnOK()
{
    TakeContent(firstRow_, edited_.subChart1);
    TakeContent(secondRow_, edited_.subChart2);
    edited_.fontSize = sizes_.GetSelectedSize();
    edited_.textFontFace = textFaces_.GetFace();
    edited_.digitFontFace = digitFaces_.GetFace();
    // Compared before parameters_ is overwritten. The index belongs to the old list and count, so
    // a change of either starts again at 0.
    if (edited_.watchListID != parameters_.watchListID || edited_.symbolCount != parameters_.symbolCount)
        edited_.baseSymbolIndex = 0;
    parameters_ = edited_;
    CDialog::OnOK();
}
