/*
 * Tracks by id the presentations without a path whose first slide carries the beautify flag, and
 * tags their slides with a source that can be asked for later. markSpecialSource has to run first:
 * documentSource answers with an empty string for an id that isn't in the followed set, and
 * forgetDocument takes the id out again.
 */
#include "zenpando/scene/pages/kscenebeautifypomraassistant.h"

#include "host/document/presentation.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/slide_kinds.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString specialSource = QStringLiteral("OVO_VQ_SPECIAL_SOURCE"); // where a new presentation comes from
const QString noSource = QStringLiteral("bdnull");
const QString newDocument = QStringLiteral("newfile2019");
const QString defaultBlank = QStringLiteral("defaultBlank");

QString sourceOf(_Slide* slide)
{
    return slide ? slide->tags().value(specialSource) : QString();
}

} // namespace

KSceneBeautifyPomraAssistant* ZenPandoManager::getSceneBeautifyPomraAssistant(bool create)
{
    using Assistant = KSceneBeautifyPomraAssistant;
    return create ? service<Assistant>([] { return new Assistant; }) : existingService<Assistant>();
}

bool KSceneBeautifyPomraAssistant::isBeautifiedFirstSlide(_Presentation* presentation)
{
    _Slide* first = getSlideByIndex(presentation, 1);
    return first && first->tags().value(TagKey::slideSubtype) != defaultBlank &&
           first->tags().value(TagKey::beautifyFlag) == TagKey::beautifyFlagValue;
}

bool KSceneBeautifyPomraAssistant::isBeautifiedNewDocument(_Presentation* presentation)
{
    return presentation && presentation->path().isEmpty() && isBeautifiedFirstSlide(presentation);
}

void KSceneBeautifyPomraAssistant::markSpecialSource(_Presentation* presentation)
{
    if (!isBeautifiedNewDocument(presentation))
        return;
    m_followed.insert(presentation->id());
    // Only empty tags are filled, so a source that a slide already has survives, and slides added
    // since the last call can be marked by calling again.
    for (_Slide* slide : presentation->slides().range())
        if (sourceOf(slide).isEmpty())
            slide->tags().add(specialSource, noSource);
}

void KSceneBeautifyPomraAssistant::forgetDocument(_Presentation* presentation)
{
    // The tags stay on the slides. What ends is that documentSource answers for this id, until
    // markSpecialSource takes it up again.
    if (presentation)
        m_followed.remove(presentation->id());
}

QString KSceneBeautifyPomraAssistant::documentSource(_Presentation* presentation) const
{
    _Slide* first = getSlideByIndex(presentation, 1);
    if (!first || !m_followed.contains(presentation->id()))
        return {};
    // The mark "bdnull" is a text like any other here, so a marked current slide gives "bdnull"
    // and the first slide isn't asked. "newfile2019" is left for when both tags are empty.
    for (const QString& source : {sourceOf(getCurrentSlide()), sourceOf(first)})
        if (!source.isEmpty())
            return source;
    return newDocument;
}
