/*
 * Helpers for a running apply: they note the step that failed, provide the reference file for text
 * units, and tell whether the events of a timeline are to be joined. With a FeatureResult the
 * error and the file are kept there; without one the error is dropped and the file stays in the
 * state.
 */
#include "zenpando/beautify/apply/applystate.h"

#include "host/document/slide.h"
#include "zenpando/document/base/documentopenhelper.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/web/utils/local_folders.h"

#include <QDir>

ApplyState::ApplyState(_Slide& slide, FeatureResult* answer)
    : userSlide(slide)
    , features(answer)
{
}

HRESULT ApplyState::fail(ApplyError error, HRESULT code) const
{
    if (features)
        features->errorCode = error;
    return code;
}

_Presentation* ApplyState::textUnitReferenceFile()
{
    // Bound by reference, so a file made below stays in its owner and later calls reuse it.
    std::shared_ptr<DocumentOpenHelper>& file = features ? features->textUnitReferenceFile : m_referenceFile;
    if (!file)
        file = createTextUnitReferenceFile();
    if (features && file->presentation())
        BEAUTIFYDOCUMENT::adaptSlideSize(file->presentation(), &userSlide.presentation(), false);
    return file->presentation();
}

bool ApplyState::joinsEvents() const
{
    return takesFewerItems && !userSlide.tags().value(TagKey::timelineType).isEmpty();
}

std::shared_ptr<DocumentOpenHelper> createTextUnitReferenceFile()
{
    return std::make_shared<DocumentOpenHelper>(
        QDir(getOnlineTemplateCacheDir())
            .filePath(QStringLiteral("online/componentlayout/text_uint_calculation.pptx")));
}
