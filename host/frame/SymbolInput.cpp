#include "frame/SymbolInput.h"

#include "KYLog/KYLog.h"
#include "bars/KYToolBar.h"
#include "base/AppSettings.h"
#include "base/Placeholders.h"
#include "base/SysParam.h"
#include "frame/ActivePane.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyUtil/DialogGuard.h"
#include "menus/SymbolPageUrl.h"
#include "model/PageNumbers.h"
#include "model/PaneDescriptor.h"
#include "pages/ChildViewWnd.h"
#include "pages/FreqCodeMap.h"
#include "panes/PaneMessages.h"
#include "panes/QuickOrder.h"
#include "program/FrameMgr.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Trading.h"
#include "resources/menus/Bars.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Symbols.h"
#include "sound/Sound.h"
#include "symbols/RecentSymbols.h"
#include "symbols/StockList.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "ui/MessageBox.h"
#include "ui/Screen.h"

namespace
{
// Numbers that open a report of the customer's accounts.
struct ReportNumber {
    int number;
    CommandId command;
};
constexpr ReportNumber kReportNumbers[] = {
    {981, cmd::StockReport},
    {983, cmd::StockHoldings},
    {985, cmd::MarginBalance},
    {891, cmd::FuturesReport},
    {893, cmd::FuturesPositions},
    {895, cmd::FuturesAccounts},
};

// Whoever watches accounts has a workspace for reports.
void OpenReport(CMainFrame& frame, int number)
{
    frame.GetWorkspaces().ActivateChildFrame(kReportSlot);
    frame.OpenLink(ExpandPlaceholders(GetPageNumbers().GetLink(number)));
}

std::optional<int> ToPageNumber(const CString& text)
{
    constexpr std::size_t kMostDigits = 3;
    const auto isDigit = [](char letter) { return letter >= '0' && letter <= '9'; };
    if (text.empty() || text.size() > kMostDigits || !std::ranges::all_of(text, isDigit)) return {};
    return ToInt(text);
}

// The customer looks at this symbol now. The order bar takes it if he wants that, and so do order forms on the page.
void OfferSymbol(CMainFrame& frame, const CString& symbol)
{
    SendMessage(frame.GetSafeHwnd(), WM_OFFERSYMBOL(symbol));
    if (const CChildViewWnd* const content = GetActiveContent(frame))
        SendMessage(content->GetSafeHwnd(), WM_PAGESYMBOL(symbol, PageSymbol::Offer));
}

SymbolChart ToChart(SymbolPage page) { return page == SymbolPage::Trend ? SymbolChart::Trend : SymbolChart::Analysis; }

bool IsInList(const CString& symbol, const CListID& list)
{
    const CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    if (list.GetType() == kListGroup || list.GetType() == kListExtraGroup)
        return lists.FindSymoblInGroupList(symbol, list);
    CString members = list.GetType() == kListSymbols ? list.GetID() : CString();
    lists.GetSymoblIDList(list.GetID(), members, list.GetType());
    return std::ranges::count(Split(MakeUpper(members), ","), MakeUpper(symbol)) > 0;
}
} // namespace

CSymbolInput::CSymbolInput(CMainFrame& frame) : frame_(frame), commandBar_(std::make_unique<CKYToolBar>(frame))
{
    using Me = CSymbolInput;
    OnUpdate(cmd::SymbolBox).When(&Me::HasContent);
    On(cmd::ChangeSymbol, &Me::TakeTypedSymbol).When(&Me::HasContent);
    On(cmd::TakeTypedSymbol, &Me::TakeTypedSymbol).When(&Me::HasContent);
    On(cmd::SearchSymbol, &Me::SearchSymbol).When(&Me::HasContent);
    On(cmd::OpenSymbolTrend, [this] { OpenTypedSymbol(SymbolPage::Trend); }).When(&Me::HasContent);
    On(cmd::OpenSymbolAnalysis, [this] { OpenTypedSymbol(SymbolPage::Analysis); }).When(&Me::HasContent);
    for (const auto& [number, command] : kReportNumbers)
        On(command, [this, number] { OpenReport(frame_, number); }).When([this, number] {
            return frame_.GetLinks().CanOpenLink(GetPageNumbers().GetLink(number));
        });
}

CSymbolInput::~CSymbolInput() = default;

CommandFace CSymbolInput::GetCommandFace(CommandId id)
{
    if (id.value == cmd::OpenSymbolTrend.value && !HasSymbolPage(SymbolPage::Trend, lastText_)) return {};
    if (id.value == cmd::OpenSymbolAnalysis.value && !HasSymbolPage(SymbolPage::Analysis, lastText_)) return {};
    return CCmdTarget::GetCommandFace(id);
}

CChildViewWnd* CSymbolInput::GetContent() const { return GetActiveContent(frame_); }

// --- The boxes

std::vector<CSymbolComboBox*> CSymbolInput::GetBoxes() const
{
    std::vector<CSymbolComboBox*> boxes;
    const auto add = [&boxes](CKYToolBar* bar) {
        if (bar && bar->GetSymbolEditWindow()) boxes.push_back(bar->GetSymbolEditWindow());
    };
    add(commandBar_.get());
    for (CControlBar* const bar : frame_.GetBars())
        add(dynamic_cast<CKYToolBar*>(bar));
    return boxes;
}

CSymbolComboBox* CSymbolInput::FindSymbolEdit() const
{
    std::vector<CSymbolComboBox*> boxes = GetBoxes();
    std::erase_if(boxes, [](const CSymbolComboBox* box) { return !box->IsWindowVisible(); });
    const auto editing = std::ranges::find_if(boxes, &CSymbolComboBox::IsEditing);
    return editing != boxes.end() ? *editing : boxes.empty() ? nullptr : boxes.front();
}

// A child, not a window of its own: that would get the keyboard only after a moment, and miss the next keys.
CSymbolComboBox* CSymbolInput::ShowCommandBar()
{
    if (!commandBar_->GetSafeHwnd() && !commandBar_->Create(frame_, toolbar::Command.value)) return nullptr;
    if (!commandBar_->IsWindowVisible()) commandBar_->SetCommands(toolbar::Command);
    commandBar_->EnableDocking({});
    const CSize size = commandBar_->CalcFixedLayout(true);
    const CRect page = frame_.GetMiddle().Inflate(-GetSystemMetrics(SM_CXFRAME), -GetSystemMetrics(SM_CYFRAME));
    commandBar_->MoveWindow({page.right - size.cx, page.top, page.right, page.top + size.cy});
    commandBar_->ShowWindow(true);
    commandBar_->BringWindowToTop();
    return commandBar_->GetSymbolEditWindow();
}

bool CSymbolInput::StartSymbolInputText(const CString& text)
{
    if (!frame_.IsLoggedIn() || !GetContent()) return false;
    CSymbolComboBox* box = FindSymbolEdit();
    if (!box || box->GetTopLevel() != &frame_) box = ShowCommandBar();
    if (!box) return false;
    box->EnableWindow(true); // the page may be newer than the bar's last look at it
    box->BeginTyping(text);
    return true;
}

void CSymbolInput::OnBoxLeft(const CSymbolComboBox& box)
{
    lastText_ = box.GetWindowText();
    if (box.IsChanged()) shown_ = LookAtPage(); // he has typed it on this page, which is not to take its place
    frame_.SetMessageText({});                  // why its symbol was refused
    if (&box == commandBar_->GetSymbolEditWindow()) commandBar_->ShowWindow(false);
}

CSymbolInput::Shown CSymbolInput::LookAtPage() const
{
    const CChildViewWnd* const content = GetContent();
    return content ? Shown{content->GetSafeHwnd(), content->GetSymbolText()} : Shown();
}

// After an empty one, whatever the page shows is news.
void CSymbolInput::KeepSymbol(const CString& symbol)
{
    shown_ = symbol.empty() ? Shown() : LookAtPage();
    symbol_ = lastText_ = symbol;
    for (CSymbolComboBox* const box : GetBoxes()) {
        if (!box->IsEditing() || !box->IsChanged()) box->SetWindowText(symbol);
    }
}

void CSymbolInput::Follow()
{
    const Shown now = LookAtPage();
    if (std::exchange(shown_, now) != now && !now.symbol.empty()) KeepSymbol(now.symbol);
}

void CSymbolInput::ShowSymbol(const CString& symbol)
{
    KeepSymbol(symbol);
    OfferSymbol(frame_, symbol);
}

CString CSymbolInput::GetSymbol()
{
    Follow();
    return symbol_;
}

CString CSymbolInput::GetSymbolText()
{
    Follow();
    const CSymbolComboBox* const box = FindSymbolEdit();
    return Trim(box && box->IsEditing() ? box->GetWindowText() : lastText_);
}

// --- Enter, and the buttons beside a box

// What is no symbol, as the number of a page or a search that he has given up, gives way to the one that he works with:
// the buttons beside the box are about it. Where nothing has opened, it is selected to be typed over.
void CSymbolInput::TakeText(CSymbolComboBox& box)
{
    const CString text = Trim(box.GetWindowText());
    if (text.empty()) return box.SelectAll();
    const HWND handle = box.GetSafeHwnd();
    box.SetWindowText(text);
    const bool hasLedSomewhere = ProcessSymbolInput(text);
    if (!FromHandle(handle)) return;
    const bool isSymbol = box.GetWindowText() != text || LookUpTypedSymbol(text) == text;
    if (!isSymbol) box.SetWindowText(lastText_ = symbol_);
    if (hasLedSomewhere) return box.Leave();
    if (&box == commandBar_->GetSymbolEditWindow()) commandBar_->ShowWindow(true);
    box.SelectAll();
}

void CSymbolInput::TakeTypedSymbol()
{
    if (CSymbolComboBox* const box = FindSymbolEdit()) TakeText(*box);
    else if (!GetSymbolText().empty()) ProcessSymbolInput(GetSymbolText());
}

void CSymbolInput::SearchSymbol()
{
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    const std::optional<CString> symbol = AskForSymbol(&frame_, GetSymbolText());
    guard.Release();
    if (symbol && TakeSymbol(*symbol)) frame_.SetFocus();
}

void CSymbolInput::OpenTypedSymbol(SymbolPage page)
{
    const std::optional<CString> symbol = ResolveSymbolInput(GetSymbolText());
    if (!symbol || !OpenSymbolPage(AddListContext(*symbol), page)) return;
    frame_.SetFocus();
    HandOverSymbol(*symbol);
}

// --- What a text means

bool CSymbolInput::ProcessSymbolInput(const CString& text)
{
    if (!GetContent()) return false;
    const CString typed = Trim(text);
    const CString number = CFreqCodeMap(CodeFamily::Aliases).Translate(typed).value_or(typed);
    if (HandlePageNumberInput(number) || RunCommandInput(typed)) return true;
    const std::optional<CString> symbol = ResolveSymbolInput(typed);
    return symbol && TakeSymbol(*symbol);
}

bool CSymbolInput::HandlePageNumberInput(const CString& text)
{
    const std::optional<int> number = ToPageNumber(text);
    CString link, title;
    if (!number || !GetPageNumbers().GetEntry(*number, link, title)) return false;
    const auto* const report = std::ranges::find(kReportNumbers, *number, &ReportNumber::number);
    if (report != std::end(kReportNumbers))
        return GetAppSettings().edition != 0 && frame_.ExecuteCommand(report->command);

    // His reports stay where they are. A page that does not open says so itself.
    CLinkOpener& links = frame_.GetLinks();
    const bool isOwn = *number >= kFirstUserPageNumber;
    if (!isOwn) link = links.AppendPageContext(ExpandPlaceholders(link));
    frame_.GetWorkspaces().UsePageWorkspace();
    if (isOwn) links.OpenDocumentLink(link);
    else links.OpenLink(link);
    return true;
}

// A code of one digit names a workspace; longer ones are the page's own business.
bool CSymbolInput::RunCommandInput(const CString& text)
{
    if (!text.starts_with(GetSysParam().hasSlashKeys ? '/' : '*')) return false;
    if (text.size() > 2) return GetContent()->HandleCodeInput(text);
    const std::optional<int> slot = CFreqCodeMap(CodeFamily::Workspaces).Lookup(text);
    return slot && frame_.ExecuteCommand({cmd::SelectWorkspaceTab.first + *slot});
}

std::optional<CString> CSymbolInput::ResolveSymbolInput(const CString& text)
{
    if (const std::optional<CString> symbol = LookUpTypedSymbol(text)) return symbol;
    // A point in front only says that a symbol is meant, and not a number or a code.
    const CString bare = text.starts_with('.') ? Mid(text, 1) : text;
    if (const std::optional<CString> symbol = LookUpTypedSymbol(bare)) return symbol;
    CSingleDBChecker guard;
    CWnd* const typedIn = GetActiveWindow(); // to which he comes back
    return guard.Check(&frame_) ? AskForSymbol(typedIn ? typedIn : &frame_, bare) : std::nullopt;
}

// --- Where a symbol goes

bool CSymbolInput::TakeSymbol(const CString& symbol)
{
    if (GetSysParam().remembersSymbols) GetRecentSymbols().AddSymbol(symbol);
    if (!SetSymbolOnPage(symbol)) return false;
    HandOverSymbol(symbol);
    return true;
}

bool CSymbolInput::SetSymbolOnPage(const CString& symbol)
{
    CChildViewWnd* const content = GetContent();
    if (!content) return false;
    if (content->CanAcceptSymbol(symbol)) {
        frame_.SetMessageText({}); // why another one was refused
        // Its answer does not count: a page that opens another one for the symbol has not taken it itself.
        SendMessage(content->GetSafeHwnd(), WM_SETSYMBOL(symbol));
        return true;
    }
    const UnknownSymbol rule = GetSysParam().unknownSymbol;
    const SymbolPage page = rule == UnknownSymbol::TrendPage ? SymbolPage::Trend : SymbolPage::Analysis;
    if (rule != UnknownSymbol::Beep && HasSymbolPage(page, symbol)) return OpenSymbolPage(symbol, page);
    KeepSymbol(symbol); // for a page, a menu or a list that takes it
    Beep();
    const bool canBeAdded = frame_.GetCommandFace(cmd::InsertSymbol).IsEnabled();
    const CString reason = canBeAdded ? text::SymbolNotInList : text::PageRefusesSymbol;
    frame_.SetMessageText(Format(reason, GetSymbolInfoText(symbol).value_or(symbol)));
    return false;
}

// Whoever keeps to his own list says so by keeping it.
bool CSymbolInput::SetListOnPage(const CListID& list)
{
    const WndPtr<CChildViewWnd> content(GetContent());
    if (!content) return false;
    if (SendMessage(content->GetSafeHwnd(), WM_SETSYMBOLLIST(list)) || !content) return true;
    const CString shown = content->GetSymbolListText();
    if (shown.empty() || shown == list.ToString()) return true;
    Beep();
    CListID refused = list;
    const std::shared_ptr<CStockList> members = GetStockMgr()->CreateList(refused);
    frame_.SetMessageText(Format(text::PageRefusesSymbol, members ? members->GetName() : CString()));
    return false;
}

// Somebody has shown it to him. What he has set for typed codes is no matter here.
bool CSymbolInput::OpenSymbol(const CString& symbol)
{
    const bool isTaken = GetContent() && GetContent()->CanAcceptSymbol(symbol);
    return !isTaken && HasSymbolPage(SymbolPage::Trend, symbol) ? OpenSymbolPage(symbol, SymbolPage::Trend)
                                                                : SetSymbolOnPage(symbol);
}

void CSymbolInput::HandOverSymbol(const CString& symbol)
{
    for (CSymbolComboBox* const box : GetBoxes())
        box->SetWindowText(symbol);
    ShowSymbol(symbol);
}

// The configuration names pages by the kind of symbol.
bool CSymbolInput::HasSymbolPage(SymbolPage page, const CString& symbol) const
{
    return !GetSymbolPageUrl(frame_.GetFrameManager().GetMenuConfig(), ToChart(page), symbol).empty();
}

// When the customer's own page does not open, he may go back to the program's.
bool CSymbolInput::OpenSymbolPage(const CString& symbol, SymbolPage page)
{
    const CString own = GetSysParamSymbolUrl(ToChart(page), symbol);
    const CString usual = GetMenuSymbolUrl(frame_.GetFrameManager().GetMenuConfig(), ToChart(page), symbol);
    if (symbol.empty() || (own.empty() && usual.empty())) return false;
    if (own.empty() || usual.empty()) return frame_.OpenLink(own.empty() ? usual : own);
    if (frame_.OpenLink(own, kOpenQuietly)) return true;

    const TextId question = page == SymbolPage::Trend ? text::TrendPageFailed : text::AnalysisPageFailed;
    if (ShowMessage(&frame_, question, MB_YESNO | MB_ICONEXCLAMATION) != DialogResult::Yes) return false;
    CSysParam& parameters = GetSysParam();
    (page == SymbolPage::Trend ? parameters.trendPage : parameters.analysisPage).clear();
    if (!parameters.Save()) MainLog.Error("The system parameters can't be stored");
    return frame_.OpenLink(usual);
}

// With the list that he sees it in, the symbol's page can step to its neighbours.
CString CSymbolInput::AddListContext(const CString& symbol) const
{
    const CModeData* const settings = GetActiveSettings(frame_);
    const CListID* const list = settings ? settings->GetListID() : nullptr;
    return list && IsInList(symbol, *list) ? symbol + "|" + list->ToString() : symbol;
}
