// The pane of technical analysis: one symbol of a list, the chart window that its settings ask for, an inspector at the
// left, and scroll bar and buttons below. All that the customer changes goes into the settings at once.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "draw/Fonts.h"
#include "kyStock/StockKey.h"
#include "kyUI/Buttons.h"
#include "kyUI/FlatControls.h"
#include "panes/PaneWnd.h"
#include "ta/pane/InspectWnd.h"
#include "ta/settings/KChartModeData.h"
#include "ui/Timer.h"

class CKChartStyleStore;
class CTABaseWnd;

class CKChartPaneWnd : public CPaneWnd
{
public:
    CKChartPaneWnd();
    ~CKChartPaneWnd() override;

    void OnInitialUpdate() override;
    void Activate(bool active) override;
    void OnViewShown(bool shown) override;
    void ApplyModeSetting(const CModeData& changed) override
    {
        ApplySettings(static_cast<const CKChartModeData&>(changed));
    }
    void OnFontChanged() override;
    CString GetTitle(Title title) const override;
    CString GetSymbolId() const override;
    CStockList* GetStockList() const override { return list_.get(); }
    bool CanTakeSymbol(const CString& symbol) const override;
    CToolWnd* GetToolWindow() const override;
    bool WantsKeyMessage(const Msg& msg) const override;
    bool HandleShortcut(const CString& code) override;
    HotKey OnHotKey(int key) override;

    // --- For its chart window. As long as it has its own window.
    CKChartModeData& GetKChartModeData() const;
    const CStockKey& GetStockKey() const { return key_; }
    const CModeFontSet& GetFonts() const { return fonts_; }
    CTABaseWnd* GetChartWnd() const { return chart_; }
    int GetEffectivePeriod() const;
    bool IsEODIntraday() const; // a chart of minutes, of an exchange that gives only days
    bool IsInspectorShown() const;

    void ApplySettings(const CKChartModeData& changed);
    void ChooseSymbol(const CString& symbol); // the customer did, here
    void ToggleEnlarged();
    bool OnChartKey(Key key); // before tools and chart get it. True: taken
    void SetScrollInfo(const SCROLLINFO& info) { horizontalBar_.SetScrollInfo(info); }
    void SetVScrollInfo(const SCROLLINFO& info) { verticalBar_.SetScrollInfo(info); }
    void RefreshInspector() { inspector_.Invalidate(); }

private:
    // --- Its life, its symbol and what it hears: KChartPaneWnd.cpp
    bool OnCreate() override;
    void OnDestroy() override;
    bool IsShown() const { return IsReady() && IsActive() && !isCovered_; }
    void Reload();
    void OnReloadData();
    void CreateChartWindow();
    void OpenStockList();
    bool SetSymbolFromLink(const CString& symbol);
    bool OnListChanged(const CListID& list);
    bool CanStepSymbol() const;
    CString GetNeighbour(int step) const;
    void StepSymbol(int step);
    void RotateSymbol();
    int OnRvDataNotify(const RvNotify& notify);
    void TellChart(const RvNotify& notify);
    void OnLoginNotify(const KYSNotify& notify);
    void OnShowCrossLine(int kind, bool on);

    // --- Where things lie: KChartPaneLayout.cpp
    void HandleLayout();
    bool CreateChildren();
    void OnSize(CSize) override { Relayout(); }
    void Relayout();
    void OnColorsChanged();
    void DrawBody(CDC& dc) override;
    bool OnSetCursor(CPoint at) override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnMouseMove(Keys, CPoint at) override;
    void OnLButtonUp(Keys, CPoint) override { ReleaseCapture(); }
    void OnSetFocus() override;
    void OnHScroll(ScrollCode code, int position);
    void OnVScroll(ScrollCode code, int position);

    // --- Commands: KChartPaneCommands.cpp
    void HandleCommands();
    void Zoom(int place);
    bool CanChoosePeriod(int place) const;
    bool IsPeriodChosen(int place) const;
    void ChoosePeriod(int place);
    bool CanSetChartType(int place) const;
    bool IsChartTypeChosen(int place) const;
    void ChooseChartType(int place);
    bool HasIndicators() const;
    bool IsOverlayOn(int place) const;
    void ToggleOverlay(int place);
    bool CanChooseIndicator(int place) const;
    void ChooseIndicator(int place);
    bool IsIndicatorChosen(int place) const;
    void OnIndicatorsChanged();
    void Toggle(bool CKChartModeData::*look);
    void ToggleCoord();
    void ToggleAdjusted();
    void ShowCharts(int count);
    void RemoveChart();
    void SelectTool(CommandId tool);
    bool CanExport() const;
    void Export();

    // --- Those with a dialog: KChartPaneDialogs.cpp
    void HandleDialogs();
    template <class Edit>
    void EditCopy(Edit edit);
    void EditPages(std::vector<CKChartModeData::Page> pages); // those of them that he may change
    void AskForPeriod();
    void AskForChartType();
    enum class SubChartDialog { Indicator, Parameters };
    bool CanEditChart() const;
    void EditChart(SubChartDialog kind);
    void AddSubChart();
    void AskForSymbol();
    void AskForComparedSymbol();
    void ReadStyleNames();
    bool IsStyleApplied(int place) const;
    bool MayReplaceIndicators(const CKChartStyleStore& store, const CString& name);
    void ApplyStyleAt(int place);
    void ChooseStyle();
    void SaveStyle();
    void ManageStyles();

    // --- Menus and keys: KChartPaneInput.cpp
    void HandleInput();
    void OnContextMenu(CPoint onScreen) override;
    void ShowSymbolMenu(const CString& symbol, CPoint onScreen);
    void AddToList(const CString& symbol);
    void ShowButtonMenu(CMenu menu, CommandId button);
    CMenu MakeStyleMenu();
    bool OnKeyDownLayout0(Key key);
    bool OnKeyDownLayout1(Key key);
    bool OnChartCommand(int place);
    bool IsToolActive();

    CTAStockKey key_;                  // wants the quote while the pane is shown
    std::shared_ptr<CStockList> list_; // null without a list
    CModeFontSet fonts_;
    bool isCovered_ = false; // by another page
    int shownPeriod_ = 0;    // as the chart was last loaded
    bool wasEODIntraday_ = false;

    CTABaseWnd* chart_ = nullptr; // ends with its window
    std::string_view chartClass_;
    CInspectWnd inspector_{*this};
    CRect splitter_;
    CFlatScrollbar horizontalBar_{CScrollBar::Direction::Horizontal};
    CFlatScrollbar verticalBar_;
    std::array<CKYIconButton, 6> buttons_;

    std::vector<CString> styleNames_; // of the last menu, by their commands
    CString styleName_;               // that was applied last
    CTimer rotation_{this, &CKChartPaneWnd::RotateSymbol};
};
