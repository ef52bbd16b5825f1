// A view with two faces, of which a pair of buttons above them shows one.
#pragma once

#include "kyUI/Buttons.h"
#include "tick/views/TickGroupWnd.h"
#include "ui/ScrollBar.h"

class CTickSwitchWnd : public CTickGroupWnd
{
public:
    static constexpr ControlId<CKYTwoStateBtn> kFirstButton{1101};
    static constexpr ControlId<CKYTwoStateBtn> kSecondButton{1102};

    CTickSwitchWnd();

    std::vector<CTickChildWnd*> GetShownViews() override;

    void OnShowView(bool shown) override;
    void OnSettingsChanged() override;
    void OnColorSetChanged() override;
    void OnPaneActivate(bool active) override { ShowFaces(active && isShown_); }

protected:
    virtual std::array<CTickChildWnd*, 2> GetFaces() = 0;
    virtual int GetChosenFace() const = 0; // 0 or 1
    virtual void SetChosenFace(int face) = 0;
    virtual CTickChildWnd& GetScrolledFace() = 0;  // it takes the pane's keys and the wheel
    virtual bool HasFaces() const { return true; } // false: neither they nor the buttons are there

    // Of OnCreate, after the faces have their owner.
    bool CreateFaces(BitmapId firstButton, BitmapId secondButton);
    void OnSize(CSize) override { Layout(); }

private:
    void Choose(int face);
    void ShowFaces(bool shown);
    void Layout();
    void OnKeyOfPane(Key key);
    void OnScroll(ScrollCode code, int position);

    std::array<CKYTwoStateBtn, 2> buttons_;
    bool isShown_ = false;
};
