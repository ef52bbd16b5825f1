/*
 * Shows the numbered page of a symbol by joining a template of HTML with values that come
 * separately. The symbol becomes a key in Subscribe, the key's attributes give a definition, and
 * Refresh uses that to find first the template and then the values. Notifications and WM_RELOAD
 * lead back to Subscribe or Refresh, so both must cope with a key or a template that is not there
 * yet. What the page already shows is remembered, and a repeated Refresh writes only what differs.
 */
#include "web/fixed/FixViewWnd.h"

#include "RvProxy/Reload.h"
#include "base/Placeholders.h"
#include "core/Xml.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "pages/Doc.h"
#include "panes/PaneMessages.h"
#include "program/Browser.h"
#include "resources/texts/Web.h"
#include "symbols/StockMgr.h"
#include "web/html/HtmlViewWnd.h"
#include "web/html/Style.h"

static const RuntimeClass<CFixViewWnd> record;
static const RuntimeClass<CFixViewExWnd> scriptedRecord;

namespace
{
// A block without children gives an empty text, which Refresh takes for a template that is still
// to come.
CString ParseTemplateXml(const CString& xml)
{
    const std::vector<CXmlNode> children = ParseXml(xml).GetChildren();
    return children.empty() ? CString() : children.front().GetText();
}
} // namespace

std::optional<FixPageDefinition> ParsePageDefinition(const CStockKey& key)
{
    constexpr int kFirst = 201, kLast = 300;
    // The first attribute that the key has decides alone: when its V1 is negative the result is
    // empty, and later attributes are not tried.
    for (int attribute = kFirst; attribute <= kLast; ++attribute) {
        if (CString text; !key.GetExtendAttr(attribute, text)) continue;
        // Whatever is below -1 becomes -1, the default of FixPageDefinition.
        const auto read = [&](const char* name) { return std::max(key.GetExtAttrIntField(attribute, name), -1); };
        if (read("V1") < 0) return {};
        return FixPageDefinition{
            .page = read("V1"), .templateSet = read("V2"), .columns = read("V3"), .rows = read("V4")};
    }
    return {};
}

// --- The symbol

CTextViewWnd::CTextViewWnd()
{
    On(WM_RVNOTIFY, &CTextViewWnd::OnRvNotify);
    On(WM_RELOAD, &CTextViewWnd::OnReload);
}

void CTextViewWnd::InitialUpdate() { SetSymbol(Trim(GetDocument()->GetLink().GetQuery())); }

void CTextViewWnd::SetSymbol(const CString& symbol)
{
    symbol_ = symbol;
    Subscribe();
}

void CTextViewWnd::OnShowStateChanged(bool shown)
{
    // A hidden view gives up its key; when it is shown again, Subscribe makes a new one from
    // symbol_.
    if (std::exchange(isShown_, shown) == shown) return;
    if (shown) Subscribe();
    else key_.reset();
}

void CTextViewWnd::OnDestroy()
{
    key_.reset();
    CBrowserViewWnd::OnDestroy();
}

void CTextViewWnd::Subscribe()
{
    if (!isShown_) return;
    if (GetStockMgr()->CreateStockKey(symbol_, key_)) key_->UpdateQuote();
    else key_.reset();
    SetViewTitle(key_ ? key_->GetName() : GetDocument()->GetLinkPath() + "-" + symbol_);
    Refresh();
}

void CTextViewWnd::OnReload()
{
    // Only a definition knows which page to reload. Subscribe follows in either case, so a symbol
    // without a key is tried again.
    if (const auto definition = key_ ? ParsePageDefinition(*key_) : std::nullopt)
        RvReloadFixPage(key_->GetID(), definition->page);
    Subscribe();
}

int CTextViewWnd::OnRvNotify(const RvNotify& notify)
{
    using enum RvCode;
    // New exchanges always renew the key, new symbols only where it is missing. A change of the
    // information sets may concern the template, so it is taken without comparing symbols.
    if (notify.code == ExchChange || (notify.code == ExchSymbolChange && !key_)) Subscribe();
    else if (key_ && (notify.code == InfoDataChange ||
                      (notify.code == SymbolFixPageChange && key_->IsMyID(notify.GetSymbol()))))
        Refresh();
    return 1;
}

// --- The template and its values

void CFixViewWnd::Refresh()
{
    const std::optional<FixPageDefinition> definition =
        GetStockKey() ? ParsePageDefinition(*GetStockKey()) : std::nullopt;
    const bool hasTemplate = definition && definition->templateSet > 0;
    const CString html =
        hasTemplate ? ParseTemplateXml(CStockKey::GetInfoData(definition->templateSet)->block) : CString();
    // An empty text has two causes: the key has no template, or the key or the template has not
    // come yet. The notice tells them apart.
    if (html.empty())
        return LoadHtml(MakeNoticeBody(GetStockKey() && !hasTemplate ? text::NoFixPage : text::ReadingFixPage));
    LoadHtml(html);
    // HTML that is not empty came from a template, so the key and the definition exist here.
    FillFields(*GetStockKey()->GetFixPage(definition->page));
}

// The program's style takes the place of the template's own head.
void CFixViewWnd::LoadHtml(const CString& html)
{
    // Without "<body" the search is negative and the whole text is kept.
    const CString body = Mid(html, std::max(Find(MakeLower(html), "<body"), 0));
    // The same body stays in place with its values. A new one starts with untouched elements, so
    // fields_ is emptied and FillFields writes them again.
    if (std::exchange(body_, body) == body) return;
    fields_.clear();
    ShowBody(body_);
}

void CFixViewWnd::ApplyStyle()
{
    // Emptying body_ makes LoadHtml see a difference, and so the page is loaded again in the new
    // style.
    if (!std::exchange(body_, {}).empty()) Refresh();
}

void CFixViewWnd::FillFields(const FixPage& page)
{
    // The list does not shrink here: after five values, a page with three still visits places 3
    // and 4 and empties "sp004" and "sp005".
    fields_.resize(std::max(fields_.size(), page.fields.size()));
    for (std::size_t place = 0; place < fields_.size(); ++place) {
        using enum FixPage::Mark;
        const FixPage::Field field = place < page.fields.size() ? page.fields[place] : FixPage::Field();
        if (std::exchange(fields_[place], field) == field) continue;
        GetHtmlCtrl().SetElementText(Format("sp%03d", place + 1),
                                     field.text,
                                     field.mark == Rise   ? "tr"
                                     : field.mark == Fall ? "tg"
                                                          : "");
    }
}

// --- Scripts

void CFixViewExWnd::ClearHtmlData(Text first, Text second, Text third) { RvClearHtmlData(first, second, third); }

void CFixViewExWnd::OpenLinkByFlag(Text symbol, Text)
{
    // Sub-type 0 opens link 32 and sub-type 1 opens link 31; for anything else nothing happens.
    constexpr int kLinks[] = {32, 31}; // among those of the configuration, by a bill's sub-type
    const CStaticKey key(symbol);
    if (key.GetSymbolType() == kTypeBill && key.GetSubType() >= 0 && key.GetSubType() < std::ssize(kLinks))
        GetFrame().GetLinks().OpenTypedLink(kLinks[key.GetSubType()], symbol);
}

void CFixViewExWnd::OpenTypedLink62(Text address) { GetFrame().GetLinks().PostLink(ExpandPlaceholders(address)); }

bool CFixViewExWnd::OpenInBrowser(Text address)
{
    OpenUrlInBrowser(address);
    return true;
}
