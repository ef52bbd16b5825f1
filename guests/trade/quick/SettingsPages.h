// The pages of the dialog for quick-trade settings.
#pragma once

#include "draw/FlagListCtrl.h"
#include "trade/quick/SettingsSheet.h"

// The volumes of the strip's buttons, and how the mouse orders.
class CQTModePage : public CQTSettingPage
{
protected:
    CQTModePage(DialogId id, CQTModeData& settings, int mostVolume);
    void DoDataExchange(CDataExchange& dx) override;
    void SetDefaultSetting() override;

private:
    void OnUnconfirmed();

    // The largest volume that a button may have, itself allowed. The derived pages pass kMostLots
    // or 9,999.
    const int mostVolume_;
};

// Several orders at neighbouring prices, which the keyboard has no use for. Its controls are on a page of each version.
struct SpreadControls {
    ControlId<CButton> enable;
    ControlId<CComboBox> step;
    ControlId<CComboBox> count;

    // Call it once for each page, before the first Exchange: it appends to the lists and does not
    // empty them.
    void Fill(CDialog& page) const;
    void Exchange(CDataExchange& dx, CQTModeData& settings) const;
    void Enable(CDialog& page, const CQTModeData& settings) const;
    // It needs no control ids, so a page can call it without an instance.
    static void SetDefaults(CQTModeData& settings);
};

// Adds two boxes to the volumes page. Its overrides call the base first, which handles the volumes
// and clicks.
class CQTModePP5_1 : public CQTModePage
{
public:
    explicit CQTModePP5_1(CQTModeData& settings);

private:
    void OnAtMarket();
    void DoDataExchange(CDataExchange& dx) override;
    void SetDefaultSetting() override;
};

class CQTOrderPP5 : public CQTSettingPage
{
public:
    explicit CQTOrderPP5(CQTModeData& settings);
    void EnableRows() override;

private:
    bool OnInitDialog() override;
    void DoDataExchange(CDataExchange& dx) override;
    void SetDefaultSetting() override;
};

class CQTKeyPP5 : public CQTSettingPage
{
public:
    // Nine keys leave out the last of the table, the one that takes the holdings.
    explicit CQTKeyPP5(CQTModeData& settings) : CQTKeyPP5(settings, 9) {}

protected:
    CQTKeyPP5(CQTModeData& settings, int keys);

private:
    void OnHotKeys();
    bool OnInitDialog() override;
    void DoDataExchange(CDataExchange& dx) override;
    void SetDefaultSetting() override;

    // The number of rows in the key list, and so the limit for the numbers in keyCheck: 0 to keys_
    // - 1.
    const int keys_;
};

class CQTColorPP5 : public CQTSettingPage
{
public:
    explicit CQTColorPP5(CQTModeData& settings);

protected:
    // For a derived page that brings a dialog template of its own.
    CQTColorPP5(DialogId id, CQTModeData& settings);
    void DoDataExchange(CDataExchange& dx) override;
    void SetDefaultSetting() override;

private:
    bool OnInitDialog() override;

    CFlagListCtrl colors_;
};

// Both prices stay stored while the orders are switched off, but the least volume is then stored
// as 0.
class CQTMitPP5 : public CQTSettingPage
{
public:
    explicit CQTMitPP5(CQTModeData& settings);
    void EnableRows() override;

private:
    bool OnInitDialog() override;
    void DoDataExchange(CDataExchange& dx) override;
    void SetDefaultSetting() override;
    void OnEnableTouch();
};
