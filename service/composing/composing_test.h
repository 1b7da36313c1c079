// Slides set in designs by the studio, and what their tests look for on them.
#pragma once

#include "service/composing/studio.h"
#include "service/matching/choice.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/recognition.h"
#include "service/reading/samples_test.h"

#include <gtest/gtest.h>

#include <QEventLoop>
#include <QRegularExpression>

// Takes sample slides along the path of the service and gives tests the means to look at the
// outcome. offersFor() reads and recognises a slide and asks which designs suit it. One of these
// goes to workOn(), which saves the slide, hands it to the studio and waits; composed() opens what
// came back, and expectKept() compares it with the slide before. The designs are static and shared
// by the tests of a process, while painters and studio are new for each test.
class Composing : public testing::Test
{
protected:
    using Kind = SlideShape::Kind;

    static const Designs& designs()
    {
        static Designs all;
        // The initialiser of a static runs once, so the designs are read at the first call. The
        // path is relative: tests have to start in the directory that holds bin.
        [[maybe_unused]] static const bool isLoaded = all.load("bin/service-data");
        return all;
    }

    static QVector<const Design*> offersFor(const SlideFile& file, const Wish& wish = {})
    {
        SlideContent content = readSlide(file);
        // 5 of 20 is neither the first nor the last slide of a deck.
        content.index = 5;
        content.count = 20;
        return chooseDesigns(designs(), content, recognise(content), wish);
    }

    static const Design* offerFor(const SlideFile& file, const QString& look, const QString& arrangement)
    {
        for (const Design* design : offersFor(file))
            if (design->look == look && design->arrangement == arrangement)
                return design;
        throw std::runtime_error("not offered: " + look.toStdString() + ' ' + arrangement.toStdString());
    }

    static QStringList wordsOf(const SlideFile& file)
    {
        // A Han character is a word by itself; other letters and digits form runs. \p{L} takes in
        // Han too, so the lookahead ends a run there: "ab12" followed by two Han characters gives
        // three words.
        static const QRegularExpression word("\\p{Han}|(?:(?!\\p{Han})[\\p{L}\\p{N}])+");
        QStringList words;
        for (const pugi::xml_node paragraph : descendants(file.shapeTree(), "a:p")) {
            // Pieces are joined before the match, so a word split over several runs still counts
            // as one.
            QString text;
            for (const pugi::xml_node piece : paragraph.children())
                text += textOfRun(piece);
            for (auto match = word.globalMatch(text); match.hasNext();)
                words += match.next().captured();
        }
        return words;
    }

    static SlideShape firstOf(const SlideFile& file, Kind kind)
    {
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.kind == kind)
                return shape;
        return {};
    }

    static SlideShape bodyOf(const SlideFile& file)
    {
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder == "body" && shape.hasText())
                return shape;
        return {};
    }

    static void removeBodyTexts(const SlideFile& file)
    {
        // readSlide() gives a list of its own, so removing nodes from the tree doesn't disturb the
        // loop. remove_child() takes direct children of the shape tree; a shape within a group
        // would stay.
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.placeholder == "body" && shape.hasText())
                file.shapeTree().remove_child(shape.node);
    }

    static SlideShape shapeSaying(const SlideFile& file, const QString& words)
    {
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.text().contains(words))
                return shape;
        return {};
    }

    static QVector<SlideShape> logosOn(const SlideFile& file)
    {
        QVector<SlideShape> logos = readSlide(file).shapes;
        logos.erase(std::remove_if(logos.begin(), logos.end(), [](auto& shape) { return shape.unitType != "j"; }),
                    logos.end());
        return logos;
    }

    static void expectKept(const SlideFile& before, const SlideFile& after)
    {
        // Words are used up one by one: one that stood twice before must be there twice, in
        // whatever order. What remains must be numbers above 0; toInt() gives 0 for other words,
        // so "03" passes and "Plan" fails.
        QStringList words = wordsOf(after);
        for (const QString& word : wordsOf(before))
            EXPECT_TRUE(words.removeOne(word)) << word.toStdString();
        for (const QString& word : qAsConst(words))
            EXPECT_GT(word.toInt(), 0) << "only numerals are the design's: " << word.toStdString();
        EXPECT_EQ(descendants(after.shapeTree(), "p:pic").size(),
                  descendants(before.shapeTree(), "p:pic").size() + logosOn(after).size());
        for (const char* name : {"p:graphicFrame", "p:cxnSp", "a:hlinkClick", "a:fld"})
            EXPECT_EQ(descendants(after.shapeTree(), name).size(), descendants(before.shapeTree(), name).size())
                << name;
        EXPECT_EQ(after.target(after.slide(), "notesSlide").isEmpty(),
                  before.target(before.slide(), "notesSlide").isEmpty());

        const QVector<SlideShape> shapes = readSlide(after).shapes;
        for (const SlideShape& shape : shapes) {
            if (!shape.hasText() || shape.placeholder == "footer" || shape.unitType.endsWith('i'))
                continue;
            EXPECT_GT(shareIn(shape.box, {{}, after.size()}), 0.98) << shape.text().toStdString();
            // Shapes without a unit, and "f" units other than number 1, may go down to 11; "f"
            // number 1 and other units need 14.
            const bool mayBeSmall = shape.unitType.isEmpty() || (shape.unitType == "f" && shape.unitIndex != "1");
            EXPECT_GE(shape.lines.last().size, mayBeSmall ? 11 : 14) << shape.text().toStdString();
        }
    }

    // A text box with a fill.
    static void appendPanel(const SlideFile& file, int id, const QRectF& box, const char* form = "rect")
    {
        appendTextBox(file.shapeTree(), id, "Panel", box, {}, "");
        pugi::xml_node look = findShape(file.shapeTree(), id).child("p:spPr");
        look.remove_child("a:noFill");
        set(look.child("a:prstGeom"), "prst", form);
        appendMarkup(look, "<a:solidFill>" + colorMarkup("accent1 80") + "</a:solidFill>");
    }

    Work workOn(const SlideFile& file, const Design* design, Order order = {})
    {
        order.slide = file.save();
        order.design = design;
        order.isWanted = true;
        order.pictureWidth = 160;
        Work result;
        QEventLoop loop;
        // result and loop are captured by reference, which holds as exec() keeps this method from
        // returning. The studio must answer from the running loop: a quit() before exec() is lost,
        // and the test would wait for ever.
        studio.compose(order, [&](const Work& work) {
            result = work;
            loop.quit();
        });
        loop.exec();
        return result;
    }

    SlideFile composed(const SlideFile& file, const Design* design, const Order& order = {})
    {
        const Work work = workOn(file, design, order);
        if (work.outcome != Work::Done)
            throw std::runtime_error((design->file + ": " + work.problem).toStdString());
        return SlideFile::open(work.file).value();
    }

    // Some are refused: they would show the user's letters or pictures smaller.
    const Design* firstThatFits(const SlideFile& file, const std::function<bool(const Design*)>& isWanted)
    {
        // isWanted() goes first, as the other check composes the whole slide.
        for (const Design* design : offersFor(file))
            if (isWanted(design) && workOn(file, design).outcome == Work::Done)
                return design;
        return nullptr;
    }

    // What stays where it is, but for room and letters.
    static const Design* tidyingOf(const SlideFile& file)
    {
        const QVector<const Design*> offers = offersFor(file);
        return *std::find_if(offers.begin(), offers.end(), [](auto* one) { return one->tidies() && !one->rearranges; });
    }

    Painters painters;
    Studio studio{designs(), painters};
};
