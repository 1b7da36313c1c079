// Slides that are laid into layouts of a design.
#pragma once

#include "zenpando/beautify/apply/layout/arrangement.h"
#include "zenpando/beautify/apply/layout/content_room.h"
#include "zenpando/beautify/apply/layout/layout_check.h"
#include "zenpando/beautify/apply/layout/layouts_test.h"
#include "zenpando/beautify/apply/layout/shape_replacement.h"
#include "zenpando/beautify/apply/layout/unit_objects.h"
#include "zenpando/document/base/documentopenhelper.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/online/matching/kxmatchrunner.h"
#include "zenpando/online/matching/kxrecognizerunner.h"
#include "zenpando/online/runners_test.h"
#include "zenpando/web/utils/kmatchtemplateinfo.h"
#include "zenpando/web/utils/signing.h"

#include "host/animation/timeline.h"
#include "host/document/fillformat.h"
#include "host/document/pagesetup.h"
#include "host/document/pictureformat.h"
#include "host/document/table.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/text/textlayout.h"

#include <QBuffer>
#include <QPainter>

using namespace BEAUTIFYDOCUMENT;

using Layouts = HostFixture;

// Pairs are written as strings such as "a*1" and are looked up on the given slide, so its units
// must have been read before. The default choice lays the slide with nothing asked for beyond the
// pairs.
inline HRESULT lay(_Slide& slide, const Deck& design, const QStringList& pairs, const LayoutChoice& choice = {})
{
    return applyIntelligentLayout(&slide.presentation(), slide.index(),
                                  {cachedFile(design), {}, {}, pairsOf(slide, pairs)}, choice);
}

// Two headings with their points in one placeholder, read as two items.
struct Garden {
    // The body holds five paragraphs, counted from 0, and the ranges include both ends: heading 0
    // with points 1 to 2, then heading 3 with point 4. Whoever changes the text must change these
    // ranges with it.
    Garden()
    {
        addTextSlide(made, "The year", "Spring|\tSow the beans early|\tWater|Autumn|\tReap");
        body = &made.shape(1, 2);
        reading = readingOf(slide(), {{"a", "1", &made.shape(1, 1)},
                                      {"l_h_a", "1_1_1", body, paragraphRanges(*body, 0, 0)},
                                      {"l_h_f", "1_1_1", body, paragraphRanges(*body, 1, 2)},
                                      {"l_h_a", "1_2_1", body, paragraphRanges(*body, 3, 3)},
                                      {"l_h_f", "1_2_1", body, paragraphRanges(*body, 4, 4)}});
    }
    _Slide& slide() const { return made.on(1); }

    // The body points into this deck, and members go in reverse order, so the deck outlives the
    // reading that was made from its shapes.
    Deck made = deck();
    Shape* body;
    RecognitionStore reading;
    // Each entry joins the type and the id of a unit in the reading above, so the two lists must
    // be changed together.
    QStringList pairs{"a*1", "l_h_a*1_1_1", "l_h_f*1_1_1", "l_h_a*1_2_1", "l_h_f*1_2_1"};
};

// Sends the slide to the recognizer, waits, and stores what came back as the slide's recognition.
// A failed wait marks the test as failed but doesn't end it, so the loading still runs. The whole
// answer is returned for further checks.
inline QJsonObject readByService(_Slide& slide)
{
    Asked<KxRecognizeRunner> recognise;
    recognise.request("multibeautify", network(), &slide.presentation(), &slide, "r0");
    EXPECT_TRUE(recognise.wait());
    loadSlideRecData(&slide, recognise.data().toArray());
    return recognise.answer;
}
