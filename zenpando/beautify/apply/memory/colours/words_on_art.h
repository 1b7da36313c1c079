// Words in the very colour of a large picture that their page shows, as of a cover with a firm's name on it, and the
// small signs beside them. Where the picture has to stay, no other colour goes with it.
#pragma once

#include "host/base/result.h"

#include "zenpando/document/shapes/text_colors.h"

#include <QString>

#include <map>
#include <vector>

class _Slide;

class WordsOnArt
{
public:
    explicit WordsOnArt(_Slide& slide); // before a change
    HRESULT keep(_Slide& slide) const;  // inside its step, when all has its colours

private:
    struct Words {
        QString text;
        BEAUTIFYDOCUMENT::TextRuns runs; // those in the picture's colour
    };
    std::vector<QRgb> m_page;     // as it is painted
    std::map<int, Words> m_words; // by the ids of their shapes
    std::map<int, drawing::Fill> m_signs;
};
