// For those who doubt what the library has kept of the feed's answers.
#pragma once

#include "core/Text.h"

// It is gone at once, and asked for by the next RvGetHtmlData.
void RvClearHtmlData(const CString& first, const CString& second, const CString& third);

// What is kept still serves; the feed is asked again, and an answer that differs is announced.
void RvReloadDataSet(const CString& id, int set);
void RvReloadFixPage(const CString& id, int page);
void RvReloadNews(const CString& provider); // its headlines and articles; empty: of all
