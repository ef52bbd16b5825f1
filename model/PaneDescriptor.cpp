/*
 * Turns a tab and its settings into XML and back, and keeps the customer's defaults that new
 * settings start from. Loading fills a local descriptor and moves it over the tab after it has
 * succeeded, so a refused element leaves the tab as it was. Param is read first, since its mode
 * decides which Mode child counts. A kind that is needed for the first time copies its values from
 * one static descriptor of defaults, which LoadDefaultModes fills from def.xml.
 */
#include "model/PaneDescriptor.h"

#include "KYSProxy/KYSProxy.h"
#include "base/AppSettings.h"
#include "base/UserFolders.h"
#include "core/Log.h"
#include "kyCommon/ErrorState.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Panes.h"

#include <random>

namespace
{
CString GetDefaultsPath() { return GetUserDataFolder() + "\\def.xml"; }

constexpr int kVersionOfFormerPeriods = 105;

// Pages of one version numbered the periods of a K chart's drawings otherwise.
void RenumberPeriods(CToolData& drawings)
{
    // The index is the stored number: 2 becomes 12, and 3 to 12 move down by one, so 5 becomes 4.
    static constexpr int kPeriods[] = {0, 1, 12, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11};
    drawings.ChangeAll([](ToolDataItem& item) {
        if (item.frequency >= 0 && item.frequency < std::ssize(kPeriods)) item.frequency = kPeriods[item.frequency];
    });
}
} // namespace

// Two programs may add a tab to one page at the same time. Those without a number get a low one (model/Page.cpp).
int MakeTabNumber()
{
    constexpr int kFirst = 1000;
    static std::mt19937 source(std::random_device{}()); // the device may give a number twice in a row
    return std::uniform_int_distribution(kFirst, std::numeric_limits<int>::max())(source);
}

bool IsSpecialPaneMode(int kind)
{
    const int edition = GetAppSettings().edition;
    return kind == pane::Effect || (kind == pane::MatchReport && edition != 1 && edition != 2);
}

CModeData* CPaneDescriptor::GetModeData(int kind) const
{
    const auto found = modes_.find(kind);
    return found == modes_.end() ? nullptr : found->second.get();
}

CModeData* CPaneDescriptor::AddMode(std::unique_ptr<CModeData> settings)
{
    // Null from MakeModeData passes through here, so callers test the result and not the kind.
    if (!settings) return nullptr;
    const int kind = settings->GetMode();
    // Replaces settings already held for the kind. A pointer that GetModeData gave for them before
    // must not be used afterwards.
    return modes_.insert_or_assign(kind, std::move(settings)).first->second.get();
}

CModeData* CPaneDescriptor::NeedModeData(int kind)
{
    if (CModeData* const settings = GetModeData(kind)) return settings;
    CModeData* const settings = AddMode(MakeModeData(kind));
    if (!settings) return nullptr;
    const CModeData* const defaults = GetDefaultModes().GetModeData(kind);
    // Defaults that were not set up are passed over, and the kind keeps what MakeModeData gave it.
    if (defaults && defaults->init) {
        settings->CopyFrom(*defaults);
        settings->ResetFonts();
    }
    settings->ApplyDefaultFonts();
    settings->init = true;
    return settings;
}

// Assigning a fresh descriptor also draws a new tab number and drops the drawings, the name and
// the sync number.
void CPaneDescriptor::ResetAll()
{
    *this = {};
    for (int kind = 1; kind < pane::kKindCount; ++kind)
        AddMode(MakeModeData(kind));
}

void CPaneDescriptor::SetParamString(const CString& text)
{
    if (CModeData* const settings = GetCurrentModeData()) settings->SetFromParamString(text);
}

void CPaneDescriptor::ApplyUserFlagsAll()
{
    for (const auto& [kind, settings] : modes_)
        settings->ApplyUserFlags();
}

bool CPaneDescriptor::LoadModes(const CAttrSet& element, int version)
{
    CPaneDescriptor loaded;
    if (!loaded.ReadParam(element)) return false;
    const CAttrSet stored = element.FindChild("Mode", "Index", loaded.mode);
    // No stored settings for the tab's kind is not damage: the kind starts from the customer's
    // defaults.
    if (!stored) loaded.NeedModeData(loaded.mode);
    else if (!loaded.ReadMode(stored, loaded.mode, version)) return false;
    if (version == kVersionOfFormerPeriods && loaded.mode == pane::KChart) RenumberPeriods(loaded.toolData);
    *this = std::move(loaded);
    return true;
}

bool CPaneDescriptor::LoadAllModes(const CAttrSet& element, int version)
{
    CPaneDescriptor loaded;
    // Comes before the reading, so that a kind missing from the element still has the settings of
    // its class.
    loaded.ResetAll();
    if (!loaded.ReadParam(element)) return false;
    for (int kind = 1; kind < pane::kKindCount; ++kind) {
        const CAttrSet stored = element.FindChild("Mode", "Index", kind);
        // A kind that failed may be half loaded, so fresh settings take its place and the others
        // go on loading.
        if (stored && !loaded.ReadMode(stored, kind, version)) loaded.AddMode(MakeModeData(kind));
    }
    *this = std::move(loaded);
    return true;
}

bool CPaneDescriptor::SaveModes(const CAttrSet& element, int version) const
{
    WriteParam(element);
    const CModeData* const settings = GetCurrentModeData();
    // A kind without settings, or with settings not set up, writes no Mode element and still
    // counts as saved.
    return !settings || WriteMode(element, *settings, version);
}

bool CPaneDescriptor::SaveAllModes(const CAttrSet& element, int version) const
{
    WriteParam(element);
    // Stops at the first kind that fails. What was written before it stays in the element.
    return std::ranges::all_of(modes_, [&](const auto& entry) { return WriteMode(element, *entry.second, version); });
}

bool CPaneDescriptor::ReadParam(const CAttrSet& element)
{
    CAttrSet values = element.GetChild("Param");
    // The 0 replaces the random number that the constructor drew, so a tab stored without one can
    // be told apart.
    values.GetOptionalAttr("Number", number, 0);
    values.GetAttr("Rect", rect);
    values.GetAttr("Mode", mode);
    values.GetAttr("SyncID", syncID);
    toolData = CToolData(values.GetNode().GetAttribute("ToolDataCommand"));
    values.GetOptionalAttr("PaneName", paneName, {});
    // Returns are compared on the program's own page alone.
    const bool isRefused = IsSpecialPaneMode(mode) && mode != pane::Effect;
    // An unknown number becomes none without making the load fail. Effect is special too, yet it
    // stays.
    if (mode < 0 || mode >= pane::kKindCount || isRefused) mode = pane::None;
    return values.IsComplete();
}

bool CPaneDescriptor::ReadMode(CAttrSet stored, int kind, int version)
{
    CModeData* const settings = AddMode(MakeStoredModeData(kind));
    if (!settings) return true;
    stored.GetOptionalAttr("Init", settings->init, true);
    // Needs the mode that ReadParam has set. The kind on show is loaded in full even if it was
    // stored as not set up.
    if (kind == mode) settings->init = true;
    if (!settings->init) return true;
    if (!settings->Load(stored, version) || !stored.IsComplete()) {
        LogLine(Format("Pane settings of kind %d lack a value", kind));
        kySetErrCode(text::SettingsIncomplete);
        return false;
    }
    if (settings->init) settings->ApplyDefaultFonts();
    return true;
}

void CPaneDescriptor::WriteParam(const CAttrSet& element) const
{
    CAttrSet values = element.GetChild("Param");
    values.SetAttr("Number", number);
    values.SetAttr("Rect", rect);
    values.SetAttr("Mode", mode);
    values.SetAttr("SyncID", syncID);
    if (!toolData.GetText().empty()) values.SetAttr("ToolDataCommand", toolData.GetText());
    if (!paneName.empty()) values.SetAttr("PaneName", paneName);
}

bool CPaneDescriptor::WriteMode(const CAttrSet& element, const CModeData& settings, int version) const
{
    if (!settings.init) return true;
    CAttrSet stored = element.FindChild("Mode", "Index", settings.GetMode());
    stored.SetAttr("Init", true);
    return settings.Save(stored, version);
}

CPaneDescriptor& GetDefaultModes()
{
    // Starts without any kind, so LoadDefaultModes has to run before NeedModeData can find the
    // customer's values here.
    static CPaneDescriptor defaults;
    return defaults;
}

void LoadDefaultModes()
{
    const CXmlNode root = LoadXmlFile(GetDefaultsPath(), kDefaultsVersion);
    CPaneDescriptor& defaults = GetDefaultModes();
    // LoadAllModes changes nothing when it fails, so ResetAll has to bring in the settings of each
    // class.
    if (!defaults.LoadAllModes({root, CAttrSet::Use::Read}, kDefaultsVersion)) defaults.ResetAll();
}

bool SaveDefaultModes()
{
    const CXmlNode root = MakeXml("Page");
    if (!GetDefaultModes().SaveAllModes({root, CAttrSet::Use::Write}, kDefaultsVersion) ||
        !SaveXmlFile(GetDefaultsPath(), root, kDefaultsVersion)) {
        kySetErrCode(text::WritePageFailed);
        return false;
    }
    // Reached only after the file was written; a failed save announces nothing.
    KYSCall(ProgramEvent::PaneDefaultsChanged);
    return true;
}
