// The system parameters: how the program looks and behaves for this user. A file in his data folder keeps them.
#pragma once

#include "kyUtil/SharedFile.h"

#include <array>

enum class ValueChange { Frame = 0, Background = 1, None = 2, Line = 3 }; // how a new value shows
enum class GridLines { None = 0, Both = 1, Vertical = 2 };
enum class UnknownSymbol { Beep = 0, TrendPage = 1, AnalysisPage = 2 }; // what typing one does
enum class StartPage { Usual = 0, Last = 1, Own = 2 };

class CSysParam
{
public:
    // Keeps the folder. A missing file gives the defaults; false, and nothing changes, when it can't be read.
    bool LoadFromFolder(const CString& folder);
    bool Reload() { return LoadFromFolder(folder_); }
    bool TakeOthersEdits(); // which another program has stored, and tells this one. False: there are none
    void SetDefaults();
    bool Save(); // and tells the whole program. What another program has changed since stays, here too

    CString textFont; // empty: the program's own
    CString digitFont;
    int fontSize = 0; // 0: as the screen asks for
    int newsFontSize = 0;

    bool savesByAccount = false; // folders and settings of his own for each account
    bool hasSlashKeys = false;   // symbol codes begin with "/" in place of "*"
    bool savesPages = true;
    bool hasPageTab = true; // also with a single page
    bool hasPlaceTab = true;
    bool remembersSymbols = true;
    UnknownSymbol unknownSymbol = UnknownSymbol::Beep;
    CString trendPage;
    CString analysisPage;

    std::vector<int> exchanges; // of his own choice; empty: those of the login
    std::vector<int> exchangeOrder;

    std::vector<unsigned> symbolColors; // six for each group
    std::vector<unsigned> fieldColors;  // six for each field
    GridLines gridLines = GridLines::None;
    ValueChange valueChange = ValueChange::Background;
    bool showsSortMark = false;
    bool keepsFirstRow = false;
    bool hasHoverLine = false;
    bool showsTrialQuotes = true;

    bool hasSmallWarning = false;
    bool docksInspector = false;
    bool showsIndexHistory = false; // the exchange's own
    bool showsAlertHistory = true;
    bool hasOwnSounds = false;

    std::array<StartPage, 9> startPages{}; // of the workspaces
    std::array<CString, 9> startLinks;     // "title@link", with StartPage::Own
    bool showsStartScreen = false;
    bool restoresDisplay = false;
    bool restoresPages = true;
    int signCentre = 0;

private:
    void Read(const CXmlNode& root);

    CString folder_;
    CSharedFile file_{{.waits = false}};
};

// Those of the customer in front of the program. The windows' thread alone.
CSysParam& GetSysParam();
