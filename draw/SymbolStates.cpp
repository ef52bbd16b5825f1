#include "draw/SymbolStates.h"

#include "base/SysParam.h"
#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "draw/StateTexts.h"
#include "kyGraphic/DrawFunc.h"
#include "kyStock/ShownField.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Symbols.h"
#include "ui/DC.h"

namespace
{
struct BadgeOfCode {
    int code;
    StateBadge badge;
};

constexpr BadgeOfCode kStates[] = {
    {'2', {text::HaltMark, text::TradingHalted, color::HaltMark, color::HaltGround}},
    {'3', {text::CloseMark, text::ClosingPostponed, color::ClosingMark, color::ClosingGround}},
    {'7', {text::OpenMark, text::OpeningPostponed, color::OpeningMark, color::OpeningGround}},
};
constexpr BadgeOfCode kSessions[] = {
    {10, {text::ClosingBidsMark, text::ClosingBids, color::ClosingBidsMark, color::ClosingBidsGround}},
    {11, {text::CoolingOffMark, text::CoolingOff, color::CoolingOffMark, color::CoolingOffGround}},
    {12, {text::SpecialSessionMark, text::SpecialSession, color::SpecialSessionMark, color::SpecialSessionGround}},
};
constexpr BadgeOfCode kDelays[] = {
    {'1', {text::DelayMark, text::DelayFalling, color::FallingDelayMark, color::FallingDelayGround}},
    {'2', {text::DelayMark, text::DelayRising, color::RisingDelayMark, color::RisingDelayGround}},
};

std::optional<StateBadge> Find(std::span<const BadgeOfCode> badges, int code)
{
    const auto found = std::ranges::find(badges, code, &BadgeOfCode::code);
    return found == badges.end() ? std::nullopt : std::optional(found->badge);
}

std::optional<StateBadge> FindHalt(int state, int delay)
{
    const std::optional<StateBadge> badge = Find(kStates, state);
    return badge ? badge : Find(kDelays, delay);
}

std::optional<StateBadge> FindBadge(int state, int delay)
{
    const std::optional<StateBadge> badge = Find(kSessions, state);
    return badge ? badge : FindHalt(state, delay);
}

std::optional<StateLabel> ToLabel(const std::optional<StateBadge>& badge, const CColorSet& colors)
{
    if (!badge) return {};
    return StateLabel{badge->meaning, colors.GetColor(color::DelayBanner)};
}
} // namespace

std::optional<StateLabel> GetHaltStatusText(int state, int trend, const CColorSet& colors)
{
    return ToLabel(FindHalt(state, trend), colors);
}

std::optional<StateLabel> GetHKSessionLabelAndColor(int kind, const CColorSet& colors)
{
    return ToLabel(Find(kSessions, kind), colors);
}

std::optional<StateBadge> FindStateBadge(const CStockKey& key)
{
    return FindBadge(key.GetField(field::State), key.GetField(field::MatchDelayed));
}

std::optional<StateBadge> FindOddLotBadge(const CStockKey& key)
{
    return FindBadge(key.GetField(field::OddState), key.GetField(field::OddMatchDelayed));
}

void DrawStateBadge(CDC& dc, const CColorSet& colors, const CFontRef& font, const StateBadge& badge, const CRect& place)
{
    const CDCFontSelector selected(dc, font.GetFont());
    CDrawFunc::DrawTextICON(dc, place, badge.mark, colors.GetColor(badge.ink), colors.GetColor(badge.ground));
}

CRect DrawHaltMark(CDC& dc, const CRect& title, const CStockKey& key, const CColorSet& colors)
{
    constexpr int kMargin = 4;
    constexpr int kSmallerBy = 2;
    const std::optional<StateBadge> badge = FindOddLotBadge(key);
    LOGFONT font = dc.GetCurrentFont().GetLogFont();
    const int side = font.height == 0 ? GetTextMetrics(dc.GetCurrentFont()).height : std::abs(font.height);
    if (!badge || title.Width() < kMargin + side) return title;

    font.height = side - kSmallerBy;
    const CRect square =
        CRect{0, 0, side, side}.Offset({title.left + kMargin, title.top + (title.Height() - side) / 2});
    DrawStateBadge(dc, colors, CFontRef(CFont(font)), *badge, square);
    return {square.right + kMargin, title.top, title.right, title.bottom};
}

CString GetStateText(int state)
{
    if (const std::optional<StateBadge> badge = FindBadge(state, 0)) return badge->meaning;
    if (IsBeforeOpening(state)) return text::OpeningAuction;
    if (state == '6' && GetSysParam().showsTrialQuotes) return text::ClosingAuction;
    return {};
}
