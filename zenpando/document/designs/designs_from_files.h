// Designs that come from template files and go to the user's slides. A slide keeps the layout that has the same name in
// the new design. Each change is one step in the user's list, or nothing at all. Positions count from 0.
#pragma once

#include "host/base/result.h"

#include <QString>
#include <QVector>

class Design;
class _Master;
class _Presentation;
struct KMatchTemplateInfo;
struct KTemplateInfo;

namespace BEAUTIFYDOCUMENT
{

// As the last design. Stands inside the caller's step.
HRESULT loadDesignFromFile(_Presentation* presentation, const QString& path, const QString& password = {},
                           Design** out = nullptr);

// To the selected slides of the active window, to all when none is selected; in the master view to those of the
// selected designs. With category and index, the slides say from then on which template they follow.
HRESULT applyDesignTemplate(const QString& path, const QString& category = {}, const QString& index = {});
HRESULT applyDesignTemplateToSlides(_Presentation* presentation, const QVector<int>& positions,
                                    const KTemplateInfo& file, Design** out = nullptr);

// First each slide gets the layout that was found for it, then all get the design. "layouts" has an entry for each
// slide of the document, null for those that keep theirs; a shorter list than "positions" is not used.
HRESULT beautifySpecialDocument(_Presentation* presentation, const QVector<int>& positions, const KTemplateInfo& file,
                                const QVector<const KMatchTemplateInfo*>& layouts);
// The same for all slides that a change of design goes to, and for those that follow this template already.
HRESULT applyTemplateInfo(_Presentation* presentation, const KTemplateInfo& file,
                          const QVector<const KMatchTemplateInfo*>& layouts);

// Of the first slide; null without slides.
_Master* getFirstSlideMaster(_Presentation* presentation);
// At least one layout stays. Stands inside the caller's step.
HRESULT removeUnusedLayouts(_Master* master);

} // namespace BEAUTIFYDOCUMENT
