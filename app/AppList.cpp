/*
 * Keeps the user's entry for this program current and, when the version changes, first saves the
 * old install date, version and language in the entry's history.
 */
#include "app/AppList.h"

#include "core/Time.h"
#include "edition/Edition.h"
#include "resources/texts/Program.h"

void AddVersionToHistory(const CSettingsKey& entry)
{
    CSettingsKey history = entry.GetKey("History");
    // The count gives the next number: with Hist0 and Hist1 there, this writes Hist2.
    history.Set(Format("Hist%d", history.GetValueNames().size()),
                Join({entry.GetText("InstallDate"), entry.GetText("Version"), entry.GetText("Lang")}, ","));
}

// Most starts find all as it is, and write nothing.
void WriteAppList()
{
    CSettingsKey entry = GetAppListKey(SettingsRoot::User);
    const auto write = [&entry](const char* name, std::string_view value) {
        if (entry.GetText(name) != value) entry.Set(name, CString(value));
    };
    // Must come before the writes below, which replace the version and language that the history
    // needs.
    if (const CString stored = entry.GetText("Version"); stored != kEdition.version) {
        if (!stored.empty()) AddVersionToHistory(entry);
        write("InstallDate", CTime::GetCurrentTime().Format("%Y%m%d"));
    }
    write("Name", kEdition.application);
    write("Executable", kEdition.executable);
    write("Version", kEdition.version);
    write("Lang", CString(text::LanguageName));
    write("CfgFile", kEdition.configuration);
}
