// Which window lies in front while he works in it (ui/Topmost.h).
#pragma once

void FollowWork(); // he has turned to another window, or to another program
