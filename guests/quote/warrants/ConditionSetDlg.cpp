/*
 * Lets the customer enter an underlying and assume a price, a volatility and a number of days, and
 * hands the result to the parent. For each edit sources_ tells whether its text is the market's or
 * the customer's: the market's may be overwritten by new values and is reported as kNoText. Enter,
 * the button and a chosen symbol all lead to OnTrialCalc, which settles the underlying, and on to
 * SubmitConditions, which either sends the conditions or shows what is wrong with them.
 */
#include "quote/warrants/ConditionSetDlg.h"

#include "draw/ColorSet.h"
#include "frame/MainFrame.h"
#include "resources/commands/Symbols.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Warrants.h"
#include "symbols/SymbolResolution.h"
#include "ui/CommandBars.h"
#include "ui/ControlColors.h"
#include "ui/DC.h"
#include "ui/Dialog.h"
#include "ui/MessageBox.h"

namespace
{
constexpr int kSymbolBar = 8162;
constexpr int kEditWidth = 78;
// OnCreate numbers the edits from kFirstEdit in the order of the fields, so this has to be
// reckoned the same way for the handler to find its edit.
constexpr ControlId<CUIEditBox> kVolatilityEdit{CConditionSetDlg::kFirstEdit.value + kVolatilityField};
constexpr CSize kButton{32, 16};
constexpr const char* kHomeExchange = "TW";
} // namespace

// --- The edits

bool CUIEditBox::Takes(const CString& typed) const
{
    // Control characters such as backspace pass, or nothing could be deleted; a character of
    // several bytes is refused. The cast keeps bytes from 0x80 up from counting as negative, and
    // so as control characters, where char is signed.
    if (typed.size() != 1 || static_cast<unsigned char>(typed.front()) < ' ') return typed.size() == 1;
    if (typed.front() != '.') return typed.front() >= '0' && typed.front() <= '9';
    // A point needs something before it and may come once: "12" takes it, an empty box and "1.2"
    // do not.
    const CString text = GetWindowText();
    return point_ == Point::Allowed && !text.empty() && Find(text, ".") < 0;
}

bool CUIEditBox::PreTranslateMessage(const Msg& msg)
{
    const auto* const typed = msg.Get(WM_CHAR);
    // Returning true swallows the character before the edit sees it.
    return typed && !Takes(std::get<CString>(*typed));
}

// --- The bar

CConditionSetDlg::CConditionSetDlg(const CColorSet& colors) : CQuoteStripWnd(colors)
{
    using Me = CConditionSetDlg;
    // Only price and volatility change their source while the customer types. The days keep the
    // one that SetConditions gave them.
    On(kTrial, &Me::OnTrialCalc);
    On(kFirstEdit, EN_CHANGE, &Me::OnTyped<kPriceField>);
    On(kVolatilityEdit, EN_CHANGE, &Me::OnTyped<kVolatilityField>);
    On(ControlId<CWnd>{cmd::SymbolBarBox.value}, NC_EXECUTE, &Me::OnSymbolEntered);
}

CConditionSetDlg::~CConditionSetDlg() = default;

bool CConditionSetDlg::Create(CWnd& parent)
{
    return CWnd::Create({.parent = &parent, .id = kId.value, .style = WS_CHILD});
}

bool CConditionSetDlg::OnCreate()
{
    if (!symbolBar_.Create(*this, kSymbolBar, kSymbolWidth)) return false;
    symbolBar_.GetBox().SetAllowedExchanges({kHomeExchange});
    for (int field = 0; field < TrialConditions::kFields; ++field)
        if (!edits_[field].Create(*this, {.kind = ControlKind::Figures, .id = kFirstEdit.value + field})) return false;
    if (!trial_.Create(*this, kTrial.value)) return false;
    trial_.SetToolTip(text::Trial);
    // This writes into the edits, so it has to come after they are created.
    SetConditions({});
    return true;
}

// The two rows of RecalcLayout with one pixel above, two between and one below: at a height of 20
// they take 1-21 and 23-43, and the bar is 44 high.
int CConditionSetDlg::GetBarHeight() const { return 2 * symbolBar_.GetComboHeight() + 4; }

void CConditionSetDlg::SetFonts(const CFont& font)
{
    SetFont(font);
    symbolBar_.SetFont(font);
    for (CUIEditBox& edit : edits_)
        edit.SetFont(font);
    RecalcLayout();
}

void CConditionSetDlg::ApplyColours()
{
    const ControlColors colors = GetBoxColors();
    // The symbol bar takes the ground first, the edits below take the text first.
    symbolBar_.SetColors(colors.ground, colors.text);
    for (CUIEditBox& edit : edits_)
        edit.SetColors(colors.text, colors.ground);
    trial_.SetBitmap(bitmap::TrialButtons, colors_.GetKind());
    trial_.SetBkColor(colors_.GetColor(color::Ground));
    Invalidate();
}

void CConditionSetDlg::RecalcLayout()
{
    const int height = symbolBar_.GetComboHeight();
    ClearPlaces();
    BeginRow(1, 1 + height);
    AddCaption(text::Underlying);
    symbolBar_.MoveWindow(TakeRoomForSymbol());

    BeginRow(3 + height, 3 + 2 * height);
    for (int field = 0; field < TrialConditions::kFields; ++field) {
        AddCaption(GetTrialLimits(field).name);
        edits_[field].MoveWindow(TakeRoomFor(GetTrialLimits(field).most, kEditWidth));
    }
    const CRect room = TakeRoom(kButton.cx);
    const int top = room.top + (height - kButton.cy) / 2;
    trial_.MoveWindow({room.left, top, room.right, top + kButton.cy});
}

// --- What stands in it

void CConditionSetDlg::ShowField(int field, const CString& text, Source source)
{
    // SetWindowText sets off OnTyped, which takes any text for the customer's. The source is
    // therefore set after it; the other way round a price from the market would stop following the
    // market.
    if (edits_[field].GetWindowText() != text) edits_[field].SetWindowText(text);
    sources_[field] = source; // the edit has just told that it changed
}

void CConditionSetDlg::SetConditions(const TrialConditions& conditions)
{
    underlying_ = conditions.underlying;
    symbolBar_.SetEditText(underlying_);
    for (int field = 0; field < TrialConditions::kFields; ++field) {
        const CString& own = conditions.GetField(field);
        ShowField(field, own, own == kNoText ? Source::Market : Source::Customer);
    }
}

void CConditionSetDlg::SetMarketValues(const CString& price, const CString& volatility)
{
    const CString* const now[] = {&price, &volatility};
    for (const int field : {kPriceField, kVolatilityField}) {
        // An edit with the focus is left alone even if it is the market's, for the customer may
        // just have emptied it to type a new value.
        const bool isFree = sources_[field] == Source::Market && !edits_[field].HasFocus();
        if (isFree) ShowField(field, *now[field], Source::Market);
    }
}

TrialConditions CConditionSetDlg::GetConditions() const
{
    const auto read = [this](int field) {
        // The market's number is on the screen but is not passed on, so that the receiver does not
        // take it for a fixed assumption.
        return sources_[field] == Source::Market ? CString(kNoText) : edits_[field].GetWindowText();
    };
    return {.underlying = underlying_,
            .price = read(kPriceField),
            .volatility = read(kVolatilityField),
            .days = read(kDaysField)};
}

// --- The trial

bool CConditionSetDlg::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    // While a symbol is being typed, the keys belong to the symbol box, Enter included.
    if (!pressed || symbolBar_.GetBox().IsEditing()) return false;
    if (std::get<Key>(*pressed).code != VK_RETURN) return IsDialogMessage(*this, msg);
    OnTrialCalc();
    return true;
}

bool CConditionSetDlg::OnSymbolEntered()
{
    OnTrialCalc();
    return true;
}

// A symbol of another market stays as it was typed; whoever gets it says that it has no warrants.
void CConditionSetDlg::OnTrialCalc()
{
    const CString typed = Trim(symbolBar_.GetEditText());
    // Goes on without an underlying on purpose: CheckConditions then asks for one.
    if (typed.empty()) {
        underlying_.clear();
        return SubmitConditions();
    }
    CMainFrame* const frame = GetOwnerFrame(*this);
    // The window may be gone by the time the input is resolved, so self is asked before any member
    // is touched.
    const WndPtr<CConditionSetDlg> self(this);
    const std::optional<CString> found = frame ? frame->GetSymbolInput().ResolveSymbolInput(typed) : std::nullopt;
    if (!found || !self) return;
    const CString symbol = GetSymbolExchangePart(*found) == kHomeExchange ? *found : typed;
    // Another underlying drops the assumptions made for the old one. The same one, in whatever
    // case, keeps them and only has its full symbol written back.
    if (CompareNoCase(symbol, underlying_) != 0) SetConditions({.underlying = symbol});
    else symbolBar_.SetEditText(underlying_);
    SubmitConditions();
}

void CConditionSetDlg::SubmitConditions()
{
    const TrialConditions conditions = GetConditions();
    const std::optional<TrialComplaint> complaint = CheckConditions(conditions);
    if (!complaint) {
        SendMessage(GetParent()->GetSafeHwnd(), WM_TRIALCONDITIONS(conditions));
        return;
    }
    const WndPtr<CConditionSetDlg> self(this);
    ShowMessage(this, complaint->message);
    // The bar may have been destroyed while the message was open. A missing underlying has no
    // field, hence the check for a negative one.
    if (self && complaint->field >= 0) edits_[complaint->field].SetFocus();
}
