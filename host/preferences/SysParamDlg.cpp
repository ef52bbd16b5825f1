#include "preferences/SysParamDlg.h"

#include "draw/Fonts.h"
#include "frame/StartPages.h"
#include "model/PageLink.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "pages/PageFiles.h"
#include "resources/dialogs/Settings.h"
#include "resources/texts/Settings.h"
#include "symbols/RecentSymbols.h"

#include <algorithm>

namespace
{
using Item = dialog::SystemParameters;

constexpr ControlId<CComboBox> kStartPages[kWorkspaceCount] = {
    Item::StartPage1, Item::StartPage2, Item::StartPage3, Item::StartPage4};

// The template lists the choices in the order of their values.
template <class Value>
void ExchangePlace(CDataExchange& dx, ControlId<CComboBox> id, Value& value)
{
    int place = static_cast<int>(value);
    dx(id, place);
    if (place >= 0) value = static_cast<Value>(place);
}

// As the menus call it, or else by its file.
CString FindPageName(const CWnd& frame, const CString& path)
{
    for (const CString& link : {kNewPageLink + path, path}) {
        const CString title = SendMessage(frame.GetSafeHwnd(), WM_FINDLINKTITLE(link));
        if (!title.empty()) return title;
    }
    return GetFileTitle(path);
}
} // namespace

CSysparamDlg::CSysparamDlg(CWnd* owner, CSysParam parameters, Pages pages)
    : CDialog(Item::Id, owner), parameters_(std::move(parameters)), pages_(std::move(pages))
{
    On(Item::RestorePages, &CSysparamDlg::EnableStartScreen);
    On(Item::ForgetSymbols, [this] {
        GetRecentSymbols().Clear();
        GetRecentSymbols().Save();
        GetDlgItem(Item::ForgetSymbols)->EnableWindow(false);
    });
}

CSysparamDlg::~CSysparamDlg() = default;

bool CSysparamDlg::OnInitDialog()
{
    ToControls();
    EnableStartScreen();
    GetDlgItem(Item::ForgetSymbols)->EnableWindow(!GetRecentSymbols().GetSymbols().empty());
    return true;
}

void CSysparamDlg::EnableStartScreen()
{
    GetDlgItem(Item::StartScreen)->EnableWindow(GetDlgItem(Item::RestorePages)->GetCheck());
}

void CSysparamDlg::DoDataExchange(CDataExchange& dx)
{
    ExchangeFonts(dx);
    ExchangePlace(dx, Item::GridLines, parameters_.gridLines);
    ExchangePlace(dx, Item::ValueChange, parameters_.valueChange);
    dx(Item::HoverLine, parameters_.hasHoverLine);
    dx(Item::KeepFirstRow, parameters_.keepsFirstRow);
    dx(Item::TrialQuotes, parameters_.showsTrialQuotes);

    dx(Item::SavePages, parameters_.savesPages);
    dx(Item::PageTab, parameters_.hasPageTab);
    dx(Item::PlaceTab, parameters_.hasPlaceTab);
    dx(Item::RestoreDisplay, parameters_.restoresDisplay);

    for (int slot = 0; slot < kWorkspaceCount; ++slot)
        ExchangeStartPage(dx, slot);
    dx(Item::RestorePages, parameters_.restoresPages);
    dx(Item::StartScreen, parameters_.showsStartScreen);

    ExchangePlace(dx, Item::Keyboard, parameters_.hasSlashKeys);
    ExchangeSymbolPage(dx, Item::TrendPage, parameters_.trendPage);
    ExchangeSymbolPage(dx, Item::AnalysisPage, parameters_.analysisPage);
    ExchangePlace(dx, Item::UnknownSymbol, parameters_.unknownSymbol);
    dx(Item::RememberSymbols, parameters_.remembersSymbols);
    dx(Item::ByAccount, parameters_.savesByAccount);
}

template <class Value>
void CSysparamDlg::Exchange(CDataExchange& dx, ControlId<CComboBox> id, const std::vector<Choice<Value>>& choices,
                            Value& value)
{
    CComboBox& box = *GetDlgItem(id);
    if (dx.IsSaving()) {
        if (box.GetCurSel() >= 0) value = choices[box.GetCurSel()].value;
        return;
    }
    box.ResetContent();
    for (const Choice<Value>& each : choices)
        box.AddString(each.text);
    const auto found = std::ranges::find(choices, value, &Choice<Value>::value);
    box.SetCurSel(found != choices.end() ? static_cast<int>(found - choices.begin()) : -1);
}

void CSysparamDlg::ExchangeFonts(CDataExchange& dx)
{
    std::vector<Choice<CString>> faces{{text::DefaultChoice, {}}};
    for (const CString& face : GetFontFaces())
        faces.push_back({face, face});
    Exchange(dx, Item::TextFont, faces, parameters_.textFont);
    Exchange(dx, Item::DigitFont, faces, parameters_.digitFont);

    std::vector<Choice<int>> sizes{{text::DefaultChoice, 0}};
    for (const int size : kFontSizes)
        sizes.push_back({std::to_string(size), size});
    Exchange(dx, Item::FontSize, sizes, parameters_.fontSize);
}

void CSysparamDlg::ExchangeStartPage(CDataExchange& dx, int slot)
{
    using Start = std::pair<StartPage, CString>;
    const CString own = parameters_.startLinks[slot]; // stays for later when he chooses another kind
    std::vector<Choice<Start>> choices{
        {Format(text::DefaultStartPage, pages_.usual[slot].title), {StartPage::Usual, own}},
        {text::LastStartPage, {StartPage::Last, own}},
    };
    if (!own.empty()) {
        const TitledLink page = ReadOwnStartPage(own);
        choices.push_back({page.title.empty() ? page.link : page.title, {StartPage::Own, own}});
    }
    if (const std::optional<TitledLink>& page = pages_.current)
        choices.push_back({Format(text::CurrentPageChoice, page->title), {StartPage::Own, WriteOwnStartPage(*page)}});
    Start start{parameters_.startPages[slot], own};
    Exchange(dx, kStartPages[slot], choices, start);
    std::tie(parameters_.startPages[slot], parameters_.startLinks[slot]) = start;
}

void CSysparamDlg::ExchangeSymbolPage(CDataExchange& dx, ControlId<CComboBox> id, CString& path)
{
    std::vector<Choice<CString>> choices{{text::NoPageChoice, {}}};
    if (!path.empty()) choices.push_back({FindPageName(*GetParent(), path), path});
    CPageLink current;
    if (pages_.current && current.Parse(pages_.current->link) && current.GetKind() == LinkKind::Page)
        choices.push_back({Format(text::CurrentPageChoice, pages_.current->title), current.GetUrlPath()});
    Exchange(dx, id, choices, path);
}
