// Of whom the customer wants to read, and about what. A box without ticks below it means nothing, so each follows the
// other.
#pragma once

#include "news/settings/NewsProviderTree.h"
#include "news/store/NewsCage.h"
#include "news/store/NewsChoice.h"
#include "panes/ModePropertySheet.h"
#include "resources/dialogs/News.h"

class CNewsSourcesPage : public CModePropertyPage
{
    using Item = dialog::NewsSourcesPage;

public:
    CNewsSourcesPage();
    ~CNewsSourcesPage() override;

protected:
    void InitControls() override;
    void DoDataExchange(CDataExchange& dx) override;
    void ReadFrom(const CModeData& settings) override;
    void WriteTo(CModeData& settings) override;

private:
    void OnProviderTicked(HTREEITEM, bool) { byProvider_.SetCheck(!providers_.GetSelected().empty()); }
    void OnCategoryTicked(HTREEITEM, bool) { byCategory_.SetCheck(!categories_.GetSelected().empty()); }

    const std::shared_ptr<CNewsCage> cage_ = CNewsCage::Get();
    CButton byProvider_{this, Item::ByProvider};
    CButton byCategory_{this, Item::ByCategory};
    CNewsProviderTree providers_{this, Item::Providers};
    CNewsProviderTree categories_{this, Item::Categories};
    NewsChoice choice_;
};
