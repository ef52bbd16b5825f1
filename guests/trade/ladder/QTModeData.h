// How a quick-trade window trades and looks, and what was entered in it last. There are twelve of each version. A
// dialog edits a copy, as the windows do; they share what CopyCommonFrom takes over.
#pragma once

#include "core/Color.h"
#include "core/Text.h"

#include <array>

class CXmlNode;
enum class Lm_BS : char;

class CQTModeData
{
public:
    static constexpr int kBars = 12;
    static constexpr int kColors = 14;
    static constexpr int kNoDeal = 99;
    static constexpr const char* kHeldProducts = "HELD.*"; // among products: all that the account holds

    struct ColorItem {
        COLORREF background;
        COLORREF text;
        int index = 0;
        friend bool operator==(const ColorItem&, const ColorItem&) = default;
    };
    static std::vector<ColorItem> GetDefaultColors();

    virtual ~CQTModeData() = default;
    virtual const char* GetFileName() const = 0; // in the customer's data folder

    // --- The stored form: an element "QTModeData" for each window. What an element lacks stays as it is, and so does a
    // value that cannot be read.
    CString ToXml() const;
    void Load(const CXmlNode& root, int bar);
    void FilterFiveProd(); // stocks have no place among the futures, unless there is nothing else

    // What the windows of a version share.
    virtual void CopyCommonFrom(const CQTModeData& other);
    virtual bool LoadLegacyRegistry() { return false; } // of the versions before the file; false: there is nothing

    // --- Rules
    bool GetSpreadOrder() const { return spreadOrder && !hotKeys; }
    int GetSpreadStep() const { return std::max(spreadPt, 1); } // 0 would order at one price again and again
    int GetSpreadCount() const { return std::max(spreadNum, 1); }
    void SetVolList(const std::vector<int>& list); // without zeros
    int GetMITPrice(Lm_BS side) const;
    void SetMITPrice(Lm_BS side, int price);        // one that is no choice changes nothing
    std::vector<ColorItem> GetLadderColors() const; // his own when they are complete, else the default ones

    // --- Values
    int index = 0;
    std::vector<int> volumes{1, 2, 3, 5, 10, 15, 20, 50};
    int lockMatchPrice = 1;
    bool dblClk = true;   // a double click trades, and not a single one
    bool rBtnDel = false; // the right button cancels, in place of buttons in the rows
    bool showCom = false; // in its dialog: orders go out without a confirmation (CDealMgr::Confirms)
    bool spreadOrder = false;
    int spreadPt = 1;
    int spreadNum = 1;
    bool sideBar = true;
    bool fiveCenter = true; // the last price stays in the middle
    bool topMost = true;

    bool hotKeys = false;
    std::vector<int> keyCheck; // places among the keys of the ladder

    int lastDeal = kNoDeal;
    CString lastProdID;
    CString lastAccount; // its trade id, in the market of that product
    int lastVol = 0;
    int lastOffset = 4;
    int lastCond = ' ';
    int lastTT = 0;
    int lastOT = 0;

    bool show = false;
    int xpt = 0;
    int ypt = 0;
    int cx = 0; // 0: the size that its font needs
    int cy = 0;

    int fontSize = 1; // 0 large to 3 very small
    std::vector<ColorItem> colors = GetDefaultColors();
    std::vector<CString> fiveProd; // contracts
    std::vector<CString> prodList; // stocks

    // --- Of the fifth version
    bool autoQuery = false;
    bool marketPriceOrder = false; // never on after a start
    bool showFullMatch = false;
    bool mitEnable = false;
    int mitBuyPrice = -1; // of touchprice, or steps
    int mitSellPrice = -1;
    int volMonitor = 0;

    // --- Of the fourth
    bool timerHolding = false;
    bool enableSplit = false;
    int splitVol = 0;
    bool matchRpt = false;
    bool fontStyle = false; // bold
    bool quotWhite = false;

    // --- What a version stores: one of the members of a field is set.
    struct Field {
        const char* name;
        bool CQTModeData::*flag = nullptr;
        int CQTModeData::*number = nullptr;
        CString CQTModeData::*text = nullptr;
        std::vector<int> CQTModeData::*numbers = nullptr;
        std::vector<CString> CQTModeData::*texts = nullptr;
        const char* needs = nullptr; // it is read only beside this one
    };
    struct Element {
        const char* name;
        std::vector<Field> fields;
        const char* end = " />";
    };

protected:
    virtual const std::vector<Element>& GetElements() const = 0; // in the order of the file

private:
    CString Write(const Element& element) const;
    void Read(const CXmlNode& node, const Element& element);
    void ReadColors(const CXmlNode& set);
};

// The ladder with orders that wait for their price to be touched.
class CQTModeData5 : public CQTModeData
{
public:
    CQTModeData5() { keyCheck = {0, 1, 2, 3, 4, 5, 6, 7, 8}; }
    const char* GetFileName() const override { return "QTBarMITSetting.xml"; }

    bool LoadLegacyRegistry() override;

private:
    const std::vector<Element>& GetElements() const override;
};

// The ladder that splits and replaces orders.
class CQTModeData4 : public CQTModeData
{
public:
    CQTModeData4() { keyCheck = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9}; }
    const char* GetFileName() const override { return "QTBarSetting.xml"; }
    void CopyCommonFrom(const CQTModeData& other) override;

private:
    const std::vector<Element>& GetElements() const override;
};
