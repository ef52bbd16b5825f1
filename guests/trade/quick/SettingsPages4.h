// The pages of the dialogs for the windows without orders that wait for a touch.
#pragma once

#include "trade/quick/SettingsPages.h"

class CQTModePP4_1 : public CQTModePage
{
public:
    explicit CQTModePP4_1(CQTModeData& settings);
    void EnableRows() override;

protected:
    bool OnInitDialog() override;
    void DoDataExchange(CDataExchange& dx) override;
    void SetDefaultSetting() override;
};

class CQTModePP4_2 : public CQTKeyPP5
{
public:
    explicit CQTModePP4_2(CQTModeData& settings) : CQTKeyPP5(settings, 10) {}
};

class CQTModePP4_3 : public CQTColorPP5
{
public:
    explicit CQTModePP4_3(CQTModeData& settings);

private:
    void DoDataExchange(CDataExchange& dx) override;
    void SetDefaultSetting() override;
};
