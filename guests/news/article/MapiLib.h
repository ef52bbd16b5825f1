// The desktop's mail program. It shows the mail, and the customer chooses who gets it: nothing is sent by itself.
#pragma once

#include "ui/Wnd.h"

class CMapiMailMessage
{
public:
    void SetSubject(const CString& subject) { subject_ = subject; }
    bool AttachFile(const CString& name, const CString& content); // false: it could not be written

private:
    friend class CMapiLib;
    CString subject_;
    CString attachment_; // its path
};

// One for each window that mails. It tells the customer when there is no mail program, or when that failed.
class CMapiLib : public CWnd
{
public:
    CMapiLib();
    ~CMapiLib() override;

    bool Create(CWnd& parent);
    void SendMail(const CMapiMailMessage& message);
    void SendArticle(const CString& title, const CString& article);

private:
    void OnFailed();
};
