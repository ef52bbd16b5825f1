// The page that is shown around an article: its text comes from outside, and learns nothing of the customer.
#pragma once

#include "core/Color.h"
#include "core/Text.h"
#include "resources/colors/Schemes.h"

class CColorSet;
class CModeFontSet;
struct NewsHeadlineRec;

struct ArticleLook {
    COLORREF ground;
    COLORREF text;
    COLORREF link;
    CString face;
    int size = 0;
};
ArticleLook MakeArticleLook(const CModeFontSet& fonts, const CColorSet& colors, color::Slot ground);

CString MakeArticlePage(const ArticleLook& look, const CString& links, const CString& article);
CString MakeArticleNotice(const ArticleLook& look, const CString& notice);

// "Related: name(2330) ...", of the symbols that are known; a click on one is told by its code.
CString MakeSymbolLinks(const NewsHeadlineRec& headline);
