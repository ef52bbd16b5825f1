/*
 * Finds the active page and, where needed, asks about it and saves it, giving null as soon as a
 * step fails.
 */
#include "links/KeepPage.h"

#include "frame/MainFrame.h"
#include "pages/Doc.h"
#include "ui/MessageBox.h"

CkyDoc* GetPageToKeep(CMainFrame& frame, TextId question)
{
    CkyDoc* const document = frame.GetActiveChildDocument();
    if (!document || document->IsStartModule()) return nullptr;
    if (!document->GetPageModel()) return document;
    if (document->IsNewPage() && ShowMessage(&frame, question, MB_YESNOCANCEL | MB_ICONQUESTION) != DialogResult::Yes)
        return nullptr;
    // A page that has a file is saved only after major changes; with lesser ones it is returned as
    // it stands.
    const bool mustSave = document->IsNewPage() || document->GetModifiedLevel() == ModifiedLevel::Major;
    // He may have gone on to another page while he was asked.
    const bool isKept = frame.GetActiveChildDocument() == document && (!mustSave || document->DoFileSave());
    return isKept && frame.GetActiveChildDocument() == document ? document : nullptr;
}
