// The addresses of this machine's network adapters, which every login sends: the brokerage's support asks for them.
#pragma once

class CWnd;

void ShowMacAddresses(CWnd& owner);
