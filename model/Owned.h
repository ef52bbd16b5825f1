// A pointer to what one object owns: it keeps its address while it moves, and a copy of the owner has its own.
#pragma once

#include <memory>

template <class T>
class Owned
{
public:
    Owned() : value_(std::make_unique<T>()) {}
    Owned(std::unique_ptr<T> value) : value_(std::move(value)) {}
    Owned(const Owned& other) : value_(Copy(*other.value_)) {}
    Owned(Owned&&) noexcept = default;
    Owned& operator=(Owned other) noexcept
    {
        value_.swap(other.value_);
        return *this;
    }

    T& operator*() const { return *value_; }
    T* operator->() const { return value_.get(); }
    T* get() const { return value_.get(); }

private:
    static std::unique_ptr<T> Copy(const T& value)
    {
        if constexpr (requires { value.Clone(); }) return value.Clone();
        else return std::make_unique<T>(value);
    }

    std::unique_ptr<T> value_; // empty only after it was moved away
};
