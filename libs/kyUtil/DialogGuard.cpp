/*
 * Lets one holder at a time fill the slot opener; Check takes it, and Release, which the
 * destructor also calls, empties it.
 */
#include "kyUtil/DialogGuard.h"

#include "resources/texts/Program.h"
#include "ui/MessageBox.h"
#include "ui/Topmost.h"

namespace
{
std::optional<HWND> opener; // none: no dialog is open
} // namespace

bool CSingleDBChecker::Check(CWnd* owner)
{
    if (isHolder_) return true;
    if (opener) {
        ShowMessage(owner, text::FinishOpenDialog, MB_ICONEXCLAMATION);
        if (CWnd* const window = FromHandle(opener.value_or(HWND{}))) BringForward(*window);
        return false;
    }
    // A null owner fills the slot too, so other checkers are still refused.
    opener = owner ? owner->GetSafeHwnd() : HWND{};
    isHolder_ = true;
    return true;
}

void CSingleDBChecker::Release()
{
    if (isHolder_) opener.reset();
    isHolder_ = false;
}
