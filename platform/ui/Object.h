// Objects that are made by the name of their class. Pages, layouts and configuration name what they hold, so a new
// kind of pane is one line beside its class and nothing else changes:
//
//     static const RuntimeClass<CQuotePaneWnd> record;
#pragma once

#include <memory>
#include <string_view>

class CObject
{
public:
    virtual ~CObject() = default;

protected:
    CObject() = default;
    CObject(const CObject&) = default;
    CObject& operator=(const CObject&) = default;
};

namespace runtime
{
using Maker = std::unique_ptr<CObject> (*)();

void AddClass(std::string_view name, Maker maker);
void ReplaceClass(std::string_view name, Maker maker); // whether or not there is one
bool HasClass(std::string_view name);
std::unique_ptr<CObject> Make(std::string_view name);

// A class's own name, without its namespace.
template <class T>
consteval std::string_view NameOf()
{
    std::string_view name = __PRETTY_FUNCTION__;
    name.remove_prefix(name.find("T = ") + 4);
    name = name.substr(0, name.find_first_of(";]"));
    return name.substr(name.rfind(':') + 1);
}
} // namespace runtime

template <class T>
class RuntimeClass
{
public:
    RuntimeClass()
    {
        runtime::AddClass(runtime::NameOf<T>(), [] { return std::unique_ptr<CObject>(std::make_unique<T>()); });
    }
};

// Empty when no class has this name, or when it is not a T.
template <class T>
std::unique_ptr<T> CreateObject(std::string_view name)
{
    auto object = runtime::Make(name);
    T* const wanted = dynamic_cast<T*>(object.get());
    if (wanted) static_cast<void>(object.release());
    return std::unique_ptr<T>(wanted);
}
