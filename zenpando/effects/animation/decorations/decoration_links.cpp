/*
 * Keeps the two-way links between a shape and its decorations in tags, as lists of shape ids split
 * by semicolons. linkDecorations writes both sides; the lookups then go by the decoration's side,
 * while the tag on the decorated shape serves as a quick mark that it has any. The rest shows,
 * hides or moves the decorations found and reads or writes shape text.
 */
#include "zenpando/effects/animation/decorations/decoration_links.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

QStringList idsIn(const QString& list)
{
    return list.split(QLatin1Char(';'), Qt::SkipEmptyParts);
}

QString tagOf(const Shape& shape, const QString& name)
{
    // Reading changes nothing, so the cast is harmless here. Callers take an empty value to mean
    // that the tag isn't there.
    return const_cast<Shape&>(shape).tags().value(name);
}

bool isDecoration(const Shape& shape)
{
    return isSingleCharString(tagOf(shape, TagKey::unitSubType), QLatin1Char('f'));
}

} // namespace

bool isSingleCharString(const QString& text, QChar character)
{
    // The size has to be tested first: front() must not be called on an empty string.
    return text.size() == 1 && text.front() == character;
}

bool isDecoratedShape(drawing::AbstractShape* shape)
{
    const Shape* api = getApiShape(shape);
    return api && !tagOf(*api, TagKey::decorateShapeId).isEmpty();
}

DrawingShapes findDecorations(_Slide* slide, drawing::AbstractShape* decorated)
{
    const Shape* api = getApiShape(decorated);
    DrawingShapes found;
    if (!slide || !api || api->id() < 1)
        return found;
    const QString id = QString::number(api->id());
    // Ids are compared as whole list entries, so shape 12 is found in "12;40" but not in "112".
    for (Shape* shape : slide->shapes().range())
        if (shape != api && isDecoration(*shape) && idsIn(tagOf(*shape, TagKey::decorationTargets)).contains(id))
            found.push_back(&shape->drawing());
    return found;
}

DrawingShapes decorationTargets(drawing::AbstractShape* decoration)
{
    const Shape* api = getApiShape(decoration);
    DrawingShapes targets;
    if (!api || api->isFree())
        return targets;
    // An id whose shape is no longer found is passed over, and "7;7" yields shape 7 once.
    for (const QString& id : idsIn(tagOf(*api, TagKey::decorationTargets)))
        if (Shape* target = api->page().shapes().findById(id.toInt()); target && target != api)
            if (std::find(targets.begin(), targets.end(), &target->drawing()) == targets.end())
                targets.push_back(&target->drawing());
    return targets;
}

HRESULT linkDecorations(drawing::AbstractShape* decorated, const DrawingShapes& decorations)
{
    Shape* target = getApiShape(decorated);
    if (!target || target->id() < 1)
        return E_FAIL;
    QStringList ids;
    for (drawing::AbstractShape* decoration : decorations) {
        Shape* api = getApiShape(decoration);
        if (!api || api->id() < 1)
            continue;
        if (const HRESULT code = api->tags().add(TagKey::decorationTargets, QString::number(target->id())); failed(code))
            return code;
        ids.append(QString::number(api->id()));
    }
    // Comes last, so a failure above leaves the mark as it was. Linking 8 and 9 to shape 7 gives
    // each of them "7" and the shape "8;9"; with nothing linked the value is empty and
    // isDecoratedShape says no.
    return target->tags().add(TagKey::decorateShapeId, ids.join(QLatin1Char(';')));
}

HRESULT setDecorationsState(_Slide* slide, drawing::AbstractShape* decorated, bool visible, const QRectF& frame)
{
    const Shape* api = getApiShape(decorated);
    if (!slide || !api || api->id() < 1)
        return E_FAIL;
    return applyDecorationsState(findDecorations(slide, decorated), visible, frame);
}

HRESULT applyDecorationsState(const DrawingShapes& decorations, bool visible, const QRectF& frame)
{
    for (drawing::AbstractShape* decoration : decorations) {
        if (!decoration || decoration->isFree())
            continue;
        if (!frame.isEmpty())
            decoration->frame().setAnchorRectangle(frame);
        decoration->setVisibleSelf(visible);
    }
    return S_OK;
}

HRESULT readShapeText(drawing::AbstractShape* shape, QString* out, bool presetFallback)
{
    Shape* api = getApiShape(shape);
    if (!api || !out || api->textFrame().isNull())
        return E_FAIL;
    *out = api->textFrame().textRange().text();
    if (out->isEmpty() && presetFallback)
        *out = api->tags().value(TagKey::unitPresetText);
    return S_OK;
}

HRESULT writeShapeText(drawing::AbstractShape* shape, const QString& text)
{
    Shape* api = getApiShape(shape);
    if (!api || api->textFrame().isNull())
        return E_FAIL;
    // replace() works in place, hence the copy. "a\nb" is stored as "a\rb", the form readShapeText
    // returns, so that texts can be compared.
    return api->textFrame().textRange().setText(QString(text).replace(QLatin1Char('\n'), QLatin1Char('\r')));
}
