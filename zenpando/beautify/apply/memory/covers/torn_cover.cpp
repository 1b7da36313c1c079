/*
 * Sends the words of a cover back to the places and look of its layout when the drawings that held
 * them together are gone. The constructor notes the art before the change, and only for words that
 * are out of line; takeLayout compares it with the art left afterwards, so one object has to live
 * through the change. Its edits form one step, which fails as a whole if one text can't follow.
 */
#include "zenpando/beautify/apply/memory/covers/torn_cover.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/covers/room_below_title.h"

#include "host/document/inheritedlook.h"
#include "host/document/layoutedits.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>
#include <cmath>

// All begin at one edge, or have one middle or end.
static bool areInLine(const CoverWords& words, double pageWidth)
{
    constexpr double near = 0.06; // of the page's width
    std::vector<std::pair<int, double>> lines;
    const std::vector<PlacedWords> places = words.places();
    for (size_t i = 0; i < places.size(); ++i) {
        const int alignment = words.texts()[i]->textFrame().textRange().paragraphFormat().alignment();
        lines.emplace_back(alignment, alignment == AlignCenter  ? places[i].center().x()
                                      : alignment == AlignRight ? places[i].right()
                                                                : places[i].left());
    }
    // With no words the list is empty and all_of is true without reading lines[0], so such a cover
    // counts as in line.
    return std::ranges::all_of(lines, [&](const auto& line) {
        return line.first == lines[0].first && std::abs(line.second - lines[0].second) < near * pageWidth;
    });
}

TornCover::TornCover(_Slide& slide)
{
    if (isCoverOfWords(slide) && !areInLine(CoverWords(slide), slide.size().width()))
        m_art = page_shares::ornamentsOn(slide, false);
}

// The places of a layout may be narrow for art beside them that this one hasn't.
static void widenInRoom(_Slide& slide)
{
    const CoverWords words(slide);
    for (Shape* text : words.texts()) {
        const std::vector<PlacedWords> before = words.places();
        const QRectF frame = text->frame();
        QRectF wide = frame;
        // Leaves the same margin on the right as on the left: a frame from 60 to 400 on a page 960
        // wide would end at 900.
        wide.setRight(slide.size().width() - frame.left());
        if (text->textFrame().textRange().paragraphFormat().alignment() != AlignLeft || wide.width() <= frame.width())
            continue;
        text->setFrame(wide);
        if (!words.isClear(before))
            text->setFrame(frame);
    }
}

bool TornCover::takeLayout(_Slide& slide) const
{
    if (m_art.edges == 0 || !page_shares::areOrnamentsLost(m_art, page_shares::ornamentsOn(slide, false)))
        return false;
    return succeeded(slide.presentation().transactionTool().change([&] {
        for (Shape* text : textsOfCover(slide))
            if (!text->placeholderSource() || failed(dropOwnLook(*text)) || failed(dropOwnFrame(*text)))
                return E_FAIL;
        // The frames must have come back from the layout first, or the old ones would be widened.
        widenInRoom(slide);
        shareRoomBelowTitle(slide);
        return S_OK;
    }));
}
