// The part of a dialog in which the parameters of one indicator are set. It shows the controls that the indicator's row
// of the catalog asks for, one below the other or side by side.
#pragma once

#include "kyUI/SpinBox.h"
#include "ta/dialogs/SymbolField.h"
#include "ta/indicators/IndicatorCatalog.h"

class CSubChartParamPages : public CWnd
{
public:
    static constexpr int kFirstNumber = 1121;
    static constexpr int kFirstCheck = 1231;
    static constexpr ControlId<CComboBox> kChoice{1322};

    CSubChartParamPages();
    ~CSubChartParamPages() override;

    bool Create(CWnd& placeholder); // all over it; in a row when it is only one line high

    void Show(const IndicatorSetting& setting);
    // A value that cannot be is refused.
    IndicatorSetting Read(CDataExchange& dx);

private:
    void Place(CWnd& control, int width, bool beginsLine);
    void PlaceLabel(int index, const CString& text, bool beginsLine = true);
    void PlaceCheck(int line, const CString& text);
    void PlaceChoice(const std::vector<CString>& items, int selected);
    void ShowChoices(const IndicatorEntry& entry);
    void ReadChoices(CDataExchange& dx, const IndicatorEntry& entry, IndicatorSetting& setting);
    [[noreturn]] void Refuse(CDataExchange& dx, CWnd& control, const CString& message);
    void Search();

    IndicatorSetting setting_;
    std::array<CStatic, 4> labels_;
    std::array<CButton, 4> checks_;
    std::array<CKYSpinBox, 4> numbers_;
    CComboBox choice_;
    CEdit text_;
    CButton search_;
    CSymbolField symbol_{text_, search_};
    bool isRow_ = false;
    CPoint next_;
};
