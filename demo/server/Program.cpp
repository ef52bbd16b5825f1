// The frame of all pages, and those that the program itself asks for.
#include "server/Routes.h"

namespace house
{
namespace
{
// Connects a page with the program around it, through attributes in the HTML. An element with
// data-symbol is subscribed and opens its symbol on a click; its data-field cells receive the
// quotes, and data-moves adds the class for up or down. Field 78, the change, is always asked for
// first, so cells 48 and 79 ask for 78,48,79, and the remaining texts match the cells in order. An
// answer that is not JSON leaves the cells as they are. In a plain browser program is null and the
// page stays static.
constexpr const char* kScript = R"(
const program = window.external?.GetValue ? window.external : null;
const quoted = () => [...document.querySelectorAll('[data-symbol]')];
const menu = document.querySelector('[data-menu]');

function OnGetHtmlMenuData() { program.SetMenuText1(menu?.dataset.menu ?? ''); }

function OnSetCSS() { document.getElementById('look').innerHTML = program.GetValue('CSSTYPE'); }

function OnSymbolQuoteChange(symbol) {
    for (const row of quoted().filter(row => row.dataset.symbol === symbol)) {
        const cells = [...row.querySelectorAll('[data-field]')];
        const Field = [78, ...cells.map(cell => cell.dataset.field)].join();
        const answer = program.ReadSymbolQuoteJSON(JSON.stringify({ReadQuote: {IDS: symbol, Field}}));
        if (!answer.startsWith('{')) continue;
        const [change, ...texts] = JSON.parse(answer)[symbol];
        const move = parseFloat(change) > 0 ? 'tr' : parseFloat(change) < 0 ? 'tg' : '';
        cells.forEach((cell, at) => {
            cell.textContent = texts[at];
            if ('moves' in cell.dataset) cell.className = move;
        });
    }
}

if (program) {
    program.SetPageOption('0', '1');
    OnSetCSS();
    program.SetPageTitle(location.href, document.title);
    if (menu) {
        program.SetPageContext(menu.dataset.area, menu.dataset.name, menu.dataset.chapter);
        program.SelectMenu('company', menu.dataset.name);
    } else program.SetMenuText1('');
    const symbols = quoted().map(row => row.dataset.symbol);
    if (symbols.length) program.SubscribeQuotes(symbols.join());
    symbols.forEach(OnSymbolQuoteChange);
    for (const row of quoted()) {
        row.onclick = () => program.OpenTypedLink0(row.dataset.symbol);
        row.oncontextmenu = event => (event.preventDefault(), program.ShowSymbolMenu(row.dataset.symbol));
    }
    document.onkeypress = event => {
        if (event.key.length === 1 && event.key !== ' ') program.StartSymbolInput(event.key);
    };
})";

WebReply Send(const char* type, CString body)
{
    WebReply reply{.body = std::move(body)};
    reply.headers.Set("Content-Type", Format("%s; charset=utf-8", type));
    return reply;
}

// Where the links of former services lead now: by their "A", with the symbol in "B".
WebReply ShowPageMap(const Visit&)
{
    // Turns COMPANY and 2330.TW into /company/data?b=2330.TW. An unknown "A" gives empty text from
    // both functions.
    return Send("text/html", R"(<script>
        const pages = {COMPANY: '/company/data?b=', INDUSTRY: '/quotes/industry?b='};
        function getPageUrl(a, b) { return a in pages ? pages[a] + encodeURIComponent(b) : ''; }
        function getPageJSON(a, b) { return a in pages ? JSON.stringify({url: getPageUrl(a, b), hMenu: '0'}) : ''; }
    </script>)");
}

WebReply ShowNotice(const Visit&)
{
    return MakePage("公告",
                    "<h3>欢迎使用示范证券</h3><p>这里的行情、公司资料与帐户都是模拟的，委托不会送到任何交易所。");
}

constexpr Route kRoutes[] = {
    {"/z/xz/pagemapjsonzelk.xfwhtm", ShowPageMap},
    {"/notice", ShowNotice},
};
} // namespace

Routes GetProgramRoutes() { return kRoutes; }

// Wraps a body in the common frame. The script comes last because it looks for rows and menu as
// soon as it runs, and the element named look must exist before it, since the style is written
// there at once. Body and script are arguments and not part of the format, so percent signs in
// them are left alone.
WebReply MakePage(const CString& title, const CString& body)
{
    return Send("text/html",
                Format("<!doctype html><html lang=zh-CN><title>%s</title><link rel=icon href='data:,'>"
                       "<style>[data-symbol] {cursor: pointer} nav a {margin-right: 1em}</style>"
                       "<body><div id=look></div>%s<script>%s</script>",
                       title,
                       body,
                       kScript));
}

WebReply MakeUnknownSymbolPage() { return MakePage("查无商品", "<p>查无此商品。"); }
} // namespace house
