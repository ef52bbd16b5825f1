// The market's alert lists ("AL000134.TW") are symbols of a type of their own.
#pragma once

inline constexpr int kTypeAlertList = 21; // its sub-type tells what its entries promise
