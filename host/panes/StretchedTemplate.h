// The template of a dialog around pages, made large enough for them.
#pragma once

#include "core/Resource.h"

class CStretchedTemplate
{
public:
    // The control for the pages grows to this size. What is as wide as it grows with it; what stands below moves down,
    // and to the right from the control with the id firstRight on. Null without the resource.
    const DialogTemplate* Make(DialogId id, int areaId, CSize pages, int firstRight);

private:
    DialogTemplate dialog_{};
    std::vector<ControlTemplate> controls_;
};
