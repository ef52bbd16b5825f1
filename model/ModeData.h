// The settings of one kind of pane. Each kind has a class of its own, made by the name that ModeData.cpp knows:
//
//     class CNewsModeData : public CModeData { ... };
//     static const RuntimeClass<CNewsModeData> record;
#pragma once

#include "kyUtil/AttrSet.h"
#include "ui/Object.h"

class CListID;

namespace pane
{
// What a tab shows; pages store these numbers.
enum Kind : int {
    None = 0,
    Tick = 1,
    Bar = 2,
    Adv = 3,
    Quote = 4,
    Deals = 5,
    Option = 6,
    BidAsk = 7,
    Signal = 8,
    Sector = 9,
    KChart = 10,
    News = 11,
    MultiChart = 12,
    User = 13,
    MatchReport = 14,
    QuickReport = 15,
    Effect = 16,
};
inline constexpr int kKindCount = 17;
} // namespace pane

inline constexpr int kPageVersion = 115;     // of pages and of tabs on the clipboard
inline constexpr int kDefaultsVersion = 100; // of the file with the defaults of all kinds

class CModeData : public CObject
{
public:
    int GetMode() const { return mode_; }
    std::unique_ptr<CModeData> Clone() const;

    // --- What every kind stores. False: the element lacks a value that must be there.
    virtual void CopyFrom(const CModeData& source) = 0; // of the same class
    virtual bool Save(CAttrSet& element, int version) const = 0;
    virtual bool Load(CAttrSet& element, int version) = 0;

    // --- The customer's choices that all kinds share.
    bool init = false; // has settings of its own; others are not stored
    int fontSize = 0;  // 0 and empty faces: as the system parameters say
    CString textFont;
    CString digitFont;
    bool useDefaultFaces = false;
    bool useUserFont = false; // what a wizard or another page must not take away
    bool useUserList = false;
    bool useUserSymbol = false;
    bool userSubMode = false;    // his choice of a symbol's views
    bool userDualSymbol = false; // the symbol that a chart compares with
    bool syncTradeBar = false;   // gives its symbol to the order bar

    virtual void ApplyDefaultFonts(); // forgets what is unusable, and what is the usual by now
    virtual void ResetFonts();
    virtual void ApplyUserFlags(); // forgets font and symbol, unless they are the customer's own

    // --- "head;tail" from a link.
    void SetFromParamString(const CString& text);
    virtual void SetParamHead(const CString&) {}
    virtual void SetParamTail(const CString&) {}

    // --- Symbols, lists and columns, for the kinds that have them.
    virtual bool GetSymbol(CString&) const { return false; }
    virtual bool GetLinkSymbol(CString& symbol) const { return GetSymbol(symbol); }
    enum class Symbol { Check, TakeAsIs };
    virtual bool SetSymbol(const CString&, Symbol) { return true; }
    virtual bool AcceptsSymbol(const CString&) const { return false; }
    virtual void CheckSymbol() {}
    virtual bool IsSymbolLocked() const { return false; }

    virtual const CListID* GetListID() const { return nullptr; }
    virtual void SetListID(const CListID&) {}
    virtual bool UsesSymbolList() const { return false; }
    virtual bool IsCategoryLocked() const { return false; } // it takes only other lists of the same category
    virtual bool AcceptsListType(int type) const;
    virtual bool GetTitleID(CString&) const { return false; }
    virtual int GetFrequency() const { return 8; }
    // How many tables stand side by side; 0 for a kind that has no such choice.
    virtual int GetColumn() const { return 0; }
    virtual void SetColumn(int) {}

protected:
    CModeData() = default;
    CModeData(const CModeData&) = default;
    CModeData& operator=(const CModeData&) = default;

    // The choices above, each only where it was made.
    void SaveChoices(CAttrSet& element) const;
    void LoadChoices(const CAttrSet& element);

private:
    friend std::unique_ptr<CModeData> MakeModeData(int mode);
    friend std::unique_ptr<CModeData> MakeStoredModeData(int mode);
    int mode_ = pane::None;
};

// Empty when the program has no such kind.
std::unique_ptr<CModeData> MakeModeData(int mode);
// For loading: the settings of a kind that this program lacks are kept as they were stored.
std::unique_ptr<CModeData> MakeStoredModeData(int mode);
