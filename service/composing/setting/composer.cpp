/*
 * Takes a slide through the steps of a design, in an order that matters since they all change the
 * same file. Shapes are freed from their layout and marks are gathered while the former master is
 * still there. Then come the look, the design's shapes, texts and objects, and at last what
 * surrounds them. With the slide's own look, the steps for master, footers and marks have nothing
 * to bring over.
 */
#include "service/composing/setting/composer.h"

#include "service/composing/setting/looks.h"
#include "service/composing/setting/turns.h"
#include "service/matching/choice.h"
#include "service/package/inheritance.h"

Composer::Composer(SlideFile& slide, const Composition& composition, const Plan& plan)
    : m_slide(slide)
    , m_work(composition)
    , m_content(composition.content)
    , m_reading(composition.reading)
    , m_plan(plan)
    , m_isOwn(isForOwnLook(composition.design))
    , m_former(slide)
    , m_inks(m_isOwn ? m_former : Theme(composition.designFile), m_content.size, composition.bare)
    , m_lastId(slide.lastShapeId())
{
    if (m_isOwn)
        m_inks.takeColoursOf(m_content);
}

Heights Composer::run()
{
    freeFromLayout();
    // Has to come before takeLook, which replaces the master behind the slide.
    const QVector<Logo> logos = m_isOwn ? QVector<Logo>() : logosBehind(m_slide);
    const QVector<RunningLine> lines = m_isOwn ? QVector<RunningLine>() : linesBehind(m_slide);
    if (!m_isOwn)
        takeLook();
    takeShapes();
    writeNumerals();
    writeTexts();
    placeObjects();
    if (!m_isOwn) {
        placeFooters();
        keepFixedWordsLegible();
    }
    // Lines and logos share this room, and the lines are placed first.
    LogoRoom room = roomForMarks();
    placeLines(lines, room);
    placeLogos(logos, room);
    removeWhatIsLeft();
    markSlide();
    passEffects(m_slide.root(m_slide.slide()), m_heirs);
    if (!m_turns.isEmpty())
        letTakeTurns(m_slide.root(m_slide.slide()), m_turns, m_work.design.variant);
    m_slide.removeUnused();
    return m_heights;
}

void Composer::takeLook()
{
    // The map is copied in and back out, so that compositions sharing it know which masters are
    // already adopted.
    if (m_work.masters)
        m_adopted = *m_work.masters;
    takeMaster(m_slide, m_work.designFile, m_adopted);
    if (m_work.masters)
        *m_work.masters = m_adopted;
}

void Composer::freeFromLayout()
{
    // When the look stays, only the objects' shapes need freeing.
    QVector<int> shapes = m_isOwn ? QVector<int>() : m_reading.fixed + m_reading.grounds;
    for (const SlideObject& object : m_reading.objects)
        shapes += object.shapes;
    for (const int shape : qAsConst(shapes))
        Inheritance(m_slide, m_content.shapes[shape].node).standAlone(m_isOwn);
}

Heights compose(SlideFile& slide, const Composition& composition, const Plan& plan)
{
    return Composer(slide, composition, plan).run();
}
