#include "kyUtil/DialogGuard.h"

#include "resources/texts/Program.h"
#include "ui/MessageBox.h"

namespace
{
bool isTaken = false;
} // namespace

bool CSingleDBChecker::Check(CWnd* owner)
{
    if (isHolder_) return true;
    if (isTaken) {
        ShowMessage(owner, text::FinishOpenDialog, MB_ICONEXCLAMATION);
        return false;
    }
    isHolder_ = isTaken = true;
    return true;
}

void CSingleDBChecker::Release()
{
    if (isHolder_) isTaken = false;
    isHolder_ = false;
}
