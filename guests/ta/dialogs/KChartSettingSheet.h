// The settings of a K chart pane, on five pages. The last three hold what each period has for itself.
#pragma once

#include "draw/FontFaceCombo.h"
#include "draw/FontSizeCombo.h"
#include "panes/ModePropertySheet.h"
#include "ta/dialogs/SubChartParamPages.h"
#include "ta/settings/KChartModeData.h"

// Exchanges its controls with a copy of the settings, which goes back as a whole when the page is left.
class CKChartSettingPage : public CModePropertyPage
{
protected:
    using CModePropertyPage::CModePropertyPage;

    void ReadFrom(const CModeData& settings) override { settings_.CopyFrom(settings); }
    void WriteTo(CModeData& settings) override { settings.CopyFrom(settings_); }

    static void FillPeriods(CComboBox& box);
    static void SelectPeriod(CComboBox& box, int frequency);
    void RefuseEmptyChart(CDataExchange& dx, int control);

    CKChartModeData settings_;
};

class CKChartGeneralPage : public CKChartSettingPage
{
public:
    CKChartGeneralPage();

private:
    bool PreTranslateMessage(const Msg& msg) override { return symbol_.TakesKey(msg); }
    void InitControls() override;
    void DoDataExchange(CDataExchange& dx) override;
    void ShowSettings();
    void TakeSettings(CDataExchange& dx);
    void EnableRotation();
    void ChooseList();
    void ShowListName();

    CEdit symbolEdit_;
    CButton search_;
    CSymbolField symbol_{symbolEdit_, search_};
    CComboBox periods_;
    CFontSizeCombo sizes_;
    CFontFaceCombo textFaces_;
    CFontFaceCombo digitFaces_;
};

class CKChartMainChartPage : public CKChartSettingPage
{
public:
    CKChartMainChartPage();

private:
    bool PreTranslateMessage(const Msg& msg) override { return compared_.TakesKey(msg); }
    void DoDataExchange(CDataExchange& dx) override;
    void ExchangeOX(CDataExchange& dx);
    void OnBoxUnitChosen();

    CEdit comparedEdit_;
    CButton search_;
    CSymbolField compared_{comparedEdit_, search_};
    CKYSpinBox boxSize_;
};

// Shows one period at a time. Its controls count for that one alone.
class CKChartPeriodPage : public CKChartSettingPage
{
protected:
    explicit CKChartPeriodPage(DialogId id);

    virtual void Exchange(CDataExchange& dx, KChartPeriod& period) = 0;
    virtual void CopyPeriod(const KChartPeriod& from, KChartPeriod& to) const = 0; // what this page edits

    void InitControls() override { FillPeriods(periods_); }
    void ReadFrom(const CModeData& settings) override;
    int GetShownPeriod() const { return shown_; }

private:
    void DoDataExchange(CDataExchange& dx) final { Exchange(dx, settings_.GetPeriod(shown_)); }
    void OnPeriodChosen();
    void OnApplyToAllFrequencies();

    CComboBox periods_;
    int shown_ = kDay;
};

// Both pages of overlays: a check box for each, and a number or a list for each parameter.
class CKChartOverlaysPage : public CKChartPeriodPage
{
protected:
    struct Overlay {
        int id = 0;
        ControlId<CButton> check;
        std::vector<ControlId<CEdit>> numbers;
        std::vector<ControlId<CComboBox>> lists = {}; // of the parameters behind these
    };
    CKChartOverlaysPage(DialogId id, std::vector<Overlay> overlays);

    void Exchange(CDataExchange& dx, KChartPeriod& period) override;
    void CopyPeriod(const KChartPeriod& from, KChartPeriod& to) const override;
    virtual void Check(CDataExchange&, const IndicatorSetting&) {}
    CKYSpinBox& GetNumber(ControlId<CEdit> id) { return *numbers_.at(id.value); }

private:
    const std::vector<Overlay> overlays_;
    std::map<int, std::unique_ptr<CKYSpinBox>> numbers_;
};

class CKChartMAPage : public CKChartOverlaysPage
{
public:
    CKChartMAPage();

private:
    static std::vector<Overlay> ListAverages();
};

class CKChartMainIndicatorPage : public CKChartOverlaysPage
{
public:
    CKChartMainIndicatorPage();

private:
    void Check(CDataExchange& dx, const IndicatorSetting& overlay) override;
    void OnTurnKindChosen();
};

class CKChartSubChartPage : public CKChartPeriodPage
{
public:
    CKChartSubChartPage();

private:
    void InitControls() override;
    void Exchange(CDataExchange& dx, KChartPeriod& period) override;
    void CopyPeriod(const KChartPeriod& from, KChartPeriod& to) const override { to.subs = from.subs; }
    void ShowIndicator(int slot, const IndicatorSetting& setting);
    template <int slot>
    void HandleRow();
    template <int slot>
    void OnGroupChosen();
    template <int slot>
    void OnIndicatorChosen();

    std::array<CSubChartParamPages, kSubChartCount> parameters_;
};

class CKChartSettingSheet : public CModePropertySheet
{
public:
    CKChartSettingSheet(); // with all pages
    // Only these, and without the buttons for defaults.
    explicit CKChartSettingSheet(const std::vector<CKChartModeData::Page>& pages);

private:
    bool OnInitDialog() override;
    void SetAsDefaults() override;

    CKChartGeneralPage general_;
    CKChartMainChartPage mainChart_;
    CKChartMAPage averages_;
    CKChartMainIndicatorPage overlays_;
    CKChartSubChartPage subCharts_;
};
