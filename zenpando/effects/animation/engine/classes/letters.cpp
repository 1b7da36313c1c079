// Class 23: a title letter by letter. The title itself stays where it is, and is the last to come.
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/effects/animation/decorations/letter_pieces.h"
#include "zenpando/effects/animation/engine/classes/class_builders.h"
#include "zenpando/effects/animation/engine/layout_helpers.h"
#include "zenpando/effects/animation/engine/sequence_classes.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;

HRESULT animateCharacterPieces(_Slide* slide, _Slide* templateSlide, const DrawingShapes& shapes)
{
    // Two models: the picture's effects go to the single pieces, the title's to the whole shape.
    const TitleAndPicture model = findTitleAndPicture(templateSlide);
    if (!slide || !model.title || !model.picture)
        return E_FAIL;
    for (drawing::AbstractShape* shape : shapes) {
        // With no title among the shapes this still answers S_OK. It is applyDiagramAnimationClass
        // that notices that no effect was added.
        if (!isTitleUnitType(KBeautifyShapeUnit(&shape->api()).unitType()))
            continue;
        HRESULT code = createCharacterCopies(*shape, [&](drawing::AbstractShape& piece) {
            return copyShapeEffects(templateSlide, slide, &model.picture->drawing(), &piece, false);
        });
        // Has to follow the pieces, as the copied effects are added in the order of these calls
        // and the title would otherwise come before its letters.
        if (succeeded(code))
            code = copyShapeEffects(templateSlide, slide, &model.title->drawing(), shape, true);
        if (failed(code))
            return code;
    }
    return S_OK;
}
