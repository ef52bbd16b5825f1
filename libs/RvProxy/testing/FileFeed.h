// A feed that tells what a file says, a step whenever the test asks. Morning.xml beside this shows every element.
// Values are attributes named by their type and field: I48 an integer, R158 a real number, T81 a text.
#pragma once

#include "RvProxy/testing/TestFeed.h"
#include "core/Xml.h"

class FileFeed : public TestFeed
{
public:
    // Before the connection. False: the file is missing or no feed.
    bool Load(const CString& path);
    // False: there was none left.
    bool PlayStep();

private:
    void Play(const CXmlNode& event);

    std::vector<CXmlNode> steps_;
    std::size_t played_ = 0;
};
