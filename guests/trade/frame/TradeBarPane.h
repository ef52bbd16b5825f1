// The trade buttons of the status bar. Each is there while its command can be used, and looks pressed as that says.
#pragma once

#include "ui/Controls.h"

class CMainFrame;

class CTradeBarPane : public CWnd
{
public:
    static constexpr int kId = 5068;

    explicit CTradeBarPane(CMainFrame& frame);
    ~CTradeBarPane() override;

    bool CreateTradeButtons();
    void SyncTradeButtons();

protected:
    void OnSize(CSize) override { PlaceButtons(); }
    void OnCommand(CommandId id) override;

private:
    int PlaceButtons(); // their width

    CMainFrame& frame_;
    std::array<CButton, 6> buttons_;
    std::array<CommandFace, 6> faces_;
    int pressed_ = 0;
    std::int64_t pressedAt_ = 0;
};
