// A display of its own for a program that a test starts as a process, and what it shows.
#pragma once

#include "ui/Bitmap.h"

class VirtualScreen
{
public:
    VirtualScreen(CSize size, CString folder); // its memory is a file in there
    ~VirtualScreen();
    VirtualScreen(const VirtualScreen&) = delete;
    VirtualScreen& operator=(const VirtualScreen&) = delete;

    const CString& GetName() const { return name_; } // ":7", for DISPLAY; empty when it could not be started
    CBitmap TakePicture() const;

private:
    CString folder_;
    CString name_;
    int process_ = 0;
};
