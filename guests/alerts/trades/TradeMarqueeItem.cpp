/*
 * Lays out and draws one trade, or the reason why there is none, as a line of texts in a ticker.
 * The constructors and SetMessage add the texts with empty rectangles. Measure has to run after
 * them and before anything that draws, hits or asks for widths, since all of that reads the
 * rectangles it sets.
 */
#include "alerts/trades/TradeMarqueeItem.h"

#include "draw/ColorSet.h"
#include "resources/texts/Alerts.h"
#include "services/KywMgr.h"
#include "ui/DC.h"

namespace
{
constexpr int kFirst = 20, kGap = 5;

bool HasMarket() { return GetServices()->GetMgrRv().GetState() == ConnectState::DataConnected; }

int GetField(CTradeMarqueeItem::Part part)
{
    switch (part) {
    case CTradeMarqueeItem::Name: return field::Name;
    case CTradeMarqueeItem::Price: return field::Price;
    case CTradeMarqueeItem::Change: return field::Change;
    default: return field::Time;
    }
}

bool IsOfLetters(CTradeMarqueeItem::Part part)
{
    return part == CTradeMarqueeItem::Name || part == CTradeMarqueeItem::Message;
}
} // namespace

CTradeMarqueeItem::CTradeMarqueeItem(const CTradeRow& row, Parts parts) : row_(row)
{
    for (const Part part : parts) {
        CString text = row.GetFieldText(GetField(part));
        // A change of "-1.5" is written as "1.5" beside its triangle. The text for no value begins
        // with a minus too and must stay whole.
        if (part == Change && text.starts_with('-') && text != kNoText) text.erase(0, 1); // the mark says it
        Add(part, std::move(text));
    }
}

CTradeMarqueeItem::CTradeMarqueeItem(CString reason, Parts parts)
{
    const bool hasMarket = HasMarket();
    for (const Part part : parts) {
        // Without a connection the given reason gives way to a text that says so, and the other
        // parts are left out. With one, each part that is not the message shows the server's time.
        if (part == Message) Add(part, hasMarket ? reason : CString(text::NotConnectedYet));
        else if (hasMarket) Add(part, GetServices()->GetMgrKys().GetServerTime().Format("%Y/%m/%d %H:%M:%S"));
    }
}

void CTradeMarqueeItem::SetMessage(CString message, color::Slot color)
{
    messageColor_ = color;
    // Appended behind the parts there are, so the item needs measuring again.
    Add(Message, std::move(message));
}

void CTradeMarqueeItem::SetLimits(int up, int down)
{
    // Only for an item made from a trade; one made from a reason has no row to write to.
    row_->trade.limitUp = up;
    row_->trade.limitDown = down;
}

void CTradeMarqueeItem::Measure(const Fonts& fonts)
{
    const int height = std::max(fonts.text.GetHeight(), fonts.digits.GetHeight());
    int x = kFirst;
    for (Text& each : texts_) {
        const CFontRef& font = IsOfLetters(each.part) ? fonts.text : fonts.digits;
        // Room for the triangle, a square as high as the line, and 2 pixels after it; DrawText
        // moves the text by the same amount. At a height of 16 that is 18.
        const int mark = each.part == Change ? height + 2 : 0;
        each.rect = {x, 0, x + font.GetTextExtent(each.text).cx + mark, height};
        // Texts 60 and 40 wide stand at 20 to 80 and 85 to 125.
        x = each.rect.right + kGap;
    }
}

CRect CTradeMarqueeItem::GetPartRect(int part) const
{
    const auto found = std::ranges::find(texts_, static_cast<Part>(part), &Text::part);
    // A part that is not there gives an empty rectangle, so HitTest finds nothing in it.
    return found == texts_.end() ? CRect() : found->rect;
}

int CTradeMarqueeItem::GetContentWidth() const { return texts_.back().rect.right - texts_.front().rect.left; }
// Both widths need at least one text. This one counts the margin on the left and leaves five line
// heights free behind the last text: 125 + 5 * 16 = 205.
int CTradeMarqueeItem::GetWidth() const { return texts_.back().rect.right + 5 * texts_.back().rect.Height(); }

void CTradeMarqueeItem::Draw(CDC& dc, const CColorSet& colors, CPoint origin, int hoverPart, const Fonts& fonts) const
{
    for (const Text& each : texts_) {
        const CRect rect = each.rect.Offset(origin);
        const CDCFontSelector font(dc, (IsOfLetters(each.part) ? fonts.text : fonts.digits).GetFont());
        DrawText(dc, colors, each, rect);
        // The underline takes the text colour that DrawText has just set, so it has to come
        // second.
        if (hoverPart == each.part)
            dc.FillSolidRect({rect.left, rect.bottom - 1, rect.right, rect.bottom}, dc.GetTextColor());
    }
}

void CTradeMarqueeItem::DrawText(CDC& dc, const CColorSet& colors, const Text& text, const CRect& rect) const
{
    NowLook look{.ink = colors.GetColor(color::Text)};
    // The message is dealt with first, because GetField would take it for a time. A name keeps the
    // plain ink unless UseSymbolColor was called.
    if (row_ && text.part == Message) look.ink = colors.GetColor(messageColor_);
    else if (row_ && (text.part != Name || hasSymbolColor_)) look = row_->GetLook(colors, GetField(text.part));
    dc.SetTextColor(look.ink);
    if (look.ground) dc.FillSolidRect(rect, *look.ground);
    CRect room = rect;
    if (text.part == Change) {
        const int side = rect.Height();
        DrawTriangle(dc, {rect.left, rect.top, rect.left + side, rect.bottom}, row_->GetDirection(), look.ink);
        room.left += side + 2;
    }
    dc.DrawText(text.text, room, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
}

CString CTradeMarqueeItem::OnNeedText(int) const
{
    std::vector<CString> texts;
    for (const Text& each : texts_)
        if (each.part != Time && each.part != Change) texts.push_back(each.text);
    return Join(texts, " ");
}

CString GetSymbol(const CMarqueeWnd::Hit& hit)
{
    // The cast holds only in a ticker whose items are all of this class.
    return hit.item ? static_cast<const CTradeMarqueeItem&>(*hit.item).GetSymbol() : CString();
}
