// How orders that close a position leave its list.
#pragma once

#include "kyTrade/Order.h"

class CWnd;

// Into the order form of the window that the list is in, or wherever he has set. Nothing is sent.
bool HandOverOrder(CWnd& from, const COrder& order);
