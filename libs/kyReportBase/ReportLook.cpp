/*
 * Derives all colors of a report from the few of a color scheme, mixing those that the scheme does
 * not name.
 */
#include "kyReportBase/ReportLook.h"

#include "kyUI/Look.h"

void CRirEdiDodirAvi::SetColorKind(std::optional<int> kind)
{
    // Comes before the return, so that without a kind the defaults apply and nothing of an earlier
    // scheme remains.
    colors = {};
    if (!kind) return;
    const KindLook& look = GetKindLook(*kind);
    colors = {.ground = look.ground,
              .band = MixColors(look.ground, look.face, 60),
              .text = look.text,
              .grey = look.grey,
              .link = MixColors(look.accent, look.text, 30),
              .grid = MixColors(look.ground, look.border, 45),
              .border = look.border,
              .header = look.face,
              .headerText = look.text,
              .selection = MixColors(look.ground, look.accent, 32),
              .leftSelection = MixColors(look.ground, look.text, 25),
              .accent = look.accent};
}
