// Edits for special purposes.
#pragma once

#include "ui/Controls.h"
#include "ui/CutOff.h"

// What he types replaces what stood there when he came, however he did, and what the program puts there meanwhile.
class CEntryEdit : public CEdit, public ICutOff
{
public:
    using CEdit::CEdit;
    void SetWindowText(const CString& text) override;
    bool TakeBack(); // what he has typed since. False: nothing
    void OnCutOff() override { SetWindowText({}); }

protected:
    void OnSetFocus() override;

private:
    CString former_;
};

// Has the keyboard where he has clicked beside all fields: what he types then is for none of them, and it beeps.
class CNoField : public CWnd
{
public:
    bool PreTranslateMessage(const Msg& msg) override;
};

// A date or a time of the day, as he types it or chooses it.
class CDateTimeCtrl : public CEntryEdit
{
public:
    void SetDate(int date); // yyyymmdd
    int GetDate() const { return ReadDate(GetWindowText()); }
    static int ReadDate(const CString& typed); // 0: it is none
    void SetTime(int minutes);                 // since midnight
    std::optional<int> GetTime() const;

    void SetWindowText(const CString& text) override;

protected:
    void OnCreateControl(const ControlTemplate& item) override;

private:
    void Step(int part, int steps);
    void ShowCalendar();
};

// A number with decimals, and arrows that step it. It takes the place of a template's "number".
class CNumEdit : public CEdit
{
public:
    using CEdit::CEdit;

    struct Rule {
        double least = 0;
        double most = 100;
        int decimals = 0;
        double step = 1;
    };
    void SetRule(const Rule& rule);
    const Rule& GetRule() const { return rule_; }

    void SetNumber(double number);
    std::optional<double> GetNumber() const; // none: what is typed so far breaks the rule

    void SetWindowText(const CString& text) override { SetNumber(ToDouble(text)); }

protected:
    void OnCreateControl(const ControlTemplate& item) override;

private:
    Rule rule_;
};

// What it says for as long as it is empty.
void SetPrompt(CEdit& edit, const CString& text);

// Nothing of its text gets to another program: not by keys, by its menu, or by being selected.
void ForbidCopying(CEdit& edit);

// Why a typed password may be wrong. The desktop does not tell, so it is seen from a letter and the Shift key.
bool IsTypedWithCapsLock(const CString& typed, bool withShift);
