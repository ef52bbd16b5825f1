// The customer gives names their colors, one for each of the six schemes: groups of symbols, or quote fields.
#pragma once

#include "draw/ColorSet.h"
#include "draw/FlagListCtrl.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

class CKYTitleMgr;

struct NameColors {
    CString name;
    std::array<COLORREF, kSchemeCount> colors; // also one of the values that stand for a way to find a color
    int key;                                   // of the group or the field
};

class CNameColorsDlg : public CDialog
{
public:
    bool SetEntries(std::vector<NameColors> entries); // false: there are none
    const std::vector<NameColors>& GetEntries() const { return entries_; }
    bool SetPalette(int scheme, std::vector<COLORREF> palette, COLORREF standard);

protected:
    CNameColorsDlg(DialogId id, CWnd* owner, TextId nameTitle);

    bool OnInitDialog() override;
    virtual void ShowEntries() = 0;
    void ShowRows(std::vector<int> entries); // each row is the place of an entry
    CFlagListCtrl& GetList() { return list_; }
    void FitColumns(int nameWidth);

private:
    class CColorList : public CFlagListCtrl
    {
    public:
        explicit CColorList(const CNameColorsDlg& dialog) : dialog_(dialog) {}

    protected:
        std::optional<ColorOffer> GetPopupColors(int row, int column) const override;
        CString FormatValue(COLORREF color) const override;
        COLORREF ParseValue(const CString& text) const override;

    private:
        const CNameColorsDlg& dialog_;
    };

    void TakeColor();
    void RestoreDefaults();

    std::vector<NameColors> entries_;
    std::array<ColorOffer, kSchemeCount> offers_;
    const TextId nameTitle_;
    CColorList list_{*this};
    std::vector<int> rows_;
};

class CSymbolColorsDlg : public CNameColorsDlg
{
public:
    explicit CSymbolColorsDlg(CWnd* owner);

protected:
    void ShowEntries() override;
};

class CFieldColorsDlg : public CNameColorsDlg
{
public:
    CFieldColorsDlg(CWnd* owner, const CKYTitleMgr& titles);

protected:
    bool OnInitDialog() override;
    void ShowEntries() override;

private:
    void OnGroupChosen() { ShowEntries(); }

    const CKYTitleMgr& titles_;
};
