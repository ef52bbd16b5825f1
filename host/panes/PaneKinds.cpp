#include "panes/PaneKinds.h"

#include "model/PaneDescriptor.h"
#include "panes/UnassignedPaneWnd.h"
#include "resources/Texts.h"

namespace
{
// In the order of pane::Kind.
constexpr std::array<std::string_view, pane::kKindCount> kWindowClasses = {
    "CUnassignedPaneWnd",
    "CTickPaneWnd",
    "CBarPaneWnd",
    "CAdvPaneWnd",
    "CQuotePaneWnd",
    "DUDPaneWnd",
    "COptionPaneWnd",
    "CBidAskPaneWnd",
    "CSignalPaneWnd",
    "CSectorPaneWnd",
    "CKChartPaneWnd",
    "CNewsPaneWnd",
    "CMultiChartPaneWnd",
    "CUserPaneWnd",
    "CMatchReportPaneWnd",
    "CQuickReportPaneWnd",
    "CEffectPaneWnd",
};

bool IsKind(int kind) { return kind >= pane::None && kind < pane::kKindCount; }
} // namespace

bool HasPaneKind(int kind) { return IsKind(kind) && runtime::Make(kWindowClasses[kind]); }

bool IsPaneKindOffered(int kind) { return kind != pane::None && HasPaneKind(kind) && !IsSpecialPaneMode(kind); }

std::vector<int> GetOfferedPaneKinds()
{
    std::vector<int> kinds;
    for (int kind = 0; kind < pane::kKindCount; ++kind) {
        if (IsPaneKindOffered(kind)) kinds.push_back(kind);
    }
    return kinds;
}

CString GetPaneKindName(int kind) { return IsKind(kind) ? CString(TextId{text::EmptyPane.value + kind}) : CString(); }

std::unique_ptr<CPaneWnd> MakePaneWnd(int kind)
{
    if (!HasPaneKind(kind)) return std::make_unique<CMissingPaneWnd>();
    return CreateObject<CPaneWnd>(kWindowClasses[kind]);
}
