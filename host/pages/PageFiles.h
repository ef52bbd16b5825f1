// Page files and link files. Whatever fails here tells why (kyCommon/ErrorState.h) and leaves files as they were.
#pragma once

#include "core/Xml.h"

#include <memory>
#include <optional>

enum class PagePlace;
class PageModel;

// Empty on a failure. Lists and column sets that the pages bring along become the customer's.
std::unique_ptr<PageModel> LoadPageFile(const CString& path);
std::unique_ptr<PageModel> LoadSystemPage(const CString& name);
bool SavePageFile(const CString& path, const PageModel& pages, PagePlace form);
bool SaveSystemPageCopy(const CString& name, const PageModel& pages); // goes before the shipped one from now on

// The bytes of a page file. A tab that has only this title is stored without a name: it gets the one by which the page
// goes when it is read.
std::unique_ptr<PageModel> ReadPages(std::string_view bytes, PagePlace from, const CString& title = {});
std::optional<CString> WritePageFile(const PageModel& pages, PagePlace to, const CString& title = {});

bool SaveLinkFile(const CString& path, const CString& link);
bool NoteLinkFile(const CString& path, const CString& link); // one that he would hardly miss after a power cut
// The link that opens a page file, or the one that a link file holds.
std::optional<CString> GetDocOriUrlFromFile(const CString& path);

// After a page file, or a folder with some, got another path: a link to such a page, or the path of its file, follows.
// False, and nothing changes, when it leads elsewhere.
bool FollowRename(CString& link, const CString& from, const CString& to);
CString FollowTitle(const CString& title, const CString& from, const CString& to); // another one than the file's stays

CString GetFileTitle(const CString& path); // without folder and extension
inline constexpr std::string_view kForbiddenInFileNames = "\\/:*?\"<>|";
bool IsValidKYFileName(const CString& name); // without its extension
// Of any text, a web page's title too: it never leads out of its folder.
CString MakeFileName(const CString& title);

// What is stored: the system page of this name, or without a name the file. Empty when there is none.
CXmlNode ReadStoredPage(const CString& systemName, const CString& path);
bool WriteStoredPage(const CString& systemName, const CString& path, const CXmlNode& page);
std::size_t GetStoredPageMark(const CString& systemName, const CString& path); // differs when more than drawings differ
