// Letters in green beside others in red: good and bad, for and against. With other hues they are only a bright palette,
// but for equal texts in nothing but the two.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

class OpposedWords
{
public:
    // Both are to live as long as this.
    OpposedWords(const std::vector<colored::Thing>& things, const colored::Dress& dress);

    BEAUTIFYDOCUMENT::TextRuns of(const colored::Thing& thing) const;

private:
    bool areOpposedIn(const colored::Thing& thing) const;
    std::optional<QRgb> colorOf(const colored::Thing& thing, const BEAUTIFYDOCUMENT::TextRun& run) const;

    const std::vector<colored::Thing>& m_things;
    const colored::Dress& m_dress;
    bool m_areOpposed = false;
};
