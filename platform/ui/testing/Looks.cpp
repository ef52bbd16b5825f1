#include "testing/Looks.h"

#include "testing/Steps.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"
#include "ui/Wnd.h"

CString input::TakeLook(CWnd& window)
{
    Settle();
    const CClientDC dc(window);
    return CBitmap(dc, window.GetClientRect()).ToFile("BMP");
}

bool input::IsAsPainted(CWnd& window)
{
    const CString before = TakeLook(window);
    window.Invalidate();
    return TakeLook(window) == before;
}
