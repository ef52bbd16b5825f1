// The look of the program's reports.
#pragma once

#include "ui/ReportPaintManager.h"

class CRirEdiDodirAvi : public CXTPReportPaintManager
{
public:
    CRirEdiDodirAvi() { leastHeaderHeight = 19; }

    // That of a color scheme; none: black on white, as in dialogs.
    void SetColorKind(std::optional<int> kind);
};
