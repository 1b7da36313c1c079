/*
 * Shrinks the notes below a lone table to letters that suit the table's and gives it the height
 * that this frees. The notes are tried as a copy, so an early return leaves the plan as it was.
 */
#include "service/matching/fitting/tablenote.h"

#include "service/matching/fitting/objectfit.h"

void keepNotesSmall(Plan& plan, const SlideContent& content, const Reading& reading, const Stage& stage,
                    TextFitter& fitter, Measure& measure)
{
    constexpr double air = 0.8; // around a note, of its letters' size
    if (!stage.isOwn() || plan.objects.size() != 1 || plan.texts.isEmpty() || !plan.objects.first().table)
        return;
    PlannedObject& table = plan.objects.first();
    const double cells = content.shapes[reading.objects.first().shapes.first()].cellSize;
    QVector<PlannedText> notes = plan.texts;
    QVector<PlannedText*> all;
    double users = cells;
    for (PlannedText& note : notes) {
        if (note.place.box.top() < table.place.box.bottom())
            return;
        users = std::max(users, fitter.usersFor(note));
        all += &note;
    }
    // With cells of 12 points, a note of 18 and a table set at 16, notes may have 24. The ratio is
    // never below 1, as users starts from cells.
    const double largest = table.table->size * (cells > 0 ? users / cells : 1);
    if (notes.first().size <= largest || !fitter.fit(all, largest))
        return;
    // The note with the least room to give decides, since all move down by the same amount.
    double spare = table.place.box.height();
    for (const PlannedText& note : qAsConst(notes))
        spare = std::min(spare, note.place.box.height() - note.height - air * note.size);
    spare = std::max(0.0, spare);
    for (PlannedText& note : notes)
        note.place.box.setTop(note.place.box.top() + spare);
    plan.texts = notes;
    plan.lowered = spare;
    table.place.box.setBottom(table.place.box.bottom() + spare);
    const auto larger = fitObject(content, reading, table.object, table.place, stage, measure);
    if (larger && larger->table->broken <= table.table->broken) {
        table = *larger;
        return;
    }
    // The letters stay as they are; 30 points over six rows make each 5 higher.
    for (double& height : table.table->heights)
        height += spare / table.table->heights.size();
    table.box.setBottom(table.box.bottom() + spare);
}
