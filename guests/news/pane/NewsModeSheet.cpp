/*
 * Builds the settings sheet of a news pane from two pages: one for display, described as a table
 * of controls tied to CNewsModeData, and one for the news sources.
 */
#include "news/pane/NewsModeData.h"
#include "news/settings/NewsSourcesPage.h"
#include "panes/SettingsPage.h"
#include "resources/texts/News.h"

namespace
{
class CNewsModeSheet : public CModePropertySheet
{
public:
    // The pages are members, so they are complete before the body adds them.
    CNewsModeSheet() : CModePropertySheet(pane::News)
    {
        AddPage(display_);
        AddPage(sources_);
    }

private:
    using Settings = CNewsModeData;
    // The layout is set through SetLayout and not as a bare field, so that showDetailWnd follows
    // it. ArticleAlone is not among the choices. The symbol list stands right after the check box
    // that it depends on.
    CSettingsPage display_{
        text::NewsDisplay,
        {
            setting::Frame(text::NewsLayout),
            setting::Radios({&Settings::GetLayout, &Settings::SetLayout},
                            {{text::HeadlinesOnly, Settings::Headlines},
                             {text::HeadlinesAndArticle, Settings::HeadlinesAndArticle},
                             {text::NewsTicker, Settings::Ticker}}),
            setting::Choice(
                text::TickerSpeed, &Settings::speed,
                {{text::Fast, Settings::Fast}, {text::Medium, Settings::Medium}, {text::Slow, Settings::Slow}}),
            setting::Check(text::ShowNewsTitle, &Settings::showTitle),
            setting::NextColumn(),
            setting::Check(text::OnlyNewsOfList, &Settings::filterSymbol),
            setting::IfChecked(setting::SymbolList()),
            setting::Fonts(),
        }};
    CNewsSourcesPage sources_;
};
const RuntimeClass<CNewsModeSheet> record;
} // namespace
