// How this installation is set up: "ky.ini" beside the program. The program only reads it.
#pragma once

struct CAppSettings {
    int language = 0; // 0 that of the region, 1 traditional, 2 simplified Chinese
    bool showsSplash = true;
    int logLevels = 255;
    int logPeriod = 30;            // days
    bool checksPages = true;       // refuses page files that were changed by hand
    bool editsSystemPages = false; // for those who make the pages that come with the program
    bool editsPages = true;        // the customer arranges and saves pages of his own
    bool placesFollowBars = false; // while one is dragged, not only once it is let go
    int extraFrames = 0;           // main windows beyond one for each monitor, 0 to 4
    int systemTimeInterval = 200;  // milliseconds between two looks at whether the program still answers; 0: never
    int reuseMemoryTimer = 10;     // minutes between two looks at its memory; 0: never
    bool limitsMemory = false;     // free memory goes back at each look, however little is in use
    bool logsPerformance = false;  // steps that take too long are written to the log
    bool connectsMessages = true;  // reports of trading services are pushed
    bool isTradeLogin = false;     // the login to the first trading service is the program's login
    int edition = 1;               // 1 and 2 have every module

    void Load();
};

CAppSettings& GetAppSettings();
inline bool IsTradeLogin() { return GetAppSettings().isTradeLogin; }

inline constexpr int kMatchReportModule = 14;
bool IsModuleEnabled(int module);
