// The options that the house lists.
#pragma once

namespace house
{
// The products of options, with the futures on the same index; the first one names the product's own.
struct OptionProduct {
    const char* id;
    const char* name;
    const char* future;
    const char* futures;
};
inline constexpr OptionProduct kOptionProducts[] = {{"TXO00.TF", "台指选择权", "FITXN*1.TF", "FITXN*1.TF,FIMTXN*1.TF"},
                                                    {"TEO00.TF", "电子选择权", "FITE*1.TF", "FITE*1.TF"}};
} // namespace house
