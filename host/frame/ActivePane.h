// What the bars of a main window look at. Null where there is none.
#pragma once

class CChildViewWnd;
class CMainFrame;
class CModeData;
class CPaneDescriptor;
class CPaneWnd;

CChildViewWnd* GetActiveContent(const CMainFrame& frame);
CPaneWnd* GetActivePaneWnd(const CMainFrame& frame);
CPaneDescriptor* GetActiveTab(const CMainFrame& frame); // of the active place on its page
CModeData* GetActiveSettings(const CMainFrame& frame);
