// Records in the settings store. A record names its members once, for both directions:
//
//     template <class Record, class Fields>
//     void Visit(Record& record, Fields& fields) { fields("ProxyPort", record.port); }
#pragma once

#include "core/Settings.h"

// A missing value leaves its member alone.
class CSettingsReader
{
public:
    explicit CSettingsReader(CSettingsKey settings) : settings_(std::move(settings)) {}

    void operator()(const char* name, CString& text) const { text = settings_.GetText(name, text); }
    template <class Number> // also bool and enumerations
    void operator()(const char* name, Number& number) const
    {
        number = static_cast<Number>(settings_.GetInt(name, static_cast<int>(number)));
    }
    void Secret(const char* name, CString& secret) const { secret = settings_.GetSecret(name); }

private:
    CSettingsKey settings_;
};

class CSettingsWriter
{
public:
    explicit CSettingsWriter(CSettingsKey settings) : settings_(std::move(settings)) {}

    void operator()(const char* name, const CString& text) { settings_.Set(name, text); }
    template <class Number>
    void operator()(const char* name, const Number& number)
    {
        settings_.Set(name, static_cast<int>(number));
    }
    void Secret(const char* name, const CString& secret) { settings_.Set(name, SettingSecret(secret)); }

private:
    CSettingsKey settings_;
};
