#include "tick/pane/GroupStripWnd.h"

#include "base/Placeholders.h"
#include "draw/ColorSet.h"
#include "frame/LinkOpener.h"
#include "frame/LinkTexts.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "menus/MenuConfig.h"
#include "program/FrameMgr.h"
#include "resources/texts/Tick.h"
#include "tick/pane/TickModeData.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"
#include "ui/Menu.h"

#include <algorithm>

namespace
{
constexpr int kSmaller = -1;
constexpr int kMargin = 2;
constexpr int kButtonSide = 13;
constexpr int kTextsLeft = 23;

// Empty: all groups, as the market tells them.
std::vector<CString> GetGroupOrder(int exchange)
{
    constexpr int kExchKorea = 10;
    switch (exchange) {
    case kExchTW:
    case kExchTE: return {"G04510", "G04010", "G00020", "G00030", "G00040", "G04210", "G04410", "G05010"};
    case kExchHK: return {"G04010", "G03020", "G04210", "G04410", "G05012"};
    case kExchSH:
    case kExchSZ: return {"G04010", "G02030", "G04210", "G04410", "G05011"};
    case kExchKorea: return {"G01420", "G04010"};
    case kExchJP: return {"G01320", "G04010"};
    case kExchUS: return {"G01520", "G04010"};
    default: return {};
    }
}

auto GetRank(const GroupInfo& item)
{
    static constexpr std::string_view kFirst[] = {
        "G14510063", "G14010050", "G14010070", "G14010060", "G14010020", "G14010045"};
    return std::pair(std::ranges::find(kFirst, item.key), MakeUpper(item.key));
}
} // namespace

std::vector<StripGroup> ArrangeGroups(int exchange, const std::vector<SymbolGroup>& found)
{
    const std::vector<CString> order = GetGroupOrder(exchange);
    std::vector<StripGroup> groups;
    for (const auto& [group, subGroup] : found) {
        if (!order.empty() && std::ranges::count(order, group.key) == 0) continue;
        auto known = std::ranges::find(groups, group.key, &StripGroup::key);
        if (known == groups.end()) known = groups.insert(known, {group.key});
        known->items.push_back(subGroup);
    }
    std::ranges::stable_sort(groups, {}, [&](const StripGroup& group) { return std::ranges::find(order, group.key); });
    for (StripGroup& group : groups)
        std::ranges::sort(group.items, {}, GetRank);
    return groups;
}

CGroupStripWnd::CGroupStripWnd() { On(kButton, &CGroupStripWnd::ShowAllGroups); }

bool CGroupStripWnd::OnCreate()
{
    if (!CTickChildWnd::OnCreate() || !button_.Create(*this, kButton.value)) return false;
    OnColorSetChanged();
    return true;
}

void CGroupStripWnd::OnColorSetChanged()
{
    button_.ColorSetChange(GetColorSet().GetKind());
    Invalidate();
}

bool CGroupStripWnd::ReloadGroups()
{
    const CStockKey* const key = GetStripHeight() > 0 ? GetCurrentStockAttr() : nullptr;
    auto groups = key ? ArrangeGroups(key->GetExchID(), RvFindSymbolGroup(key->GetID())) : std::vector<StripGroup>();
    button_.EnableWindow(!groups.empty());
    if (groups == groups_) return false;
    groups_ = std::move(groups);
    hovered_ = -1;
    Invalidate();
    return true;
}

// --- Places

int CGroupStripWnd::GetStripHeight() const
{
    constexpr int kAround = 10;
    const CTickModeData* const settings = GetPaneModeData();
    if (!settings || !settings->showGroupInfo || !GetCurrentStockAttr()) return 0;
    return AddRowSpacing(GetRowHeight(kSmaller)) + kAround;
}

CRect CGroupStripWnd::GetFrameRect() const
{
    const CRect client = GetClientRect();
    return {kMargin, 2 * kMargin, client.right - kMargin, client.bottom - kMargin};
}

void CGroupStripWnd::OnSize(CSize)
{
    const CRect frame = GetFrameRect();
    const CPoint corner{frame.left + 2 * kMargin, frame.CenterPoint().y - kButtonSide / 2};
    button_.MoveWindow(CRect{0, 0, kButtonSide, kButtonSide}.Offset(corner));
}

CRect CGroupStripWnd::GetGroupRect(int index) const
{
    const auto getWidth = [this](int at) {
        return GetTextWidth(FontKind::Text, groups_[at].items.front().name, kSmaller);
    };
    const CRect inner = GetFrameRect().Inflate(-2 * kMargin, -kMargin);
    int left = kTextsLeft;
    for (int before = 0; before < index; ++before)
        left += getWidth(before) + GetTextWidth(FontKind::Text, "國", kSmaller);
    return Intersect({left, inner.top, left + getWidth(index), inner.bottom}, inner);
}

int CGroupStripWnd::GroupHitTest(CPoint at) const
{
    for (int index = 0; index < std::ssize(groups_); ++index) {
        if (GetGroupRect(index).Contains(at)) return index;
    }
    return -1;
}

void CGroupStripWnd::OnPaintDraw(CDC& dc)
{
    const CFontRef& font = GetModeFont(FontKind::Text, kSmaller);
    const COLORREF ink = GetColor(color::Text);
    const CRect frame = GetFrameRect();
    dc.FrameRect(frame, CBrush{GetColor(color::GroupFrame)});
    if (groups_.empty())
        DrawCellText(
            dc, font, CString(text::NoGroupsOfSymbol), {kTextsLeft, frame.top, frame.right, frame.bottom}, ink);
    for (int index = 0; index < std::ssize(groups_); ++index) {
        const CRect rect = GetGroupRect(index);
        DrawCellText(dc, font, groups_[index].items.front().name, rect, ink);
        if (index == hovered_) dc.FillSolidRect({rect.left, rect.bottom - 1, rect.right, rect.bottom}, ink);
    }
}

// --- The mouse

void CGroupStripWnd::SetHovered(int index)
{
    if (std::exchange(hovered_, index) != index) Invalidate();
}

void CGroupStripWnd::OnLButtonDown(Keys, CPoint at)
{
    if (const int index = GroupHitTest(at); index >= 0) OpenGroup(groups_[index].key, groups_[index].items.front().key);
}

void CGroupStripWnd::OnContextMenu(CPoint onScreen)
{
    if (GroupHitTest(ScreenToClient(onScreen)) < 0 && !button_.GetWindowRect().Contains(onScreen))
        CTickChildWnd::OnContextMenu(onScreen);
}

void CGroupStripWnd::ShowAllGroups()
{
    CMenu menu;
    std::vector<std::pair<CString, CString>> items; // the symbol may change under the menu
    for (const StripGroup& group : groups_) {
        for (const GroupInfo& item : group.items) {
            menu.Append(EscapeMenuText(item.name), {kMenuChoices.first + static_cast<int>(items.size())});
            items.emplace_back(group.key, item.key);
        }
    }
    const WndPtr<CGroupStripWnd> self(this);
    const CRect button = button_.GetWindowRect();
    const std::optional<CommandId> chosen = menu.ChooseFromPopupMenu({button.left, button.bottom}, *this);
    if (!chosen || !self) return;
    const auto& [group, item] = items[chosen->value - kMenuChoices.first];
    OpenGroup(group, item);
}

void CGroupStripWnd::OpenGroup(const CString& group, const CString& item)
{
    constexpr int kGroupPage = 9; // among the configuration's links
    CMainFrame* const main = GetOwnerFrame(*this);
    if (!main) return;
    const CString pattern = main->GetFrameManager().GetMenuConfig().GetMenuUrlByType(kGroupPage);
    main->GetLinks().PostLink(ExpandPlaceholders(FillLink(pattern, {group, item})));
}
