// The settings store: two roots of named keys, each with values and further keys. Names have no letter case, and the
// keys of a path are separated by "\". A change lasts once the call returns.
#pragma once

#include "core/Text.h"

#include <optional>
#include <variant>

enum class SettingsRoot { Machine, User };

struct SettingBytes {
    explicit SettingBytes(CString value) : bytes(std::move(value)) {}
    CString bytes;
    friend bool operator==(const SettingBytes&, const SettingBytes&) = default;
};

// A text that is never stored in clear.
struct SettingSecret {
    explicit SettingSecret(CString value) : text(std::move(value)) {}
    CString text;
    friend bool operator==(const SettingSecret&, const SettingSecret&) = default;
};

using SettingValue = std::variant<int, CString, SettingBytes, SettingSecret>;

class CSettingsKey
{
public:
    CSettingsKey(SettingsRoot root, CString path) : root_(root), path_(std::move(path)) {}

    // A missing value, or one of another kind, answers with the default.
    int GetInt(const CString& name, int missing = 0) const;
    CString GetText(const CString& name, const CString& missing = {}) const;
    CString GetBytes(const CString& name) const;
    CString GetSecret(const CString& name) const;

    // The value without a name is the key's own.
    std::optional<SettingValue> Find(const CString& name) const;
    bool Set(const CString& name, const SettingValue& value); // makes the key too
    bool DeleteValue(const CString& name);                    // false when there is none

    bool Exists() const;
    bool Create();
    bool DeleteTree(); // the key with all that is in it

    // In the order in which they were made.
    std::vector<CString> GetKeyNames() const;
    std::vector<CString> GetValueNames() const;

    CSettingsKey GetKey(const CString& name) const { return {root_, path_ + "\\" + name}; }

private:
    SettingsRoot root_;
    CString path_;
};

// The application's own key: its sections are the keys below it, and an empty section is the key itself.
void SetProfileKey(const CString& path);
int GetProfileInt(const CString& section, const CString& name, int missing);
bool WriteProfileInt(const CString& section, const CString& name, int value);
CString GetProfileString(const CString& section, const CString& name, const CString& missing = {});
bool WriteProfileString(const CString& section, const CString& name, const CString& value);
