// What order forms and reports must know of a trading service: its markets, currencies, sources and words.
#pragma once

#include "core/Text.h"

#include <array>
#include <map>
#include <optional>

class CComboBox;
class COrder;
class ITSConfig;

struct CMarketInfo {
    CString id; // the suffix of its symbols
    CString name;
    int code = 0;
    std::array<int, 4> values{}; // they go with its orders
    std::vector<CString> subIDs; // further suffixes
    std::map<int, CString> subTradeTypes;
};

struct CActReportInfo {
    int value = 0;
    int secondValue = 1;
    CString text;
    CString detail;
};

struct CSourceInfo {
    int index = 0; // its place in a list
    CString code;
    CString text;
};

enum class ExtraConfig { LoginDB, LoginConfirm, TradeBar, QueryOrder, MatchOrder, Logout, ZelkUSDownload };

class CTradeSvcConfig
{
public:
    explicit CTradeSvcConfig(const ITSConfig& config);

    // --- Of an order. Its exchange, unless that is empty, goes before the suffix of its symbol.
    std::optional<CMarketInfo> FindMarketInfo(const CString& symbol, const CString& exchange, int code) const;
    CString GetExchangeName(const CString& symbol, const CString& exchange) const; // or else the suffix itself
    CString GetCurrencyName(const CString& id) const;                              // or else the id
    CString GetProductName(const CString& code) const; // of futures and options; or else the code

    // The same, written into the order. False: it is unknown, and the order has what stands in for it.
    enum class WithCode { No, Yes };
    bool FindMarketInfo(COrder& order, WithCode withCode) const;
    void FillCurrencyName(COrder& order) const;
    bool FillReportInfo(int kind, COrder& order) const; // by its ReportType

    // That of a sub trade type has this one's name as its id.
    std::optional<CMarketInfo> GetMarketByCode(int code) const;

    // --- Reports and sources have a kind: 1 securities, 2 futures and options.
    CActReportInfo GetReportInfo(int kind, int id) const; // an unknown one has its id as its text
    std::optional<CString> GetSourceText(int kind, const CString& code) const;

    // --- A view's values have places; 2 and 4 are texts. -1 and empty where there is none.
    int GetViewSettingValue(int view, int place) const;
    CString FormatViewSetting(int view, int place) const;

    std::optional<CString> GetExtraConfig(ExtraConfig kind) const;

private:
    static constexpr int kViewPlaces = 8;

    std::vector<CMarketInfo> markets_;
    std::map<CString, CString> currencies_;
    std::map<CString, CString> exchanges_;
    std::map<CString, CString> products_;
    std::map<std::pair<int, int>, CActReportInfo> reports_; // by kind and id
    std::map<int, std::vector<CSourceInfo>> sources_;       // by kind, in their order
    std::map<int, std::array<CString, kViewPlaces>> views_;
    std::map<CString, CString> extra_;
};
