// How a service's layouts arrange its views: in groups, each a row of tabs.
#pragma once

#include "core/Geometry.h"
#include "core/Xml.h"
#include "kyTrade/DealTypes.h"

#include <array>

inline constexpr int kFirstGroupID = 500; // a group's id is this and its number
inline constexpr int kHomeID = 508;       // that a service may add to its layout
inline constexpr int kTradeBookID = 513;

enum class ViewKind { Query, Match, OrderBucket, Order, Track, PreOrder };

// The sections "View-0", "View-1" ... A missing one is an empty node.
std::vector<CXmlNode> GetViewSections(const CXmlNode& parent, int count);

struct CTradeGroupDoc {
    // The trade book loses its last view, that of overseas trading, for accounts that lack this market.
    static CTradeGroupDoc Read(const CXmlNode& section, unsigned support = 0);
    CPoint GetPosition(ViewKind kind) const { return positions[static_cast<std::size_t>(kind)]; }

    int id = 0;
    CString description;
    CString tips;
    unsigned markets = 0;
    bool isHtmlMode = false; // one view, without tabs
    bool preCreates = false;
    int initView = -1;
    std::array<CPoint, 6> positions; // a group's id and the index of a view
    std::vector<CXmlNode> views;
};

CPoint ReadViewPosition(const CXmlNode& section, const CString& key, CPoint missing = {});

// The trade screen's.
struct CTradeLayout {
    static CTradeLayout Read(); // as the active service and the customer's accounts have it now

    std::vector<CTradeGroupDoc> groups; // of which the program can show something
    int initDoc = kHomeID;              // the id of the first that he sees
    int bmpBar = 1;                     // how the bar of groups is painted; 2: plain
};

// What a page shows by a link to module 23.
struct CTradeBarConfig {
    static std::optional<CTradeBarConfig> Find(const CXmlNode& viewSets, int id);

    Lm_DEAL deal = Lm_DEAL::None; // with which its trade bar begins; none: it has no bar
    CTradeGroupDoc group;
};
