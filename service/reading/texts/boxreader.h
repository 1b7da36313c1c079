// The lines of one text as passages: which of them go on in the next, and which stand below others.
#pragma once

#include "service/reading/texts/points.h"

class BoxReader
{
public:
    BoxReader(const SlideContent& content, int shape);
    Passages run();

private:
    const SlideLine& first(const Passage& passage) const { return m_lines[passage.parts.first().line]; }
    bool hasMaskedLetters() const;
    bool hasMaskedSigns() const;
    static bool isWithinBullet(const SlideLine& line) { return line.followsBreak && line.mark != Mark::None; }
    bool hasOneStar() const;

    // Marks, and lines that go on in the next.
    void takeTypedBullets();
    void findDates();
    bool counts(const QString& text) const;
    bool goesOn(const Passage& before, const Passage& passage) const;
    bool endsPair(const Passage& passage) const;
    bool isIndentedBelow(const Passage& passage, const Passage& before) const;
    bool isLongUnfinished(const TextPart& line) const;
    bool isParagraph(const TextPart& line) const;
    bool isBrokenByHand() const;
    void joinBrokenLines();

    // Levels.
    bool isBelow(const Passage& passage, const Passage& other) const;
    static bool hangsBelow(const SlideLine& line, const SlideLine& above);
    bool beginsAlike(const Passage& one, const Passage& other) const;
    bool hasBoldHeadings() const;
    bool hasMargins() const;
    bool hasBulletHeadings() const;
    bool countsBelow(const Passage& passage, const Passage& before) const;
    bool goesOnWith(const Passage& passage, const Passage& earlier) const;
    bool endsTextBelow(const Passages& open, const Passage& passage) const;
    void findLevels();
    bool isTypedNumber(const Passage& passage) const;
    QString typedMarkOf(const Passage& passage) const;
    bool colonsLeadToNumbers(const QStringList& marks) const;
    void findLevelsByMarks();
    void findBlocks();
    void findNotes();

    // A short line above a long text: no line ends so early by itself.
    static bool isHeadingOf(const QString& line, const QString& text);

    const SlideContent& m_content;
    const QVector<SlideLine>& m_lines;
    Passages m_passages;
    QStringList m_dates; // forms of marks that don't count
    bool m_hasBoldHeadings = false;
    bool m_hasBulletHeadings = false;
    bool m_hasMargins = false;
    bool m_isBrokenByHand = false;
};
