/*
 * Fills a panel with links from a market group or a configured module, and opens the one that is
 * chosen. The base window creates the panel, hands it the colors and calls Refresh at the start
 * and when groups change. Refresh of each kind of page takes the address apart, shows the items
 * and keeps what Open needs later. Open therefore builds its link from the state that the last
 * Refresh left, together with the chosen item.
 */
#include "links/lists/LinkPageWnd.h"

#include "RvProxy/DataSets.h"
#include "RvProxy/Notify.h"
#include "frame/LinkOpener.h"
#include "frame/LinkTexts.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyStock/StockKey.h"
#include "pages/Doc.h"
#include "panes/PaneMessages.h"
#include "program/FrameMgr.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Panes.h"
#include "symbols/StockMgr.h"

namespace
{
const RuntimeClass<CLinkViewWnd> linkRecord;
const RuntimeClass<CNavigationViewWnd> menuRecord;
const RuntimeClass<CNavigationWnd> windowRecord;

constexpr ControlId<CWnd> kPanel{9570};
constexpr int kColumns = 4;

// "a,b" around the first mark; all of it and nothing when there is none, or when it comes first.
std::pair<CString, CString> Cut(const CString& text, const char* mark)
{
    // Mid skips a single character, so a mark has to be one character long.
    const int at = Find(text, mark);
    return at > 0 ? std::pair(Left(text, at), Mid(text, at + 1)) : std::pair(text, CString());
}

// Some option products are listed but not shown.
bool IsHiddenProduct(const CKYSymbolListMgr& lists, const CString& key)
{
    // Both are places in a row of the product table. Testing the size against the larger one
    // covers both.
    constexpr std::size_t kProduct = 4, kHidden = 5;
    HKYGROUP group;
    if (!lists.GetGroupHandle(kListSymbols, key, group)) return false;
    std::vector<CString> ids;
    for (const SymbolInfo& symbol : lists.GetGroupSymbols(group))
        ids.push_back(symbol.id);
    // The table names a product by the ids of its symbols, joined with commas, so the ids are
    // gathered in list order first. Without the table nothing counts as hidden.
    const CStockKey::Table products = CStockKey::GetInfoData(infoset::OptionProducts);
    return products && std::ranges::any_of(products->rows, [joined = Join(ids, ",")](const DataRow& row) {
               return row.texts.size() > kHidden && CompareNoCase(row.texts[kProduct], joined) == 0 &&
                      ToInt(row.texts[kHidden]) == 1;
           });
}
} // namespace

CLinkPageWnd::CLinkPageWnd()
{
    using Me = CLinkPageWnd;
    On(kPanel, LLN_CHOSEN, &Me::Open);
    On(WM_COLORSCHANGED, &Me::ApplyColors);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(WM_KYSNEWS, &Me::OnKysNews);
    for (const CommandId command : {cmd::LargerFont, cmd::SmallerFont, cmd::DefaultFont, cmd::Refresh})
        OnUpdate(command).When([] { return false; });
}

CLinkPageWnd::~CLinkPageWnd() = default;

bool CLinkPageWnd::OnCreate()
{
    // The panel is created only after the registration has succeeded. OnDestroy takes the
    // registration back.
    return GetStockMgr()->AddNotifyWnd(GetSafeHwnd()) && GetPanel().Create(*this, kPanel.value);
}

void CLinkPageWnd::OnDestroy()
{
    if (GetStockMgr()) GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    CChildViewWnd::OnDestroy();
}

void CLinkPageWnd::InitialUpdate()
{
    // Colors come first, since the panel draws nothing until it has them.
    ApplyColors();
    Refresh();
}

void CLinkPageWnd::ApplyColors()
{
    if (CMainFrame* const frame = GetOwnerFrame(*this)) GetPanel().SetColors(frame->GetColorSet());
}

// A blank goes to the next item and begins no symbol.
bool CLinkPageWnd::PreTranslateMessage(const Msg& msg)
{
    // The blank never reaches the base class. The move itself comes from VK_SPACE, through the
    // panel's OnKeyDown and CLinkGrid::Move.
    const auto* const typed = msg.Get(WM_CHAR);
    if (typed && std::get<CString>(*typed) == " ") return false;
    return CChildViewWnd::PreTranslateMessage(msg);
}

int CLinkPageWnd::OnRvNotify(const RvNotify& notify)
{
    if (notify.code == RvCode::GroupTypeChange || notify.code == RvCode::GroupChange) Refresh();
    return 0;
}

CLinkPageWnd::Address CLinkPageWnd::GetAddress() const
{
    // The suffix keeps its semicolon so that Open can simply append it: "1,TOP?11,3;X" gives
    // "1,TOP?11,3" and ";X". Without a suffix it is empty and appending changes nothing. A page
    // without a document has an empty query.
    const auto [query, suffix] = Cut(GetDocument() ? GetDocument()->GetLink().GetQuery() : CString(), ";");
    return {query, suffix.empty() ? CString() : ";" + suffix};
}

// --- A group of the market

void CLinkViewWnd::Refresh()
{
    // "1,TOP?11,3" falls into group type 1, group TOP, link type 11 and three columns. The members
    // are set before the group is looked up, so they match the address even when nothing is found.
    const auto [query, suffix] = GetAddress();
    const auto [source, target] = Cut(query, "?");
    const auto [type, group] = Cut(source, ",");
    const auto [linkType, columns] = Cut(target, ",");
    groupType_ = ToInt(type);
    group_ = group;
    linkType_ = ToInt(linkType);
    suffix_ = suffix;

    const CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    HKYGROUP handle;
    CString name;
    std::vector<LinkItem> items;
    if (!lists.GetGroupHandle(groupType_, group_, handle) || !lists.GetGroupName(groupType_, group_, name))
        return panel_.Show(text::NothingFound, {}, kColumns);
    // Entries that cannot be read or have no name are left out, so an item's number in the panel
    // may differ from its place in the group. Open goes by the key in the item's link instead.
    for (int place = 0; place < lists.GetGroupCount(groupType_, handle); ++place) {
        GroupInfo info;
        if (!lists.GetGroupInfo(groupType_, handle, place, info) || info.name.empty()) continue;
        // IsHiddenProduct looks its key up in kListSymbols, so it is asked for that type only.
        if (groupType_ == kListSymbols && IsHiddenProduct(lists, info.key)) continue;
        items.push_back({.text = info.name, .link = info.key});
    }
    panel_.Show(name, std::move(items), ToInt(columns) > 0 ? ToInt(columns) : kColumns);
}

void CLinkViewWnd::Open(const LinkItem& item)
{
    // These two types open a list of their own type; the others go one level down. From type 1 and
    // group TOP, the item CHIP opens "2,TOP,CHIP", followed by the suffix.
    const bool keepsType = groupType_ == kListSpecial || groupType_ == kListSymbols;
    const int listType = keepsType ? groupType_ : groupType_ + 1;
    const CString list = Format("%d,%s,%s", listType, group_, item.link);
    if (CMainFrame* const frame = GetOwnerFrame(*this)) frame->GetLinks().OpenTypedLink(linkType_, list + suffix_);
}

// --- A module

void CNavigationViewWnd::Refresh()
{
    const CMainFrame* const frame = GetOwnerFrame(*this);
    if (!frame) return;
    const auto [query, suffix] = GetAddress();
    const auto [id, columns] = Cut(query, ",");
    suffix_ = suffix;
    const std::optional<CModuleMap> module = frame->GetFrameManager().GetMenuConfig().GetModule(ToInt(id));
    const bool isEmpty = !module || module->items.empty();
    // A column count in the address wins over that of the module. When neither is positive,
    // kColumns is used below.
    const int wanted = ToInt(columns) > 0 ? ToInt(columns) : module ? module->columns : 0;

    // The login is checked first. Links that are not URLs are then shown without asking the
    // opener, and URLs only if it can open them.
    const auto isShown = [frame](const CModuleNode& node) {
        if (!IsForThisLogin(node.accountFlag)) return false;
        return !IsUrlText(node.link) || frame->GetLinks().CanOpenLink(node.link); // a favorite is a path
    };
    std::vector<LinkItem> items;
    // The conditional yields a copy that lives as long as the loop, and an absent module is never
    // dereferenced.
    for (const CModuleNode& node : isEmpty ? std::vector<CModuleNode>() : module->items)
        if (isShown(node)) items.push_back({.text = node.name, .link = node.link});
    // Set apart from Show, which returns early when title, items and columns are unchanged. The
    // message goes by the module's own items, before the filter.
    panel_.SetMessage(isEmpty ? CString(text::NothingChosen) : CString());
    panel_.Show(module && !module->name.empty() ? module->name : CString(text::NothingFound),
                std::move(items),
                wanted > 0 ? wanted : kColumns);
}

void CNavigationViewWnd::Open(const LinkItem& item)
{
    if (CMainFrame* const frame = GetOwnerFrame(*this))
        frame->GetLinks().OpenTypedLink(linktype::Key, item.link + suffix_);
}

// Another login to trade may see other items.
void CNavigationViewWnd::OnKysNews(const KYSNotify& notify)
{
    // Other kinds of news give a null pointer here and are ignored, as are commands about anything
    // but the connection state.
    const auto* const command = std::get_if<KYSCommand>(&notify);
    if (!command || command->event != ProgramEvent::ConnectionState) return;
    if (const int state = ToInt(command->text); state == 2 || state == 3) Refresh();
}

CNavigationWnd::CNavigationWnd()
{
    GetPanel().SetCentered(true);
    On(cmd::EscapeStep, &CNavigationWnd::StepBack).When(&CNavigationWnd::CanStepBack);
}

bool CNavigationWnd::CanStepBack() const
{
    // GetOwnerFrame takes a window that is not const, hence the cast; nothing is changed through
    // it.
    const CMainFrame* const frame = GetOwnerFrame(const_cast<CNavigationWnd&>(*this));
    return frame && frame->GetActiveChildIndex() >= kWorkspaceCount &&
           frame->GetWorkspaces().GetPrevChildIndex() != kNoSlot;
}

void CNavigationWnd::StepBack()
{
    // Uses the frame untested, relying on CanStepBack, which is tied to the same command and
    // requires a frame and a previous index.
    const CMainFrame& frame = *GetOwnerFrame(*this);
    // Posted, not sent, so the switch happens after this handler has returned. The index counts
    // from the first tab command: index 2 gives first + 2.
    PostMessage(frame.GetSafeHwnd(),
                WM_COMMAND({cmd::SelectWorkspaceTab.first + frame.GetWorkspaces().GetPrevChildIndex()}));
}
