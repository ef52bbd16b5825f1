#include "ui/CmdTarget.h"

#include <ranges>

CCmdTarget::CCmdTarget() = default;
CCmdTarget::~CCmdTarget() = default;

void CCmdTarget::AddLine(const Line& line) { lines_.push_back(line); }

bool CCmdTarget::Handle(const Msg& msg)
{
    for (const Line& line : std::views::reverse(lines_)) {
        if (line.number != msg.number || line.signature != msg.signature) continue;
        // A copy: the handler may end this object.
        const Line found = line;
        found.call(*this, found.handler, msg);
        return true;
    }
    return false;
}
