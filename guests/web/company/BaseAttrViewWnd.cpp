/*
 * Shows the basic analysis of one symbol as HTML below a quote strip. The strip owns the symbol
 * and its key; the first update, a new symbol, data notifications and reloads all end in
 * ShowAnalysis, which hands the key to Reload. There the new body is compared with the last one,
 * so repeated calls redraw only what changed.
 */
#include "web/company/BaseAttrViewWnd.h"

#include "RvProxy/DataSets.h"
#include "RvProxy/Reload.h"
#include "pages/Doc.h"
#include "panes/PaneMessages.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Web.h"
#include "web/html/Style.h"

static const RuntimeClass<CBaseAttrViewWnd> record;

void CBaseAttrHtmlWnd::Reload(const CStockKey* key)
{
    const CString body = key ? key->GetDBData(dataset::BasicAnalysis)->block : MakeNoticeBody(text::NoBasicAnalysis);
    // body_ starts without a value, so the first body differs from it and is shown even if it is
    // empty.
    if (std::exchange(body_, body) != body) ApplyStyle();
}

void CBaseAttrHtmlWnd::ApplyStyle()
{
    if (body_) ShowBody(*body_);
}

CBaseAttrViewWnd::CBaseAttrViewWnd()
{
    using Me = CBaseAttrViewWnd;
    On(WM_SETSYMBOL, &Me::SetSymbol);
    On(WM_RVNOTIFY, &Me::OnRvDataNotify);
    On(WM_RELOAD, &Me::OnReload);
    On(cmd::PreviousSymbol, [this] { SetSymbol(GetNeighbour(-1)); }).When([this] { return !GetNeighbour(-1).empty(); });
    On(cmd::NextSymbol, [this] { SetSymbol(GetNeighbour(1)); }).When([this] { return !GetNeighbour(1).empty(); });
}

CBaseAttrViewWnd::~CBaseAttrViewWnd() = default;

void CBaseAttrViewWnd::InitialUpdate()
{
    const CString& query = GetDocument()->GetLink().GetQuery();
    // The symbol of the page that the link was opened from wins; the query itself is parsed only
    // without such a context.
    strip_.SetSymbol(ListedSymbol::FromContext(query).value_or(ListedSymbol::Parse(query)));
    ShowAnalysis();
}

void CBaseAttrViewWnd::OnDestroy()
{
    strip_.Subscribe(false);
    CBaseAttrHtmlWnd::OnDestroy();
}

void CBaseAttrViewWnd::OnShowStateChanged(bool shown)
{
    strip_.Subscribe(shown);
    if (shown) ShowAnalysis();
}

bool CBaseAttrViewWnd::SetSymbol(const CString& symbol)
{
    if (symbol.empty()) return false;
    // Only the id is taken from the text, the list stays: with list A in the strip, "2330.TW|B"
    // gives 2330.TW in list A.
    strip_.SetSymbol({ListedSymbol::Parse(symbol).id, GetSymbolListText()});
    CkyDoc& document = *GetDocument();
    document.FollowLink(Format("module://%s?%s", document.GetLinkPath(), strip_.GetSymbol().ToText()),
                        CkyDoc::History::Replace);
    ShowAnalysis();
    return true;
}

int CBaseAttrViewWnd::OnRvDataNotify(const RvNotify& notify)
{
    // The strip has to see each notification first: it may obtain its key just here, and the key
    // is read below.
    const bool isNew = strip_.OnRvNotify(notify);
    const bool mayBeMine = notify.code == RvCode::DBDataChange || notify.code == RvCode::Sunrise;
    const CStockKey* const key = strip_.GetStockKey();
    if (isNew || (key && mayBeMine && key->IsMyID(notify.GetSymbol()))) ShowAnalysis();
    return 1;
}

void CBaseAttrViewWnd::OnReload()
{
    if (const CStockKey* const key = strip_.GetStockKey()) RvReloadDataSet(key->GetID(), dataset::BasicAnalysis);
    ShowAnalysis();
}

void CBaseAttrViewWnd::ShowAnalysis() { Reload(strip_.IsBasicAnalysisSupported() ? strip_.GetStockKey() : nullptr); }
