#include "base/SysParam.h"

#include "KYSProxy/KYSProxy.h"
#include "base/UserFolders.h"
#include "kyUtil/AttrSet.h"
#include "kyUtil/RescuedFiles.h"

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

CXmlNode ToXml(const CSysParam& parameters)
{
    const CXmlNode root = MakeXml("SysParam");
    Visit(parameters,
          [attributes = CAttrSet(root, CAttrSet::Use::Write)]<class T>(const CString& name, const T& value) mutable {
              if constexpr (std::is_enum_v<T>) attributes.SetAttr(name, static_cast<int>(value));
              else attributes.SetAttr(name, value);
          });
    return root;
}

// Without a folder yet it must not lie at the root of the disk.
CString GetPath(const CString& folder) { return (folder.empty() ? GetUserDataFolder() : folder) + "\\SysParam.xml"; }
} // namespace

bool CSysParam::LoadFromFolder(const CString& folder)
{
    folder_ = folder;
    FileTrouble trouble = FileTrouble::None;
    const CXmlNode root = file_.Load(GetPath(folder), trouble);
    if (trouble == FileTrouble::Damaged) return false;
    Read(root);
    return true;
}

bool CSysParam::TakeOthersEdits()
{
    if (!file_.HasOthersEdits()) return false;
    if (!Reload()) { // a damaged file costs him nothing that he has set
        NoteRescued(GetPath(folder_));
        file_.Save(ToXml(*this));
        return false;
    }
    KYSCall(ProgramEvent::SystemParametersChanged);
    return true;
}

void CSysParam::Read(const CXmlNode& root)
{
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
    file_.Know(ToXml(*this));
}

void CSysParam::SetDefaults()
{
    CSysParam defaults;
    defaults.folder_ = std::move(folder_);
    defaults.file_ = std::move(file_);
    *this = std::move(defaults);
}

bool CSysParam::Save()
{
    const CXmlNode root = ToXml(*this);
    if (!file_.Save(root)) return false;
    Read(root);
    KYSCall(ProgramEvent::SystemParametersChanged);
    return true;
}

CSysParam& GetSysParam()
{
    static CSysParam parameters;
    return parameters;
}
