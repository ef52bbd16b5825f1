// A module is a numbered list of links: start pages, the buttons of a bar, a folder of favorites.
#pragma once

#include "core/Text.h"

#include <optional>

class CXmlNode;

namespace moduleid
{
inline constexpr int MoreNews = 1000; // follows the news in AllNews
inline constexpr int StockPages = 1104;
inline constexpr int FirstSales = 1500;
inline constexpr int LastSales = 1506;
inline constexpr int StartPages = 1700; // one for each workspace
inline constexpr int Favorites = 2000;  // their sub-folders follow
inline constexpr int News = 5000;
inline constexpr int AllNews = 7000;
} // namespace moduleid

struct CModuleNode {
    CString name;
    CString link;
    CString explanation;
    std::optional<int> pageNumber;
    int accountFlag = 0;
};

struct CModuleMap {
    int id = 0;
    CString name;
    CString explanation;
    int columns = 2;
    std::vector<CModuleNode> items;

    // The first one stands in for those that are missing; null when there is none.
    const CModuleNode* GetItemOrFirst(int place) const;
};

class CModuleMapList
{
public:
    // What lacks a required attribute is left out.
    void Load(const CXmlNode& branch);
    // One module for the folder and one for each folder below it, numbered depth first.
    void BuildFolderModules(const CString& folder, const CString& title, int firstId);

    const CModuleMap* FindModule(int id) const;
    const std::vector<CModuleMap>& GetModules() const { return modules_; }

private:
    int AddFolder(const CString& folder, const CString& title, int firstId);

    std::vector<CModuleMap> modules_;
};

// All news, and those of each provider when there are several. The link takes the provider's id.
CModuleMap BuildNewsModule(const CString& link);

// The page that shows a module's links.
CString MakeModuleLink(int id);
std::optional<int> ParseModuleLink(const CString& link);
