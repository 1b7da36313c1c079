/*
 * Lays the slide's tables, pictures and other objects into the boxes that the plan holds for them.
 * Composer::placeObjects picks a treatment by what was planned, then moves the shapes directly
 * before the design's copy in m_copies, so those copies have to be in the tree already.
 * dressTables needs no plan and treats tables where they stand. Both note the greatest height of a
 * fitted table under its shape's id.
 */
#include "service/composing/setting/composer.h"

#include "service/composing/setting/collagerecord.h"
#include "service/composing/setting/objects.h"
#include "service/composing/setting/turns.h"
#include "service/composing/tables/tables.h"
#include "service/matching/choice.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

// A row may eat up its padding.
double mostHeight(const TableFit& table)
{
    return table.total().height() + 2 * table.padding.height();
}

} // namespace

void Composer::placeObjects()
{
    std::optional<CollageRecord> collage;
    if (m_plan.collage)
        collage.emplace(*m_plan.collage, m_plan.objects,
                        isOneCollage(m_slide, m_content, m_reading)
                            ? collageIdOf(m_slide, m_content.shapes[m_reading.objects.first().shapes.first()])
                            : QString());
    for (const PlannedObject& planned : m_plan.objects) {
        const SlideObject& object = m_reading.objects[planned.object];
        const SlideShape& first = m_content.shapes[object.shapes.first()];
        const pugi::xml_node place = m_copies.value(planned.place.shape);
        // Read before the shape is reframed. What tagsOfFrame reads after putInFrame is inserted
        // on top and replaces equal keys.
        QMap<QString, QString> record = collage ? collage->tagsFor(first) : QMap<QString, QString>();
        if (planned.table) {
            layTable(first.node, planned.box.topLeft(), *planned.table);
            // In the deck's own look, a table for which isDressed holds keeps its look and gets
            // anchorCells instead of a new dress.
            if (m_isOwn && isDressed(first.node, m_former, m_inks))
                anchorCells(first.node);
            else
                dressTable(first.node, m_work.tableLook, m_former, m_inks);
            if (m_isOwn && !m_work.tableLook.model)
                openColumns(first.node);
            m_heights.insert(idOf(first.node), mostHeight(*planned.table));
        } else if (m_plan.collage || takesTurns()) {
            putInFrame(first, planned.box,
                       planned.isWhole     ? InFrame::Whole
                       : planned.isCropped ? InFrame::Cropped
                                           : InFrame::AsItIs,
                       m_work.subjects.value(object.shapes.first()));
            if (m_plan.collage)
                record.insert(CollageRecord::tagsOfFrame(first));
            else if (planned.isCropped)
                takeOutline(first, place);
            else
                coverFrame(first.node, planned.place.box);
        } else if (planned.isCropped) {
            cropInto(first, planned.box, m_work.subjects.value(object.shapes.first()));
            takeOutline(first, place);
        } else {
            // Judged on the ground at the planned box, since the object still stands at its former
            // one.
            if (!m_isOwn)
                keepLegible(m_slide, m_content, object, m_former, m_inks, m_inks.groundOf(planned.box));
            moveObject(m_slide, m_content, object, planned.box);
        }
        if (kindOf(m_content, object) == Kind::Picture) {
            // Later inserts win: the place's tags, then the unit's, then the collage's. withTagsOf
            // then drops the picture's former tags with our prefix.
            QMap<QString, QString> tags = m_slide.tags(applicationPart(place));
            tags.insert(m_work.design.unitTags(planned.place));
            tags.insert(record);
            m_slide.setTags(applicationPart(first.node), withTagsOf(m_slide.tags(applicationPart(first.node)), tags));
        }
        // Each shape goes directly before the place's copy, so they keep their order among
        // themselves, and the copy can be removed afterwards.
        for (const int shape : object.shapes)
            tree().insert_move_before(m_content.shapes[shape].node, place);
        if (takesTurns()) { // with a new number it leaves its former effects behind
            set(identityOf(first.node), "id", ++m_lastId);
            m_turns += m_lastId;
        }
    }
}

Heights dressTables(SlideFile& slide, const Composition& composition, const Stage& stage)
{
    const SlideContent& content = composition.content;
    const Inks inks(Theme(slide), content.size, composition.bare);
    Measure measure;
    Heights heights;
    for (const SlideObject& object : composition.reading.objects) {
        const SlideShape& table = content.shapes[object.shapes.first()];
        // Only the part on the page counts: on a page 960 wide, a table from 900 to 1000 has 60 to
        // fit into.
        const QRectF room = table.box & QRectF({}, content.size);
        // Without a fit the table keeps its measures and gets no entry in the result, but it is
        // dressed all the same.
        if (const auto fit = fitTable(
                table, {room.size(), stage.ofCells(), content.scale(), stage.caution, stage.keepsFacesOfCells(), true},
                measure)) {
            layTable(table.node, room.topLeft(), *fit);
            heights.insert(idOf(table.node), mostHeight(*fit));
        }
        dressTable(table.node, composition.tableLook, inks.theme(), inks);
    }
    return heights;
}
