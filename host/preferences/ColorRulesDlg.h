// The customer gives names their colors, one for each of the six schemes: groups of symbols, or quote fields.
#pragma once

#include "ui/Dialog.h"
#include "ui/Lists.h"

class CColorRulesDlg : public CDialog
{
public:
    // A color, or a value that stands for a way to find one.
    struct Rule {
        TextId name;
        unsigned value;
    };
    struct Subject {
        TextId title;
        std::vector<CString> names;     // those that are empty keep their place, and are not shown
        std::vector<unsigned> defaults; // one for each scheme
        std::vector<Rule> rules;        // beside the colors
    };

    // Six values for each name; any other number of them counts as none.
    CColorRulesDlg(CWnd* owner, Subject subject, std::vector<unsigned> values, int scheme);
    ~CColorRulesDlg() override;

    const std::vector<unsigned>& GetValues() const { return values_; }

protected:
    bool OnInitDialog() override;

private:
    // Shows each name as it will look.
    class CNameList : public CListBox
    {
    public:
        explicit CNameList(CColorRulesDlg& dialog);

    protected:
        void DrawItem(CDC& dc, const DrawnItem& item) override;

    private:
        CColorRulesDlg& dialog_;
    };

    unsigned& GetValue(int row);
    std::vector<Rule> GetChoices() const;
    CString GetValueName(unsigned value) const;
    COLORREF GetShownColor(unsigned value) const;
    void SetDefaults();
    void Reset();
    void OnSchemeChosen();
    void OnNameChosen(int) { ShowColor(); }
    void OnColorChosen();
    void ShowPalette();
    void TakeColor(COLORREF color);
    void ShowColor();

    const Subject subject_;
    std::vector<unsigned> values_;
    int scheme_;
    CComboBox schemes_;
    CNameList names_;
    CComboBox colors_;
};
