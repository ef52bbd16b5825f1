// How the program reaches its servers. The proxy of the record passes through unchanged: no control shows it.
#pragma once

#include "base/ProxySetting.h"
#include "resources/dialogs/Login.h"
#include "ui/Dialog.h"

class CNetSettingDlg : public CDialog
{
    using Item = dialog::NetworkSettings;

public:
    CNetSettingDlg(CWnd* owner, CProxySetting settings);
    const CProxySetting& GetSettings() const { return settings_; }

protected:
    void DoDataExchange(CDataExchange& dx) override;

private:
    void ChooseHttpMethod();

    CProxySetting settings_;
};

class CHttpOptionDlg : public CDialog
{
    using Item = dialog::HttpOptions;

public:
    CHttpOptionDlg(CWnd* owner, HttpMethod method) : CDialog(Item::Id, owner), method_(method) {}
    HttpMethod GetMethod() const { return method_; }

protected:
    void DoDataExchange(CDataExchange& dx) override;

private:
    HttpMethod method_;
};
