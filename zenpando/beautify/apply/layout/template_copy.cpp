/*
 * Sets a slide from a template behind the user's and prepares it for work. insertTemplateCopy
 * either copies the slide whole, with its design, or leaves it to insertRebuiltCopy to put the
 * shapes and tags on a layout from the user's master. fitToConstraint then applies the rule stored
 * in the template slide's tags, and recognitionFor binds the recognition in force to the slide
 * that is worked on. Failures come back as null or as a failed code.
 */
#include "zenpando/beautify/apply/layout/template_copy.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"
#include "zenpando/beautify/apply/constraints/kbeautifyconstraintfitter.h"
#include "zenpando/beautify/apply/layout/shape_replacement.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/document/designs/template_slides.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/document/units/scheme_color_tags.h"
#include "zenpando/document/units/unit_tags.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// With shapes 3, 4 and 5 in the reading and 4 gone, the reading still holds as long as no unit
// shape has come that it doesn't know. Missing shapes and new units together mean that it is
// outdated. So does a reading of which no shape is left, or that lists none.
bool isOutdated(const SlideRecUnit& reading, _Slide& slide)
{
    bool someAreGone = false;
    bool someAreThere = false;
    for (const BeautifyUnitExtInfo& unit : reading.units)
        for (const int id : unit.shapeIds)
            (slide.shapes().findById(id) ? someAreThere : someAreGone) = true;

    // What found no place in a design is still there.
    const ShapeRange shapes = slide.shapes().range();
    const auto isNewUnit = [&](Shape* shape) {
        return KBeautifyShapeUnit(shape).isBeautifyUnit() && !reading.unitWithShape(shape->id());
    };
    return !someAreThere || (someAreGone && std::any_of(shapes.begin(), shapes.end(), isNewUnit));
}

// The user may have given it other colours or fonts; it must not be light where the template is dark. One of no
// template is used again only when it is equal, which a copy sees by itself.
Design* knownDesign(_Presentation& presentation, const _Slide& templateSlide)
{
    const Design* wanted = templateSlide.design();
    Design* known = templateOf(wanted).isComplete() ? findMatchingDesign(&presentation, wanted) : nullptr;
    return known && known->master().colorMapping() == wanted->master().colorMapping() ? known : nullptr;
}

} // namespace

_Slide* insertRebuiltCopy(_Slide& userSlide, _Slide& templateSlide, ShapeRange::Look look)
{
    // Without a layout of that code the user's own layout serves. If there is none either, no
    // slide is added and null comes back.
    CustomLayout* layout = userSlide.master() ? userSlide.master()->layoutByCode(templateSlide.layoutCode()) : nullptr;
    layout = layout ? layout : userSlide.layout();
    _Slide* copy = layout ? userSlide.presentation().slides().add(userSlide.index() + 1, *layout).item(1) : nullptr;
    recordSlideSchemeColors(&templateSlide);
    // The shapes that the layout brought must go before the template's come, else they would be
    // removed together. Each step runs only if the one before it succeeded.
    const bool isMade = copy && succeeded(copy->shapes().range().remove()) &&
                        succeeded(copySlideTags(copy, &templateSlide, true)) &&
                        succeeded(copyShapesToSlide(*copy, templateSlide.shapes().range(), look));
    return isMade ? copy : nullptr;
}

_Slide* insertTemplateCopy(_Slide& userSlide, _Slide& templateSlide, bool bringsDesign)
{
    if (!bringsDesign)
        return insertRebuiltCopy(userSlide, templateSlide, ShapeRange::TargetLook);

    _Presentation& presentation = userSlide.presentation();
    // Looked up before the copy arrives, as the search could otherwise find the design that the
    // copy has just brought along.
    Design* known = knownDesign(presentation, templateSlide);
    recordSlideSchemeColors(&templateSlide);
    SlideRange copies;
    if (failed(SlideRange({&templateSlide}).copyTo(presentation, userSlide.index(), &copies)))
        return nullptr;
    _Slide* copy = copies.item(1);
    // Without a known design the copy keeps the one it came with.
    return known && failed(copy->setDesign(*known)) ? nullptr : copy;
}

HRESULT fitToConstraint(_Slide& slide, _Slide& templateSlide, const QRectF& from, const QRectF& to)
{
    const QString constraint = templateSlide.tags().value(TagKey::slideConstraint);
    // A template without a constraint leaves the slide as it is, and that counts as success.
    if (constraint.isEmpty())
        return S_OK;
    // It speaks of the size that the template's file has.
    const QSizeF own = originalSlideSize(&templateSlide.presentation()) * pointsToTwips(1);
    const QSizeF page = getOwnerSlideSize(&slide, SizeUnit::Twips);
    // The flag before the two rectangles tells whether a diagram was moved. With the default
    // arguments it is false. All sizes here are in twips.
    const SlideScaleRecord scale{
        float(own.width()), float(own.height()), float(page.width()), float(page.height()), !from.isEmpty(), from, to};
    return KBeautifyConstraintFitter(slide, constraint, scale).run();
}

RecognitionStore recognitionFor(const _Slide& given, _Slide& worked)
{
    const SlideRecContext& inForce = currentRecognition();
    const _Slide* recognized = inForce.slide();
    // Only another slide of the same document rules the recognition out here. One of another
    // document, or one bound to no slide, goes on to the next check.
    if (recognized && recognized != &given && &recognized->presentation() == &given.presentation())
        return nullptr;
    if (isOutdated(inForce.currentUnit(), worked))
        return nullptr;
    // Bound on a copy, so that the recognition in force keeps pointing to its own slide.
    auto bound = std::make_shared<SlideRecContext>(inForce);
    bound->setSlide(worked.id(), &worked.presentation());
    return bound;
}
