// K bars for the spreadsheets of this machine. A link is an address, and is read again as often as its user wants.
#pragma once

#include "kyExcelAp/ExcelServer.h"
#include "ta/analysis/TAObj.h"
#include "ui/Timer.h"
#include "ui/Wnd.h"

class CBarSheets : public CWnd, private ISheetTopic
{
public:
    enum class Table {
        Bars,   // those of the first symbol, each with its prices and volume
        Closes, // a column for each symbol
    };
    static CBarSheets& Get(); // a child of the frame manager; from the first call on, saved links are answered

    // The newest bars. Empty when nothing is served.
    static CString GetAddress(Table table, const std::vector<CString>& symbols, int frequency, int count);

    CBarSheets();
    ~CBarSheets() override;

protected:
    void OnDestroy() override;

private:
    struct Link {
        CTAObj bars;
        std::int64_t waitsSince = 0; // for its history; 0: that has come
        std::int64_t lastRead = 0;
    };

    SheetAnswer Answer(const SheetRequest& request) override;
    Link* Read(const CString& symbol, int frequency); // null: its history is still on the way
    int OnRvNotify(const RvNotify& notify);
    void Sweep();

    std::map<std::pair<CString, int>, std::unique_ptr<Link>> links_; // by symbol and period
    CTimer sweeping_{this, &CBarSheets::Sweep};
};
