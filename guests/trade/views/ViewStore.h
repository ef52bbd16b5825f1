// What the customer has changed about trade views, from one session to the next: a file in his data folder with the
// sections of each service's layout, as the views have written them.
#pragma once

#include "core/Xml.h"

class CViewStore
{
public:
    CViewStore(CString service, int group); // of the customer who is there now, also when it saves after his logout

    std::vector<CXmlNode> Restore(const std::vector<CXmlNode>& sections) const; // of the layout, with his changes
    // The sections below it; those of other views stay as they were. False: the file could not be written.
    bool Save(const CXmlNode& sections) const;

private:
    CString service_;
    int group_;
    CString folder_;
};
