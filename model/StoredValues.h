// The stored values of a kind's settings, each named once for both ways:
//
//     template <class Settings, class Way>
//     void Exchange(Settings& settings, const Way& way)
//     {
//         way.Needed("GroupID", settings.groupId);           // a page without it is damaged
//         way.Value("CycleSec", settings.cycleSec, 5);       // always stored; an older page may lack it
//         way.Choice("ShowTitle", settings.showTitle, true); // stored only where it is not as usual
//         const Way view = way.OfView();
//         view.Value("FirstCol", settings.firstCol, -1);     // no setting, but where he is (CAttrSet::SetView)
//     }
//
//     Exchange(*this, CStoringWay(element)); // Save
//     Exchange(*this, CLoadingWay(element)); // Load
//
// Pages keep the order of this list.
#pragma once

#include "kyUtil/AttrSet.h"

class CStoringWay
{
public:
    static constexpr bool kLoads = false;
    explicit CStoringWay(CAttrSet& element) : element_(element) {}
    CStoringWay OfView() const
    {
        CStoringWay way = *this;
        way.isOfView_ = true;
        return way;
    }

    template <class T>
    void Needed(const char* name, const T& value) const
    {
        if constexpr (std::is_enum_v<T>) Needed(name, static_cast<int>(value));
        else if (isOfView_) element_.SetView(name, value);
        else element_.SetAttr(name, value);
    }
    template <class T>
    void Value(const char* name, const T& value, const std::type_identity_t<T>&) const
    {
        Needed(name, value);
    }
    template <class T>
    void Choice(const char* name, const T& value, const std::type_identity_t<T>& usual) const
    {
        if (value != usual) Needed(name, value);
    }

private:
    CAttrSet& element_;
    bool isOfView_ = false;
};

class CLoadingWay
{
public:
    static constexpr bool kLoads = true;
    explicit CLoadingWay(CAttrSet& element) : element_(element) {}
    CLoadingWay OfView() const { return *this; }

    template <class T>
    void Needed(const char* name, T& value) const
    {
        if constexpr (std::is_enum_v<T>) {
            int number = static_cast<int>(value);
            element_.GetAttr(name, number);
            value = static_cast<T>(number); // whoever loads it makes sure that there is such a choice
        } else {
            element_.GetAttr(name, value);
        }
    }
    template <class T>
    void Value(const char* name, T& value, const std::type_identity_t<T>& missing) const
    {
        if constexpr (std::is_enum_v<T>) {
            int number = 0;
            element_.GetOptionalAttr(name, number, static_cast<int>(missing));
            value = static_cast<T>(number);
        } else {
            element_.GetOptionalAttr(name, value, missing);
        }
    }
    template <class T>
    void Choice(const char* name, T& value, const std::type_identity_t<T>& usual) const
    {
        Value(name, value, usual);
    }

private:
    CAttrSet& element_;
};
