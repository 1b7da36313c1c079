/*
 * Reads the template names that slides, masters and marker shapes carry as tags and turns them
 * into keys, lists and maps for the caller. The two collectors build their keys with templateKey()
 * and add to the list they are given, so entries already in it take part in the search for
 * duplicates. The two functions that build design maps share slideEntry() and designEntry(), which
 * give the lone slide and the whole presentation the same form. Slide numbers and design indexes
 * count from 1, the positions from designPosition() from 0.
 */
#include "zenpando/document/designs/design_indexes.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/blank_templates.h"
#include "zenpando/document/units/kbeautifyslide.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"

namespace BEAUTIFYDOCUMENT
{

namespace
{

// Half a name gives an empty key, which both collectors skip. "text" and "20260001" give
// "text*20260001".
QString templateKey(const QString& category, const QString& index)
{
    return category.isEmpty() || index.isEmpty() ? QString() : category + QLatin1Char('*') + index;
}

// That of the slide's design, else its own.
TemplateName usedTemplate(_Slide* slide)
{
    const KBeautifySlide tags(slide);
    const TemplateName ofDesign{tags.masterTemplateCategory(), tags.masterTemplateIndex()};
    // The pair comes whole from one source, so a category of the design is not joined with an
    // index of the slide.
    return ofDesign.isComplete() ? ofDesign : TemplateName{tags.templateCategory(), tags.templateIndex()};
}

QString usedTemplateKey(_Slide* slide)
{
    const TemplateName used = usedTemplate(slide);
    return templateKey(used.category, used.index);
}

// Those of the master when it has the module's flag, else those of its marker.
const Tags* templateTags(_Master& master)
{
    // The marker is asked only when the master itself lacks the flag. The result points into the
    // master or the marker and owns nothing.
    if (master.tags().value(TagKey::beautifyFlag) == TagKey::beautifyFlagValue)
        return &master.tags();
    Shape* marker = master.shapes().item(TagKey::templateMarker);
    return marker ? &marker->tags() : nullptr;
}

int designPosition(_Slide* slide)
{
    // The third design gives 2; no slide or no design gives -1, so a list of positions keeps an
    // entry for it.
    const Design* design = slide ? slide->design() : nullptr;
    return design ? design->index() - 1 : -1;
}

QVariantMap designEntry(const Design& design, int designCount)
{
    // Every early return below hands out this entry, with an empty "cat" and a "tdx" of 0, so that
    // the design still has its place in the list.
    QVariantMap entry{
        {QStringLiteral("index"), design.index()}, {QStringLiteral("cat"), QString()}, {QStringLiteral("tdx"), 0}};
    const Tags* tags = templateTags(design.master());
    if (!tags)
        return entry;
    const QString index = tags->value(TagKey::templateIndex);
    if (isBlankTemplate(index)) {
        // The blank template is told only when it is the one design; beside others its entry stays
        // without a name.
        if (designCount == 1) {
            entry.insert(QStringLiteral("blankTdx"), index.toInt());
            entry.insert(QStringLiteral("isOrgBlank"), isOrgBlankTemplate(design.master(), index.toInt()));
        }
        return entry;
    }
    if (tags->value(TagKey::templateSubcategory) == QLatin1String("19")) // not to be offered as a design
        return entry;
    entry.insert(QStringLiteral("cat"), tags->value(TagKey::templateCategory));
    // An index that isn't a number becomes 0, the same as in an entry without a template.
    entry.insert(QStringLiteral("tdx"), index.toInt());
    return entry;
}

QVariantMap slideEntry(const _Slide& slide, int designIndex)
{
    return {{QStringLiteral("slideIndex"), slide.index()}, {QStringLiteral("designIndex"), designIndex}};
}

} // namespace

HRESULT slideTemplateInfo(_Presentation* presentation, int number, QVariantMap* out)
{
    _Slide* slide = getSlideByIndex(presentation, number);
    const KBeautifySlide tags(slide);
    // Checked before the first insert, so a failure leaves the map as it was.
    if (!slide || !out || tags.templateIndex().isEmpty())
        return E_FAIL;
    out->insert(QStringLiteral("cat"), tags.templateCategory());
    out->insert(QStringLiteral("tdx"), tags.templateIndex());
    out->insert(QStringLiteral("index"), number);
    // The key is left out when there is no value, so its presence tells that the slide has one.
    if (const QString chip = tags.tagValue(TagKey::chipXid); !chip.isEmpty())
        out->insert(QStringLiteral("chipXid"), chip);
    const QString type = tags.slideType();
    out->insert(QStringLiteral("slideType"), type);
    // For these two kinds the design's template is told beside the slide's own, as the two may
    // differ. Other kinds get neither key.
    if (type == QLatin1String("text") || type == QLatin1String("contents")) {
        out->insert(QStringLiteral("masterCat"), tags.masterTemplateCategory());
        out->insert(QStringLiteral("masterTdx"), tags.masterTemplateIndex());
    }
    return S_OK;
}

HRESULT collectSlidesTemplateCatIdx(_Presentation* presentation, int number, TemplateName* out)
{
    _Slide* slide = getSlideByIndex(presentation, number);
    if (!slide || !out)
        return E_FAIL;
    *out = usedTemplate(slide);
    // A slide that names no template is a success, too, and then the name is empty.
    return S_OK;
}

TemplateName placeholderTemplateCatIdx(SlideBase* page)
{
    constexpr int title = 1;
    constexpr int body = 2;
    // A null page gives an empty range and so an empty name.
    for (Shape* shape : page ? page->shapes().range() : ShapeRange()) {
        if (shape->placeholderType() != title && shape->placeholderType() != body)
            continue;
        // The first title or body decides even if it has no tags; later placeholders aren't asked.
        const KBeautifyShapeUnit unit(shape);
        return {unit.templateCategory(), unit.templateIndex()};
    }
    return {};
}

QString slideTemplateKey(_Slide* slide)
{
    // For example "text_20260001_3". Empty parts keep their separators, so there are three parts
    // in every key that is made of names without '_'.
    const KBeautifySlide tags(slide);
    return QStringList{tags.templateCategory(), tags.templateIndex(), QString::number(tags.slideIndex())}.join(
        QLatin1Char('_'));
}

HRESULT collectDesignTemplateCatIdx(_Presentation* presentation, QVariantList* keys)
{
    if (!presentation || !keys || presentation->designs().count() == 0)
        return E_FAIL;
    for (_Master* master : presentation->designs().masters()) {
        for (Shape* shape : master->shapes().range()) {
            // Here the marker shape itself has to bear the flag, and tags on the master aren't
            // read, unlike in templateTags().
            const Tags& tags = shape->tags();
            if (shape->name() != TagKey::templateMarker ||
                tags.value(TagKey::beautifyFlag) != TagKey::beautifyFlagValue)
                continue;
            const QString key = templateKey(tags.value(TagKey::templateCategory), tags.value(TagKey::templateIndex));
            if (key.isEmpty())
                continue;
            // Taking the key out first moves it to the end: A, B, A becomes B, A.
            keys->removeOne(key);
            keys->append(key);
        }
    }
    return S_OK;
}

HRESULT collectUsedTemplateCatIdx(_Presentation* presentation, int relatedSlide, QVariantList* keys)
{
    if (!presentation || !keys)
        return E_FAIL;
    const _Slide* related = getSlideByIndex(presentation, relatedSlide);
    for (_Slide* slide : presentation->slides().all()) {
        const QString key = usedTemplateKey(slide);
        if (key.isEmpty())
            continue;
        // The key of this slide gives up its earlier place. With A, B, A and slide 3 given, the
        // list is A, B before it and B, A after it; a later A changes nothing.
        if (slide == related)
            keys->removeOne(key);
        if (!keys->contains(key))
            keys->append(key);
    }
    return S_OK;
}

HRESULT buildSlideDesignIndexes(_Presentation* presentation, _Slide* slide, QVariantMap* out)
{
    const Design* design = slide ? slide->design() : nullptr;
    if (!presentation || !design || !out)
        return E_FAIL;
    // One entry for each slide, -1 included, so that the place in the list is the slide's
    // position.
    QVariantList ofSlides;
    for (_Slide* other : presentation->slides().all())
        ofSlides.append(designPosition(other));
    QVariantList designs;
    const int count = presentation->designs().count();
    for (const _Master* master : presentation->designs().masters())
        designs.append(designEntry(*master->design(), count));
    // This index counts from 1, while "slideDesignIdxs" counts from 0: a slide with the second
    // design has 2 here and 1 there.
    out->insert(QStringLiteral("slide"), slideEntry(*slide, design->index()));
    out->insert(QStringLiteral("slideDesignIdxs"), ofSlides);
    out->insert(QStringLiteral("designs"), designs);
    return S_OK;
}

HRESULT buildSingleDesignIndexes(_Slide* slide, QVariantMap* out)
{
    const Design* design = slide ? slide->design() : nullptr;
    if (!design || !out)
        return E_FAIL;
    out->insert(QStringLiteral("slide"), slideEntry(*slide, 1));
    // The count of 1 lets designEntry() tell a blank template, which it holds back when there are
    // several designs.
    out->insert(QStringLiteral("designs"), QVariantList{designEntry(*design, 1)});
    return S_OK;
}

} // namespace BEAUTIFYDOCUMENT
