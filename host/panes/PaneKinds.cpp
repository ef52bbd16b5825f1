/*
 * Turns the number of a pane kind into its window, settings sheet and name. One table, indexed by
 * kind, holds class names as text, and the objects are made by name at run time, so a kind exists
 * only if its class is registered. The range check in IsKind comes before each access to the
 * table.
 */
#include "panes/PaneKinds.h"

#include "model/PaneDescriptor.h"
#include "panes/ModePropertySheet.h"
#include "panes/UnassignedPaneWnd.h"
#include "resources/texts/Panes.h"

namespace
{
struct KindClasses {
    std::string_view window;
    std::string_view sheet;
};

// In the order of pane::Kind.
constexpr std::array<KindClasses, pane::kKindCount> kClasses = {{
    {"CUnassignedPaneWnd", ""},
    {"CTickPaneWnd", "CTickSettingSheet"},
    {"CBarPaneWnd", "CBarModeSheet"},
    {"CAdvPaneWnd", "CAdvModeSheet"},
    {"CQuotePaneWnd", "CQuoteSettingsSheet"},
    {"DUDPaneWnd", "DUDModeSheet"},
    {"COptionPaneWnd", "COptionModeSheet"},
    {"CBidAskPaneWnd", "CBidAskModeSheet"},
    {"CSignalPaneWnd", "CSignalModeSheet"},
    {"CSectorPaneWnd", "CSectorModeSheet"},
    {"CKChartPaneWnd", "CKChartSettingSheet"},
    {"CNewsPaneWnd", "CNewsModeSheet"},
    {"CMultiChartPaneWnd", "CMultiChartModeSheet"},
    {"CUserPaneWnd", "CUserPaneModeSheet"},
    {"CMatchReportPaneWnd", "CMatchReportModeSheet"},
    {"CQuickReportPaneWnd", "CQuickReportModeSheet"},
    {"CEffectPaneWnd", "CEffectModeSheet"},
}};

// The upper end is excluded, as it is the size of the table.
bool IsKind(int kind) { return kind >= pane::None && kind < pane::kKindCount; }
} // namespace

bool HasPaneKind(int kind) { return IsKind(kind) && runtime::HasClass(kClasses[kind].window); }

// The empty pane exists as a kind but is not among the choices, nor are the special modes.
bool IsPaneKindOffered(int kind) { return kind != pane::None && HasPaneKind(kind) && !IsSpecialPaneMode(kind); }

std::vector<int> GetOfferedPaneKinds()
{
    std::vector<int> kinds;
    for (int kind = 0; kind < pane::kKindCount; ++kind) {
        if (IsPaneKindOffered(kind)) kinds.push_back(kind);
    }
    return kinds;
}

// The texts must stand in the order of the kinds: kind 3 takes the third text after EmptyPane. A
// number out of range gives an empty name.
CString GetPaneKindName(int kind) { return IsKind(kind) ? CString(TextId{text::EmptyPane.value + kind}) : CString(); }

std::unique_ptr<CPaneWnd> MakePaneWnd(int kind)
{
    // Covers numbers out of range too, so the lookup below has both a valid index and a registered
    // class.
    if (!HasPaneKind(kind)) return std::make_unique<CMissingPaneWnd>();
    return CreateObject<CPaneWnd>(kClasses[kind].window);
}

bool HasSettingsSheet(int kind) { return IsKind(kind) && runtime::HasClass(kClasses[kind].sheet); }

std::unique_ptr<CModePropertySheet> MakeSettingsSheet(int kind)
{
    return IsKind(kind) ? CreateObject<CModePropertySheet>(kClasses[kind].sheet) : nullptr;
}
