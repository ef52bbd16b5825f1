#pragma once

// A window in which a single key orders. When another one closes or is minimised, he is not led here, unless that was a
// question that came while he was here.
class IOrdersByKeys
{
protected:
    ~IOrdersByKeys() = default;
};
