// The page that is shown around an article: its text comes from outside, and learns nothing of the customer.
#pragma once

#include "core/Color.h"
#include "core/Text.h"

class CColorSet;
class CModeFontSet;
struct NewsHeadlineRec;

inline constexpr int kPaperGround = 41; // of a page that is read or printed in the colors of paper

struct ArticleLook {
    COLORREF ground;
    COLORREF text;
    COLORREF link;
    CString face;
    int size = 0;
};
ArticleLook MakeArticleLook(const CModeFontSet& fonts, const CColorSet& colors, int ground);

CString MakeArticlePage(const ArticleLook& look, const CString& links, const CString& article);
CString MakeArticleNotice(const ArticleLook& look, const CString& notice);

// "Related: name(2330) ...", of the symbols that are known; a click on one is told by its code.
CString MakeSymbolLinks(const NewsHeadlineRec& headline);
