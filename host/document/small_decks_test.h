// What other programs write into files and the object model doesn't, for tests that start from such a file.
#pragma once

#include "host/document/relationtypes.h"
#include "host/document/shapetree.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

// ASSERT_EQ needs a function that returns void, and on failure it leaves only this helper: the
// calling test runs on, marked as failed.
inline void edit(_Presentation& presentation, const std::function<void(package::Journal&)>& edits)
{
    const HRESULT code = presentation.transactionTool().change([&] {
        edits(presentation.journal());
        return S_OK;
    });
    ASSERT_EQ(code, S_OK);
}

inline pugi::xml_node factsOf(const Shape& shape)
{
    return shapetree::nonVisual(shape.node()).child("p:cNvPr");
}

// The relationship must start at the part that holds the shape, since r:id is looked up there. The
// action tells a jump to a slide from other links, and jumpOf() insists on it.
inline void addJump(const Shape& shape, const _Slide& target)
{
    edit(shape.presentation(), [&](package::Journal& journal) {
        const pugi::xml_node link = journal.ensure(factsOf(shape), "a:hlinkClick");
        const QString id = journal.addRelationship(*shape.part(), relation::slide, *target.part());
        journal.setAttribute(link, "r:id", id.toStdString());
        journal.setAttribute(link, "action", "ppaction://hlinksldjump");
    });
}

// The number of the slide that the shape's first link leads to; 0 without one.
inline int jumpOf(const Shape& shape)
{
    const std::vector<pugi::xml_node> links = package::findNamed(shape.node(), "a:hlinkClick");
    // Only the first link counts: if it isn't a jump, the answer is 0 even when a later one is.
    if (links.empty() || std::string_view(links.front().attribute("action").value()) != "ppaction://hlinksldjump")
        return 0;
    const _Slide* slide = shape.presentation().slideOf(shape.part()->target(links.front().attribute("r:id").value()));
    return slide ? slide->index() : 0;
}

// Authors hang on the main part, comments on the slide. The comment finds its author by authorId
// 0, and its idx 1 agrees with the author's lastIdx. Both part names are fixed, so this is meant
// for one call per presentation.
inline void addComment(const _Slide& slide)
{
    _Presentation& presentation = slide.presentation();
    edit(presentation, [&](package::Journal& journal) {
        constexpr std::string_view authors = R"(<p:cmAuthorLst><p:cmAuthor id="0" name="Ada" initials="A" lastIdx="1")"
                                             R"( clrIdx="0"/></p:cmAuthorLst>)";
        constexpr std::string_view comments =
            R"(<p:cmLst><p:cm authorId="0" idx="1"><p:pos x="1" y="1"/><p:text>Why?</p:text></p:cm></p:cmLst>)";
        journal.addRelationship(
            *presentation.package().mainPart(), relation::commentAuthors,
            journal.addPart("/ppt/commentAuthors.xml", content::pages + "commentAuthors+xml", authors));
        journal.addRelationship(
            *slide.part(), relation::base + "comments",
            journal.addPart("/ppt/comments/comment1.xml", content::pages + "comments+xml", comments));
    });
}

// Saves the deck and searches the bytes of each part, not the part names. The text must be written
// as it stands in the file, with XML escapes.
inline bool holds(const Deck& deck, const char* text)
{
    const QMap<QString, QByteArray> parts = partsOf(deck.saved());
    return std::any_of(parts.begin(), parts.end(), [text](const QByteArray& bytes) { return bytes.contains(text); });
}
