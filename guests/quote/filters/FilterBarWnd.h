// The strip with the filters of a table of contracts: who makes their prices, when they end and, of options, their
// side.
#pragma once

#include "kyUI/FlatControls.h"
#include "quote/QuoteModeData.h"
#include "quote/QuoteStripWnd.h"

inline constexpr Message<void()> FBN_CHANGED{8092}; // to the parent: he has chosen another filter

class CFilterBarWnd : public CQuoteStripWnd
{
public:
    static constexpr ControlId<CFilterBarWnd> kId{8076};
    static constexpr ControlId<CKYCustomizeComboBox> kBrokers{1325};
    static constexpr ControlId<CKYCustomizeComboBox> kSides{1326};
    static constexpr ControlId<CKYCustomizeComboBox> kDates{1327};

    // The settings keep the choices. Both must outlive the window.
    CFilterBarWnd(CQuoteModeData::Filter& filter, const CColorSet& colors);
    ~CFilterBarWnd() override;
    bool Create(CWnd& parent);

    void FillBrokerCombo(const std::vector<CString>& names);
    CString GetBroker() const { return brokers_.GetLBText(std::max(brokers_.GetCurSel(), 0)); }
    void SetNote(const CString& note); // what comes of the query
    const CString& GetNote() const { return note_; }

    void SetFonts(const CFont& font);
    void ApplyColours();
    int GetBarHeight() const;

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { RecalcLayout(); }
    void DrawRest(CDC& dc) override;

private:
    struct Box {
        ControlId<CKYCustomizeComboBox> id;
        CKYCustomizeComboBox* box;
        TextId caption;
        int least; // width
    };

    std::vector<Box> GetBoxes(); // that this kind of table has
    void RecalcLayout();
    void OnBrokerChosen() { TakeChoice(brokers_, filter_.broker); }
    void OnSideChosen() { TakeChoice(sides_, filter_.buySell); }
    void OnDateChosen() { TakeChoice(dates_, filter_.contractDate); }
    void TakeChoice(const CComboBox& box, int& choice);

    CQuoteModeData::Filter& filter_;
    CKYCustomizeComboBox brokers_;
    CKYCustomizeComboBox sides_;
    CKYCustomizeComboBox dates_;
    CString note_;
};
