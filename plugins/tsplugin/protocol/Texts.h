// What the customer reads when the way to the server fails.
#pragma once

namespace texts
{
constexpr const char* kNetwork = "(E001)網路錯誤：代碼=[%d]。";
constexpr const char* kStatus = "(E002)伺服器回傳錯誤: HTTP狀態碼=[%d]。";
constexpr const char* kBadFormat = "(E003)處理錯誤：不正確的資料格式。";
constexpr const char* kUnexpectedFormat = "(E004)處理錯誤：非預期的資料格式。";
constexpr const char* kEncryption = "(E006)讀取資料錯誤：加密模組。";
constexpr const char* kCompression = "(E007)讀取資料錯誤：壓縮模組。 ";
constexpr const char* kDecryption = "(E008)讀取資料錯誤：解密模組。 ";
} // namespace texts
