/*
 * Fits comment parts that came along with a copied slide into the presentation where they now
 * stand. Authors are matched first when the two presentations differ, since the numbering that
 * follows groups comments by the author ids written there. Comments of the older form, known by
 * their p:cmLst root, then get numbers that are free for their author, while threads get new ids
 * and the id of their new slide.
 */
#include "host/document/comments.h"

#include "host/document/presentation.h"
#include "host/document/relationtypes.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"

#include <QUuid>

#include <map>

namespace comments
{

namespace
{

using package::Journal;
using package::Part;

bool hasNumbers(const Part& comments)
{
    return std::string_view(comments.root().name()) == "p:cmLst";
}

const QString& authorsRelation(const Part& comments)
{
    return hasNumbers(comments) ? relation::commentAuthors : relation::authors;
}

Part* authorsOf(const _Presentation& presentation, const Part& comments)
{
    const QString& relation = authorsRelation(comments);
    // The list is looked up by the last segment of the relationship's type, its slash included.
    return presentation.package().mainPart()->firstTarget(relation.mid(relation.lastIndexOf('/')));
}

// Comments, replies, and the mentions of what they reply to.
std::vector<pugi::xml_node> signedIn(const Part& comments)
{
    return package::findAll(comments.root(), [](pugi::xml_node node) { return bool(node.attribute("authorId")); });
}

// Comments name their authors by ids. Those of the older form are numbers that each presentation gives out itself.
void adoptAuthors(const _Presentation& source, _Presentation& target, const Part& comments)
{
    Part* sourceAuthors = authorsOf(source, comments);
    if (!sourceAuthors)
        return;
    Journal& journal = target.journal();
    Part* own = authorsOf(target, comments);
    if (!own) {
        // Without a list of its own the target takes the source's as a whole, and the loop below
        // then finds the authors in that copy.
        QHash<const Part*, Part*> map;
        own = &journal.copyPart(*sourceAuthors, map);
        journal.addRelationship(*target.package().mainPart(), authorsRelation(comments), *own);
    }
    // Numeric ids of two presentations can clash, so older authors are matched by name, and two of
    // the same name become one. The newer ids are kept as they are.
    const char* key = hasNumbers(comments) ? "name" : "id";
    for (const pugi::xml_node comment : signedIn(comments)) {
        const pugi::xml_node author =
            sourceAuthors->root().find_child_by_attribute("id", comment.attribute("authorId").value());
        if (!author)
            continue;
        pugi::xml_node same = own->root().find_child_by_attribute(key, author.attribute(key).value());
        if (!same) {
            // Starting from -1 gives the first author of an empty list the id 0; where 0 and 3 are
            // taken, the next one gets 4.
            long long last = -1;
            for (pugi::xml_node one : own->root().children(author.name()))
                last = std::max<long long>(last, one.attribute("id").as_uint());
            same = journal.insertCopy(own->root(), author);
            if (hasNumbers(comments))
                journal.setAttribute(same, "id", last + 1);
        }
        journal.setAttribute(comment, "authorId", same.attribute("id").value());
    }
}

// The comments of each author are numbered through the whole presentation.
void giveNumbers(_Presentation& presentation, const Part& comments)
{
    // The highest number in use for each author. The part at hand is left out, since its numbers
    // are still those it was copied with.
    std::map<unsigned, long long> last; // by author
    for (const _Slide* slide : presentation.slides().all())
        for (const Part* other : slide->part()->targets("/comments"))
            for (const pugi::xml_node comment : (other == &comments ? pugi::xml_node() : other->root()).children()) {
                long long& number = last[comment.attribute("authorId").as_uint()];
                number = std::max<long long>(number, comment.attribute("idx").as_uint());
            }

    Journal& journal = presentation.journal();
    // A reply mentions its parent by author and number, so both have to change alike. If an author
    // has used numbers up to 7, his copied comment 3 becomes 8, and so does each mention of 3.
    // Zero marks a pair without a new number yet, as the numbers given start at 1.
    std::map<std::pair<unsigned, unsigned>, long long> numbers; // by author and old number
    for (const pugi::xml_node comment : signedIn(comments)) {
        const unsigned author = comment.attribute("authorId").as_uint();
        long long& number = numbers[{author, comment.attribute("idx").as_uint()}];
        if (number == 0)
            number = ++last[author];
        journal.setAttribute(comment, "idx", number);
    }
    // The counter kept with the author is raised to the highest number found, and never lowered.
    if (const Part* authors = authorsOf(presentation, comments))
        for (const pugi::xml_node author : authors->root().children("p:cmAuthor"))
            if (const long long number = last[author.attribute("id").as_uint()];
                number > author.attribute("lastIdx").as_llong())
                journal.setAttribute(author, "lastIdx", number);
}

// Threads have ids of their own and name the slide that they stand on.
void tieThreads(_Slide& slide, const Part& comments)
{
    Journal& journal = slide.journal();
    const auto isSlide = [](pugi::xml_node node) { return package::hasLocalName(node, "sldMk"); };
    for (const pugi::xml_node mention : package::findAll(comments.root(), isSlide))
        journal.setAttribute(mention, "sldId", static_cast<long long>(slide.id()));
    for (const pugi::xml_node comment : signedIn(comments))
        if (const pugi::xml_attribute id = comment.attribute("id")) {
            // A version 5 id is a hash of its input: the same old id, part name and slide id give
            // the same result again, while a copy on another slide gets an id of its own.
            const QUuid own = QUuid::createUuidV5(QUuid(id.value()), comments.name() + QString::number(slide.id()));
            journal.setAttribute(comment, "id", own.toString().toUpper().toStdString());
        }
}

} // namespace

void adopt(const _Presentation& source, _Slide& slide)
{
    _Presentation& target = slide.presentation();
    for (const Part* comments : slide.part()->targets("/comments")) {
        if (&source != &target)
            adoptAuthors(source, target, *comments);
        if (hasNumbers(*comments))
            giveNumbers(target, *comments);
        else
            tieThreads(slide, *comments);
    }
}

} // namespace comments
