#pragma once

// A click on it orders nothing: it turns a page, or chooses a side for his next order. It counts as soon as the control
// has come, or what he chose before would still stand there.
class IOnlyChooses
{
protected:
    ~IOnlyChooses() = default;
};
