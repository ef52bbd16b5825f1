// The customer edits those of the system parameters that he can see the effect of.
#pragma once

#include "base/SysParam.h"
#include "frame/TitledLink.h"
#include "ui/Dialog.h"

class CSysparamDlg : public CDialog
{
public:
    struct Pages {
        std::vector<TitledLink> usual;     // the start page of each workspace
        std::optional<TitledLink> current; // the one that is shown, if it can become a start page
    };

    CSysparamDlg(CWnd* owner, CSysParam parameters, Pages pages);
    ~CSysparamDlg() override;

    const CSysParam& GetParameters() const { return parameters_; }

protected:
    bool OnInitDialog() override;
    void DoDataExchange(CDataExchange& dx) override;

private:
    template <class Value>
    struct Choice {
        CString text;
        Value value;
    };
    // Fills the list on the way to the controls. A value that is none of the choices stays unless he chooses one.
    template <class Value>
    void Exchange(CDataExchange& dx, ControlId<CComboBox> id, const std::vector<Choice<Value>>& choices, Value& value);

    void ExchangeFonts(CDataExchange& dx);
    void ExchangeStartPage(CDataExchange& dx, int slot);
    void ExchangeSymbolPage(CDataExchange& dx, ControlId<CComboBox> id, CString& path);
    void EnableStartScreen();

    CSysParam parameters_;
    const Pages pages_;
};
