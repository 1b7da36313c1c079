/*
 * Keeps the shapes that an animation added to a text in step with it. When typing begins, they are
 * hidden and the text is noted; when it ends, they are shown and, depending on the slide's
 * animation class, renewed. When a transaction commits, stray copies are dropped first, then
 * echoes and letters are set onto their text again, and last, decorations that stood still while
 * their text moved are shifted, using the places noted at the transaction's start. m_isBusy keeps
 * these handlers from answering the changes they make themselves.
 */
#include "zenpando/effects/animation/decorations/kdecoratedemoanimation.h"

#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/ksceneevent.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/effects/animation/decorations/decoration_links.h"
#include "zenpando/effects/animation/decorations/letter_pieces.h"
#include "zenpando/effects/animation/engine/moves.h"
#include "zenpando/effects/animation/engine/sequence_classes.h"
#include "zenpando/effects/animation/engine/structure_codes.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"
#include "zenpando/effects/flashpicture/frames/frame_edits.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/runtime/language.h"

#include <QScopedValueRollback>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using namespace animation_class;

namespace
{

bool isTitle(drawing::AbstractShape& shape)
{
    return isTitleUnitType(KBeautifyShapeUnit(&shape.api()).unitType());
}

// What repeats the shape's text. Some may have got another animation than their slide, with other decorations: shadows.
DrawingShapes piecesOf(_Slide& slide, drawing::AbstractShape& shape, AnimationClass kind)
{
    // For Letters a piece must hold exactly one visible letter, for the other classes at least
    // one. A shape without a text body counts as zero and drops out either way.
    DrawingShapes pieces = findDecorations(&slide, &shape);
    std::erase_if(pieces, [&](drawing::AbstractShape* piece) {
        const text::TextBody* text = piece->textBody();
        const size_t letters = text ? visibleLetters(text->text()).size() : 0;
        return kind == Letters ? letters != 1 : letters == 0;
    });
    return pieces;
}

HRESULT removeShapes(const DrawingShapes& shapes)
{
    for (drawing::AbstractShape* shape : shapes)
        if (const HRESULT code = shape->api().remove(); failed(code))
            return code;
    return S_OK;
}

QString upkeepName()
{
    return ovrt::kCachedTr("zenpando_translate", "demo animation", "ZenPando_DemoAnimation");
}

// S_FALSE: all are there.
HRESULT moveTo(const DrawingShapes& shapes, const QRectF& frame)
{
    // Stays S_FALSE unless a shape really had to move, which lets followMovedShapesOf tell a
    // change from a mere look. The first failure ends the loop.
    HRESULT result = S_FALSE;
    for (drawing::AbstractShape* shape : shapes) {
        if (shape->frame().anchorRectangle() == frame)
            continue;
        result = shape->frame().setAnchorRectangle(frame);
        if (failed(result))
            return result;
    }
    return result;
}

int placeInSequence(const AnimationSequence& sequence, const AnimationEffect* effect)
{
    // The list is held in a variable so that both iterators belong to the same container. An
    // effect that isn't in it gives the number of effects, the place behind the last one.
    const AnimationEffects effects = sequence.effects();
    return int(std::find(effects.begin(), effects.end(), effect) - effects.begin());
}

} // namespace

KDecorateDemoAnimation* ZenPandoManager::getDecorateDemoAnimation()
{
    return service<KDecorateDemoAnimation>([] { return new KDecorateDemoAnimation; });
}

void ZenPandoInterface::onDecoratedShapeEdit(drawing::AbstractShape& shape, bool begins)
{
    if (KDecorateDemoAnimation* upkeep = ZenPandoManager::instance()->getDecorateDemoAnimation())
        upkeep->onDecoratedShapeEdit(shape, begins);
}

void ZenPandoInterface::removeDecorations(drawing::AbstractShape& shape)
{
    if (KDecorateDemoAnimation* upkeep = ZenPandoManager::instance()->getDecorateDemoAnimation())
        upkeep->removeDecorations(shape);
    removeFrameCompanions(shape);
}

void ZenPandoManager::startDecorationUpkeep()
{
    // Qt runs slots in the order in which they were connected, so pasted pieces are gone before
    // the other two look at the slide. followByDistance depends on what notePlaces stored at the
    // start of the same transaction. Call this once: a second call would connect every slot again.
    const KSceneEvent* steps = getSceneEvent();
    if (!steps)
        return;
    KDecorateDemoAnimation* upkeep = getDecorateDemoAnimation();
    connect(steps, &KSceneEvent::transactionCommit, upkeep, &KDecorateDemoAnimation::dropCopiedPieces);
    connect(steps, &KSceneEvent::transactionCommit, upkeep, &KDecorateDemoAnimation::followMovedShapes);
    connect(steps, &KSceneEvent::transactionStart, upkeep, &KDecorateDemoAnimation::notePlaces);
    connect(steps, &KSceneEvent::transactionCommit, upkeep, &KDecorateDemoAnimation::followByDistance);
}

void KDecorateDemoAnimation::removeDecorations(drawing::AbstractShape& shape)
{
    // findDecorations returns a list of its own, so removing the shapes doesn't disturb the search
    // through the slide.
    if (isDecoratedShape(&shape))
        removeShapes(findDecorations(querySlideInterface(&shape.api()), &shape));
}

void KDecorateDemoAnimation::onDecoratedShapeEdit(drawing::AbstractShape& shape, bool begins)
{
    _Slide* slide = querySlideInterface(&shape.api());
    if (m_isBusy || !slide || !isDecoratedShape(&shape))
        return;
    // Declared before the undo guard and therefore destroyed after it: whatever the guard sets off
    // when it ends still finds the flag set. Early returns reset it, too.
    const QScopedValueRollback<bool> busy(m_isBusy, true);
    const AnimationClass kind = animationClassOfStructureCode(slideAnimationType(slide));
    if (kind != WithShadow && kind != ColouredEchoes && kind != Letters && kind != Echoes && kind != Pen)
        return;
    // Done for all five classes, and for WithShadow it is all that happens. The others go on to
    // renew their decorations once typing has ended.
    setDecorationsState(slide, &shape, !begins);
    if (begins) {
        // refreshPenDecoration compares with this text, and whether it had visible letters decides
        // below how the decorations are looked up.
        readShapeText(&shape, &m_textAtStart, false);
        return;
    }

    // The user takes back his typing and this together.
    KUndoTransactionGuard step(shape.api().presentation().transactionTool(), upkeepName(),
                               KUndoTransactionGuard::JoinPrevious);
    // Those of an empty text are empty, too.
    const bool hadWords = !visibleLetters(m_textAtStart).empty();
    // renewLetters leaves one piece without a letter when a title is emptied. piecesOf would
    // filter that piece out, so after an empty start the plain search is used and the next typing
    // can build on it. A pen doesn't repeat the text and is never filtered.
    const DrawingShapes decorations =
        kind != Pen && hadWords ? piecesOf(*slide, shape, kind) : findDecorations(slide, &shape);
    HRESULT code = S_FALSE;
    if (kind == ColouredEchoes || kind == Echoes)
        code = renewEchoes(shape, decorations);
    else if (kind == Letters && isTitle(shape))
        code = renewLetters(*slide, shape, decorations);
    else if (kind == Pen && isTitle(shape))
        code = refreshPenDecoration(*slide, shape, decorations);
    step.setSuccess(succeeded(code));
}

// Copied pieces go on naming the former text, or a shape that has nothing to do with them. Copied alone they are what
// the user wanted.
void KDecorateDemoAnimation::dropCopiedPieces(const QString& step)
{
    _Slide* slide = m_isBusy || !bringsCopies(step) ? nullptr : getActiveViewSlide();
    // Relies on the copies being the selection when the transaction commits.
    const ShapeRange copies = slide ? getSelectionShapeRange() : ShapeRange();
    const auto isCopied = [&](drawing::AbstractShape* shape) {
        return std::find(copies.begin(), copies.end(), &shape->api()) != copies.end();
    };
    DrawingShapes texts;
    DrawingShapes pieces;
    // Say title 7 with letters 8 and 9 is pasted as 20, 21 and 22. Shapes 21 and 22 still name 7,
    // which isn't among the copies, so they are pieces; 20 still carries "8;9" but no shape names
    // 20, so it is a text. The pieces are removed and 20 loses its mark. If either list is empty,
    // nothing is touched.
    for (Shape* shape : copies) {
        if (isDecorationShape(&shape->drawing()) &&
            std::ranges::none_of(decorationTargets(&shape->drawing()), isCopied))
            pieces.push_back(&shape->drawing());
        else if (isDecoratedShape(&shape->drawing()) && findDecorations(slide, &shape->drawing()).empty())
            texts.push_back(&shape->drawing());
    }
    if (texts.empty() || pieces.empty())
        return;
    const QScopedValueRollback<bool> busy(m_isBusy, true);
    KUndoTransactionGuard guard(slide->presentation().transactionTool(), upkeepName(),
                                KUndoTransactionGuard::JoinPrevious);
    HRESULT code = removeShapes(pieces);
    for (drawing::AbstractShape* text : texts)
        if (succeeded(code))
            code = text->api().tags().remove(TagKey::decorateShapeId);
    guard.setSuccess(succeeded(code));
}

void KDecorateDemoAnimation::followMovedShapes()
{
    _Presentation* presentation = m_isBusy ? nullptr : getActivePresentation();
    if (!presentation)
        return;
    // Held over all slides, since each of them gets an undo step of its own.
    const QScopedValueRollback<bool> busy(m_isBusy, true);
    for (_Slide* slide : presentation->slides().range())
        followMovedShapesOf(*slide);
}

void KDecorateDemoAnimation::followMovedShapesOf(_Slide& slide)
{
    const AnimationClass kind = animationClassOfStructureCode(slideAnimationType(&slide));
    if (kind != ColouredEchoes && kind != Letters && kind != Echoes)
        return;
    KUndoTransactionGuard step(slide.presentation().transactionTool(), upkeepName(),
                               KUndoTransactionGuard::JoinPrevious);
    HRESULT result = S_FALSE;
    for (Shape* shape : slide.shapes().range()) {
        // renewLetters can remove shapes while this loop runs, so isFree() is asked before
        // anything else.
        if (shape->isFree() || !isDecoratedShape(&shape->drawing()))
            continue;
        const DrawingShapes decorations = piecesOf(slide, shape->drawing(), kind);
        if (decorations.empty() || !decorations.front()->isVisibleSelf()) // it is being typed in
            continue;
        HRESULT code = S_FALSE;
        // Echoes take the whole frame of their text. Letters that still spell the text are only
        // placed anew; if they differ, they are made again, but for titles alone.
        if (kind != Letters)
            code = moveTo(decorations, shape->drawing().frame().anchorRectangle());
        else if (showLettersOf(decorations, shape->drawing()))
            code = placeCharacterCopies(shape->drawing(), decorations);
        else if (isTitle(shape->drawing()))
            code = renewLetters(slide, shape->drawing(), decorations);
        // The first failure is kept, and S_FALSE never hides an earlier success: S_OK followed by
        // S_FALSE stays S_OK.
        result = failed(result) || code == S_FALSE ? result : code;
    }
    step.setSuccess(succeeded(result));
}

std::vector<KDecorateDemoAnimation::Place> KDecorateDemoAnimation::placesOn(_Slide& slide)
{
    std::vector<Place> places;
    for (Shape* shape : slide.shapes().range()) {
        if (!isDecorationShape(&shape->drawing()) || !shape->drawing().isVisibleSelf())
            continue;
        // The union of all targets, so a decoration that belongs to several shapes follows them as
        // a group. Entries are made just for a union that isn't empty, hence each has at least one
        // target, which followByDistance counts on when it calls front().
        QRectF decorated;
        for (const drawing::AbstractShape* target : decorationTargets(&shape->drawing()))
            decorated |= target->api().frame();
        if (!decorated.isEmpty())
            places.push_back({shape->id(), shape->frame(), decorated});
    }
    return places;
}

void KDecorateDemoAnimation::notePlaces()
{
    // Transactions started by the upkeep itself must not replace the places noted for the user's.
    if (m_isBusy)
        return;
    _Slide* slide = getActiveViewSlide();
    m_notedSlide = slide ? slide->id() : 0;
    m_places = slide ? placesOn(*slide) : std::vector<Place>();
}

void KDecorateDemoAnimation::followByDistance()
{
    if (m_isBusy || m_places.empty())
        return;
    // Emptied at once, even if the checks below give up: a note serves one commit and must not be
    // measured against a later one.
    const std::vector<Place> former = std::exchange(m_places, {});
    _Slide* slide = getActiveViewSlide();
    if (!slide || slide->id() != m_notedSlide)
        return;
    const QScopedValueRollback<bool> busy(m_isBusy, true);
    std::vector<std::pair<Shape*, QPointF>> moves;
    for (const Place& now : placesOn(*slide)) {
        const auto before = std::ranges::find(former, now.decoration, &Place::decoration);
        // A decoration whose own frame has changed was moved already, perhaps together with its
        // text, and would go twice the way. If the text has stayed where it was, there is nothing
        // to follow.
        if (before == former.end() || before->own != now.own || before->decorated == now.decorated)
            continue;
        // They stand on the lower edge.
        const QPointF way(now.decorated.center().x() - before->decorated.center().x(),
                          now.decorated.bottom() - before->decorated.bottom());
        moves.emplace_back(slide->shapes().findById(now.decoration), way);
    }
    if (moves.empty())
        return;
    KUndoTransactionGuard step(slide->presentation().transactionTool(), upkeepName(),
                               KUndoTransactionGuard::JoinPrevious);
    HRESULT code = S_OK;
    const QRectF page(QPointF(), slide->size());
    for (const auto& [shape, way] : moves) {
        // A pen waits outside and comes along its path.
        drawing::AbstractShape* text = decorationTargets(&shape->drawing()).front();
        // A decoration wholly off the page gets a new path instead of a new place. If no path can
        // be built, it is shifted like the others.
        const bool isPen =
            !page.intersects(shape->frame()) && succeeded(buildTextLinePenPath(slide, text, &shape->drawing()));
        if (succeeded(code) && !isPen)
            code = shape->setFrame(shape->frame().translated(way));
    }
    step.setSuccess(succeeded(code));
}

HRESULT KDecorateDemoAnimation::renewEchoes(drawing::AbstractShape& shape, const DrawingShapes& echoes)
{
    QString text;
    HRESULT result = S_FALSE;
    if (const HRESULT code = readShapeText(&shape, &text, false); failed(code))
        return code;
    for (drawing::AbstractShape* echo : echoes) {
        QString old;
        readShapeText(echo, &old, false);
        const QRectF frame = shape.frame().anchorRectangle();
        // Echoes that already read the same are left alone, so an edit without a change returns
        // S_FALSE.
        if (old == text)
            continue;
        HRESULT code = writeShapeText(echo, text);
        // Set after the text, so that the frame of the shape has the last word on the size of the
        // echo.
        if (succeeded(code))
            code = echo->frame().setAnchorRectangle(frame);
        if (failed(code))
            return code;
        result = S_OK;
    }
    return result;
}

// The new letters do what the old ones did, at the same point of the slide's animation.
HRESULT KDecorateDemoAnimation::renewLetters(_Slide& slide, drawing::AbstractShape& title, const DrawingShapes& pieces)
{
    if (pieces.empty() || showLettersOf(pieces, title))
        return S_FALSE;
    // The first piece stands for all: its effects are the ones that every new letter gets.
    drawing::AbstractShape* model = pieces.front();
    const DrawingShapes others(pieces.begin() + 1, pieces.end());
    if (visibleLetters(title.api().textFrame().textRange().text()).empty()) {
        // One stays without its letter: it keeps the effects for what the user writes next.
        HRESULT code = removeShapes(others);
        if (succeeded(code))
            code = model->textBody()->setText({});
        // Links the title anew to this one piece, as the list in its tag still names those just
        // removed.
        return failed(code) ? code : linkDecorations(&title, {model});
    }

    AnimationSequence sequence = getOrCreateSlideAnimationRoot(&slide);
    const AnimationEffects old = listShapeEffects(&slide, model);
    // Without old effects nothing is copied and the place goes unused.
    int place = old.empty() ? sequence.count() : placeInSequence(sequence, old.front());
    HRESULT code = createCharacterCopies(title, [&](drawing::AbstractShape& piece) {
        HRESULT copied = old.empty() ? S_OK : copyShapeEffects(&slide, &slide, model, &piece, false);
        // Copies arrive at the end of the sequence and are moved forward one by one. With 5
        // effects, 2 of them the model's from place 1 on, the count becomes 7: the copy at 5 goes
        // to 1, then the one at 6 to 2. The place runs on across pieces, so the next letter starts
        // at 3 and the letters keep their order.
        for (size_t i = 0; succeeded(copied) && i < old.size(); ++i, ++place)
            copied = sequence.move(sequence.count() - int(old.size() - i), place);
        return copied;
    });
    // The old pieces go last, because the model's effects are copied for each new letter. If
    // making the letters fails, they stay.
    return failed(code) ? code : removeShapes(pieces);
}

HRESULT KDecorateDemoAnimation::refreshPenDecoration(_Slide& slide, drawing::AbstractShape& title,
                                                     const DrawingShapes& pens)
{
    QString text;
    // The path is drawn anew just for a single pen and a text that differs from the one noted when
    // typing began.
    if (pens.size() != 1 || failed(readShapeText(&title, &text, false)) || text == m_textAtStart)
        return S_FALSE;
    return buildTextLinePenPath(&slide, &title, pens.front());
}
