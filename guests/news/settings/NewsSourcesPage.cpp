/*
 * Lets the customer pick providers and categories, and keeps box and tree of each kind in step.
 * ReadFrom copies the choice out of the settings, DoDataExchange moves it between choice_ and the
 * controls in either direction, and WriteTo puts it back. The trees have to be filled by
 * InitControls before ticks can be set in them.
 */
#include "news/settings/NewsSourcesPage.h"

#include "news/store/NewsSettings.h"
#include "resources/texts/News.h"

CNewsSourcesPage::CNewsSourcesPage() : CModePropertyPage(Item::Id)
{
    using Me = CNewsSourcesPage;
    On(Item::ByProvider, [this] {
        // Only unticking acts on the tree; ticking the box leaves it to the customer to choose
        // below.
        if (!byProvider_.GetCheck()) providers_.Select({});
    });
    On(Item::ByCategory, [this] {
        if (!byCategory_.GetCheck()) categories_.Select({});
    });
    On(Item::Providers, TVN_CHECKCHANGED, &Me::OnProviderTicked);
    On(Item::Categories, TVN_CHECKCHANGED, &Me::OnCategoryTicked);
}

CNewsSourcesPage::~CNewsSourcesPage() = default;

void CNewsSourcesPage::InitControls()
{
    providers_.Fill(cage_->GetProviders());
    categories_.Fill(cage_->GetCategories());
}

void CNewsSourcesPage::ReadFrom(const CModeData& settings)
{
    choice_ = dynamic_cast<const CNewsSettings&>(settings).choice;
}

void CNewsSourcesPage::WriteTo(CModeData& settings) { dynamic_cast<CNewsSettings&>(settings).choice = choice_; }

// While the service has not told its providers, there is nothing to choose from: the choice stays.
void CNewsSourcesPage::DoDataExchange(CDataExchange& dx)
{
    dx(Item::ByProvider, choice_.filtersProviders);
    dx(Item::ByCategory, choice_.filtersCategories);
    if (!dx.IsSaving()) {
        providers_.Select(choice_.providers);
        categories_.Select(choice_.categories);
        return;
    }
    if (!cage_->GetProviders().empty()) choice_.providers = providers_.GetSelected();
    if (!cage_->GetCategories().empty()) choice_.categories = categories_.GetSelected();
    // Judged by what choice_ holds now: while no providers are known, codes chosen earlier still
    // pass.
    if (choice_.filtersProviders && choice_.providers.empty()) dx.Refuse(Item::Providers.value, text::ChooseProvider);
    if (choice_.filtersCategories && choice_.categories.empty())
        dx.Refuse(Item::Categories.value, text::ChooseCategory);
}
