// Of coloured words among plain ones, those that say something by their colour. Somebody has picked it, unless the deck
// is dressed in it. Where that has other hues, too, red figures, exclamations, sentences and notes warn even then.
// Several hues in one text are a key, and what is said about a ring or an arrow on a picture goes with that, as does a
// note that names the colour itself. Whatever else is written in the same colour means the same.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <optional>
#include <vector>

class NamedColors;

// A firm's name, say, whose halves have two colours without a gap between them.
BEAUTIFYDOCUMENT::TextRuns wordmarkIn(const colored::Thing& thing);

class SpeakingWords
{
public:
    // `marks`: the colours of rings and arrows on pictures, which stay. All are to live as long as this.
    SpeakingWords(const std::vector<colored::Thing>& things, const colored::Dress& dress, const NamedColors& named,
                  const std::vector<QRgb>& marks, bool areOnDark);

    BEAUTIFYDOCUMENT::TextRuns of(const colored::Thing& thing) const;
    bool has(QRgb color) const; // whether words say something by it, in any shade

private:
    std::optional<QRgb> colorOf(const BEAUTIFYDOCUMENT::TextRun& run) const; // none of the deck's headlines
    bool isOwn(const colored::Thing& thing, QRgb color) const;
    bool standsOut(QRgb color) const;
    bool doesWarn(const colored::Thing& thing, const BEAUTIFYDOCUMENT::TextRun& run, QRgb color) const;
    bool isOneAmongPlain(const colored::Thing& thing, const BEAUTIFYDOCUMENT::TextRun& run) const;
    bool isOneOfRow(const colored::Thing& thing, QRgb color) const;

    const std::vector<colored::Thing>& m_things;
    const colored::Dress& m_dress;
    const NamedColors& m_named;
    std::vector<QRgb> m_colors;
    const std::vector<QRgb>& m_marks;
    double m_largest = 0; // of plain letters
    bool m_areOnDark;     // pages
    bool m_areFew = false;
};
