/*
 * Groups the short texts of a page by their type, joins neighbours within each group from left to
 * right and, if a join succeeded, identifies the page anew. The subclasses decide which texts are
 * pieces; merge does the rest alike for both. The groups hold copies of the shape records, so
 * widening one after a join does not touch the page's own records.
 */
#include "zenpando/theme/template/pages/textpieces.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/identify/model/text_measures.h"
#include "zenpando/document/base/geometry.h"

#include <algorithm>

using namespace identify::diagram;

namespace theme_template
{

namespace
{

using PieceGroup = std::vector<OriginalShape>;

void addToPieceGroup(const OriginalShape& piece, std::vector<PieceGroup>& groups)
{
    constexpr float hugeType = 80;
    const auto fits = std::find_if(groups.rbegin(), groups.rend(), [&](const PieceGroup& group) {
        const OriginalShape& first = group.front();
        // A group is judged by its first piece. From 80 points on, sizes may differ: 96 and 120 go
        // together, 60 and 96 do not.
        return (first.fontSize == piece.fontSize && first.fontFlag == piece.fontFlag) ||
               std::min(first.fontSize, piece.fontSize) >= hugeType;
    });
    if (fits == groups.rend())
        groups.push_back({piece});
    else
        fits->push_back(piece);
}

bool needsBlankBetween(QChar last, QChar first)
{
    const auto isOfSpacedScript = [](QChar c) { return !c.isSpace() && c.unicode() < 0x2E80; };
    // "Our" and "Year" get a blank; "目" and "录" do not, nor do "20" and "24", so a year stays
    // whole.
    return isOfSpacedScript(last) && isOfSpacedScript(first) && !(last.isDigit() && first.isDigit());
}

HRESULT appendText(text::TextBody& body, const text::TextBody& source)
{
    HRESULT code = S_OK;
    for (int number = 0; succeeded(code) && number < source.paragraphCount(); ++number) {
        const text::TextSpan paragraph = source.paragraph(number);
        if (paragraph.length < 2)
            continue;
        // Text goes in before the body's closing character. "Our" with it is 4 long: the blank is
        // inserted at 3, then "Year" at 4. The closing character of the copied paragraph is left
        // out, so the pieces stay on one line.
        if (body.length() > 1 &&
            needsBlankBetween(body.text().at(body.length() - 2), source.text().at(paragraph.start)))
            code = body.insert(body.length() - 1, QStringLiteral(" "));
        if (succeeded(code))
            code = body.insertCopy(body.length() - 1, source, {paragraph.start, paragraph.length - 1});
    }
    return code;
}

HRESULT join(_Slide& slide, OriginalShape& first, const OriginalShape& second)
{
    Shape* kept = slide.shapes().findById(first.id);
    Shape* gone = slide.shapes().findById(second.id);
    // Fails before anything is touched, so both pieces stay as they are.
    if (!kept || !gone || !kept->drawing().textBody() || !gone->drawing().textBody())
        return E_FAIL;
    return slide.presentation().transactionTool().change([&] {
        QRectF frame = kept->frame();
        frame.setRight(std::max(frame.right(), gone->frame().right()));
        // The copy must grow too, as the gap to the next piece is measured from it: 100 to 220 and
        // 165 to 285 become 100 to 285.
        first.rect.setRight(std::max(first.rect.right(), second.rect.right()));
        HRESULT code = kept->setFrame(frame);
        if (succeeded(code))
            code = appendText(*kept->drawing().textBody(), *gone->drawing().textBody());
        return failed(code) ? code : gone->remove();
    });
}

bool mergePieceGroup(_Slide& slide, PieceGroup& group)
{
    constexpr double widestGap = 32;
    constexpr float smallestType = 32;
    std::ranges::stable_sort(group, {},
                             [](const auto& piece) { return std::pair(piece.rect.left(), piece.rect.top()); });

    const size_t before = group.size();
    // After a join i stays, so that the longer piece meets its next neighbour; otherwise the loop
    // moves on.
    for (size_t i = 0; i + 1 < group.size();) {
        const bool areNeighbours = BEAUTIFYDOCUMENT::gapBetween(group[i].rect, group[i + 1].rect) <= widestGap &&
                                   group[i].fontSize >= smallestType;
        // Of centred lines the longer one begins further left, wherever it stands.
        if (areNeighbours && group[i + 1].rect.bottom() < group[i].rect.center().y())
            std::swap(group[i], group[i + 1]);
        if (areNeighbours && succeeded(join(slide, group[i], group[i + 1])))
            group.erase(group.begin() + int(i) + 1);
        else
            ++i;
    }
    return group.size() < before;
}

} // namespace

HRESULT TextPieces::merge(PageRecord& page, bool* changed) const
{
    std::vector<PieceGroup> otherGroups;
    std::vector<PieceGroup> asciiGroups;
    // Mostly ASCII texts are grouped apart, so an English line is not joined to a Chinese one of
    // the same size.
    for (const OriginalShape* entry : textEntries(page))
        if (entry->role.isEmpty() && isPiece(entry->text))
            addToPieceGroup(*entry, isMostlyAscii(entry->text) ? asciiGroups : otherGroups);

    bool hasJoined = false;
    for (std::vector<PieceGroup>* groups : {&otherGroups, &asciiGroups})
        for (PieceGroup& group : *groups)
            hasJoined |= mergePieceGroup(*page.slide, group);
    // The flag is left untouched here, so it must be false before the call to mean anything after
    // it.
    if (!hasJoined)
        return S_OK;

    if (changed)
        *changed = true;
    // The old snapshot still lists the removed shapes. The identification must be cleared before
    // identifyPage, which keeps its old result on a page already identified.
    page.snapshot = std::make_unique<SlideTagSnapshot>(*page.slide);
    clearPageIdentification(page);
    identifyPage(page);
    return S_OK;
}

bool TitleTextPieces::isPiece(const QString& text) const
{
    constexpr int longestPiece = 12;
    return !text.isEmpty() && text.size() <= longestPiece;
}

bool ContentsTextPieces::isPiece(const QString& text) const
{
    return text == QStringLiteral("目") || text == QStringLiteral("录");
}

std::unique_ptr<TextPieces> createTextPieces(const QString& kind)
{
    if (kind == QLatin1String("title"))
        return std::make_unique<TitleTextPieces>();
    if (kind == QLatin1String("contents"))
        return std::make_unique<ContentsTextPieces>();
    return nullptr;
}

} // namespace theme_template
