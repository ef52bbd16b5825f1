// Digests and ciphers that stored formats and peers ask for. Digests and encrypted texts are raw bytes.
#pragma once

#include "core/Text.h"

CString Md5(std::string_view bytes);
CString Sha1(std::string_view bytes);
CString Sha256(std::string_view bytes);

// The same operation encrypts and decrypts. The key has 1 to 256 bytes.
CString Rc4(std::string_view key, std::string_view bytes);

// The key that the trading and login servers derive from a passphrase for 40 bits: five bytes of its digest, and
// zeros up to sixteen.
CString Rc4Key40(std::string_view passphrase);

// Slow on purpose (some 50 ms), so that stored passwords can't be found by trying. Each one has a salt of its own.
CString HashPassword(std::string_view password, std::string_view salt);

// Bytes that nobody can guess.
CString RandomBytes(int count);

CString ToHex(std::string_view bytes); // lower case
CString ToBase64(std::string_view bytes);
// False when the text is no base64; blanks and line ends between the letters are allowed.
bool FromBase64(std::string_view text, CString& bytes);
