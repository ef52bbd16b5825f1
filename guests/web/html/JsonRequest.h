// JSON that a page has sent. Whatever has another shape than the one expected is simply not there.
#pragma once

#include "core/Text.h"

#include "KyJSON/KyJSON.h"
#include <optional>

inline std::optional<Json::Value> ParseJson(const CString& text)
{
    Json::Value value;
    try {
        if (Json::Reader().parse(text, value)) return value;
    } catch (const Json::Exception&) { // nested too deeply
    }
    return {};
}

inline Json::Value GetMember(const Json::Value& value, const char* name)
{
    return value.isObject() ? value[name] : Json::Value();
}

inline CString GetJsonText(const Json::Value& value) { return value.isString() ? value.asString() : CString(); }
