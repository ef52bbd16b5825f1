#include "base/SysParam.h"

#include "KYSProxy/KYSProxy.h"
#include "base/UserFolders.h"
#include "core/Damage.h"
#include "core/File.h"
#include "kyUtil/AttrSet.h"

namespace
{
template <class Parameters, class Attributes>
void Visit(Parameters& parameters, Attributes attributes)
{
    attributes("TextFont", parameters.textFont);
    attributes("DigitFont", parameters.digitFont);
    attributes("DefaultFont", parameters.fontSize);
    attributes("NewsFont", parameters.newsFontSize);

    attributes("SaveSettingByAcc", parameters.savesByAccount);
    attributes("KeyBoardType", parameters.hasSlashKeys);
    attributes("AutoSavePage", parameters.savesPages);
    attributes("SingleTab", parameters.hasPlaceTab);
    attributes("SingleBigTab", parameters.hasPageTab);
    attributes("RemRecentSymbol", parameters.remembersSymbols);
    attributes("InvalidIDType", parameters.unknownSymbol);
    attributes("PageName", parameters.trendPage);
    attributes("PageName2", parameters.analysisPage);

    attributes("UserDefExch", parameters.exchanges);
    attributes("UserDefExchOrder", parameters.exchangeOrder);

    attributes("SymbolColor", parameters.symbolColors);
    attributes("FieldColor", parameters.fieldColors);
    attributes("GridLineType", parameters.gridLines);
    attributes("ShowDataUpdateBkClr", parameters.valueChange);
    attributes("FieldAutoSort", parameters.showsSortMark);
    attributes("FixCursorCommodity", parameters.keepsFirstRow);
    attributes("ActiveUnderLine", parameters.hasHoverLine);
    attributes("ShowSimQuote", parameters.showsTrialQuotes);

    attributes("MiniWarningMsg", parameters.hasSmallWarning);
    attributes("SingleFrameDockingInspect", parameters.docksInspector);
    attributes("ShowTSEKData", parameters.showsIndexHistory);
    attributes("ShowAlertHistDlg", parameters.showsAlertHistory);
    attributes("OwnSoundFolder", parameters.hasOwnSounds);

    for (std::size_t place = 0; place < parameters.startPages.size(); ++place) {
        attributes(Format("StartPage%d", place), parameters.startPages[place]);
        attributes(Format("StartLink%d", place), parameters.startLinks[place]);
    }
    attributes("ShowStartScreen", parameters.showsStartScreen);
    attributes("RestoreDisplay", parameters.restoresDisplay);
    attributes("RestorePages", parameters.restoresPages);
    attributes("SignCentre", parameters.signCentre);
}

// Without a folder yet it must not lie at the root of the disk.
CString GetPath(const CString& folder) { return (folder.empty() ? GetUserDataFolder() : folder) + "\\SysParam.xml"; }
} // namespace

bool CSysParam::LoadFromFolder(const CString& folder)
{
    folder_ = folder;
    CString contents;
    FileError error = FileError::None;
    if (!ReadFile(GetPath(folder), contents, &error)) {
        if (error == FileError::NotFound) SetDefaults();
        return error == FileError::NotFound;
    }
    const CXmlNode root = ReadXml(contents);
    if (!root) {
        KeepDamaged(GetPath(folder));
        return false;
    }
    SetDefaults();
    Visit(*this, [attributes = CAttrSet(root, CAttrSet::Use::Read)]<class T>(const CString& name, T& value) {
        if constexpr (std::is_enum_v<T>) {
            int number = static_cast<int>(value);
            attributes.GetOptionalAttr(name, number, number);
            value = static_cast<T>(number);
        } else {
            attributes.GetOptionalAttr(name, value, value);
        }
    });
    return true;
}

void CSysParam::SetDefaults()
{
    CSysParam defaults;
    defaults.folder_ = std::move(folder_);
    *this = std::move(defaults);
}

bool CSysParam::Save() const
{
    const CXmlNode root = MakeXml("SysParam");
    Visit(*this,
          [attributes = CAttrSet(root, CAttrSet::Use::Write)]<class T>(const CString& name, const T& value) mutable {
              if constexpr (std::is_enum_v<T>) attributes.SetAttr(name, static_cast<int>(value));
              else attributes.SetAttr(name, value);
          });
    if (!ReplaceFile(GetPath(folder_), WriteXml(root))) return false;
    KYSCall(ProgramEvent::SystemParametersChanged);
    return true;
}

CSysParam& GetSysParam()
{
    static CSysParam parameters;
    return parameters;
}
