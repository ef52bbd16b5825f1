// A customer who clicks and taps in a hurry, as long as this lives: whatever he presses follows too soon.
#pragma once

namespace input
{
class Hurry
{
public:
    Hurry();
    ~Hurry();
    Hurry(const Hurry&) = delete;
    Hurry& operator=(const Hurry&) = delete;

    void AwaitSlowProgram(); // so that his next click is no part of a double click any more

private:
    const int calm_;
};
} // namespace input
