// When a customer presses something.
#pragma once

namespace input
{
// From now on he knows at once what he sees. Tests are quicker than anybody.
void SeeAtOnce();

// The program stands still when he presses something, as long as this lives, and hears of it only so much later.
class Standstill
{
public:
    explicit Standstill(int milliseconds);
    ~Standstill();
    Standstill(const Standstill&) = delete;
    Standstill& operator=(const Standstill&) = delete;
};

// He clicks and taps in a hurry, as long as this lives: whatever he presses follows too soon.
class Hurry
{
public:
    Hurry();
    ~Hurry();
    Hurry(const Hurry&) = delete;
    Hurry& operator=(const Hurry&) = delete;

    // What he presses from now on comes so late, as a part of the time that he needs to see what is there.
    void Wait(double part);
    void AwaitSlowProgram(); // so that his next click is no part of a double click any more
};
} // namespace input
