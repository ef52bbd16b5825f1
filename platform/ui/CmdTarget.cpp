/*
 * Finds the handler for a message or a command by going through an object's lines from the newest
 * to the oldest. Commands and their faces are put to the sub-targets first.
 */
#include "ui/CmdTarget.h"

#include <ranges>

CCmdTarget::CCmdTarget() = default;
CCmdTarget::~CCmdTarget() = default;

void CCmdTarget::AddLine(const Line& line) { lines_.push_back(line); }

command::Face CCmdTarget::AddCommand(const command::Line& line)
{
    commands_.push_back(line);
    // The face refers to the line inside the vector, so it has to be used before another command
    // is added.
    return command::Face(commands_.back());
}

bool CCmdTarget::Handle(const Msg& msg)
{
    for (const Line& line : std::views::reverse(lines_)) {
        if (!line.Fits(msg)) continue;
        // A copy: the handler may end this object.
        const Line found = line;
        found.Run(*this, msg);
        return true;
    }
    return false;
}

bool CCmdTarget::DoCommand(CommandId id)
{
    for (CCmdTarget* const target : GetSubTargets()) {
        if (target->DoCommand(id)) return true;
    }
    for (const command::Line& line : std::views::reverse(commands_)) {
        if (!line.run || !line.Fits(id)) continue;
        const command::Line found = line;
        // The handler gets the place in its range: id 103 in a range from 100 gives 3. Its answer
        // is final here; older lines are not tried.
        return found.run(*this, id.value - found.first);
    }
    return false;
}

CommandFace CCmdTarget::GetCommandFace(CommandId id)
{
    CommandFace face;
    for (CCmdTarget* const target : GetSubTargets()) {
        const CommandFace other = target->GetCommandFace(id);
        const bool isHandled = face.isHandled || other.isHandled;
        // The first sub-target that tells of the face decides, but any of them can make the
        // command handled.
        if (!face.isTold) face = other;
        face.isHandled = isHandled;
    }
    for (const command::Line& line : std::views::reverse(commands_)) {
        if (!line.Fits(id)) continue;
        const int place = id.value - line.first;
        if (!face.isTold && line.TellsFace()) {
            face.isTold = true;
            face.mayRun = !line.when || line.when(*this, place);
            face.checked = line.checked && line.checked(*this, place);
            if (line.text) face.text = line.text(*this, place);
        }
        if (!line.run) continue;
        face.isHandled = true;
        break;
    }
    return face;
}
