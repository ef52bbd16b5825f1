// What the bars of a main window look at. Null where there is none.
#pragma once

class CkyDoc;
class CMDIFrameWnd;
class CPaneDescriptor;

CkyDoc* GetActiveDocument(const CMDIFrameWnd& frame);
CPaneDescriptor* GetActiveTab(const CMDIFrameWnd& frame); // of the active place on its page
