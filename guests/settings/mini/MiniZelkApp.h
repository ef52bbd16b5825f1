// The window of the mini mode: the quotes of a list, above all other windows. A click on a symbol shows its day beside
// it.
#pragma once

#include "bars/LineDownWnd.h"
#include "program/MiniMode.h"
#include "settings/mini/MiniPopupDlg.h"

class CMiniZelkApp : public CMiniWindow, public IMiniApp
{
public:
    CMiniZelkApp();
    ~CMiniZelkApp() override;

    bool ShowMini(CWnd& owner) override;
    void HideMini() override;
    void CloseMini() override;
    void ShowStandstill(const CString& reason) override;

    CMiniPopupDlg& GetPopup() { return popup_; }

protected:
    bool OnInitDialog() override;
    void OnSize(CSize size) override;
    void OnContextMenu(CPoint onScreen) override;
    void OnCancel() override; // back to the main windows

private:
    bool OnSetSymbol(const CString& symbol);
    void ChooseFading(int place);
    bool HasFading(int place) const { return place == fading_; }
    void ChooseKey(MiniHotKey which, int place);
    bool HasKey(MiniHotKey which, int place) const;
    void ChooseMiniKey(int place) { ChooseKey(MiniHotKey::Mini, place); }
    void ChooseHideKey(int place) { ChooseKey(MiniHotKey::Hidden, place); }
    bool HasMiniKey(int place) const { return HasKey(MiniHotKey::Mini, place); }
    bool HasHideKey(int place) const { return HasKey(MiniHotKey::Hidden, place); }
    void LoadSettings();
    void SaveSettings() const;

    CLineDownWnd lineDown_;
    CMiniPopupDlg popup_;
    int fading_ = 0;
};
