/*
 * Arranges and draws the strip beside a quote table and passes its input on to the parent. Show
 * stores a new state, from which Arrange rebuilds the buttons and places the scroll bar between
 * the shift buttons at the top and the switches at the bottom. Painting, clicks and tool tips all
 * read the resulting buttons_, so what is drawn and what can be hit agree. The strip does not
 * change its own state on a click: the parent acts on the command and calls Show again.
 */
#include "quote/QuoteScrollWnd.h"

#include "draw/ColorSet.h"
#include "resources/commands/Panes.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Quotes.h"
#include "ui/ControlColors.h"
#include "ui/DC.h"
#include "ui/SystemColors.h"
#include "ui/ToolTip.h"

CQuoteScrollWnd::CQuoteScrollWnd(const CColorSet& colors) : colors_(colors)
{
    On(kBar, WM_VSCROLL, &CQuoteScrollWnd::OnVScroll);
}

CQuoteScrollWnd::~CQuoteScrollWnd() = default;

bool CQuoteScrollWnd::Create(CWnd& parent)
{
    return CWnd::Create({.parent = &parent, .id = kId.value, .style = WS_CHILD});
}

void CQuoteScrollWnd::Show(const State& state)
{
    // The exchange hands back the old state, so an equal one costs neither a new layout nor a
    // repaint.
    if (std::exchange(state_, state) != state) Arrange();
}

void CQuoteScrollWnd::ApplyColours()
{
    SetControlColors(bar_,
                     {.ground = colors_.GetColor(color::ComboGround),
                      .text = colors_.GetColor(color::ComboText),
                      .border = colors_.GetColor(color::ComboBorder)});
    // The arrow pictures depend on the kind of colours, so the buttons must be rebuilt and not
    // just repainted.
    Arrange();
}

void CQuoteScrollWnd::Arrange()
{
    constexpr int kCyclePicture = 6;
    buttons_.clear();
    if (state_.shiftHeight > 0) AddShiftButtons();

    // Switches stack upwards from the lower edge. In a height of 400 with shift buttons of 40,
    // rotation takes 384 to 400, sorting 368 to 384, and the bar gets 40 to 368.
    int bottom = GetClientRect().bottom;
    const auto addSwitch = [&](CommandId command, const CBitmap& picture, TextId tip, bool isDown) {
        buttons_.push_back({command, {0, bottom - kWidth, kWidth, bottom}, picture, tip, true, isDown});
        bottom -= kWidth;
    };
    if (state_.rows) {
        const CImageList pictures(bitmap::ViewButtons);
        addSwitch(cmd::RotateSymbols, pictures.GetImage(kCyclePicture), text::Rotate, state_.isCycling);
    }
    if (const std::optional<bool> sections = state_.sortsSections) {
        const CImageList pictures(bitmap::SortButtons);
        // The switch looks pressed while all symbols are sorted together, that is when
        // sortsSections is false.
        addSwitch(cmd::SwitchSorting,
                  pictures.GetImage(*sections),
                  *sections ? text::SortSections : text::SortAll,
                  !*sections);
    }

    bar_.ShowWindow(state_.rows.has_value());
    // In a very low window the switches can reach above the shift buttons; the bar then gets
    // height 0 instead of a negative one.
    bar_.MoveWindow({0, state_.shiftHeight, kWidth, std::max(bottom, state_.shiftHeight)});
    bar_.SetScrollInfo(state_.rows.value_or(SCROLLINFO()));
    Invalidate();
}

// The pictures are a pair for each kind of ground, and then the same pale.
void CQuoteScrollWnd::AddShiftButtons()
{
    constexpr int kGrounds = 3;
    const CImageList arrows(bitmap::ColumnArrows);
    const int height = state_.shiftHeight / 2;
    const auto add = [&](int side, CommandId command, TextId tip, bool isEnabled) {
        // The right arrow, side 1, for kind 4 and disabled is 1 + 2 * (4 % 3 + 3) = 9.
        const int picture = side + 2 * (colors_.GetKind() % kGrounds + (isEnabled ? 0 : kGrounds));
        const CRect rect{0, side * height, kWidth, (side + 1) * height};
        buttons_.push_back({command, rect, arrows.GetImage(picture), tip, isEnabled});
    };
    add(0, cmd::ShiftColumnsLeft, text::PreviousColumn, state_.canShiftLeft);
    add(1, cmd::ShiftColumnsRight, text::NextColumn, state_.canShiftRight);
}

void CQuoteScrollWnd::OnPaint()
{
    CPaintDC dc(*this);
    // Fills the whole area, since OnEraseBkgnd leaves the background alone.
    dc.FillSolidRect(GetClientRect(), colors_.GetColor(color::Ground));
    for (const Button& button : buttons_) {
        // The switches' pictures are drawn for the ground of tool bars.
        const bool isShift = button.rect.bottom <= state_.shiftHeight;
        const COLORREF face = GetSysColor(button.isDown ? COLOR_HIGHLIGHT : COLOR_BTNFACE);
        dc.FillSolidRect(button.rect, isShift ? colors_.GetColor(color::HeaderGround) : face);
        dc.DrawBitmap({0, button.rect.CenterPoint().y - button.picture.GetSize().cy / 2}, button.picture);
    }
}

CRect CQuoteScrollWnd::GetButtonRect(CommandId command) const
{
    const auto isIt = [command](const Button& button) { return button.command.value == command.value; };
    const auto button = std::ranges::find_if(buttons_, isIt);
    return button == buttons_.end() ? CRect() : button->rect;
}

const CQuoteScrollWnd::Button* CQuoteScrollWnd::FindButton(CPoint at) const
{
    const auto button = std::ranges::find_if(buttons_, [at](const Button& each) { return each.rect.Contains(at); });
    return button == buttons_.end() ? nullptr : &*button;
}

void CQuoteScrollWnd::OnLButtonDown(Keys, CPoint at)
{
    const Button* const button = FindButton(at);
    // The parent handles the command before SendMessage returns and may call Show, which rebuilds
    // buttons_; button must not be used after this.
    if (button && button->isEnabled) SendMessage(GetParent()->GetSafeHwnd(), WM_COMMAND(button->command));
}

std::optional<ToolTip> CQuoteScrollWnd::OnToolHitTest(CPoint at)
{
    // Disabled buttons show their tips too.
    const Button* const button = FindButton(at);
    if (!button) return {};
    return ToolTip{button->rect, button->tip};
}
