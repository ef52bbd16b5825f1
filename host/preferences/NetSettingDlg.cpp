/*
 * Lets the user choose how data and HTTP connections are made, on a copy of the settings that the
 * caller fetches with GetSettings.
 */
#include "preferences/NetSettingDlg.h"

CNetSettingDlg::CNetSettingDlg(CWnd* owner, CProxySetting settings)
    : CDialog(Item::Id, owner), settings_(std::move(settings))
{
    On(Item::HttpOptions, &CNetSettingDlg::ChooseHttpMethod);
}

void CNetSettingDlg::DoDataExchange(CDataExchange& dx)
{
    int choice = settings_.isDataAutomatic ? 0 : 1;
    dx(Item::Automatic, choice);
    settings_.isDataAutomatic = choice == 0;
}

void CNetSettingDlg::ChooseHttpMethod()
{
    CHttpOptionDlg dialog(this, settings_.httpMethod);
    if (dialog.DoModal() == DialogResult::Ok) settings_.httpMethod = dialog.GetMethod();
}

void CHttpOptionDlg::DoDataExchange(CDataExchange& dx)
{
    // The number of the method serves as the index of the choice, so HttpMethod and the controls
    // must keep the same order.
    int choice = static_cast<int>(method_);
    dx(Item::Polling, choice);
    method_ = static_cast<HttpMethod>(choice);
}
