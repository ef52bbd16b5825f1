// What was drawn on the tabs of a page set. Two workspaces, or two programs, may show the same page: whoever stores it
// keeps what the other one has drawn since.
#pragma once

#include "core/Xml.h"

#include <map>

class CPaneDescriptor;
class PageModel;

// The text of each tab's CToolData, by the tab's number.
using PageDrawings = std::map<int, CString>;

PageDrawings GetDrawings(const PageModel& set);
std::vector<const CPaneDescriptor*> SetDrawings(PageModel& set, const PageDrawings& drawings); // the tabs that changed

// The same of a stored set, whose element is "Page". An older version has to be loaded and saved as a whole.
std::optional<PageDrawings> ReadDrawings(const CXmlNode& set);
bool WriteDrawings(CXmlNode set, PageDrawings drawings); // false: some of these tabs are not there any more
CString GetTextWithoutDrawings(const CXmlNode& set);

// With whatever was drawn or deleted between the other two.
PageDrawings TakeEdits(PageDrawings drawings, const PageDrawings& before, const PageDrawings& after);
