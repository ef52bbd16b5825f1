#include "symbols/SymbolComboBox.h"

#include "base/SysParam.h"
#include "symbols/RecentSymbols.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "ui/CommandBars.h"
#include "ui/DC.h"
#include "ui/Seen.h"
#include "ui/SystemColors.h"
#include "ui/Topmost.h"

#include <ranges>

namespace
{
using Kind = SymbolCandidate::Kind;

constexpr ControlId<CEdit> kEdit{1};
constexpr ControlId<CKYSymbolEditComboBoxList> kList{2};

constexpr int kPauseBeforeSearch = 500;
constexpr int kMostResults = 50;

constexpr int kBorder = 1;
constexpr int kPadding = 2;
constexpr int kButtonWidth = 16;

constexpr int FunctionKey(int number) { return VK_F1 + number - 1; }

// These are commands of the page, also while a symbol is typed.
constexpr int kPageKeys[] = {VK_INSERT, FunctionKey(7), FunctionKey(8), FunctionKey(9)};
} // namespace

CSymbolComboBox::CSymbolComboBox() : background_(GetSysColor(COLOR_WINDOW)), frame_(GetSysColor(COLOR_BTNSHADOW))
{
    using Me = CSymbolComboBox;
    On(kEdit, EN_CHANGE, &Me::OnEditChanged);
    On(kEdit, EN_SETFOCUS, &Me::OnEditEntered);
    On(kEdit, EN_KILLFOCUS, &Me::OnEditLeft);
    On(kList, SLN_CLICKED, &Me::Confirm);
    On(kList, SLN_CANCELLED, &Me::CloseList);
    On(WM_SYMBOLSFOUND, &Me::OnSymbolsFound);
}

CSymbolComboBox::~CSymbolComboBox() = default;

// --- The window

bool CSymbolComboBox::Create(CWnd& parent, int id, int width)
{
    if (!CWnd::Create({.parent = &parent, .id = id, .style = WS_CHILD | WS_VISIBLE})) return false;
    MoveWindow({0, 0, width, GetBestHeight()});
    return true;
}

bool CSymbolComboBox::OnCreate()
{
    if (!edit_.Create(*this, {.kind = ControlKind::Symbol, .id = kEdit.value})) return false;
    edit_.RemoveFrame();
    return list_.Create(*this, kList.value);
}

// The search reads the stock manager's table, which outlives this window but not necessarily this object.
void CSymbolComboBox::OnDestroy()
{
    pause_.Stop();
    worker_.Stop();
    isOpen_ = false;
}

int CSymbolComboBox::GetBestHeight() const { return GetTextMetrics(GetFont()).height + 2 * (kBorder + kPadding); }

int CSymbolComboBox::GetWidthFor(const CString& text) const
{
    return GetTextExtent(GetFont(), text).cx + 2 * (kBorder + kPadding) + kButtonWidth;
}

void CSymbolComboBox::SetColors(COLORREF text, COLORREF background, COLORREF frame)
{
    edit_.SetColors(text, background);
    background_ = background;
    frame_ = frame;
    Invalidate();
}

void CSymbolComboBox::OnSize(CSize size)
{
    edit_.MoveWindow({kBorder, kBorder, size.cx - kBorder - kButtonWidth, size.cy - kBorder});
    Invalidate();
}

void CSymbolComboBox::OnEnable(bool enable)
{
    if (!enable) CloseList();
    edit_.EnableWindow(enable);
    Invalidate();
}

void CSymbolComboBox::OnPaint()
{
    constexpr int kArrowRows = 4;
    CPaintDC dc(*this);
    const CRect rect = GetClientRect();
    dc.FillSolidRect(rect, IsDisabled() ? GetSysColor(COLOR_BTNFACE) : background_);
    dc.FrameRect(rect, {frame_});
    const CPoint tip{rect.right - kBorder - kButtonWidth / 2, rect.CenterPoint().y + kArrowRows / 2};
    for (int row = 0; row < kArrowRows; ++row)
        dc.FillSolidRect({tip.x - row, tip.y - row - 1, tip.x + row + 1, tip.y - row}, frame_);
}

// --- The text

void CSymbolComboBox::SetWindowText(const CString& text)
{
    CloseList();
    awaitsKeyboard_ = false;
    accepted_ = text;
    isSettingText_ = true;
    edit_.SetWindowText(text);
    if (!edit_.HasFocus()) edit_.SetSel(0, 0); // of one that is too long its beginning is seen
    isSettingText_ = false;
}

// He may type above a floating bar. His next letter then comes before the box has the keyboard.
void CSymbolComboBox::BeginTyping(const CString& text)
{
    if (!IsEditing() && !awaitsKeyboard_) {
        begunIn_ = GetFocus();
        if (GetActiveWindow() != GetTopLevel()) BringForward(*this);
        SelectAll();
        awaitsKeyboard_ = !IsEditing();
    }
    edit_.ReplaceSel(text);
    OnEditChanged(); // the edit tells nothing when the same text stood there
}

void CSymbolComboBox::SelectAll()
{
    edit_.SetFocus();
    edit_.SelectAll();
}

void CSymbolComboBox::Execute()
{
    CloseList();
    accepted_ = GetWindowText();
    NotifyParent(NC_EXECUTE());
}

// --- Keys and mouse

bool CSymbolComboBox::PreTranslateMessage(const Msg& msg)
{
    // After a click the next symbol replaces the last one.
    if (msg.Get(WM_LBUTTONDOWN) && msg.window == edit_.GetSafeHwnd() && !IsChanged()) edit_.SelectAll();
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed) return false;
    const Key key = std::get<0>(*pressed);
    if (TakeKey(key)) return true;
    // The box of a bar is not inside the page that has got the keyboard from it.
    if (key.code == VK_INSERT || std::ranges::count(kPageKeys, key.code) == 0 || IsEditing()) return false;
    for (CWnd* each = GetFocus(); each && each != each->GetTopLevel(); each = each->GetParent())
        if (each != this && each->PreTranslateMessage(msg)) return true;
    return false;
}

bool CSymbolComboBox::TakeKey(const Key& key)
{
    if (key.held.alt) return false;
    switch (key.code) {
    case VK_RETURN: Confirm(); return true;
    case VK_UP: MoveInList(-1); return true;
    case VK_DOWN: MoveInList(1); return true;
    case VK_PRIOR: MoveInList(-list_.GetPageRows()); return true;
    case VK_NEXT: MoveInList(list_.GetPageRows()); return true;
    case VK_ESCAPE:
        SetWindowText(accepted_);
        GoBack();
        return true;
    default:
        const bool isEditKey = key.held.control || key.held.shift; // with Insert they copy and paste
        if (!isEditKey && std::ranges::count(kPageKeys, key.code) > 0) Leave();
        return false;
    }
}

void CSymbolComboBox::MoveInList(int rows)
{
    if (list_.IsWindowVisible()) return list_.MoveSelection(rows);
    OpenList();
    StartSymbolSearch();
}

void CSymbolComboBox::OnLButtonDown(Keys, CPoint)
{
    if (list_.IsWindowVisible()) return CloseList();
    SelectAll();
    OpenList();
    StartSymbolSearch();
}

void CSymbolComboBox::Confirm()
{
    const std::optional<SymbolCandidate> chosen = list_.GetSelected();
    if (chosen && chosen->kind == Kind::More) return ShowMore();
    if (chosen) SetWindowText(chosen->id);
    Execute();
}

void CSymbolComboBox::ShowMore()
{
    CloseList();
    const HWND self = GetSafeHwnd();
    isInDialog_ = true;
    const std::optional<CString> id = AskForSymbol(GetTopLevel(), GetWindowText());
    if (!FromHandle(self)) return;
    isInDialog_ = false;
    if (!id) return SelectAll();
    SetWindowText(*id);
    Execute();
}

CWnd& CSymbolComboBox::GetServed() const
{
    const auto* const bar = dynamic_cast<CControlBar*>(GetParent());
    return bar ? *bar->GetOwner() : *GetParent();
}

void CSymbolComboBox::Leave() { LeadTo(GetServed()); }

// What he does next is for what he has marked there. After a click into a bar he may mean that too, and not the page.
void CSymbolComboBox::GoBack()
{
    if (begunIn_ && begunIn_->IsWindowVisible()) return LeadTo(*begunIn_.get());
    Leave();
    if (!GetServed().HasFocus()) TellOfEscape(*GetParent());
}

void CSymbolComboBox::LeadTo(CWnd& window)
{
    if (window.GetTopLevel() != GetTopLevel()) BringForward(*window.GetTopLevel());
    window.SetFocus();
}

// A window that becomes active gives the keyboard to where it was, and the box may have been hidden since.
void CSymbolComboBox::OnEditEntered()
{
    const bool hasBegun = std::exchange(awaitsKeyboard_, false);
    if (!IsWindowVisible()) Leave();
    else if (!hasBegun) edit_.SelectAll(); // what he types now replaces what was left or put there
}

void CSymbolComboBox::OnEditLeft()
{
    CloseList();
    if (isInDialog_) return;
    begunIn_ = nullptr;
    OnLeft();
}

// --- Candidates

void CSymbolComboBox::OnEditChanged()
{
    if (isSettingText_ || (!isOpen_ && !GetSysParam().remembersSymbols)) return;
    list_.ClearSelection();
    OpenList();
    pause_.StartOnce(kPauseBeforeSearch);
}

void CSymbolComboBox::OpenList()
{
    isOpen_ = true;
    ShowCandidates(Trim(GetWindowText()), {});
}

void CSymbolComboBox::CloseList()
{
    isOpen_ = false;
    pause_.Stop();
    list_.ClearSelection();
    list_.ShowWindow(false);
}

void CSymbolComboBox::StartSymbolSearch()
{
    pause_.Stop();
    const CString text = Trim(GetWindowText());
    if (text.empty() || !GetStockMgr()) return;
    // One more than is shown tells that there are more.
    const CSymbolSearchTask task{.text = text, .exchanges = GetSearchExchanges(), .limit = kMostResults + 1};
    worker_.Clear();
    worker_.Start();
    worker_.Post([task, &table = *GetStockMgr()->GetSymbolTableMgr(), box = GetSafeHwnd()] {
        PostMessage(box, WM_SYMBOLSFOUND(task.Run(table)));
    });
}

void CSymbolComboBox::OnSymbolsFound(CSymbolSearchResult result)
{
    const bool hasTypedOn = CompareNoCase(result.text, Trim(GetWindowText())) != 0;
    if (!isOpen_ || hasTypedOn) return;
    std::erase_if(result.ids, [this](const CString& id) { return !IsAllowed(id); });
    ShowCandidates(result.text, result.ids);
}

void CSymbolComboBox::ShowCandidates(const CString& text, const std::vector<CString>& found)
{
    std::vector<SymbolCandidate> entries;
    for (const CString& id : GetRecentMatches(text))
        entries.push_back({.id = id});
    if (!entries.empty() && !found.empty()) entries.push_back({.kind = Kind::Separator});
    for (const CString& id : found | std::views::take(kMostResults))
        entries.push_back({.id = id});
    if (std::ssize(found) > kMostResults) entries.push_back({.kind = Kind::More});

    list_.SetEntries(std::move(entries), text);
    if (list_.GetEntries().empty()) list_.ShowWindow(false);
    else list_.Popup();
}

// What the market no longer lists, or this customer may not see, is left out.
std::vector<CString> CSymbolComboBox::GetRecentMatches(const CString& text) const
{
    std::vector<CString> ids = GetRecentSymbols().GetSymbols();
    std::erase_if(ids,
                  [&](const CString& id) { return !IsAllowed(id) || !IsKnownSymbol(id) || !MatchesSymbol(id, text); });
    SortSymbolsByMatch(ids, text);
    return ids;
}

bool CSymbolComboBox::IsAllowed(const CString& symbol) const
{
    const CString exchange = GetSymbolExchangePart(symbol);
    const auto isIt = [&exchange](const CString& allowed) { return CompareNoCase(allowed, exchange) == 0; };
    return allowedExchanges_.empty() || std::ranges::any_of(allowedExchanges_, isIt);
}

// --- The two kinds

std::vector<int> CKYSymbolEditComboBox::GetSearchExchanges() const
{
    return exchanges_.empty() ? GetStockMgr()->GetSymbolTableMgr()->GetDefaultExchanges() : exchanges_;
}

void CKYSymbolEditComboBox::OnLeft()
{
    if (executesOnKillFocus_ && IsChanged()) Execute();
}

std::vector<int> CTSAPSymbolComboBox::GetSearchExchanges() const
{
    std::vector<int> exchanges = GetSysParam().exchanges;
    if (exchanges.empty()) exchanges = GetMarketSource().GetDefaultExchanges();
    for (const int exchange : GetMarketSource().GetAuthorizedExchanges()) {
        if (std::ranges::count(exchanges, exchange) == 0) exchanges.push_back(exchange);
    }
    return exchanges;
}
