#pragma once

// A window in which a single key orders. When another one closes or is minimised, he is not led here, unless that was a
// question that came while he was here. When this one closes, his next keys are for no order that he has begun
// elsewhere.
class IOrdersByKeys
{
protected:
    ~IOrdersByKeys() = default;
};
