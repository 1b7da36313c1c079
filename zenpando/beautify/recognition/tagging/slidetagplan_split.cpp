#include "zenpando/beautify/recognition/tagging/slidetagplan.h"

#include "zenpando/beautify/recognition/answers/page_nodes.h"
#include "zenpando/beautify/recognition/tagging/text_splitting.h"
#include "zenpando/document/description/shapejsonexporter.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

using namespace beautify_common_data;

namespace beautify_ai_recognize
{

namespace
{

struct Users {
    std::vector<Span*> spans; // that may get a box of their own
    bool hasOthers = false;   // that stay: entries of outlines, texts of several shapes
};

std::map<int, Users> collectUsers(const Page& page)
{
    std::map<int, Users> users;
    for (const NodePtr& child : page.children()) {
        const auto add = [&](TreeNodeBase& node) {
            auto* span = dynamic_cast<Span*>(&node);
            if (!span || span->nodeType() == NodeType::Year)
                return;
            const QStringList guids = guidsOf(*span);
            for (const QString& guid : guids) {
                if (guids.size() == 1 && child->nodeType() != NodeType::OutLine)
                    users[guid.toInt()].spans.push_back(span);
                else
                    users[guid.toInt()].hasOthers = true;
            }
        };
        add(*child);
        visitDescendants(*child, add);
    }
    return users;
}

// Where the spans' lines stand; none when one of them isn't there.
std::vector<text::TextSpan> piecesOf(const std::vector<Span*>& spans, const QString& whole)
{
    std::vector<ShapeJsonExporter::Line> lines = ShapeJsonExporter::linesOf(whole);
    std::erase_if(lines, [](const auto& line) { return line.text.trimmed().isEmpty(); });
    std::vector<text::TextSpan> pieces;
    for (const Span* span : spans) {
        const QStringList own = span->text.split(QChar::CarriageReturn, Qt::SkipEmptyParts);
        const auto found = std::ranges::search(
            lines, own, [](const auto& line, const QString& words) { return line.text.trimmed() == words; });
        if (found.empty())
            return {};
        pieces.push_back({found.front().start, found.back().start + found.back().text.size() - found.front().start});
        lines.erase(found.begin(), found.end());
    }
    return pieces;
}

bool moveOut(Shape& shape, const std::vector<Span*>& spans, const std::vector<text::TextSpan>& pieces)
{
    const std::vector<Shape*> copies = splitTextShape(shape, pieces);
    for (size_t i = 0; i < copies.size(); ++i) {
        spans[i]->shapeGuid = QString::number(copies[i]->id());
        spans[i]->shapeGuids.clear();
    }
    return !copies.empty();
}

void splitAmong(Shape& shape, const Users& users)
{
    const std::vector<text::TextSpan> pieces =
        piecesOf(users.spans, BEAUTIFYDOCUMENT::getShapeTextRange(&shape).text());
    if (pieces.empty())
        return;
    if (!users.hasOthers) {
        // The last one keeps the box; a placeholder stays with the first, for whom it was meant.
        const auto keeper = shape.isPlaceholder() ? 0 : std::ptrdiff_t(pieces.size()) - 1;
        const auto others = [&](auto all) {
            all.erase(all.begin() + keeper);
            return all;
        };
        if (moveOut(shape, others(users.spans), others(pieces)))
            return;
    }
    moveOut(shape, users.spans, pieces);
}

// On a cover, what stands in one box below the title: places of their own would give equal lines several sizes, and
// another order.
bool belongTogether(const Page& page, const Users& users)
{
    const bool hasTitle =
        std::ranges::any_of(users.spans, [](const Span* span) { return span->nodeType() == NodeType::Title; });
    return page.type == PageType::Title && !hasTitle;
}

} // namespace

void splitSharedTextShapes(_Slide& slide, Page& page)
{
    for (const auto& [id, users] : collectUsers(page))
        if (Shape* shape = slide.shapes().findById(id);
            shape && users.spans.size() + users.hasOthers > 1 && !belongTogether(page, users))
            splitAmong(*shape, users);
}

} // namespace beautify_ai_recognize
