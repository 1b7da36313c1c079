/*
 * Opens the designed file, gives its slide back what the small copy lacked, and copies it behind
 * the user's slide together with the notes. After that the new slide is either selected or, if the
 * entry is still current, put in the place of the user's slide, and the extra copy is removed.
 */
#include "zenpando/beautify/singleslide/design_insertion.h"

#include "host/document/application.h"
#include "zenpando/beautify/apply/slide_insertion.h"
#include "zenpando/beautify/singleslide/convertcache.h"
#include "zenpando/beautify/singleslide/slide_content.h"

HRESULT insertDesign(_Slide& slide, const QByteArray& file, ConvertCacheEntry* entry, const DesignPlace& place)
{
    const OpenFreePresentationFileHelper opened(file);
    _Slide* designed = opened.GetPresentation() ? opened.GetPresentation()->slides().item(1) : nullptr;
    if (!designed)
        return E_INVALIDARG;
    // Before the copy: only with its own pictures is the file's design known as the user's.
    if (entry && entry->isUploaded() && !entry->conversion().decompressor()->decompress(*designed))
        return E_FAIL;

    NewSlidesChoice choice;
    choice.category = "custom";
    choice.rebuilds = true;
    choice.matchesDestination = place.followsUserLayout;
    SlideRange inserted;
    HRESULT code = copySlidesIn(slide.presentation(), slide.index(), *opened.GetPresentation(), choice, inserted);
    if (succeeded(code))
        code = copyNotes(slide, *inserted.item(1));
    if (failed(code))
        return code;
    if (!place.replacesSlide || !entry || !entry->isUpToDate())
        return inserted.select();

    entry->keepOver([&] {
        // The inserted copy goes only after a successful replacement. Both changes are made inside
        // keepOver(), since either may raise the revision the entry is compared with.
        code = slide.replaceWith(*inserted.item(1));
        if (succeeded(code))
            code = inserted.remove();
    });
    return failed(code) ? code : slide.select();
}
