#include "alerts/price/AlertDialogs.h"

#include "KYSProxy/KYSProxy.h"
#include "alerts/price/KyAlertMgr.h"
#include "kyStock/CurrentQuote.h"
#include "resources/commands/Connection.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Alerts.h"
#include "resources/texts/Lists.h"
#include "resources/texts/Symbols.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "ui/Bitmap.h"
#include "ui/FillAnew.h"
#include "ui/MessageBox.h"
#include "ui/Seen.h"

namespace
{
// It may come between the two questions.
bool HasEnded(const CString& symbol) { return !MayStillCome(symbol) && !IsKnownSymbol(symbol); }

CString GetState(const CString& symbol, const AlertCondition& condition)
{
    if (condition.on) return HasEnded(symbol) ? text::AlertOfEnded : text::AlertArmed;
    return condition.triggered.empty() ? CString(text::AlertOff) : Format(text::AlertTriggeredAt, condition.triggered);
}

// Whether it is on or has been met makes it no other alert.
auto Identify(const std::pair<CString, AlertCondition>& row)
{
    return std::tie(row.first, row.second.field, row.second.kind, row.second.value);
}
} // namespace

CAlertSetupDlg::CAlertSetupDlg(CWnd* owner, CKyAlertMgr& alerts, CString symbol, std::optional<double> price)
    : CXTResizeDialog(Item::Id, owner), alerts_(alerts), symbol_(std::move(symbol)), price_(price)
{
    using Me = CAlertSetupDlg;
    On(Item::Symbol, EN_CHANGE, &Me::FollowTyped);
    On(Item::Search, &Me::SearchSymbol);
    On(Item::Field, CBN_SELENDOK, &Me::ChooseUsualRule);
    On(Item::Add, &Me::Add);
    On(Item::Delete, &Me::Delete).When([this] { return list_.GetCurSel() >= 0; });
    On(Item::History, [this] { alerts_.AlertHistory(); });
    On(Item::Alerts, LVN_CHECKCHANGED, &Me::Switch);
    On(Item::Alerts, LVN_ITEMCHANGED, &Me::ShowChosen);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
}

CAlertSetupDlg::~CAlertSetupDlg() = default;

bool CAlertSetupDlg::OnInitDialog()
{
    constexpr int kSearchPicture = 2;
    SetResize(kWhole, {Item::Alerts.value});
    SetResize(kBottomLeft, {Item::Delete.value, Item::History.value});
    SetResize(kBottomRight, {Item::Ok.value});
    GetDlgItem(Item::Search)->SetBitmap(CImageList(bitmap::ListButtons).GetImage(kSearchPicture));

    for (const AlertField& field : GetAlertFields())
        field_.AddString(field.name, field.field);
    field_.SetCurSel(0);
    for (const AlertRule rule : {AlertRule::Reaches, AlertRule::AtLeast, AlertRule::AtMost})
        rule_.AddString(GetAlertRuleText(rule), static_cast<int>(rule));
    rule_.SetCurSel(0);

    list_.InsertColumn(0, text::AlertSymbolColumn, 130);
    list_.InsertColumn(1, text::AlertNameColumn, 110);
    list_.InsertColumn(2, text::AlertConditionColumn, 160);
    list_.InsertColumn(3, text::AlertStateColumn, 140);
    if (IZelkSymbolAlertData* const data = GetIZelkSymbolAlertData()) data->AddSink(*this);
    GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
    ShowSymbol();
    ShowAlerts();
    (symbol_.empty() ? input_ : value_).SetFocus();
    return false;
}

void CAlertSetupDlg::OnDestroy()
{
    if (IZelkSymbolAlertData* const data = GetIZelkSymbolAlertData()) data->RemoveSink(*this);
    if (CStockMgr* const stocks = GetStockMgr()) stocks->RemoveNotifyWnd(GetSafeHwnd());
    CXTResizeDialog::OnDestroy();
}

// He has been logged out.
void CAlertSetupDlg::OnReset()
{
    ShowAlerts();
    ShowQuote();
}

// --- The symbol

void CAlertSetupDlg::SearchSymbol()
{
    const WndPtr<CAlertSetupDlg> self(this);
    const std::optional<CString> found = AskForSymbol(this, Trim(input_.GetWindowText()));
    if (!self || !found) return;
    value_.SetFocus();
    TakeSymbol(*found);
}

// What he sets is for the symbol whose name and price he sees.
void CAlertSetupDlg::FollowTyped()
{
    const CString typed = LookUpTypedSymbol(input_.GetWindowText()).value_or(CString());
    if (typed != symbol_) TakeSymbol(typed);
}

// The price that he has pointed at was that of the former one.
void CAlertSetupDlg::TakeSymbol(const CString& symbol)
{
    if (!quote_->IsMyID(symbol)) price_.reset();
    symbol_ = symbol;
    ShowSymbol();
}

void CAlertSetupDlg::ShowSymbol()
{
    quote_ = std::make_unique<CStockKey>();
    const bool isKnown = !symbol_.empty() && quote_->Setup(symbol_);
    if (isKnown) quote_->UpdateQuote();
    if (!input_.HasFocus()) input_.SetWindowText(isKnown ? quote_->GetID() : symbol_); // else he is typing
    GetDlgItem(Item::Name)->SetWindowText(isKnown ? quote_->GetName() : CString());
    awaitsPrice_ = isKnown && IsOnPrice();
    if (awaitsPrice_) value_.SetWindowText({});
    ShowQuote();
}

// With its price, which he need not look up elsewhere. One that nobody has shown lately has first to come.
void CAlertSetupDlg::ShowQuote()
{
    const bool isCurrent = KYSIsLogin() && HasCurrentQuote(quote_->GetID());
    CString price = kNoText, change = kNoText;
    if (isCurrent) quote_->GetFieldString(field::Price, price);
    if (isCurrent) quote_->GetFieldString(field::ChangeRatio, change);
    GetDlgItem(Item::Quote)->SetWindowText(quote_->IsKnown() ? Format(text::AlertQuote, price, change) : CString());
    if (!awaitsPrice_ || !(isCurrent || price_)) return;
    const double unit = std::pow(10.0, quote_->GetDecimalPt());
    if (price_) price = quote_->GetPriceString(static_cast<int>(std::round(*price_ * unit)));
    else if (price == kNoText) quote_->GetFieldString(field::ReferencePrice, price);
    awaitsPrice_ = price == kNoText;
    if (awaitsPrice_ || !value_.GetWindowText().empty()) return; // he has typed another one
    value_.SetWindowText(price);
}

int CAlertSetupDlg::OnRvNotify(const RvNotify& notify)
{
    constexpr int kCalm = 50; // symbols come by the hundred
    if (notify.ConcernsSymbols()) renewal_.StartOnce(kCalm);
    if (notify.code == RvCode::SystemStatus || quote_->OnRvSDataNotify(notify)) ShowQuote();
    return 0;
}

// --- The alert

bool CAlertSetupDlg::IsOnPrice() const { return field_.GetItemData(field_.GetCurSel()) == field::Price; }

void CAlertSetupDlg::ChooseUsualRule()
{
    rule_.SetCurSel(rule_.FindItemData(static_cast<int>(IsOnPrice() ? AlertRule::Reaches : AlertRule::AtLeast)));
    value_.SetWindowText({});
    awaitsPrice_ = false;
}

// Enter goes on from the symbol, or from a row that names it, to its value, and adds what he typed. There he types the
// next one, or closes the dialog by Enter once more.
void CAlertSetupDlg::Add()
{
    using Refusal = CKyAlertMgr::Refusal;
    if ((input_.HasFocus() || list_.HasFocus()) && !symbol_.empty()) {
        value_.SetFocus();
        return value_.SelectAll();
    }
    const AlertCondition condition{.field = static_cast<int>(field_.GetItemData(field_.GetCurSel())),
                                   .kind = static_cast<AlertRule>(rule_.GetItemData(rule_.GetCurSel())),
                                   .value = Trim(value_.GetWindowText())};
    const Row row(symbol_, condition);
    const bool isAdded = added_ && Identify(*added_) == Identify(row);
    if (isAdded && value_.HasFocus() && value_.IsAllSelected()) return EndDialog(DialogResult::Ok);
    CEdit* mended = &value_;
    CString words;
    switch (alerts_.AddAlert(symbol_, condition)) {
    case Refusal::None:
        added_ = row;
        ShowAlerts();
        list_.SetCurSel(list_.GetItemCount() - 1); // it comes into sight
        list_.SetCurSel(-1);                       // and is not what he has chosen to delete
        TellOfMove(list_);
        value_.SetFocus();
        return value_.SelectAll();
    case Refusal::LoggedOut: words = text::AlertNeedsLogin; break;
    case Refusal::UnknownSymbol:
        words = Trim(input_.GetWindowText()).empty() ? text::AlertNeedsSymbol : text::NoSymbolFound;
        mended = &input_;
        break;
    case Refusal::NoRight:
        words = Format(text::SymbolWithoutRight, symbol_);
        mended = &input_;
        break;
    case Refusal::BadValue: words = Format(text::AlertNeedsValue, CString(GetAlertField(condition.field).name)); break;
    case Refusal::Exists: words = text::AlertExists; break;
    case Refusal::Full: words = Format(text::AlertsFull, CAlertList::kMost); break;
    }
    const WndPtr<CAlertSetupDlg> self(this);
    ShowMessage(this, words);
    if (!self) return;
    mended->SetFocus();
    mended->SelectAll();
}

bool CAlertSetupDlg::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed || std::get<Key>(*pressed).code != VK_DELETE || !list_.HasFocus())
        return CXTResizeDialog::PreTranslateMessage(msg);
    if (!std::get<Key>(*pressed).isRepeated) Delete();
    return true;
}

// Behind his key the next row is chosen: one more may still be meant for the row that has gone.
void CAlertSetupDlg::Delete()
{
    const int row = list_.GetCurSel();
    if (row < 0 || !HasBeenSeen(deletedAt_)) return;
    deletedAt_ = GetTickCount();
    const Row chosen = rows_[static_cast<std::size_t>(row)];
    alerts_.RemoveAlert(chosen.first, chosen.second);
    added_.reset(); // Enter adds it once more
    rows_.erase(rows_.begin() + row);
    list_.DeleteItem(row);
    TellOfMove(list_);
    if (!list_.HasFocus()) list_.SetCurSel(-1); // behind the button he chooses by a click, which may not count yet
    ShowChosen(list_.GetCurSel());              // the next one
}

void CAlertSetupDlg::Switch(int row, bool on)
{
    if (isFilling_) return;
    const Row chosen = rows_[static_cast<std::size_t>(row)];
    alerts_.SwitchAlert(chosen.first, chosen.second, on);
    renewal_.StartOnce(0);
}

// For the next alert of the same symbol.
void CAlertSetupDlg::ShowChosen(int row)
{
    if (isFilling_ || row < 0 || rows_[static_cast<std::size_t>(row)].first == symbol_) return;
    TakeSymbol(rows_[static_cast<std::size_t>(row)].first);
}

// No row moves under his mouse: each alert keeps its place, and new ones come at the end. When he comes all are new,
// and those of the symbol for which he has come stand first.
void CAlertSetupDlg::ShowAlerts()
{
    const std::vector<Row> before = std::exchange(rows_, {});
    for (const auto& [symbol, conditions] : alerts_.GetAlerts())
        for (const AlertCondition& condition : conditions)
            rows_.emplace_back(symbol, condition);
    auto place = rows_.begin();
    std::ptrdiff_t chosen = -1;
    for (const Row& row : before) {
        const auto same = std::ranges::find(place, rows_.end(), Identify(row), Identify);
        if (same == rows_.end()) continue;
        if (&row - before.data() == list_.GetCurSel()) chosen = place - rows_.begin();
        place = std::rotate(place, same, std::next(same));
    }
    std::stable_partition(place, rows_.end(), [this](const Row& row) { return row.first == symbol_; });

    isFilling_ = true;
    FillAnew(list_, [&] {
        list_.DeleteAllItems();
        for (int row = 0; const auto& [symbol, condition] : rows_) {
            list_.InsertItem(row, symbol);
            list_.SetItemText(row, 1, GetSymbolName(symbol));
            list_.SetItemText(row, 2, GetAlertText(condition));
            list_.SetItemText(row, 3, GetState(symbol, condition));
            list_.SetCheck(row++, condition.on);
        }
        list_.SetCurSel(static_cast<int>(chosen));
    });
    isFilling_ = false;
}
