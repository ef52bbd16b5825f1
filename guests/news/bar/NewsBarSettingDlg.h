/*
 * A dialog that edits its own copy of the news bar's settings, so that Cancel needs no undoing.
 * The caller takes the result from GetSettings after OK.
 */
#pragma once

#include "draw/FontFaceCombo.h"
#include "draw/FontSizeCombo.h"
#include "news/bar/NewsBarModeData.h"
#include "news/settings/NewsSourcesPage.h"

// Works on a copy of the news bar's settings.
class CNewsBarSettingDlg : public CDialog
{
    using Item = dialog::NewsBarSettings;

public:
    CNewsBarSettingDlg(CWnd* owner, const CNewsBarModeData& settings);
    ~CNewsBarSettingDlg() override;

    const CNewsBarModeData& GetSettings() const { return settings_; } // after OK

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    CNewsBarModeData settings_;
    CComboBox rows_{this, Item::Rows};
    CFontSizeCombo fontSize_{this, Item::FontSize};
    CFontFaceCombo fontFace_{this, Item::FontFace};
    // Declared after settings_, which it is given to work on, and therefore destroyed before it.
    CNewsSourcesPage sources_;
};
