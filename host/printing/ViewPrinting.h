// The commands by which a view is printed, previewed and saved as a picture.
#pragma once

#include "kyUtil/DialogGuard.h"
#include "printing/PrintInfo.h"
#include "ui/Wnd.h"

class CChildViewWnd;
class CKYPreviewView;
class CkyView;
class CPageViewWnd;
class CPaneWnd;

// Whether a preview covers the main window of this one: tabs and pages do not turn by themselves then.
bool IsPrintPreview(CWnd& window);

class CViewPrinting : public CCmdTarget
{
public:
    explicit CViewPrinting(CkyView& view);
    ~CViewPrinting() override;

    CKYPreviewView* GetPreview() const; // null while there is none
    void EndPreview();

    // --- For the preview.
    const CPrintInfo& GetPrintInfo() const { return info_; }
    bool DrawSheet(CDC& dc, int page); // false: what was to be printed is gone
    void SetUpPreview();

private:
    bool HasContent() const;
    bool CanPrint() const;
    bool CanSavePicture() const;
    CPageViewWnd* GetPage() const;
    CPaneWnd* GetActivePane() const;
    bool IsActivePaneMaximized() const;

    void Preview();
    void Print();
    void SavePicture(PrintScope scope);
    bool AskForSettings(CWnd& owner, bool toPrint);
    bool BeginPrinting();
    void EndPrinting();

    CkyView& view_;
    PrintScope scope_ = PrintScope::All; // as the customer chose last
    CPrintInfo info_;
    WndPtr<CChildViewWnd> printed_; // between the begin and the end
    WndPtr<CKYPreviewView> preview_;
    CSingleDBChecker previewGuard_;
};
