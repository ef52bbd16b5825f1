/*
 * Replaces a file with a picture's BMP bytes, if there are any.
 */
#include "KYSaveBmp/SaveBmp.h"

#include "core/File.h"
#include "ui/Bitmap.h"

bool SaveDIB(const CBitmap& picture, const CString& path)
{
    const CString bytes = picture.ToFile("BMP");
    return !bytes.empty() && ReplaceFile(path, bytes);
}
