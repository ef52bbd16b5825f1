/*
 * Shows one index or future out of a list put together from two fixed groups and the symbols
 * related to the page's stock. A change of symbol, group or market rebuilds choices_ and ends in
 * Choose, which swaps key_, the subscribed quote that painting and notifications read. Hiding the
 * strip or reloading drops key_, and the next rebuild subscribes anew. chosen_ outlives all this,
 * so the strip comes back to the same place.
 */
#include "tick/hongkong/TickIndexWnd.h"

#include "RvProxy/Notify.h"
#include "draw/ColorSet.h"
#include "draw/QuoteCell.h"
#include "kyStock/StockKey.h"
#include "panes/PaneMessages.h"
#include "resources/commands/Hongkong.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Hongkong.h"
#include "symbols/StockMgr.h"
#include "tick/hongkong/HKModuleViewWnd.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"
#include "ui/Menu.h"

namespace
{
const RuntimeClass<CTickIndexWnd> record;
const RuntimeClass<CTickStockIndexWnd> marketRecord;
const RuntimeClass<CTickIndustryWnd> industryRecord;

constexpr const char* kIndices = "G03010,G13010010";
constexpr const char* kFutures = "G03010,G13010015";
constexpr int kFirstIndustry = 19;
constexpr int kMenuImage = 10;
constexpr int kButton = 16;

// A null list gives no members, so callers needn't check what the manager returned.
std::vector<SymbolInfo> ListMembers(const std::shared_ptr<CStockList>& list)
{
    std::vector<SymbolInfo> members;
    for (int index = 0; list && index < list->GetCount(); ++index)
        members.push_back(list->GetInfo(index));
    return members;
}

std::vector<SymbolInfo> ListGroup(const char* group)
{
    CListID id(kListGroup, group);
    return ListMembers(GetStockMgr()->CreateList(id));
}
} // namespace

CTickIndexWnd::CTickIndexWnd(int first) : chosen_(first)
{
    using Me = CTickIndexWnd;
    On(WM_RVNOTIFY, &Me::OnNotify);
    On(WM_COLORSCHANGED, &Me::OnColorSetChanged);
    On(WM_RELOAD, &Me::OnDataReload);
    On(kMenu, &Me::ShowMenu);
    On(cmd::ChooseIndex, &Me::Choose).Checked(&Me::IsChosen);
}

CTickIndexWnd::~CTickIndexWnd() { DestroyWindow(); }

// The strip's parent is the module view, not the page, so the pane is reached through it; under
// another parent there is none.
CTickPaneWnd* CTickIndexWnd::GetEnclosingTickPane() const
{
    auto* const view = dynamic_cast<CHKModuleViewWnd*>(GetParent());
    return view ? &view->GetPage() : nullptr;
}

bool CTickIndexWnd::OnCreate()
{
    GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
    if (!CTickChildWnd::OnCreate() || !button_.Create(*this, kMenu.value)) return false;
    button_.SetBitmap(bitmap::ViewButtons, kMenuImage);
    button_.SetToolTip(text::ChooseIndexTip);
    OnColorSetChanged();
    return true;
}

void CTickIndexWnd::OnDestroy()
{
    // Undoes AddNotifyWnd from OnCreate while the window handle is still valid.
    GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    key_.reset();
    CTickChildWnd::OnDestroy();
}

void CTickIndexWnd::OnColorSetChanged()
{
    button_.ColorSetChange(GetColorSet().GetKind());
    Invalidate();
}

// --- What there is to choose

void CTickIndexWnd::OnShowView(bool shown)
{
    if (shown) OnSymbolChanged();
    else key_.reset();
}

// Those of the former stock are gone with it.
void CTickIndexWnd::OnSymbolChanged()
{
    choices_ = ListGroup(kIndices);
    // Of the futures, those whose name contains the text for the nearest month are taken.
    for (const SymbolInfo& future : ListGroup(kFutures))
        if (Find(future.name, CString(text::NearestMonth)) >= 0) choices_.push_back(future);
    const CStockKey* const stock = GetCurrentStockAttr();
    const CString id = stock ? stock->GetID() : CString();
    // Stores the new stock and tells in one step whether it differs from the former one.
    const bool isOther = std::exchange(stock_, id) != id;
    // This must run before the related symbols are appended: the size still counts just what all
    // stocks share, so a place beyond it belonged to the former stock. With 25 shared choices,
    // place 27 falls back to 19 and place 4 stays. An empty list proves nothing, so the choice is
    // then kept.
    if (isOther && !choices_.empty() && chosen_ >= std::ssize(choices_)) chosen_ = kFirstIndustry;
    if (stock)
        for (const SymbolInfo& related : ListMembers(GetStockMgr()->GetRelatedSymbolList(id, Relation::Strip)))
            choices_.push_back(related);
    Choose(chosen_);
}

// While the market doesn't list what he chose, the first one stands there.
int CTickIndexWnd::GetShownPlace() const { return chosen_ < std::ssize(choices_) ? chosen_ : 0; }

// chosen_ keeps the place asked for, even if it isn't listed yet: with 5 choices, 19 shows place 0
// now and place 19 once the list has grown. A key that already has the right id is kept, so that a
// rebuilt list doesn't subscribe again. If Setup fails there is no key, and painting draws
// nothing.
void CTickIndexWnd::Choose(int place)
{
    chosen_ = place;
    const CString id = choices_.empty() ? CString() : choices_[GetShownPlace()].id;
    if (!key_ || !key_->IsMyID(id)) {
        key_ = std::make_unique<CStockKey>();
        if (key_->Setup(id)) key_->UpdateQuote();
        else key_.reset();
    }
    Invalidate();
}

void CTickIndexWnd::OnDataReload()
{
    key_.reset(); // the market tells everything anew to whoever subscribes anew
    // A hidden strip is left without a key; OnShowView makes up for it.
    if (IsWindowVisible()) OnSymbolChanged();
}

int CTickIndexWnd::OnNotify(const RvNotify& notify)
{
    if (!IsWindowVisible()) return 0;
    switch (notify.code) {
    case RvCode::ExchChange:
    case RvCode::GroupTypeChange:
    case RvCode::GroupChange: return OnSymbolChanged(), 1;
    default: break;
    }
    // The key takes in the notification itself and tells whether it was concerned; otherwise there
    // is nothing to repaint.
    if (!key_ || !key_->OnRvSDataNotify(notify)) return 0;
    InvalidateSoon();
    return 1;
}

void CTickIndexWnd::ShowMenu()
{
    CMenu menu;
    const std::vector<SymbolInfo> offered = choices_; // the symbol or the groups may change under the menu
    // Each entry needs a command id within the range of ChooseIndex, so choices beyond it are left
    // out of the menu.
    const int count =
        std::min<int>(static_cast<int>(choices_.size()), cmd::ChooseIndex.last - cmd::ChooseIndex.first + 1);
    for (int place = 0; place < count; ++place)
        menu.Append(EscapeMenuText(choices_[place].name), CommandId{cmd::ChooseIndex.first + place});
    const WndPtr<CTickIndexWnd> self(this);
    const std::optional<CommandId> chosen = menu.ChooseFromPopupMenu(button_.GetWindowRect().TopLeft(), *this);
    // The strip may be gone by the time the menu closes, so self is asked before any member is
    // touched.
    if (!chosen || !self) return;
    // The command's number counts in the list as it was offered. Its id is then looked up in the
    // present list, where it may stand elsewhere or be missing, in which case nothing is chosen.
    const CString& id = offered[chosen->value - cmd::ChooseIndex.first].id;
    const auto place = std::ranges::find(choices_, id, &SymbolInfo::id);
    if (place != choices_.end()) Choose(static_cast<int>(place - choices_.begin()));
}

// --- Painting

void CTickIndexWnd::OnSize(CSize size)
{
    constexpr int kIndent = 7;
    // Centers the button: at a height of 30 it starts at 7. In a strip lower than the button it
    // starts at 0 and is cut to the strip's height.
    const int top = std::max((size.cy - kButton) / 2, 0);
    button_.MoveWindow({kIndent, top, kIndent + kButton, std::min(top + kButton, size.cy)});
    Invalidate();
}

// Half a number would read as another one: the name is cut for the price, and a change without room is left out.
void CTickIndexWnd::OnPaintDraw(CDC& dc)
{
    constexpr int kLeft = 30, kGap = 15, kMargin = 3;
    if (!key_) return;
    CRect rest = GetClientRect();
    rest.left += kLeft;
    rest.right -= kMargin;
    const auto resolve = [this](int field) { return ResolveQuoteFieldText(GetColorSet(), *key_, field); };
    const int price = GetTextWidth(FontKind::Digits, resolve(field::Price).text);
    // Keeps room for the price and a gap. In a strip 200 wide with a price of 50, the name runs
    // from 30 to at most 197 - 50 - 15 = 132.
    const CRect name{rest.left, rest.top, std::max(rest.right - price - kGap, rest.left), rest.bottom};
    DrawCellText(dc, GetModeFont(FontKind::Text), key_->GetName(), name, GetColor(color::Text));
    // The price follows a short name directly. After a cut name, as in the example above, it
    // starts at 132 + 15 = 147, which leaves just its 50.
    rest.left += std::min(GetTextWidth(FontKind::Text, key_->GetName()), name.Width()) + kGap;
    for (const int field : {int{field::Price}, int{field::Change}, int{field::ChangeRatio}}) {
        const QuoteValue value = resolve(field);
        const CString text = field == field::ChangeRatio ? "(" + value.text + ")" : value.text;
        const int width = GetTextWidth(FontKind::Digits, text);
        // Returning here instead of going on keeps the ratio from appearing without the change
        // before it.
        if (width > rest.Width()) return;
        DrawCellText(dc, GetModeFont(FontKind::Digits), text, rest, value.color);
        rest.left += width + kGap;
    }
}
