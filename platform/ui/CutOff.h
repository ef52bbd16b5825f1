#pragma once

// For a window in which half of what he types would be something else, as 1 for 12. A dialog that comes by itself may
// take the rest of it.
class ICutOff
{
public:
    virtual void OnCutOff() = 0; // gives up what he had begun

protected:
    ~ICutOff() = default;
};
