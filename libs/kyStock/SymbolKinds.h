#pragma once

// Whatever is traded like a stock in Hong Kong: also bonds, funds and warrants.
bool IsHKStockType(int type, int subType);
